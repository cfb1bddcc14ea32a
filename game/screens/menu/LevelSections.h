#pragma once

#include "game/profile/parts/GameSections.h"

namespace Tavrel
{
// Parts of the game that open as soon as the player reaches a level
struct LevelSection
{
    GameSection section;
    int level;
    const char* name; // key of a text
};
inline constexpr LevelSection LevelSections[] = {{GameSection::Missions, 2, "SCREEN_TITLE_MISSIONS"},
                                                 {GameSection::Powerups, 2, "SCREEN_TITLE_POWERUPS"},
                                                 {GameSection::Garage, 3, "SCREEN_TITLE_GARAGE"}};

int GetOpeningLevel(GameSection section); // also of those that a level's reward opens; players count levels from 1
}
