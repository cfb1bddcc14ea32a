#pragma once

#include "engine/core/AsciiString.h"

#include <cstdint>

namespace Tavrel
{
// Where a component is docked in its parent: an edge, a corner or a line.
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
UIDock ParseDock(const AsciiString& name); // case-sensitive; Invalid for an unknown name
const char* DockToText(UIDock dock);

// Flags for the parent's edges to which a component keeps its distance.
namespace AnchorFlags
{
inline constexpr uint32_t None = 0;
inline constexpr uint32_t Left = 1;
inline constexpr uint32_t Right = 2;
inline constexpr uint32_t Top = 4;
inline constexpr uint32_t Bottom = 8;
inline constexpr uint32_t All = 15;

uint32_t Parse(std::string_view text); // "Top, Left"; not case-sensitive
AsciiString ToText(uint32_t flags);    // "None" for 0
}
}
