#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Singleton.h"

#include <deque>
#include <mutex>
#include <optional>
#include <set>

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

// Those that the player hasn't been told of yet. Each is told once.
class SaveTroubles : public OptionalSingleton<SaveTroubles>
{
public:
    void Report(SaveTrouble::Kind kind, const AsciiString& file); // from any thread
    std::optional<SaveTrouble> Take();

private:
    std::mutex mutex;
    std::deque<SaveTrouble> waiting;
    std::set<std::pair<SaveTrouble::Kind, AsciiString>> known;
};

void ReportSaveTrouble(SaveTrouble::Kind kind, const AsciiString& file = {}); // from any thread
std::optional<SaveTrouble> TakeSaveTrouble();
}
