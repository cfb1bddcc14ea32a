#pragma once

#include "game/defs/DefEvent.h"

namespace Tavrel
{
// Gives and shows one of an event's rewards, without what the player already has. If nothing is left, he gets coins.
void GrantEventReward(const DefEvent& event, size_t reward);

// Gives what the player hasn't claimed before the event ended. False if there is nothing.
bool GiveForgottenEventRewards();

void OpenCurrentEvent(); // says why if there is none

// The largest amount in the reward, as lists show it; empty if there is none
AsciiString DescribeAmount(const DefEventReward& reward);
}
