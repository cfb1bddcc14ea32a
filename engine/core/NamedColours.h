#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Colour.h"

#include <optional>
#include <span>

namespace Tavrel
{
struct NamedColour
{
    std::string_view name;
    uint32_t rgb;

    constexpr Colour GetColour() const { return {0xFF000000 | rgb}; }
};

// The 140 colour names of CSS, in alphabetical order. Case doesn't matter.
std::span<const NamedColour> GetNamedColours();
// Vector images have seven more, with "grey" for "gray".
std::optional<Colour> FindNamedColour(std::string_view name, bool withGrey = false);
Colour ColourFromNamedIndex(size_t index); // white for an unknown index
}
