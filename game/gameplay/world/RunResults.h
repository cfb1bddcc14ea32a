#pragma once

#include "game/defs/DefRef.h"

#include <array>

namespace Tavrel
{
class DefEvent;
class DefGameMode;
class DefLab;
struct ArcadeRewardSetMeta;

// The last run's results, for the results screen. Each kind of run fills in its own part, and one that was quit none;
// the profile has everything already.
struct RunResults
{
    static RunResults& GetInstance(); // GameplayController's

    // Earned
    int coins = 0;
    int gems = 0;
    int xp = 0;
    int stickies = 0;
    std::array<int, 6> materials{};
    DefRef<DefEvent> event; // the event that the run counted for, if any
    int eventPoints = 0;

    // Laboratories and endless runs
    DefRef<DefLab> lab; // none for endless runs
    int kudos = 0;
    int kudosGoal = 0;
    int kudosBest = 0; // including this run
    int kudosPreviousBest = 0;
    int bossHealth = 0; // percent that the laboratory's boss had left; 0 if he was beaten or never came
    bool isLabCompleted = false;
    bool isNextLabUnlocked = false;
    bool areAllLabsCompleted = false;

    // Arcade games and challenges
    DefRef<DefGameMode> gameMode; // none for other runs
    bool isMiniEvent = false;     // an event offered it
    int score = 0;
    int bestScore = 0; // including this run
    int previousBestScore = 0;
    int seconds = 0;                                // how long the player held out in a challenge
    std::array<int, 4> medalScores{};               // bronze to platinum; 0 for those that were missed
    float medalBonus = 0;                           // percent of materials
    const ArcadeRewardSetMeta* rewardSet = nullptr; // what the game can bring

    // Boss rush
    int bossesDefeated = 0;
    int bossRushTime = 0; // hundredths of a second; 0 unless all were beaten

    // Set by scripts before the run ended
    bool keepsXp = false;     // the laboratory doesn't add any experience
    bool isAdSkipped = false; // no advertisement multiplies them
};
}
