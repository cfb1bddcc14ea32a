#pragma once

#include "game/defs/RandomBag.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/ProfileContext.h"
#include "game/profile/parts/ProfileFields.h"

namespace Tavrel
{
// Troubles in the factory: one at a time, with a rest in between. Season rewards unlock them.
class FactoryEvents
{
public:
    FactoryEvents(ProfileContext& profile, const GameSections& sections) : profile(profile), sections(sections) {}
    void ListFields(ProfileFields<FactoryEvents>& fields);

    const AsciiString& GetCurrent() const { return current; } // empty when there is none
    void Start(const AsciiString& event);                     // saves
    void TryStart();                                          // by the clock; saves when one starts
    void Finish();                                            // saves
    int64_t SecondsUntilNext() const;

    bool IsUnlocked(const AsciiString& event) const;
    void SetUnlocked(const AsciiString& event, bool isUnlocked);
    void SetAllUnlocked(bool areUnlocked);

    bool FixClocks() { return profile->ForgetSteadyFuture(time); }
    void BeginPrestige();

    bool isDiscovered = false; // the player has seen the current one
    int timesDone = 0;

private:
    struct Unlock
    {
        void ListFields(ProfileFields<Unlock>& fields);
        void Bind(JsonSerializer& json) { BindFields(*this, json); }

        AsciiString event;
        bool isUnlocked = false;
    };

    void FillBag();

    Neighbour<ProfileContext> profile;
    Neighbour<const GameSections> sections;
    std::vector<Unlock> unlocks;
    AsciiString current;
    int64_t time = 0; // when the current one started or the last one ended
    RandomBag<AsciiString> bag;
    SavedBag savedBag;
};
}
