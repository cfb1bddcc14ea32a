/*
 * Wraps a text greedily: a line takes characters until one doesn't fit, then goes back to its last
 * possible break. SplitIntoLines calls MeasureAndBreakLine from the `next` of the line before, and
 * MeasureLine uses the same loop without a limit. Positions count from the start of the given
 * text, and `fonts` are asked by the same positions.
 */
#include "engine/ui/text/LineBreaker.h"

#include "engine/ui/text/LineBreakRules.h"

namespace Tavrel
{
namespace
{
constexpr char32_t ZeroWidthSpace = 0x200B;

// Characters that are removed when a line is broken there
bool IsBreakCharacter(char32_t character)
{
    return character == U' ' || character == U'\t' || character == U'\r' || character == 0x3000 ||
           character == ZeroWidthSpace;
}

struct FirstLine
{
    BrokenLine range;
    size_t next; // start of the next line
    float width;
    bool isWordBroken = false;
};

FirstLine MeasureAndBreakLine(std::u32string_view text, size_t start, const TextFonts& fonts, float spacing,
                              float maxWidth)
{
    float pen = 0;
    FirstLine atBreak{{start, start}, start, 0};
    for (size_t i = start; i < text.size(); ++i)
    {
        const char32_t character = text[i];
        if (character == U'\n')
            return {{start, i}, i + 1, pen};
        // Recorded before the space is measured, so a space that doesn't fit can't push its word
        // down: with a limit of 50, a word 50 wide stays on the line.
        if (IsBreakCharacter(character) && !IsSpaceBeforeMark(text, i))
            atBreak = {{start, i}, i + 1, pen};
        else if (i > start && IsLineBreakAllowed(text, i))
            atBreak = {{start, i}, i, pen};

        if (i > start)
            pen += fonts.GetKerning(text, i - 1);
        pen += fonts.At(i).GetGlyphMetrics(character).GetAdvance() + spacing;
        if (maxWidth == UnlimitedWidth || pen <= maxWidth)
            continue;
        if (atBreak.next > start)
            return atBreak;
        // `next` has to lie beyond `start`, or SplitIntoLines would never end, so the whole rest
        // becomes one line.
        if (i == start) // the box is narrower than one character
            return {{start, text.size()}, text.size(), pen, true};
        return {{start, i}, i, pen, true};
    }
    return {{start, text.size()}, text.size(), pen};
}
}

BrokenText SplitIntoLines(std::u32string_view text, const TextFonts& fonts, float spacing, float maxWidth)
{
    BrokenText broken;
    for (size_t start = 0; start < text.size();)
    {
        const FirstLine line = MeasureAndBreakLine(text, start, fonts, spacing, maxWidth);
        broken.lines.push_back(line.range);
        broken.isWordBroken |= line.isWordBroken;
        start = line.next;
    }
    return broken;
}

float MeasureLine(std::u32string_view text, const TextFonts& fonts, float spacing)
{
    return MeasureAndBreakLine(text, 0, fonts, spacing, UnlimitedWidth).width;
}
}
