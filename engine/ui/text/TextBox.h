#pragma once

#include "engine/ui/text/TextAlignment.h"
#include "engine/ui/text/TextLine.h"

namespace Tavrel
{
struct TextBoxSettings
{
    std::string text; // in UTF-8
    MarkupMode markup = MarkupMode::None;
    TextStyle style;
    int width = 0;
    int height = 0;
    int maxLines = 0; // 0: any number
    int lineSpacing = 0;
    bool wraps = true;            // otherwise lines end at line ends only, and letters never shrink
    bool shrinksToHeight = false; // until all lines have room
    std::vector<float> sizes;     // that letters may shrink to; none: any
    TextAlignment alignment;
    bool alignsByLetters = false; // upright by what can be seen, not by the font's size
    int largestArc = 0;           // in degrees, that a text on a circle may take; 0: any
};

// A text that is laid out: broken into lines, shrunk until it fits, each line in its place. Made on any thread, and
// not changed afterwards. The origin is the box's top left corner, or the centre of the circle on which it stands.
class TextBox : public RefCountedBase
{
public:
    explicit TextBox(TextBoxSettings settings);

    bool IsOutdated() const; // the glyphs were refreshed since
    const std::vector<TextLine>& GetLines() const { return lines; }
    int GetFittedSize() const { return int(fittedSize); }
    int GetLineHeight() const { return lineHeight; } // from one line to the next
    int GetTextHeight() const;                       // of all lines, by the font's size
    IntRectangle GetBounds() const;                  // of what can be seen of all lines
    std::vector<float> GetCaretPositions() const;    // of the last line: before each character, and behind the last

    void Draw(DrawList& list, const TextPlacement& placement) const;

private:
    BrokenText Break(float size) const;
    void FitFontSize();
    BrokenText ShrinkToLines();
    void FitOnArc();
    void PlaceLines();
    std::vector<float> GetBaselines() const;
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
