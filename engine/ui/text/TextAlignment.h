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
    bool isInputField = false; // "TextBox": keeps the end of a long line visible

    // "TopLeft" to "BottomRight", "TextBox", or a part of these; any other word means centred
    static TextAlignment Parse(std::string_view words);
    static TextAlignment ParseParts(std::string_view words); // missing parts are None
    static bool IsKnown(std::string_view words);             // whether the whole text is valid
    bool operator==(const TextAlignment&) const = default;
};
}
