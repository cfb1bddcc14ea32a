#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Singleton.h"

#include <deque>
#include <mutex>
#include <optional>
#include <set>

namespace Tavrel
{
// A problem with the player's saved games. The menu shows it before the player goes on.
struct SaveTrouble
{
    enum class Kind
    {
        GoesOn,     // damaged; the backup is used
        BeginsAnew, // damaged, and no backup
        Newer,      // from a later version of the game
        NotSaved    // nothing can be written
    };

    Kind kind;
    AsciiString place; // the folder, then the kept file if there is one
};

// Problems that the player hasn't seen yet. Each is shown once.
class SaveTroubles : public OptionalSingleton<SaveTroubles>
{
public:
    void Report(SaveTrouble::Kind kind, const AsciiString& file); // from any thread
    void EndNotSaved();                                           // from any thread: the game could be written again
    std::optional<SaveTrouble> Take();
    std::optional<SaveTrouble> GetNotSaved(); // as long as the last changes aren't written

private:
    std::mutex mutex;
    std::deque<SaveTrouble> waiting;
    std::set<std::pair<SaveTrouble::Kind, AsciiString>> known;
    std::optional<SaveTrouble> notSaved;
};

void ReportSaveTrouble(SaveTrouble::Kind kind, const AsciiString& file = {}); // from any thread
std::optional<SaveTrouble> TakeSaveTrouble();
}
