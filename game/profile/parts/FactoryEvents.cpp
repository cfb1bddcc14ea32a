/*
 * Runs one factory event at a time, drawn from a bag of the unlocked ones. The stored time has two
 * meanings: the start of the current event or, while there is none, the end of the last one, from
 * which TryStart waits a day. The bag mirrors the list of unlocks, so a change to that list has to
 * be followed by a refill, and savedBag carries the bag's state across it.
 */
#include "game/profile/parts/FactoryEvents.h"

#include "engine/core/Duration.h"
#include "game/defs/DefEvent.h"
#include "game/profile/parts/Factory.h"

namespace Tavrel
{
namespace
{

// All that some season's reward unlocks
std::vector<AsciiString> GetAllEvents()
{
    // Several rewards can name the same event, so each is added once, in the order of the content.
    std::vector<AsciiString> all;
    for (const DefEvent& season : GetDefs<DefEvent>())
        for (const DefEventReward& reward : season.rewards)
            for (const AsciiString& event : reward.factoryEvents)
                if (std::find(all.begin(), all.end(), event) == all.end())
                    all.push_back(event);
    return all;
}
}

void FactoryEvents::Unlock::ListFields(ProfileFields<Unlock>& fields)
{
    fields.Add("factory_event", &Unlock::event, Merge::Local);
    fields.Add("unlocked", &Unlock::isUnlocked, Merge::Larger);
}

void FactoryEvents::ListFields(ProfileFields<FactoryEvents>& fields)
{
    // These three describe one event and come from the same copy in a merge. Mixed, they could
    // pair an event with the start time of another.
    fields.Object("factory_events",
                  [](ProfileFields<FactoryEvents>& events)
                  {
                      events.Add("current_factory_event", &FactoryEvents::current, Merge::OfLeader);
                      events.Add("factory_event_time", &FactoryEvents::time, Merge::OfLeader);
                      events.Add("factory_event_discovery", &FactoryEvents::isDiscovered, Merge::OfLeader);
                  });
    fields.Add("factory_events_random_bag", &FactoryEvents::savedBag, Merge::Local);
    fields.Add("factory_events_unlocked", &FactoryEvents::unlocks, Merge::UnitedBy(&Unlock::event));
    fields.Add("factory_events_done", &FactoryEvents::timesDone, Merge::Larger);
    // Has to follow the fields above, as the bag is built from the unlocks and the saved state.
    // Writing changes neither, so the bag can stay.
    if (!fields.IsWriting())
        FillBag();
}

void FactoryEvents::Start(const AsciiString& event)
{
    current = event;
    time = profile->SteadyNow();
    isDiscovered = false;
    profile->RequestSave();
}

void FactoryEvents::TryStart()
{
    if (Factory::IsDisabled() || !sections->IsDiscovered(GameSection::Factory) || !current.IsEmpty() ||
        SecondsUntilNext() > 0)
        return;
    // With nothing to draw, the time stays as it is and the next call tries again.
    if (const std::optional<AsciiString> event = bag.Draw())
    {
        // Start requests the save, so the bag's state after the draw has to be stored before it.
        savedBag = bag.Save();
        Start(*event);
    }
}

void FactoryEvents::Finish()
{
    current.Clear();
    time = profile->SteadyNow();
    ++timesDone;
    profile->RequestSave();
}

int64_t FactoryEvents::SecondsUntilNext() const
{
    // An event that ended 20 hours ago leaves 4 hours. The result is also 0 while an event is
    // running, which is why TryStart checks for a current one separately.
    return current.IsEmpty() ? std::max<int64_t>(time + SecondsPerDay - profile->SteadyNow(), 0) : 0;
}

bool FactoryEvents::IsUnlocked(const AsciiString& event) const
{
    return std::any_of(unlocks.begin(), unlocks.end(),
                       [&](const Unlock& entry) { return entry.event == event && entry.isUnlocked; });
}

void FactoryEvents::SetUnlocked(const AsciiString& event, bool isUnlocked)
{
    const auto known =
        std::find_if(unlocks.begin(), unlocks.end(), [&](const Unlock& entry) { return entry.event == event; });
    if (known == unlocks.end())
        unlocks.push_back({event, isUnlocked});
    else
        known->isUnlocked = isUnlocked;
    // FillBag resets the bag and restores it from savedBag, so the present state has to be stored
    // first or earlier draws would be forgotten.
    savedBag = bag.Save();
    FillBag();
}

void FactoryEvents::SetAllUnlocked(bool areUnlocked)
{
    for (const AsciiString& event : GetAllEvents())
        SetUnlocked(event, areUnlocked);
}

void FactoryEvents::FillBag()
{
    bag.Reset();
    for (const Unlock& entry : unlocks)
        if (entry.isUnlocked)
            bag.Add(entry.event, entry.event, 1);
    bag.Restore(savedBag);
}

void FactoryEvents::BeginPrestige()
{
    current.Clear();
    // Puts the end of the rest far in the past, so an event can start right away. The unlocks and
    // the count of finished events are kept.
    time = 0;
    FillBag();
}
}
