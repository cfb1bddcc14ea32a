#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Colour.h"
#include "engine/core/SmartPtr.h"
#include "engine/ui/text/Font.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Tavrel
{
// What markup changes for the characters in a tag.
struct MarkupStyle
{
    int ApplyToSize(int size) const;

    std::optional<Colour> colour;
    SmartPtr<Font> font;  // none: the text's
    AsciiString fontName; // of a named style, until the font is loaded
    std::optional<int> size;
    int sizePercent = 0; // added to the size
};

enum class MarkupMode
{
    None,
    Colourise,     // tags may also name the project's styles
    StripTagsOnly, // they may not
};
MarkupMode ParseMarkupMode(const AsciiString& word);

// The styles of a text's characters, by their indices.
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

    // Takes the tags out of the text, and returns it. "<255,0,0>" colours, "<b>", "<i>" and "<u>" take the font's file
    // with that ending, "<+20>" adds a fifth to the size, "<24>" sets it, "<name.ttf>" takes another font and "</>"
    // ends the last tag.
    std::u32string Parse(std::u32string_view text, MarkupMode mode, const Font* font);

private:
    MarkupStyle ParseTag(const std::string& tag, const MarkupStyle& outer, MarkupMode mode, const Font& font);
    const MarkupStyle& ParseStyleTag(const AsciiString& tag, const Font& font);

    std::vector<MarkupStyle> styles{1};
    std::vector<uint16_t> styleOf; // by character; as far as there are any
    std::map<AsciiString, MarkupStyle> parsedTags;
};
}
