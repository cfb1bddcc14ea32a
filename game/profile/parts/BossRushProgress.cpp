/*
 * Keeps the best boss rush result and the rewards for its rounds. The score is the number of
 * bosses beaten, and the time only decides between equal scores. Unlocking follows from the story
 * and isn't stored.
 */
#include "game/profile/parts/BossRushProgress.h"

#include "game/defs/DefBossRush.h"
#include "game/defs/DefLab.h"

namespace Tavrel
{
void BossRushProgress::ListFields(ProfileFields<BossRushProgress>& fields)
{
    // A time of 0 means none, so it never wins: 0 and 500 give 500, whichever side has the 0.
    constexpr auto ShorterTime = [](int& own, int other, const MergeTerms&)
    {
        if (other > 0 && (own == 0 || other < own))
            own = other;
    };
    fields.Object("boss_rush",
                  [&](ProfileFields<BossRushProgress>& rush)
                  {
                      rush.Add("best_time", &BossRushProgress::bestTime, ShorterTime);
                      rush.Add("best_score", &BossRushProgress::bestScore, Merge::Larger);
                      rush.Add("unlocked_popup_shown", &BossRushProgress::isPopupShown, Merge::Larger);
                      rush.Add("rewards", &BossRushProgress::rewardsClaimed, Merge::Larger, ItemsCalled("claimed"));
                  });
    fields.Add("bossrush_leaderboard_discovered", &BossRushProgress::isLeaderboardDiscovered, Merge::Local);
}

bool BossRushProgress::IsUnlocked() const
{
    return story->GetPrestige() > 0 || story->labIndex >= GetDefs<DefLab>().GetStoryLabCount();
}

void BossRushProgress::RaiseScore(int score, int time)
{
    // Compares with the old best score, so it must come before that is raised. A higher score
    // replaces the time even with a slower one.
    if (score > bestScore || (score == bestScore && time > 0 && (time < bestTime || bestTime == 0)))
        bestTime = time;
    bestScore = std::max(bestScore, score);
}

bool BossRushProgress::IsRewardAvailable(int round) const
{
    if (size_t(round) >= rewardsClaimed.size())
        return false;
    // Each round has 12 bosses. Round 1 ends with index 23, so its reward needs a score of at
    // least 24 and as many defined bosses.
    const int lastOfRound = 12 * round + 11;
    return lastOfRound < int(GetDefs<DefBossRushBoss>().GetCount()) && lastOfRound < bestScore &&
           !rewardsClaimed[size_t(round)];
}

void BossRushProgress::SetRewardClaimed(int round)
{
    if (size_t(round) < rewardsClaimed.size())
        rewardsClaimed[size_t(round)] = true;
}

bool BossRushProgress::HasNews() const
{
    return IsUnlocked() &&
           (IsRewardAvailable(0) || IsRewardAvailable(1) || IsRewardAvailable(2) || !isLeaderboardDiscovered);
}
}
