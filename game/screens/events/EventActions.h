#pragma once

#include "game/defs/DefEvent.h"

namespace Tavrel
{
// Gives one of an event's rewards, and shows it. A reward with nothing in it gives some coins.
void GrantEventReward(const DefEvent& event, size_t reward);

void OpenCurrentEvent(); // or tells that there is none

// What the player gets with it, as a row of the screens shows it: the greatest of the amounts, or empty
AsciiString DescribeAmount(const DefEventReward& reward);
}
