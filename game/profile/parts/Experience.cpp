/*
 * Works out the level and its progress from the wallet's experience on each call, so there is no
 * second copy to keep in step.
 */
#include "game/profile/parts/Experience.h"

#include "game/defs/MetaTables.h"

namespace Tavrel
{
int Experience::Get(bool excludesUnshown) const
{
    return wallet->Get(Currency::XP) - (excludesUnshown ? int(wallet->GetUnshown(Currency::XP)) : 0);
}

int Experience::GetLevel(bool excludesUnshown) const { return GetMetaTables()->GetXpLevel(Get(excludesUnshown)); }

int Experience::GetForNextLevel(bool excludesUnshown) const
{
    const int level = GetLevel(excludesUnshown);
    return level < int(GetMetaTables()->xpLevels.size()) ? GetThreshold(level) : 0;
}

float Experience::GetLevelProgress(bool excludesUnshown) const
{
    const int level = GetLevel(excludesUnshown);
    const int from = GetThreshold(level - 1);
    const int to = GetThreshold(level);
    const int xp = Get(excludesUnshown);
    // With thresholds of 100 and 300, 150 experience gives 25 percent. Equal thresholds would
    // divide by zero, so they count as a full bar.
    return xp > to || from == to ? 100 : 100 * float(xp - from) / float(to - from);
}

int Experience::GetThreshold(int level)
{
    // Below level 0 the threshold is 0, which is where the bar of level 0 starts.
    const XpLevelMeta* row = level < 0 ? nullptr : NearestOf(GetMetaTables()->xpLevels, level);
    return row ? row->xp : 0;
}

int Experience::GetMax() { return GetThreshold(INT32_MAX); }
}
