#pragma once

#include "game/defs/DefFactory.h"
#include "game/profile/parts/ProfileContext.h"
#include "game/profile/parts/ProfileFields.h"

namespace Tavrel
{
struct FactoryQuestSlot
{
    void Bind(JsonSerializer& json);

    DefRef<DefFactoryQuest> quest;
    bool isRunning = false;
    int64_t acceptTime = 0;
};

// Three quests are on offer, and one of them can be running.
class FactoryQuests
{
public:
    FactoryQuests(ProfileContext& profile) : profile(profile) {}
    void ListFields(ProfileFields<FactoryQuests>& fields);

    const FactoryQuestSlot& GetSlot(int index) const { return slots[size_t(std::clamp(index, 0, 2))]; }
    const FactoryQuestSlot* GetRunning() const;
    AsciiString GetRunningId() const; // empty if none is running
    void Ensure();                    // fills empty slots
    void Roll();                      // offers others; saves
    void Accept(int index);           // saves
    bool IsDone(const FactoryQuestSlot& quest) const { return SecondsUntilDone(quest) <= 0; }
    int64_t SecondsUntilDone(const FactoryQuestSlot& quest) const;

    bool FixClocks();
    void BeginPrestige() { slots = {}; }

    int timesDone = 0;

private:
    Neighbour<ProfileContext> profile;
    std::array<FactoryQuestSlot, 3> slots;
};
}
