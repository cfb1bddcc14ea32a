#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Tavrel
{
// Returned for bytes that aren't valid UTF-8.
inline constexpr char32_t ReplacementCharacter = 0xFFFD;

char32_t DecodeUtf8(std::string_view text, size_t& position); // advances by at least one byte; 0 at the end
void AppendUtf8(std::string& text, char32_t character);
std::u32string ToCodePoints(std::string_view text);
std::string ToUtf8(std::u32string_view text);
}
