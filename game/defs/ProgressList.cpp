/*
 * Connects the progress on power-ups, wow moments, badges and buildings with its JSON fields, and
 * changes parts of it under a few rules. Each Bind serves both reading and writing, so a changed
 * key no longer fits older saves. The functions below work on whole lists of entries.
 */
#include "game/defs/ProgressList.h"

namespace Tavrel
{
void PowerupProgress::Bind(JsonSerializer& json)
{
    json.Field("powerup_", record);
    json.Field("upgrade", level);
    json.Field("cards", cards);
    json.Field("discovered", isDiscovered);
}

void WowMomentProgress::Bind(JsonSerializer& json)
{
    json.Field("wow_moment_", record);
    json.Field("upgrade", level);
    json.Field("discovered", isDiscovered);
    json.Field("used_times", uses);
}

void BadgeProgress::Bind(JsonSerializer& json)
{
    json.Field("badge_", record);
    json.Field("upgrade", level);
    json.Field("discovered", isDiscovered);
    json.Field("tried", isTried);
}

void BuildingProgress::Bind(JsonSerializer& json)
{
    json.Field("factory_building_", record);
    json.Field("upgrade", level);
    isUnlocked &= !json.IsReading(); // a saved one that doesn't say so is locked
    json.Field("unlocked", isUnlocked);
    json.Field("discovered", isDiscovered);
    json.Field("last_collect_time", lastCollect);
}

void AddCards(ProgressList<PowerupProgress>& powerups, const DefPowerup* powerup, int count)
{
    // Taking cards from a power-up without an entry must not create one.
    if (count < 0 && !powerups.Find(powerup))
        return;
    PowerupProgress& entry = powerups.FindOrAdd(powerup);
    // The count stops at 0: 3 cards and a change of -5 leave 0.
    entry.cards = std::max(entry.cards + count, 0);
}

void SetBuildingLevel(ProgressList<BuildingProgress>& buildings, const DefFactoryBuilding* building, int level,
                      int64_t now)
{
    BuildingProgress* entry = buildings.Find(building);
    // Collecting starts to count when an unlocked building becomes owned. This is checked before
    // SetLevel, which changes the level.
    if (entry && entry->isUnlocked && !entry->IsOwned() && level >= 0)
        entry->lastCollect = now;
    buildings.SetLevel(building, level);
}

bool ClampCollectTimes(ProgressList<BuildingProgress>& buildings, int64_t now)
{
    bool hasChanged = false;
    for (BuildingProgress& entry : buildings)
    {
        // Noted before the time is cut, since afterwards no entry is later than now.
        hasChanged |= entry.lastCollect > now;
        entry.lastCollect = std::min(entry.lastCollect, now);
    }
    return hasChanged;
}
}
