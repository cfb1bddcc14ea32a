#pragma once

#include "game/defs/Reward.h"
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

// Players count levels from 1. 0 if none opens it
int GetOpeningLevel(GameSection section);
int GetOpeningLevel(RewardType type, std::string_view id); // of a level's reward, such as a ride
}
