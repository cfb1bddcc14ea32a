#pragma once

#include "game/defs/DefAppCommand.h"

namespace Tavrel
{
// Decides whether a scripted sequence may start now, and records in the profile which points of the story the player
// has reached.
class CommandSequenceStarter
{
public:
    static bool TryStart(const DefSeqTrigger& trigger); // false while another one is running
    static void RecordCheckpoint(const DefSeqTrigger& trigger);

private:
    static bool CheckCondition(const DefSeqTrigger::Condition& condition);
};
}
