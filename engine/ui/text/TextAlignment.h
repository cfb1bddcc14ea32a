#pragma once

#include <string_view>

namespace Tavrel
{
enum class HorizontalAlignment
{
    None, // left
    Left,
    Right,
    Centre
};

enum class VerticalAlignment
{
    None, // top
    Top,
    Bottom,
    Centre
};

struct TextAlignment
{
    HorizontalAlignment horizontal = HorizontalAlignment::Centre;
    VerticalAlignment vertical = VerticalAlignment::Centre;
    bool isInputField = false; // "TextBox": the end of a long line stays in sight

    // "TopLeft" to "BottomRight", "TextBox", or a part of these; centred for any other word
    static TextAlignment Parse(std::string_view words);
    static TextAlignment ParseParts(std::string_view words); // what isn't said is None
    static bool IsKnown(std::string_view words);             // whether it is one of these to its end
    bool operator==(const TextAlignment&) const = default;
};
}
