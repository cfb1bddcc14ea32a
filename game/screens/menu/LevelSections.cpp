/*
 * Finds the level that opens something, first in the fixed list and then among the rewards of the
 * experience levels.
 */
#include "game/screens/menu/LevelSections.h"

#include "game/defs/MetaTables.h"

namespace Tavrel
{
int GetOpeningLevel(GameSection section)
{
    for (const LevelSection& opened : LevelSections)
        if (opened.section == section)
            return opened.level;
    return GetOpeningLevel(RewardType::Section, NameOf(section));
}

int GetOpeningLevel(RewardType type, std::string_view id)
{
    const XpLevelMeta* level = GetMetaTables()->FindXpLevelWithReward(type, id, 0);
    // A reward at the table's level 4 gives 5.
    return level ? level->level + 1 : 0;
}
}
