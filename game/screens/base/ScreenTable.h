#pragma once

#include "game/screens/base/ScreenId.h"

#include <optional>
#include <span>

namespace Tavrel
{
enum class ScreenKind
{
    Canvas, // fills the display; one at a time
    Bar,    // stays over the canvases
    Popup
};

// Everything about a screen that isn't in its class. A new screen needs at least the first two.
struct ScreenRow
{
    ScreenId id;
    ScreenKind kind;

    // What the bar on top shows while the screen is open
    const char* title = "";        // a key; if empty, the last title stays
    std::optional<uint32_t> bar{}; // parts, see MainBarScreen.h; by default, popups don't change them
    const char* tips = "";         // what the help button shows: a group of popup_tips

    bool isRemembered = true; // the way back and links can lead to it
    bool isSudden = false;    // appears at once instead of sliding in
};

std::span<const ScreenRow> GetScreenTable();
const ScreenRow* FindScreenRow(ScreenId id); // null if it has none
ScreenId FindScreenId(const AsciiString& layoutName);
ScreenKind GetScreenKind(ScreenId id);
}
