#pragma once

#include <cstddef>
#include <string_view>

namespace Tavrel
{
// Where a text can be wrapped.
struct LineBreakOptions
{
    bool hasProhibitions = false; // forbids some characters at the start or end of a line, as in Chinese and Japanese
    bool keepsKoreanWords = false;
};

bool IsLineBreakAllowed(std::u32string_view text, size_t position, const LineBreakOptions& options = {}); // before it
bool IsSpaceBeforeMark(std::u32string_view text, size_t position); // as in French: the mark stays with its word
bool IsCjkCharacter(char32_t character, const LineBreakOptions& options = {});
bool IsLineStartProhibited(char32_t character, const LineBreakOptions& options);
bool IsLineEndProhibited(char32_t character, const LineBreakOptions& options);
}
