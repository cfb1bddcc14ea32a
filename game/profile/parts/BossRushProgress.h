#pragma once

#include "game/profile/parts/ProfileContext.h"
#include "game/profile/parts/StoryProgress.h"

namespace Tavrel
{
// The player's records in boss rush, which opens at the end of the story.
class BossRushProgress
{
public:
    explicit BossRushProgress(const StoryProgress& story) : story(story) {}
    void ListFields(ProfileFields<BossRushProgress>& fields);

    bool IsUnlocked() const;
    void RaiseScore(int score, int time); // more bosses count first, then less time

    bool IsRewardAvailable(int round) const;
    void SetRewardClaimed(int round);

    bool HasNews() const;
    bool IsPopupPending() const { return IsUnlocked() && !isPopupShown; }
    void SetPopupShown() { isPopupShown = true; }

    int bestTime = 0; // hundredths of a second; 0: none
    int bestScore = 0;
    std::array<bool, 3> rewardsClaimed{}; // for each round
    bool isLeaderboardDiscovered = false;

private:
    Neighbour<const StoryProgress> story;
    bool isPopupShown = false;
};
}
