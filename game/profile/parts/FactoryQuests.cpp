/*
 * Offers three factory quests drawn at random and times the one that was accepted. A slot saves
 * when its quest was accepted, and the time left follows from the hours in the content's table.
 * Ensure rolls only when a slot is empty, but a roll goes over all the slots and stops a running
 * quest.
 */
#include "game/profile/parts/FactoryQuests.h"

#include "engine/core/Random.h"
#include "game/defs/MetaTables.h"

namespace Tavrel
{
void FactoryQuestSlot::Bind(JsonSerializer& json)
{
    json.Field("factory_quest", quest);
    json.Field("running", isRunning);
    json.Field("time_accept", acceptTime);
}

void FactoryQuests::ListFields(ProfileFields<FactoryQuests>& fields)
{
    fields.Add("factory_quest_slots", &FactoryQuests::slots, Merge::OfLeader);
    fields.Add("factory_quests_done", &FactoryQuests::timesDone, Merge::Larger);
}

const FactoryQuestSlot* FactoryQuests::GetRunning() const
{
    const auto running =
        std::find_if(slots.begin(), slots.end(), [](const FactoryQuestSlot& slot) { return slot.isRunning; });
    return running == slots.end() ? nullptr : &*running;
}

AsciiString FactoryQuests::GetRunningId() const
{
    const FactoryQuestSlot* running = GetRunning();
    return running && running->quest ? running->quest->GetId() : AsciiString();
}

void FactoryQuests::Ensure()
{
    if (std::any_of(slots.begin(), slots.end(), [](const FactoryQuestSlot& slot) { return !slot.quest; }))
        Roll();
}

void FactoryQuests::Roll()
{
    std::vector<const DefFactoryQuest*> candidates;
    // Quests on offer now are left out, so a roll brings new ones as long as the content has
    // others.
    for (const DefFactoryQuest& quest : GetDefs<DefFactoryQuest>())
        if (std::none_of(slots.begin(), slots.end(),
                         [&](const FactoryQuestSlot& offered) { return offered.quest == &quest; }))
            candidates.push_back(&quest);
    for (FactoryQuestSlot& offer : slots)
    {
        offer.isRunning = false;
        // With no candidates the slot keeps its quest, though no longer running.
        if (candidates.empty())
            continue;
        const size_t chosen = Random::GetGlobal().NextBelow(uint32_t(candidates.size()));
        offer.quest = candidates[chosen];
        // The last candidate stays in the list so that no slot goes without. With five quests and
        // three of them on offer, two candidates are left: the first slot takes one, and the other
        // two share the second.
        if (candidates.size() > 1)
            candidates.erase(candidates.begin() + ptrdiff_t(chosen));
    }
    profile->RequestSave();
}

void FactoryQuests::Accept(int index)
{
    // An index out of range picks the nearest slot, as in GetSlot.
    FactoryQuestSlot& quest = slots[size_t(std::clamp(index, 0, 2))];
    quest.isRunning = true;
    quest.acceptTime = profile->SteadyNow();
    profile->RequestSave();
}

int64_t FactoryQuests::SecondsUntilDone(const FactoryQuestSlot& quest) const
{
    const FactoryQuestMeta* row = GetMetaTables()->FindFactoryQuest(quest.quest.Get());
    // A quest without a row takes no time and is done as soon as it is accepted. The result is
    // negative once the time has passed, which IsDone accepts.
    return quest.acceptTime + (row ? HoursToSeconds(row->hours) : 0) - profile->SteadyNow();
}

bool FactoryQuests::FixClocks()
{
    bool hasChanged = false;
    // Goes through all the slots, as each has its own time, and reports whether one changed. The
    // caller requests the save.
    for (FactoryQuestSlot& slot : slots)
        hasChanged |= profile->ForgetSteadyFuture(slot.acceptTime);
    return hasChanged;
}
}
