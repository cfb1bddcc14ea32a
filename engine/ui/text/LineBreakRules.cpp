/*
 * Decides whether a line may end just before a given character of a text. IsLineBreakAllowed first
 * looks for a reason to break there (a space, a hyphen before it, a CJK character on either side)
 * and then for reasons against it. The other functions answer single questions about a character
 * or a position, and the options switch on the stricter rules for CJK texts. Nothing here keeps
 * any state.
 */
#include "engine/ui/text/LineBreakRules.h"

#include <algorithm>
#include <iterator>

namespace Tavrel
{
namespace
{
// Closing marks, punctuation and small kana
constexpr char32_t NotAtStart[] = {
    0x0021, 0x0025, 0x0027, 0x0029, 0x002C, 0x002E, 0x002F, 0x003A, 0x003B, 0x003F, 0x005D, 0x007D, 0x00A2,
    0x00A8, 0x00A9, 0x00AE, 0x00B0, 0x00B7, 0x02C7, 0x02C9, 0x200B, 0x2013, 0x2014, 0x2015, 0x2016, 0x2019,
    0x201D, 0x2022, 0x2025, 0x2026, 0x2027, 0x2032, 0x2033, 0x2103, 0x2122, 0x2236, 0x2574, 0x3001, 0x3002,
    0x3003, 0x3005, 0x3009, 0x300B, 0x300D, 0x300F, 0x3011, 0x3015, 0x3017, 0x301E, 0x301F, 0x3041, 0x3043,
    0x3045, 0x3047, 0x3049, 0x3063, 0x3083, 0x3085, 0x3087, 0x308E, 0x3099, 0x309A, 0x309B, 0x309C, 0x309D,
    0x309E, 0x30A1, 0x30A3, 0x30A5, 0x30A7, 0x30A9, 0x30C3, 0x30E3, 0x30E5, 0x30E7, 0x30EE, 0x30F5, 0x30F6,
    0x30FB, 0x30FC, 0x30FD, 0x30FE, 0xFE30, 0xFE50, 0xFE51, 0xFE52, 0xFE54, 0xFE55, 0xFE56, 0xFE57, 0xFE5A,
    0xFE5C, 0xFE5E, 0xFF01, 0xFF02, 0xFF05, 0xFF07, 0xFF09, 0xFF0C, 0xFF0E, 0xFF1A, 0xFF1B, 0xFF1F, 0xFF3D,
    0xFF40, 0xFF5C, 0xFF5D, 0xFF5E, 0xFF61, 0xFF64, 0xFF70, 0xFF9E, 0xFF9F, 0xFFE0};

// Opening marks and currency signs
constexpr char32_t NotAtEnd[] = {0x0024, 0x0027, 0x0028, 0x002F, 0x005B, 0x005C, 0x007B, 0x00A3, 0x00A5,
                                 0x00A7, 0x00B7, 0x2018, 0x201C, 0x2035, 0x266F, 0x3008, 0x300A, 0x300C,
                                 0x300E, 0x3010, 0x3012, 0x3014, 0x3016, 0x301D, 0xFE59, 0xFE5B, 0xFE5D,
                                 0xFF04, 0xFF08, 0xFF20, 0xFF3B, 0xFF5B, 0xFFE0, 0xFFE1, 0xFFE5, 0xFFE6};

bool IsSpace(char32_t character)
{
    return character == U'\t' || character == U'\r' || character == U' ' || character == 0x3000;
}

bool IsBetween(char32_t character, char32_t first, char32_t last) { return character >= first && character <= last; }
}

bool IsCjkCharacter(char32_t c, const LineBreakOptions& options)
{
    // Also answers for the 0 that stands for a missing neighbour.
    if (c < 0x1100)
        return false;
    // Korean letters then no longer allow a break by themselves, so Korean words wrap at spaces
    // and hyphens like Latin ones.
    if (options.keepsKoreanWords &&
        (IsBetween(c, 0x1100, 0x11FF) || IsBetween(c, 0x3130, 0x318F) || IsBetween(c, 0xAC00, 0xD7A3)))
        return false;
    return IsBetween(c, 0x1100, 0x11FF) || IsBetween(c, 0x3000, 0xD7AF) || IsBetween(c, 0xF900, 0xFAFF) ||
           IsBetween(c, 0xFF00, 0xFFDC);
}

bool IsLineStartProhibited(char32_t character, const LineBreakOptions& options)
{
    // The search needs its table in ascending order, so a new character has to be added at its
    // place by code, here and in NotAtEnd.
    return options.hasProhibitions && std::binary_search(std::begin(NotAtStart), std::end(NotAtStart), character);
}

bool IsLineEndProhibited(char32_t character, const LineBreakOptions& options)
{
    return options.hasProhibitions && std::binary_search(std::begin(NotAtEnd), std::end(NotAtEnd), character);
}

bool IsSpaceBeforeMark(std::u32string_view text, size_t position)
{
    constexpr std::u32string_view Marks = U":;!?»";
    // In "Quoi ?" this is true for position 4, the space, and false for the mark itself.
    return position + 1 < text.size() && text[position] == U' ' && Marks.find(text[position + 1]) != Marks.npos;
}

bool IsLineBreakAllowed(std::u32string_view text, size_t position, const LineBreakOptions& options)
{
    if (position >= text.size() || IsSpaceBeforeMark(text, position))
        return false;
    const char32_t character = text[position];
    const char32_t before = position > 0 ? text[position - 1] : 0;
    // In "well-made" a break is possible at position 5, just after the hyphen.
    if (!IsSpace(character) && before != U'-' && !IsCjkCharacter(character, options) &&
        !IsCjkCharacter(before, options))
        return false;

    // Quotation marks stay with their words.
    const char32_t next = position + 1 < text.size() ? text[position + 1] : 0;
    // A mark after a space opens a quotation, so it can't be left behind at the end of a line.
    if (before == U'"' && position > 1 && IsSpace(text[position - 2]) && !IsSpace(character))
        return false;
    // A mark before a space closes a quotation, so it can't start a line.
    if (character == U'"' && !IsSpace(before) && IsSpace(next))
        return false;

    // The space is dropped at a break, so the character after it would start the next line.
    if (IsSpace(character) && IsLineStartProhibited(next, options))
        return false;
    return !IsLineStartProhibited(character, options) && !IsLineEndProhibited(before, options);
}
}
