#pragma once

#include "engine/core/AsciiString.h"

#include <optional>

namespace Tavrel
{
// What went wrong with the player's saved games. The menu tells him before he plays on.
struct SaveTrouble
{
    enum class Kind
    {
        GoesOn,     // damaged; the game goes on from its last start
        BeginsAnew, // damaged beyond that
        Newer,      // of a later version of the game
        NotSaved    // nothing can be written
    };

    Kind kind;
    AsciiString place; // the folder, and below it the kept file if there is one
};

// From any thread. The same trouble is told once while the program runs.
void ReportSaveTrouble(SaveTrouble::Kind kind, const AsciiString& file = {});
std::optional<SaveTrouble> TakeSaveTrouble();
void ForgetSaveTroubles(); // of the games before
}
