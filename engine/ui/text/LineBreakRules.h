#pragma once

#include <cstddef>
#include <string_view>

namespace Tavrel
{
// Where a text may continue in the next line.
struct LineBreakOptions
{
    bool hasProhibitions = false; // some characters may not begin or end a line, as Chinese and Japanese have it
    bool keepsKoreanWords = false;
};

bool IsLineBreakAllowed(std::u32string_view text, size_t position, const LineBreakOptions& options = {}); // before it
bool IsCjkCharacter(char32_t character, const LineBreakOptions& options = {});
bool IsLineStartProhibited(char32_t character, const LineBreakOptions& options);
bool IsLineEndProhibited(char32_t character, const LineBreakOptions& options);
}
