#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Colour.h"
#include "engine/core/SmartPtr.h"
#include "engine/ui/text/Font.h"

#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Tavrel
{
// What a markup tag changes for its characters.
struct MarkupStyle
{
    int ApplyToSize(int size) const;

    std::optional<Colour> colour;
    SmartPtr<Font> font;  // null: the text's font
    AsciiString fontName; // font of a named style, until it is loaded
    std::optional<int> size;
    int sizePercent = 0; // added to the size
};

enum class MarkupMode
{
    None,
    Colourise,     // tags can use the project's styles
    StripTagsOnly, // tags can't use the project's styles
};
MarkupMode ParseMarkupMode(const AsciiString& word);

// The style of each character of a text.
class MarkupStyleMap
{
public:
    const MarkupStyle& At(size_t character) const
    {
        return styles[character < styleOf.size() ? styleOf[character] : 0];
    }
    size_t GetStyleIndex(size_t character) const { return character < styleOf.size() ? styleOf[character] : 0; }
    const std::vector<MarkupStyle>& GetStyles() const { return styles; } // the first one changes nothing
    bool IsEmpty() const { return styleOf.empty(); }

    // Removes the tags and returns the plain text. "<255,0,0>" sets the colour; "<b>", "<i>" and "<u>" use the font
    // file with that ending; "<+20>" increases the size by 20%, "<24>" sets it; "<name.ttf>" changes the font; "</>"
    // closes the last tag.
    std::u32string Parse(std::u32string_view text, MarkupMode mode, const Font* font);

    void Rearrange(std::span<const int> sources, size_t from, size_t to); // where each of these characters comes from

private:
    MarkupStyle ParseTag(const std::string& tag, const MarkupStyle& outer, MarkupMode mode, const Font& font);
    const MarkupStyle& ParseStyleTag(const AsciiString& tag, const Font& font);

    std::vector<MarkupStyle> styles{1};
    std::vector<uint16_t> styleOf; // style index for each character; may be shorter than the text
    std::map<AsciiString, MarkupStyle> parsedTags;
};
}
