/*
 * Tracks the factory's buildings and derives their stock, upgrades and news from saved times and
 * the content's tables. Stock is not stored: it follows from the seconds since the last
 * collection, so collecting just moves that time to now. Quests and events are parts of their own,
 * which are saved, repaired and reset along with the buildings. The setters for buildings request
 * no save, while FixClocks does so when it changed something.
 */
#include "game/profile/parts/Factory.h"

#include "engine/core/Duration.h"
#include "game/defs/MetaTables.h"

namespace Tavrel
{
namespace
{
// Null when the building has no row or the level is negative, as it is for a building that isn't
// owned. Callers rely on this and don't check ownership themselves.
const FactoryBuildingMeta::Level* GetLevelMeta(const DefFactoryBuilding* building, int level)
{
    const FactoryBuildingMeta* row = GetMetaTables()->FindFactoryBuilding(building);
    return row && level >= 0 ? row->GetLevel(level) : nullptr;
}
}

void BuildingProgress::ListFields(ProfileFields<BuildingProgress>& fields)
{
    fields.Add("factory_building_", &BuildingProgress::record, Merge::Local);
    fields.Add("upgrade", &BuildingProgress::level, Merge::Larger);
    isUnlocked &= !fields.IsReading(); // when the file doesn't say so, it is locked
    fields.Add("unlocked", &BuildingProgress::isUnlocked, Merge::Larger);
    fields.Add("discovered", &BuildingProgress::isDiscovered, Merge::Larger);
    fields.Add("last_collect_time", &BuildingProgress::lastCollect, Merge::Larger);
}

// The quests and events are declared before the neighbours and so are constructed first. They take
// the parameters, not the members, which aren't set yet at that point.
Factory::Factory(ProfileContext& profile, const Wallet& wallet, const Experience& experience,
                 const GameSections& sections)
    : quests(profile), events(profile, sections), profile(profile), wallet(wallet), experience(experience),
      sections(sections)
{
}

void Factory::ListFields(ProfileFields<Factory>& fields)
{
    fields.Object("factory_buildings_upgrades", [](ProfileFields<Factory>& upgrades)
                  { upgrades.Add("factory_buildings", &Factory::buildings, Merge::ByPrestige(Merge::Joined)); });
    fields.AddPart(&Factory::quests);
    fields.AddPart(&Factory::events);
}

bool Factory::IsDisabled() { return GetDefs<DefFactoryBuilding>().GetCount() == 0; }

void Factory::SetLevel(const DefFactoryBuilding* building, int level)
{
    if (!building)
        return;
    BuildingProgress& entry = buildings.FindOrAdd(building);
    // The clock starts only when an unlocked building becomes owned. A later upgrade leaves it
    // running, so what was produced since the last collection isn't lost. The check has to come
    // before the level is overwritten, as it needs the old one.
    if (entry.isUnlocked && !entry.IsOwned() && level >= 0)
        entry.lastCollect = profile->SteadyNow();
    entry.level = level;
}

BuildingUpgrade Factory::GetUpgrade(const DefFactoryBuilding* building) const
{
    const int level = GetLevel(building);
    BuildingUpgrade upgrade{.meta = GetMetaTables()->FindFactoryBuilding(building), .level = level};
    upgrade.now = GetLevelMeta(building, level);
    // Without a current level there is no next one either. Both flags below then stay false, and
    // so does CanBuy.
    upgrade.next = upgrade.now && level < MaxUpgradeLevel ? GetLevelMeta(building, level + 1) : nullptr;
    if (const FactoryBuildingMeta::Level* next = upgrade.next)
    {
        upgrade.hasLevel = experience->GetLevel() >= next->xpLevel;
        upgrade.hasMoney = wallet->Get(next->isPaidWithHC ? Currency::HC : Currency::Coins) >= next->price;
    }
    return upgrade;
}

bool Factory::IsUnlocked(const DefFactoryBuilding* building) const
{
    const BuildingProgress* entry = buildings.Find(building);
    return entry && entry->isUnlocked;
}

void Factory::SetUnlocked(const DefFactoryBuilding* building, bool isUnlocked)
{
    // Adds an entry when the building has none yet, unlike SetCollectTime, which ignores an
    // unknown building.
    if (building)
        buildings.FindOrAdd(building).isUnlocked = isUnlocked;
}

void Factory::Collect(const DefFactoryBuilding* building)
{
    if (IsUnlocked(building))
        SetCollectTime(building, profile->SteadyNow());
}

void Factory::SetCollectTime(const DefFactoryBuilding* building, int64_t time)
{
    if (BuildingProgress* entry = buildings.Find(building))
        entry->lastCollect = time;
}

int64_t Factory::SecondsSinceCollect(const DefFactoryBuilding* building) const
{
    const BuildingProgress* entry = buildings.Find(building);
    // A collection time ahead of the clock would give a negative number and with it a negative
    // stock, hence the lower bound.
    return entry ? std::max<int64_t>(profile->SteadyNow() - entry->lastCollect, 0) : 0;
}

int Factory::GetStock(const DefFactoryBuilding* building) const
{
    const FactoryBuildingMeta::Level* level = GetLevelMeta(building, GetLevel(building));
    if (!level)
        return 0;
    const int64_t period = HoursToSeconds(level->hours);
    // With 2 hours per unit and a capacity of 5, 7 hours give 3 units and 12 hours give 5. A
    // building without a period is always full, which also keeps the division from zero.
    return period > 0 ? int(std::min<int64_t>(SecondsSinceCollect(building) / period, level->capacity))
                      : level->capacity;
}

int64_t Factory::SecondsUntilFull(const DefFactoryBuilding* building) const
{
    const FactoryBuildingMeta::Level* level = GetLevelMeta(building, GetLevel(building));
    // Not clamped, so it turns negative once the building is full: with 2 hours per unit and a
    // capacity of 5, it is -2 hours after 12 hours. Stock is counted from the same two values.
    return level && IsUnlocked(building)
               ? HoursToSeconds(level->hours) * level->capacity - SecondsSinceCollect(building)
               : 0;
}

int64_t Factory::SecondsUntilFullByName(std::string_view id) const
{
    return SecondsUntilFull(GetDefs<DefFactoryBuilding>().FindById(id));
}

bool Factory::HasNews() const
{
    if (IsDisabled())
        return false;
    const FactoryQuestSlot* quest = quests.GetRunning();
    // Having no quest running is news too, since the player could accept one.
    return !events.GetCurrent().IsEmpty() || !quest || quests.IsDone(*quest) ||
           std::any_of(buildings.begin(), buildings.end(),
                       [this](const BuildingProgress& building) { return HasNews(building); });
}

bool Factory::HasNews(const BuildingProgress& building) const // it is full, or can be upgraded
{
    const BuildingUpgrade upgrade = GetUpgrade(building.record.Get());
    // The current level is tested first because its capacity is read next. GetStock never exceeds
    // that capacity, so reaching it means full.
    return upgrade.now && building.isUnlocked &&
           (GetStock(building.record.Get()) >= upgrade.now->capacity || upgrade.CanBuy());
}

void Factory::FixClocks()
{
    if (IsDisabled() || !sections->IsDiscovered(GameSection::Factory))
        return;
    bool hasChanged = quests.FixClocks();
    // Uses |= and not ||, which would skip the remaining clocks after the first change.
    hasChanged |= events.FixClocks();
    for (BuildingProgress& building : buildings)
        hasChanged |= profile->ForgetSteadyFuture(building.lastCollect);
    if (hasChanged)
        profile->RequestSave();
}

void Factory::BeginPrestige()
{
    buildings.Clear();
    quests.BeginPrestige();
    events.BeginPrestige();
}
}
