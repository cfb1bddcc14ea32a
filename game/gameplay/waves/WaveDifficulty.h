#pragma once

#include "game/defs/DefLab.h"

#include <optional>

namespace Tavrel
{
class GameplayWorld;
class WaveDirector;

// How hard a run is at the moment: it rises with the player's progress, and falls for a while after a revival.
class WaveDifficulty
{
public:
    WaveDifficulty(GameplayWorld& world, WaveDirector& director) : world(world), director(director) {}

    void Begin(); // for each run
    void OnWaveEnds(bool hasCounted);
    void OnHeroRevived();

    int GetTier() const; // from 0 to 4; chooses the variants of waves
    const DifficultyControl& GetSettings() const;
    const DifficultyStep* GetStep() const;                     // null before the first one
    int GetReviveReduction() const { return reviveReduction; } // percent by which enemies are weaker after a revival
    // Waves since DifficultyControl::enemiesMultiplierKudosPercent was reached
    int GetWavesBeyondLimit() const { return wavesBeyondLimit; }

private:
    int GetTargetTier() const;

    GameplayWorld& world;
    WaveDirector& director;

    // The next tier's waves alternate with the old ones at first.
    int tier = 0;
    std::optional<int> nextTier;
    int wavesInTransition = 0;

    int reviveReduction = 0;
    int reviveReductionStep = 0; // by which it falls with each wave
    int wavesBeyondLimit = 0;
};
}
