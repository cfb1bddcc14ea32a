#pragma once

#include "game/defs/DefEvent.h"

namespace Tavrel
{
class Element;

// Gives some of an event's rewards and shows them together, without what the player already has. He gets coins for
// those of which nothing is left.
void GrantEventRewards(const DefEvent& event, const std::vector<size_t>& rewards);

// Gives what the player hasn't claimed before the event ended. False if there is nothing.
bool GiveForgottenEventRewards();

void OpenCurrentEvent(); // says why if there is none

// The largest amount in the reward, as lists show it; empty if there is none
AsciiString DescribeAmount(const DefEventReward& reward);

void ShowEventMission(const Element& row, const DefEvent& event, int index); // its text, progress and state
}
