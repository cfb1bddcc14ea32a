#pragma once

#include "game/defs/MetaRows.h"
#include "game/profile/parts/ProfileContext.h"
#include "game/profile/parts/ProfileFields.h"

namespace Tavrel
{
// Which advertisements the player sees next, and how soon.
class Advertising
{
public:
    explicit Advertising(ProfileContext& profile) : profile(profile) {}
    void ListFields(ProfileFields<Advertising>& fields);

    int GetSet() const { return set; }
    void NextSet(); // saves

    // Each placement has a counter, and shows an interstitial when the counter reaches its limit.
    bool IsInterstitialDue(InterstitialPlacement placement) const;
    void ResetInterstitialCounter(InterstitialPlacement placement); // saves
    void ResetAllInterstitialCounters();                            // saves
    void IncrementInterstitialCounters();                           // saves

private:
    Neighbour<ProfileContext> profile;
    int set = 0;
    std::array<int, 9> interstitialCounters{}; // by InterstitialPlacement
};
}
