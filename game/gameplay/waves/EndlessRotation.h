#pragma once

#include "game/defs/DefLab.h"
#include "game/defs/RandomBag.h"

#include <map>

namespace Tavrel
{
class GameplayWorld;
class WaveDirector;

// Keeps an endless run changing: laboratories take turns, difficulty rises and falls, and special waves come in
// between. Also counts the run's experience.
class EndlessRotation
{
public:
    EndlessRotation(GameplayWorld& world, WaveDirector& director) : world(world), director(director) {}

    void Begin(); // for each run; stays off unless it is endless
    void Update(float seconds);
    void OnWaveFinished();    // a wave that counts
    void OnSpecialDefeated(); // after the last special wave
    void ResetTier();         // makes it easy again, after a revive

    bool QueueSpecial(bool isExcluded); // false if none is due
    bool ContinueMusicSoon();           // the laboratory's; false unless the run is endless
    void CountDownToSpecial() { untilSpecial -= untilSpecial > 0; }

    bool IsAgainstBoss() const { return special == SpecialWaves::Miniboss || special == SpecialWaves::Boss; }
    bool IsPinata() const { return special == SpecialWaves::Pinata; } // only coins, without a fight
    int GetTier() const { return tier; }
    int GetExperience() const; // so far

private:
    void ChangeLab();
    void ChangeTier();
    void DrawTargetTier();
    int ComputeReward() const; // for the waves since the last reward
    void UpdateMusic(float seconds);
    const DefLabWaveSet* GetSpecialWaves() const;
    const DefWave* DrawWave(const DefLabWaveSet& set);

    GameplayWorld& world;
    WaveDirector& director;
    bool isOn = false;

    RandomBag<const DefLab*> labs;
    int wavesInLab = 0;
    int wavesUntilLab = 0;
    float untilMusic = -1; // seconds until the laboratory's music goes on; negative: it plays

    RandomBag<int> tiers;
    int tier = 0;
    int targetTier = 0;
    int wavesInTier = 0;
    int wavesUntilTier = 0;

    RandomBag<SpecialWaves> specials;
    std::map<const DefLabWaveSet*, RandomBag<const DefWave*>> specialWaves;
    std::optional<SpecialWaves> special; // the next or last one
    bool isSpecialPrepared = false;      // its first wave has come
    int untilSpecial = -1;

    int wavesSinceReward = 0;
    int killsAtReward = 0;
    int reward = 0;
};
}
