#pragma once

#include "game/defs/DefDatabase.h"
#include "game/defs/MetaTables.h"

namespace Tavrel
{
// The game's records and tables.
class GameContent
{
public:
    GameContent(); // logs faults and continues with the rest

    // False when a record or a whole file is lost. Saved games would lose what they name there.
    bool IsWhole() const { return isWhole; }

private:
    DefDatabase records;
    MetaTables tables;
    bool isWhole = true;
};
}
