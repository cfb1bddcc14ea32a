/*
 * Lays out a text once, in the constructor, and afterwards only answers questions and draws.
 * Markup is taken out first, then the font size is reduced until the broken lines fit, then the
 * lines are built at that size and get their positions. The steps build on each other: the fitting
 * functions change the style's size or the fitted size, the line height follows from both, and the
 * positions need the finished lines' bounds. A curved text skips breaking and positioning and
 * stays a single line around the origin.
 */
#include "engine/ui/text/TextBox.h"

#include "engine/core/Utf8.h"
#include "engine/ui/text/FontSystem.h"
#include "engine/ui/text/RightToLeft.h"

#include <algorithm>
#include <numbers>

namespace Tavrel
{
namespace
{
constexpr float SmallestSize = 5; // automatic shrinking stops here
constexpr float LargestSize = 1000;

// The next smaller allowed size, if there is one
std::optional<float> SmallerSize(float size, const std::vector<float>& sizes)
{
    // Without a list, sizes go down in steps of one.
    if (sizes.empty())
        return size - 1;
    // The list needn't be sorted: for size 20 and {12, 20, 16}, this finds 16. Sizes of 0 or less
    // are not chosen.
    std::optional<float> smaller;
    for (const float allowed : sizes)
        if (allowed < size && allowed > smaller.value_or(0))
            smaller = allowed;
    return smaller;
}

bool IsAccentedCapital(char32_t character)
{
    return std::u32string_view(U"ÀÁÂÃÄÅÇÈÉÊËÌÍÎÏÑÒÓÔÕÖÙÚÛÜÝĆČĎĚĞİŃŇŐŘŚŞŠŤŮŰŹŻŽ").find(character) !=
           std::u32string_view::npos;
}
}

TextBox::TextBox(TextBoxSettings boxSettings) : settings(std::move(boxSettings))
{
    // Keeps the lock for the whole layout, so that a refresh can't mix old and new glyphs.
    const MutexLock guard(FontSystem::GetInstance().GetLock());
    // Read under the lock, so that the number belongs to the same glyphs that the layout measures.
    generation = FontSystem::GetInstance().GetGeneration();
    TextStyle& style = settings.style;
    style.fontSize = std::min(LargestSize, style.fontSize);
    text = ToCodePoints(settings.text);
    if (settings.markup != MarkupMode::None)
        text = markup.Parse(text, settings.markup, style.font.Get());
    // Without a font or text there are no lines, and the line height stays 0. The functions for
    // height and caret have their own answer for this case.
    if (!style.font || text.empty())
        return;

    // Gets the text before it is broken, but arranges it only when the final lines are known,
    // since it works on one line at a time.
    RightToLeft rightToLeft(text);
    BrokenText broken;
    if (style.curveRadius != 0)
    {
        // May change both the radius and the font size, so it has to run before the size is copied
        // and the lines are built.
        FitOnArc();
        fittedSize = style.fontSize;
        broken.lines = {{0, text.size()}};
    }
    else
    {
        // Reduces the style's own size, from which ShrinkToLines then starts. The other way round,
        // the line breaks would belong to a size that is no longer used.
        if (settings.shrinksToHeight)
            FitFontSize();
        broken = ShrinkToLines();
    }
    for (const BrokenLine& line : broken.lines)
        rightToLeft.Arrange(text, markup, line);
    const TextFonts fonts(*style.font, fittedSize, markup);
    lines.reserve(broken.lines.size());
    for (const BrokenLine& line : broken.lines)
        lines.emplace_back(text, line, fonts, markup, style);
    // If the letters were shrunk by ShrinkToLines, the lines move closer together by half of the
    // difference as well. With size 20, fitted size 16 and spacing 2, this gives 16 - 2 + 2 = 16.
    lineHeight = int(fittedSize - (style.fontSize - fittedSize) / 2 + float(settings.lineSpacing));
    if (style.curveRadius == 0)
        PlaceLines();
}

bool TextBox::IsOutdated() const { return generation != FontSystem::GetInstance().GetGeneration(); }

// Fitting

BrokenText TextBox::Break(float size) const
{
    // Fonts belong to one size, so each attempt needs its own.
    const TextFonts fonts(*settings.style.font, size, markup);
    // The style has the spacing in pixels, the layout needs units: 3 pixels at scale 1.5 are 2
    // units.
    const float spacing = float(settings.style.characterSpacing) / FontSystem::GetInstance().GetScale();
    return SplitIntoLines(text, fonts, spacing, settings.wraps ? float(settings.width) : UnlimitedWidth);
}

void TextBox::FitFontSize()
{
    constexpr float Smallest = 6;

    float& size = settings.style.fontSize;
    while (size > Smallest)
    {
        // Smaller letters can need fewer lines, so the text is broken again for each size.
        const auto count = float(Break(size).lines.size());
        // Three lines of size 20 with spacing 2 need 64 units, and the box must be higher than
        // that, not just equal.
        if (count * size + (count - 1) * float(settings.lineSpacing) < float(settings.height))
            return;
        const std::optional<float> smaller = SmallerSize(size, settings.sizes);
        // No smaller size is allowed, so the text keeps this one even if it is too high.
        if (!smaller)
            return;
        size = *smaller;
    }
}

BrokenText TextBox::ShrinkToLines()
{
    fittedSize = settings.style.fontSize;
    while (true)
    {
        BrokenText broken = Break(fittedSize);
        // A word that had to be split counts as not fitting, even if the number of lines is
        // unlimited.
        const bool isFitting =
            !broken.isWordBroken && (settings.maxLines < 1 || broken.lines.size() <= size_t(settings.maxLines));
        // Shrinking ends at the smallest size or the end of the list, so the result can still have
        // too many lines or a split word.
        const std::optional<float> smaller = SmallerSize(fittedSize, settings.sizes);
        if (isFitting || !settings.wraps || fittedSize <= SmallestSize || !smaller)
            return broken;
        fittedSize = *smaller;
    }
}

// If the text is too long for its part of the circle, shrinks it and moves it outwards by as much as the letters get
// smaller.
void TextBox::FitOnArc()
{
    TextStyle& style = settings.style;
    if (settings.largestArc <= 0)
        return;
    // Length of the arc: 90 degrees at radius 100 give about 157 units. The radius can be
    // negative, hence the absolute value.
    const float room = float(settings.largestArc) * std::numbers::pi_v<float> / 180 * std::abs(style.curveRadius);
    const float spacing = float(style.characterSpacing) / FontSystem::GetInstance().GetScale();
    const float width = MeasureLine(text, TextFonts(*style.font, style.fontSize, markup), spacing);
    if (width <= room)
        return;
    // Assumes that the width grows in proportion to the size: 200 units at size 20 with room for
    // 157 give size 15.7.
    const float size = style.fontSize * room / width;
    // Keeps the radius's sign while its amount grows: 100 becomes 104.3, and -100 becomes -104.3.
    style.curveRadius += std::copysign(style.fontSize - size, style.curveRadius);
    style.fontSize = size;
}

// Positioning. Positions are whole numbers, so that letters stay sharp.

void TextBox::PlaceLines()
{
    const std::vector<float> baselines = GetBaselines();
    for (size_t i = 0; i < lines.size(); ++i)
        lines[i].position = {GetLineStart(lines[i].GetBounds()), baselines[i]};
}

// Returns one baseline per line, measured from the top of the box. There must be at least one
// line, because the single and the bottom case read one directly. Vertical alignment has an effect
// only if the text is aligned by letters.
std::vector<float> TextBox::GetBaselines() const
{
    const auto count = int(lines.size());
    const bool isCentred = settings.alignment.vertical == VerticalAlignment::Centre || settings.alignment.isInputField;
    std::vector<float> baselines;
    const auto placeFrom = [&](int start)
    {
        for (int i = 0; i < count; ++i)
            baselines.push_back(float(start + i * lineHeight));
    };

    if (!settings.alignsByLetters)
        placeFrom(int(fittedSize));
    else if (isCentred && count == 1)
        placeFrom(CentreSingleLine());
    else if (isCentred)
    {
        int tallest = 0;
        for (const TextLine& line : lines)
            tallest = std::max(tallest, line.GetBounds().Height());
        // Centres the block from the top of the tallest line to the last baseline. Height 100,
        // line height 20, tallest 14 and three lines give 50 + 10 + 7 - 30 = 37, so the baselines
        // are 37, 57 and 77, and the letters reach from 23 to 77.
        placeFrom(settings.height / 2 + lineHeight / 2 + tallest / 2 - count * lineHeight / 2);
    }
    else if (settings.alignment.vertical == VerticalAlignment::Bottom)
        placeFrom(settings.height - lines.back().GetBounds().bottom - (count - 1) * lineHeight);
    else
        for (int i = 0; i < count; ++i)
        {
            // Centres the visible letters of each line in its own row. With line height 20 and
            // letters from -14 to 4, the first baseline is 10 - 4 + 9 = 15, and the letters reach
            // from 1 to 19.
            const IntRectangle& line = lines[size_t(i)].GetBounds();
            baselines.push_back(float(lineHeight / 2 + i * lineHeight - line.bottom + line.Height() / 2));
        }
    return baselines;
}

// Ignores tails below the baseline and accents on capitals, so that all words of a row are on the same height. Only if
// the box is too low for the accent, the line moves down.
int TextBox::CentreSingleLine() const
{
    // Height 40 and ascent 14 give 13 + 14 = 27: as much room above the letters as below the
    // baseline.
    const auto centre = [this](int ascent) { return (settings.height - ascent) / 2 + ascent; };
    const TextLine& line = lines[0];
    const int ascent = -line.GetBounds().top;
    // Replaces one character by one, so the line's range is valid for the copy too.
    std::u32string plain = text;
    std::ranges::replace_if(plain, IsAccentedCapital, U'E');
    if (plain == text)
        return centre(ascent);
    const TextFonts fonts(*settings.style.font, fittedSize, markup);
    const GlyphString letters(plain, line.GetRange().start, line.GetRange().end, fonts, {});
    // In a box of height 20, a plain ascent of 14 gives 17. With an accent up to 18, the line
    // moves down to 18, where the accent just touches the top.
    return std::max(centre(-letters.GetBounds().top), std::min(centre(ascent), ascent));
}

float TextBox::GetLineStart(const IntRectangle& line) const
{
    const int width = line.Width();
    // A line that is too long starts left of the box: 130 units in a width of 100 start at -30, so
    // the end stays visible.
    if (settings.alignment.isInputField)
        return width < settings.width ? 0 : float(settings.width - width);
    switch (settings.alignment.horizontal)
    {
    case HorizontalAlignment::Centre: return float(settings.width / 2 - width / 2);
    case HorizontalAlignment::Right: return float(settings.width - width);
    case HorizontalAlignment::None:
    case HorizontalAlignment::Left: break;
    }
    return 0;
}

// Asking

int TextBox::GetTextHeight() const
{
    // An empty text is as high as one line.
    return lines.empty() ? int(settings.style.fontSize) : GetFittedSize() + int(lines.size() - 1) * lineHeight;
}

IntRectangle TextBox::GetBounds() const
{
    IntRectangle bounds;
    for (const TextLine& line : lines)
    {
        const IntRectangle own = line.GetBounds().Moved({int(line.position.x), int(line.position.y)});
        // The first line replaces the empty rectangle instead of being united with it, so that
        // only real lines count.
        bounds = &line == &lines.front() ? own : bounds.Union(own);
    }
    return bounds;
}

std::vector<float> TextBox::GetCaretPositions() const
{
    // An empty text still has one place for the caret.
    if (lines.empty())
        return {0};
    const TextFonts fonts(*settings.style.font, fittedSize, markup);
    const float spacing = float(settings.style.characterSpacing) / FontSystem::GetInstance().GetScale();
    const BrokenLine& range = lines.back().GetRange();
    std::vector<float> positions = {0};
    // The last character has no kerning, as nothing follows it in the line. Advances 8 and 6 with
    // spacing 1 and kerning -1 give 0, 8 and 15.
    for (size_t i = range.start; i < range.end; ++i)
        positions.push_back(positions.back() + fonts.At(i).GetGlyphMetrics(text[i]).GetAdvance() + spacing +
                            (i + 1 < range.end ? fonts.GetKerning(text, i) : 0));
    return positions;
}

// Draws all shadows first, then all strokes, then all letters, so that overlapping lines look right.
void TextBox::Draw(DrawList& list, const TextPlacement& placement) const
{
    for (int layer = 0; layer < TextLine::LayerCount; ++layer)
        for (const TextLine& line : lines)
            line.Draw(list, placement, TextLine::Layer(layer));
}
}
