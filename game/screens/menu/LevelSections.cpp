#include "game/screens/menu/LevelSections.h"

#include "game/defs/MetaTables.h"

namespace Tavrel
{
int GetOpeningLevel(GameSection section)
{
    for (const LevelSection& opened : LevelSections)
        if (opened.section == section)
            return opened.level;
    const XpLevelMeta* level = GetMetaTables()->FindXpLevelWithReward(RewardType::Section, NameOf(section), 0);
    return level ? level->level + 1 : 0;
}
}
