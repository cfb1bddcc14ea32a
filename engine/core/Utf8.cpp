/*
 * Converts between UTF-8 and code points, one character at a time. Decoding never fails: malformed
 * input gives ReplacementCharacter and the position still moves on, so loops over a text come to
 * an end. Both directions apply the same test for valid code points.
 */
#include "engine/core/Utf8.h"

namespace Tavrel
{
namespace
{
struct Lead
{
    int followers; // bytes that follow; -1 if the byte can't be the first
    char32_t bits;
    char32_t smallest; // smaller ones are invalid in this length
};

// The high bits of the first byte give the length. 0x80 to 0xBF, which only continue a character,
// and 0xF8 upwards can't start one.
Lead ReadLead(uint8_t byte)
{
    if (byte < 0x80)
        return {0, byte, 0};
    if ((byte & 0xE0) == 0xC0)
        return {1, char32_t(byte & 0x1F), 0x80};
    if ((byte & 0xF0) == 0xE0)
        return {2, char32_t(byte & 0x0F), 0x800};
    if ((byte & 0xF8) == 0xF0)
        return {3, char32_t(byte & 0x07), 0x10000};
    return {-1, 0, 0};
}

// Surrogates, 0xD800 to 0xDFFF, belong to UTF-16 and aren't characters.
bool IsCharacter(char32_t value) { return value <= 0x10FFFF && (value < 0xD800 || value > 0xDFFF); }
}

char32_t DecodeUtf8(std::string_view text, size_t& position)
{
    if (position >= text.size())
        return 0;
    const Lead lead = ReadLead(uint8_t(text[position++]));
    char32_t character = lead.bits;
    for (int i = 0; i < lead.followers; ++i, ++position)
    {
        // The offending byte isn't consumed, as it may start the next character: E2 82 41 gives a
        // replacement and then "A".
        if (position >= text.size() || (uint8_t(text[position]) & 0xC0) != 0x80)
            return ReplacementCharacter;
        // Each follower adds six bits: E2 82 AC grows from 0x2 to 0x82 to 0x20AC.
        character = character << 6 | (uint8_t(text[position]) & 0x3F);
    }
    // The check against smallest refuses overlong forms, such as C0 80 for 0.
    return lead.followers < 0 || character < lead.smallest || !IsCharacter(character) ? ReplacementCharacter
                                                                                      : character;
}

void AppendUtf8(std::string& text, char32_t character)
{
    if (!IsCharacter(character))
        character = ReplacementCharacter;
    if (character < 0x80)
    {
        text += char(character);
        return;
    }
    const int followers = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
    constexpr uint8_t Marks[] = {0, 0xC0, 0xE0, 0xF0};
    text += char(Marks[followers] | character >> (6 * followers));
    for (int i = followers - 1; i >= 0; --i)
        text += char(0x80 | (character >> (6 * i) & 0x3F));
}

std::u32string ToCodePoints(std::string_view text)
{
    std::u32string characters;
    characters.reserve(text.size());
    // Goes by position, not by a returned 0, because a zero byte within the text also decodes to
    // 0.
    for (size_t position = 0; position < text.size();)
        characters += DecodeUtf8(text, position);
    return characters;
}

std::string ToUtf8(std::u32string_view text)
{
    std::string bytes;
    for (const char32_t character : text)
        AppendUtf8(bytes, character);
    return bytes;
}
}
