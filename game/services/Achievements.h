#pragma once

#include "game/defs/DefAchievement.h"

namespace Tavrel
{
// How much of what an achievement asks for the player has done.
int GetAchievementProgress(const DefAchievement& achievement);

// Gives the player the trophies of all achievements that he has earned since, and reports them. Saves when there are
// any.
void CheckTrophies();
}
