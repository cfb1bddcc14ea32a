#pragma once

#include "engine/ui/text/TextAlignment.h"
#include "engine/ui/text/TextLine.h"

namespace Tavrel
{
struct TextBoxSettings
{
    std::string text; // UTF-8
    MarkupMode markup = MarkupMode::None;
    TextStyle style;
    int width = 0;
    int height = 0;
    int maxLines = 0; // 0: any number
    int lineSpacing = 0;
    bool wraps = true;            // false: breaks only at line ends, and letters don't shrink
    bool shrinksToHeight = false; // reduces the letters until all lines fit
    std::vector<float> sizes;     // allowed sizes for shrinking; empty: any
    TextAlignment alignment;
    bool alignsByLetters = false; // aligns vertically by the visible letters, not by the font's size
    int largestArc = 0;           // maximum angle for a text on a circle, in degrees; 0: any
};

// A text with its final layout: broken into lines, reduced until it fits, every line in position. Can be created on any
// thread and never changes afterwards. The origin is the top left corner of the box, or the centre of the circle for a
// curved text.
class TextBox : public RefCountedBase
{
public:
    explicit TextBox(TextBoxSettings settings);

    bool IsOutdated() const; // the glyphs have been refreshed since
    const std::vector<TextLine>& GetLines() const { return lines; }
    int GetFittedSize() const { return int(fittedSize); }
    int GetLineHeight() const { return lineHeight; } // distance between two lines
    int GetTextHeight() const;                       // total height, based on the font's size
    IntRectangle GetBounds() const;                  // visible area of all lines
    std::vector<float> GetCaretPositions() const;    // for the last line: before each character and after the last one

    void Draw(DrawList& list, const TextPlacement& placement) const;

private:
    BrokenText Break(float size) const;
    void FitFontSize();
    BrokenText ShrinkToLines();
    void FitOnArc();
    void PlaceLines();
    std::vector<float> GetBaselines() const;
    int CentreSingleLine() const; // returns its baseline
    float GetLineStart(const IntRectangle& line) const;

    TextBoxSettings settings;
    std::u32string text; // without markup
    MarkupStyleMap markup;
    float fittedSize = 0;
    int lineHeight = 0;
    std::vector<TextLine> lines;
    uint32_t generation;
};
}
