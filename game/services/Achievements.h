#pragma once

#include "game/defs/DefAchievement.h"

namespace Tavrel
{
// The player's progress, in the unit of the achievement's amount
int GetAchievementProgress(const DefAchievement& achievement);

// Unlocks the trophies that the player has earned since the last call, and reports them to the game service.
void CheckTrophies();
}
