#pragma once

#include "game/defs/MetaRows.h"
#include "game/profile/parts/PlayStatistics.h"
#include "game/profile/parts/ProfileContext.h"

namespace Tavrel
{
// Which advertisements the player sees next, and how soon.
class Advertising
{
public:
    Advertising(ProfileContext& profile, const PlayStatistics& statistics) : profile(profile), statistics(statistics) {}
    void ListFields(ProfileFields<Advertising>& fields);

    int GetSet() const { return set; }
    void NextSet(); // saves

    // Each placement has a counter, and shows an interstitial when the counter reaches its limit. Players who have paid
    // for something never see one.
    bool IsInterstitialDue(InterstitialPlacement placement) const;
    void ResetInterstitialCounter(InterstitialPlacement placement); // saves
    void ResetAllInterstitialCounters();                            // saves
    void IncrementInterstitialCounters();                           // saves

private:
    Neighbour<ProfileContext> profile;
    Neighbour<const PlayStatistics> statistics;
    int set = 0;
    std::array<int, 9> interstitialCounters{}; // by InterstitialPlacement
};
}
