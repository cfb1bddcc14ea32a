#pragma once

#include "game/defs/DefEvent.h"

namespace Tavrel
{
// Gives and shows one of an event's rewards. If it's empty, the player gets some coins instead.
void GrantEventReward(const DefEvent& event, size_t reward);

void OpenCurrentEvent(); // shows a message if there is none

// The largest amount in the reward, as lists show it; empty if there is none
AsciiString DescribeAmount(const DefEventReward& reward);
}
