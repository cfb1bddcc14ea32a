#pragma once

#include "game/defs/DefBossRush.h"

namespace Tavrel
{
// Challenges that become available together, and what beating them all gives.
class DefChallengeSet : public DefRecord
{
public:
    static constexpr size_t ChallengesPerSet = 5;

    void Bind(JsonSerializer& json) override;

    bool isEnabled = true;
    AsciiString name;
    int storyLabIndex = 0; // the player must have passed it
    std::array<DefRef<DefGameMode>, ChallengesPerSet> challenges;
    std::array<DefRef<DefDialogue>, ChallengesPerSet> dialogues;
    DefRef<DefDialogue> setDialogue;
    LookReward reward;
};
}
