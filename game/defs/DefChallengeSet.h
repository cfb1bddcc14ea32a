#pragma once

#include "game/defs/DefBossRush.h"

namespace Tavrel
{
// Challenges that are unlocked together, with a reward for beating them all.
class DefChallengeSet : public DefRecord
{
public:
    static constexpr size_t ChallengesPerSet = 5;

    void Bind(JsonSerializer& json) override;

    bool isEnabled = true;
    AsciiString name;
    int storyLabIndex = 0; // unlocked after this lab
    std::array<DefRef<DefGameMode>, ChallengesPerSet> challenges;
    std::array<DefRef<DefDialogue>, ChallengesPerSet> dialogues;
    DefRef<DefDialogue> setDialogue;
    LookReward reward;
};
}
