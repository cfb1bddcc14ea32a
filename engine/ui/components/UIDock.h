#pragma once

#include "engine/core/AsciiString.h"

#include <cstdint>

namespace Tavrel
{
// The edge, corner or line of its parent at which a component stays.
enum class UIDock : int
{
    Invalid = -1,
    None,
    Top,
    Left,
    Right,
    Bottom,
    TopLeft,
    TopRight,
    BottomLeft,
    BottomRight,
    Fill,
    FillKeepAspect,
    DistributeH,
    DistributeHReverse,
    DistributeV,
    DistributeVReverse
};
UIDock ParseDock(const AsciiString& name); // case counts; Invalid for any other text
const char* DockToText(UIDock dock);

// Edges of the parent to which a component keeps its distance; bits that are combined.
namespace AnchorFlags
{
inline constexpr uint32_t None = 0;
inline constexpr uint32_t Left = 1;
inline constexpr uint32_t Right = 2;
inline constexpr uint32_t Top = 4;
inline constexpr uint32_t Bottom = 8;
inline constexpr uint32_t All = 15;

uint32_t Parse(std::string_view text); // "Top, Left"; case doesn't count
AsciiString ToText(uint32_t flags);    // "None" for none
}
}
