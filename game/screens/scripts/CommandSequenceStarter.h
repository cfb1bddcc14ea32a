#pragma once

#include "game/defs/DefAppCommand.h"

namespace Tavrel
{
// Decides whether a scripted sequence may start now, and keeps in the profile which points of the story the player has
// passed.
class CommandSequenceStarter
{
public:
    static bool TryStart(const DefSeqTrigger& trigger); // not while another one runs
    static void RecordCheckpoint(const DefSeqTrigger& trigger);

private:
    static bool CheckCondition(const DefSeqTrigger::Condition& condition);
};
}
