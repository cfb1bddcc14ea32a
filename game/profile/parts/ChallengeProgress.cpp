/*
 * Tracks which challenges are completed and which set rewards are claimed. Challenges lie in one
 * flat array, set after set in the order of the definitions, so an index stands for a set and a
 * place within it. A challenge given by its definition is first turned into that index. Reordering
 * the definitions would therefore attach saved progress to other challenges.
 */
#include "game/profile/parts/ChallengeProgress.h"

#include "game/defs/DefChallengeSet.h"

namespace Tavrel
{
void ChallengeProgress::Challenge::ListFields(ProfileFields<Challenge>& fields)
{
    fields.Add("completed", &Challenge::isCompleted, Merge::Larger);
    fields.Add("dialogue_shown", &Challenge::isDialogueShown, Merge::Larger);
}

void ChallengeProgress::Set::ListFields(ProfileFields<Set>& fields)
{
    fields.Add("claimed", &Set::isRewardClaimed, Merge::Larger);
    fields.Add("set_dialogue_shown", &Set::isDialogueShown, Merge::Larger);
}

void ChallengeProgress::ListFields(ProfileFields<ChallengeProgress>& fields)
{
    fields.Object("challenge_mode",
                  [](ProfileFields<ChallengeProgress>& mode)
                  {
                      mode.Add("challenges", &ChallengeProgress::challenges, Merge::ByField);
                      mode.Add("rewards", &ChallengeProgress::sets, Merge::ByField);
                  });
    fields.Add("challenges_discovered", &ChallengeProgress::areDiscovered, Merge::Local);
    fields.Add("challenges_pending_notification", &ChallengeProgress::isNotificationPending, Merge::Local);
    fields.Add("last_challenge_set_discovered", &ChallengeProgress::lastSetDiscovered, Merge::Larger);
    if (fields.IsReading())
        lastSetDiscovered = std::max(lastSetDiscovered, -1); // a damaged file can contain any number
}

bool ChallengeProgress::IsCompleted(int index) const
{
    // A negative index becomes huge in the cast and counts as not completed.
    return size_t(index) < challenges.size() && challenges[size_t(index)].isCompleted;
}

void ChallengeProgress::Complete(int index)
{
    if (size_t(index) >= challenges.size())
        return;
    challenges[size_t(index)].isCompleted = true;
    profile->RequestSave();
}

void ChallengeProgress::Complete(const DefGameMode& challenge)
{
    // If the first set has 5 challenges, the second challenge of the next set gets 5 + 1 = 6. A
    // challenge that is in no set changes nothing and saves nothing.
    int first = 0; // index of the set's first challenge
    for (const DefChallengeSet& set : GetDefs<DefChallengeSet>())
    {
        const auto found = std::find_if(set.challenges.begin(), set.challenges.end(),
                                        [&challenge](const auto& each) { return each.Get() == &challenge; });
        if (found != set.challenges.end())
            return Complete(first + int(found - set.challenges.begin()));
        first += int(set.challenges.size());
    }
}

void ChallengeProgress::CompleteAll()
{
    // Sets both flags of each entry, so the dialogues count as shown too. No save is requested.
    challenges.fill({true, true});
    sets.fill({true, true});
}

int ChallengeProgress::CountCompleted() const
{
    return int(std::count_if(challenges.begin(), challenges.end(),
                             [](const Challenge& challenge) { return challenge.isCompleted; }));
}

int ChallengeProgress::CountSetCompleted(int set) const
{
    // Relies on each earlier set having exactly this many challenges. Indices past the end add 0,
    // because IsCompleted checks the range.
    constexpr int PerSet = int(DefChallengeSet::ChallengesPerSet);
    int count = 0;
    for (int i = 0; i < PerSet; ++i)
        count += IsCompleted(set * PerSet + i);
    return count;
}
}
