/*
 * Runs the factory: the stock that buildings gather, the quests on offer and the factory events.
 * Nothing ticks here; stock and waits are worked out on request from a stored time, Now() and a
 * duration, which is why FixFactoryClocks pulls back stored times that lie ahead. Quests are
 * rolled into own.questSlots and start with AcceptQuest. Factory events are drawn from
 * own.factoryEventBag, which FillFactoryEventBag builds from the unlocked events and a saved
 * state, so it has to run before TryStartFactoryEvent can draw.
 */
#include "engine/core/Random.h"
#include "game/defs/DefFactory.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"

#include <cmath>

namespace Tavrel
{
namespace
{
constexpr int64_t Hour = 3600;
constexpr int64_t FactoryEventPause = 24 * Hour;
constexpr int MaxBuildingLevel = 9;

int64_t ToSeconds(float hours) { return std::llround(double(hours) * Hour); }

const FactoryBuildingMeta::Level* GetBuildingLevel(const DefFactoryBuilding* building, int level)
{
    const FactoryBuildingMeta* row = GetMetaTables()->FindFactoryBuilding(building);
    // Null for a building without a row and for a negative level.
    return row && level >= 0 ? row->GetLevel(level) : nullptr;
}

// Those that something in the content can give.
std::vector<AsciiString> GetAllFactoryEvents()
{
    std::vector<AsciiString> all;
    for (const DefEvent& season : GetDefs<DefEvent>())
        for (const DefEventReward& reward : season.rewards)
            for (const AsciiString& event : reward.factoryEvents)
                if (std::find(all.begin(), all.end(), event) == all.end())
                    all.push_back(event);
    return all;
}
}

bool PlayerProfile::IsFactoryDisabled() { return GetDefs<DefFactoryBuilding>().GetCount() == 0; }

void PlayerProfile::SetFactoryBuildingLevel(const DefFactoryBuilding* building, int level)
{
    if (!building)
        return;
    // Called only for its effect: the building has an entry before SetBuildingLevel gets the list.
    own.buildings.FindOrAdd(building);
    SetBuildingLevel(own.buildings, building, level, Now());
}

bool PlayerProfile::IsFactoryBuildingUnlocked(const DefFactoryBuilding* building) const
{
    const BuildingProgress* entry = own.buildings.Find(building);
    return entry && entry->isUnlocked;
}

void PlayerProfile::SetFactoryBuildingUnlocked(const DefFactoryBuilding* building, bool isUnlocked)
{
    if (building)
        own.buildings.FindOrAdd(building).isUnlocked = isUnlocked;
}

int64_t PlayerProfile::SecondsSinceCollect(const DefFactoryBuilding* building) const
{
    const BuildingProgress* entry = own.buildings.Find(building);
    // A collect time ahead of the clock counts as just collected, so the stock can't become
    // negative.
    return entry ? std::max<int64_t>(Now() - entry->lastCollect, 0) : 0;
}

void PlayerProfile::CollectFactoryBuilding(const DefFactoryBuilding* building)
{
    // Collecting only restarts the clock. The stock is derived from this time, so it has to be
    // read before, and a period that has begun is lost: with one item an hour, collecting after 90
    // minutes gives up 30 of them.
    if (IsFactoryBuildingUnlocked(building))
        SetFactoryBuildingCollectTime(building, Now());
}

void PlayerProfile::SetFactoryBuildingCollectTime(const DefFactoryBuilding* building, int64_t time)
{
    if (BuildingProgress* entry = own.buildings.Find(building))
        entry->lastCollect = time;
}

int PlayerProfile::GetBuildingStock(const DefFactoryBuilding* building) const
{
    const FactoryBuildingMeta::Level* level = GetBuildingLevel(building, GetFactoryBuildingLevel(building));
    if (!level)
        return 0;
    // With 2 hours an item and a capacity of 5, the period is 7200 seconds: 7 hours give 25200 /
    // 7200 = 3 items, and from 10 hours on it stays at 5. A period of 0 means a full stock at once
    // and avoids the division by zero.
    const int64_t period = ToSeconds(level->hours);
    return period > 0 ? int(std::min<int64_t>(SecondsSinceCollect(building) / period, level->capacity))
                      : level->capacity;
}

int64_t PlayerProfile::SecondsUntilBuildingFull(const DefFactoryBuilding* building) const
{
    const FactoryBuildingMeta::Level* level = GetBuildingLevel(building, GetFactoryBuildingLevel(building));
    // For the same building after 7 hours, 7200 * 5 - 25200 leaves 10800 seconds. The result goes
    // below 0 once the building has been full for a while; a locked one gives 0.
    return level && IsFactoryBuildingUnlocked(building)
               ? ToSeconds(level->hours) * level->capacity - SecondsSinceCollect(building)
               : 0;
}

int64_t PlayerProfile::GetBuildingSecondsByName(std::string_view id) const
{
    return SecondsUntilBuildingFull(GetDefs<DefFactoryBuilding>().FindById(id));
}

bool PlayerProfile::HasFactoryNews() const
{
    if (IsFactoryDisabled())
        return false;
    const FactoryQuestSlot* running = GetRunningQuestSlot();
    // Having no running quest is news as well, and that test must come before IsQuestDone, which
    // gets the slot itself.
    if (!own.factoryEvent.IsEmpty() || !running || IsQuestDone(*running))
        return true;
    // An unlocked building is news when its stock has reached the capacity, or when the player has
    // both the XP level and the money for its next level, in the currency which that level asks
    // for.
    const auto hasNews = [this](const BuildingProgress& building)
    {
        const FactoryBuildingMeta::Level* level = GetBuildingLevel(building.record.Get(), building.level);
        if (!level || !building.isUnlocked)
            return false;
        if (GetBuildingStock(building.record.Get()) >= level->capacity)
            return true;
        const FactoryBuildingMeta::Level* next = GetBuildingLevel(building.record.Get(), building.level + 1);
        return building.level < MaxBuildingLevel && GetXpLevel() >= next->xpLevel &&
               GetCurrency(next->isPaidWithHC ? Currency::HC : Currency::Coins) >= next->price;
    };
    return std::any_of(own.buildings.begin(), own.buildings.end(), hasNews);
}

void PlayerProfile::FixFactoryClocks()
{
    if (IsFactoryDisabled() || !IsSectionDiscovered(GameSection::Factory))
        return;
    bool hasChanged = ClampCollectTimes(own.buildings, Now());
    const auto clamp = [&](int64_t& time)
    {
        // The flag has to be set before the time is cut, or the comparison could no longer tell
        // that anything changed. It gathers over all the times, so one save covers them.
        hasChanged |= time > Now();
        time = std::min(time, Now());
    };
    for (FactoryQuestSlot& quest : own.questSlots)
        clamp(quest.acceptTime);
    // Left ahead of the clock, this time would make the pause before the next event longer than 24
    // hours.
    clamp(own.factoryEventTime);
    if (hasChanged)
        RequestSave();
}

const FactoryQuestSlot* PlayerProfile::GetRunningQuestSlot() const
{
    const auto running = std::find_if(own.questSlots.begin(), own.questSlots.end(),
                                      [](const FactoryQuestSlot& quest) { return quest.isRunning; });
    return running == own.questSlots.end() ? nullptr : &*running;
}

void PlayerProfile::EnsureFactoryQuests()
{
    // A single empty slot is enough to roll all of them anew, which also stops a running quest.
    if (std::any_of(own.questSlots.begin(), own.questSlots.end(),
                    [](const FactoryQuestSlot& quest) { return !quest.quest; }))
        RollFactoryQuests();
}

void PlayerProfile::RollFactoryQuests()
{
    std::vector<const DefFactoryQuest*> candidates;
    // Quests now on offer are left out, so a roll brings different ones. If all are on offer
    // already, there are no candidates and the slots keep their quests.
    for (const DefFactoryQuest& quest : GetDefs<DefFactoryQuest>())
        if (std::none_of(own.questSlots.begin(), own.questSlots.end(),
                         [&](const FactoryQuestSlot& offered) { return offered.quest == &quest; }))
            candidates.push_back(&quest);
    for (FactoryQuestSlot& offer : own.questSlots)
    {
        offer.isRunning = false;
        if (candidates.empty())
            continue;
        const size_t chosen = Random::GetGlobal().NextBelow(uint32_t(candidates.size()));
        offer.quest = candidates[chosen];
        // A chosen quest is taken out so that no other slot gets it, but the last one stays: with
        // fewer candidates than slots, the remaining slots repeat it instead of staying empty.
        if (candidates.size() > 1)
            candidates.erase(candidates.begin() + ptrdiff_t(chosen));
    }
    RequestSave();
}

void PlayerProfile::AcceptQuest(int index)
{
    // An index outside the three slots is taken as the nearest one, so 5 means slot 2.
    FactoryQuestSlot& quest = own.questSlots[size_t(std::clamp(index, 0, 2))];
    quest.isRunning = true;
    quest.acceptTime = Now();
    RequestSave();
}

int64_t PlayerProfile::SecondsUntilQuestDone(const FactoryQuestSlot& quest) const
{
    const FactoryQuestMeta* row = GetMetaTables()->FindFactoryQuest(quest.quest.Get());
    // A quest of 4 hours accepted an hour ago has 14400 - 3600 = 10800 seconds left. The result
    // falls below 0 after the end, and a quest without a row lasts 0 hours.
    return quest.acceptTime + (row ? ToSeconds(row->hours) : 0) - Now();
}

void PlayerProfile::StartFactoryEvent(const AsciiString& event)
{
    own.factoryEvent = event;
    own.factoryEventTime = Now();
    facts.isFactoryEventDiscovered = false;
    RequestSave();
}

void PlayerProfile::TryStartFactoryEvent()
{
    if (IsFactoryDisabled() || !IsSectionDiscovered(GameSection::Factory) || !own.factoryEvent.IsEmpty() ||
        SecondsUntilNextFactoryEvent() > 0)
        return;
    // With nothing to draw, no event starts and the pause isn't begun again, so a later call can
    // try once more.
    if (const std::optional<AsciiString> event = own.factoryEventBag.Draw())
    {
        // Saved after the draw and before StartFactoryEvent requests the save, or loading would
        // bring back the bag as it was before this event was drawn.
        own.savedFactoryEventBag = own.factoryEventBag.Save();
        StartFactoryEvent(*event);
    }
}

void PlayerProfile::FinishFactoryEvent()
{
    own.factoryEvent.Clear();
    // While an event runs, this is the time of its start; from here on it is the time of its end,
    // from which the pause is counted.
    own.factoryEventTime = Now();
    ++facts.factoryEventsDone;
    RequestSave();
}

int64_t PlayerProfile::SecondsUntilNextFactoryEvent() const
{
    // Five hours after the end of an event, 68400 seconds are left. The result is also 0 while an
    // event runs, so callers have to check for that separately, as TryStartFactoryEvent does.
    return own.factoryEvent.IsEmpty() ? std::max<int64_t>(own.factoryEventTime + FactoryEventPause - Now(), 0) : 0;
}

bool PlayerProfile::IsFactoryEventUnlocked(const AsciiString& event) const
{
    return std::any_of(own.factoryEvents.begin(), own.factoryEvents.end(),
                       [&](const FactoryEventUnlock& entry) { return entry.event == event && entry.isUnlocked; });
}

void PlayerProfile::SetFactoryEventUnlocked(const AsciiString& event, bool isUnlocked)
{
    std::vector<FactoryEventUnlock>& events = own.factoryEvents;
    const auto known = std::find_if(events.begin(), events.end(),
                                    [&](const FactoryEventUnlock& entry) { return entry.event == event; });
    if (known == events.end())
        events.push_back({event, isUnlocked});
    else
        known->isUnlocked = isUnlocked;
    // The refill resets the bag, so its state is saved first and restored onto the new set of
    // events.
    own.savedFactoryEventBag = own.factoryEventBag.Save();
    FillFactoryEventBag();
}

void PlayerProfile::SetAllFactoryEventsUnlocked(bool areUnlocked)
{
    for (const AsciiString& event : GetAllFactoryEvents())
        SetFactoryEventUnlocked(event, areUnlocked);
}

void PlayerProfile::FillFactoryEventBag()
{
    own.factoryEventBag.Reset();
    for (const FactoryEventUnlock& entry : own.factoryEvents)
        if (entry.isUnlocked)
            own.factoryEventBag.Add(entry.event, entry.event, 1);
    // Comes last, when the unlocked events are in the bag again. Whoever changed the bag must have
    // saved it before this method runs, since an older saved state would undo the change.
    own.factoryEventBag.Restore(own.savedFactoryEventBag);
}
}
