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

// The 140 colour names of web pages, in the order of the alphabet. Case doesn't matter.
std::span<const NamedColour> GetNamedColours();
// Vector images know seven more, grey for gray.
std::optional<Colour> FindNamedColour(std::string_view name, bool withGrey = false);
Colour ColourFromNamedIndex(size_t index); // white when there is none
}
