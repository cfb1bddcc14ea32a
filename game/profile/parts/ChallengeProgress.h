/*
 * Holds two fixed tables in the player's profile, one entry per challenge and one per set, each
 * with its own flags. An entry lists its fields in ListFields, and Bind passes them to the
 * serializer. The tables are public, so code that sets a flag in them directly bypasses Complete
 * and the save that comes with it.
 */
#pragma once

#include "game/defs/DefGameMode.h"
#include "game/profile/parts/ProfileContext.h"
#include "game/profile/parts/ProfileFields.h"

namespace Tavrel
{
// The challenges that the player has beaten. They come in sets, which bring a reward each.
class ChallengeProgress
{
public:
    struct Challenge
    {
        void ListFields(ProfileFields<Challenge>& fields);
        void Bind(JsonSerializer& json) { BindFields(*this, json); }

        bool isCompleted = false;
        bool isDialogueShown = false;
    };
    struct Set
    {
        void ListFields(ProfileFields<Set>& fields);
        void Bind(JsonSerializer& json) { BindFields(*this, json); }

        bool isRewardClaimed = false;
        bool isDialogueShown = false;
    };

    explicit ChallengeProgress(ProfileContext& profile) : profile(profile) {}
    void ListFields(ProfileFields<ChallengeProgress>& fields);

    bool IsCompleted(int index) const;
    void Complete(int index); // saves
    void Complete(const DefGameMode& challenge);
    void CompleteAll();
    int CountCompleted() const;
    int CountSetCompleted(int set) const;

    // The size is fixed, so valid indices run from 0 to 29 here and from 0 to 5 for the sets.
    std::array<Challenge, 30> challenges;
    std::array<Set, 6> sets;

    bool areDiscovered = false;
    bool isNotificationPending = false;
    // -1 lies before the first index, which keeps "none yet" apart from set 0.
    int lastSetDiscovered = -1;

private:
    Neighbour<ProfileContext> profile;
};
}
