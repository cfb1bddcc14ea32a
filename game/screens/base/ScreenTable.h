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

// What the game knows of a screen besides its class. A new screen needs a row with the first two.
struct ScreenRow
{
    ScreenId id;
    ScreenKind kind;

    // The bar on top, while the screen is open
    const char* title = "";        // a key of the texts; without one the last title stays
    std::optional<uint32_t> bar{}; // its parts, see MainBarScreen.h; without them popups change nothing
    const char* tips = "";         // the group of popup_tips that its button for help shows
    uint32_t barKeeps = 0;         // parts that stay as they were

    bool isRemembered = true; // the way back leads to it, and links from outside may
    bool isSudden = false;    // is there at once, where others slide into place
};

std::span<const ScreenRow> GetScreenTable();
const ScreenRow* FindScreenRow(ScreenId id); // null for an id without one
ScreenId FindScreenId(const AsciiString& layoutName);
ScreenKind GetScreenKind(ScreenId id);
}
