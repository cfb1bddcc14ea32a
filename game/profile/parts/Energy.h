#pragma once

#include "game/profile/MaskedInt.h"
#include "game/profile/parts/ProfileContext.h"
#include "game/profile/parts/ProfileFields.h"

namespace Tavrel
{
// Runs cost energy; it refills over time.
class Energy
{
public:
    explicit Energy(ProfileContext& profile) : profile(profile), time(profile.SteadyNow()) {}
    void ListFields(ProfileFields<Energy>& fields);

    int Get() const { return amount; }
    static int GetMax();
    bool IsFull() const { return Get() >= GetMax(); }
    void Refill(); // by the clock; saves when it changes
    void Add(int units, EarnReason reason);
    void Set(int units) { amount = units; }
    void Spend(int units, SpendReason reason = SpendReason::StartRunArcade); // saves
    int64_t SecondsUntilNext() const;
    int64_t SecondsUntilFull() const;

    void BeginPrestige();

private:
    Neighbour<ProfileContext> profile;
    MaskedInt amount;
    int64_t time; // when the current refill began
};
}
