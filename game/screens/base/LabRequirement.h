#pragma once

#include "engine/core/AsciiString.h"

namespace Tavrel
{
class DefLab;

// What the player's jetpack still lacks to make a laboratory's enemies weaker, as "Good against Registra: Foamer, 16
// upgrades". Empty once the jetpack is good enough.
AsciiString DescribeRequirement(const DefLab& lab);

// The same for narrow places, with what the player already has: "Best with Foamer, 4/16 upgrades"
AsciiString DescribeRequirementBriefly(const DefLab& lab);

// The player's level that unlocks a jetpack, counted from 1; 0 for those he has from the start
int GetXpLevelFor(int jetpack);
}
