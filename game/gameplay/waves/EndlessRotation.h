#pragma once

#include "game/defs/DefLab.h"
#include "game/defs/RandomBag.h"

namespace Tavrel
{
class GameplayWorld;
class WaveDirector;

// What keeps an endless run changing: the laboratories take turns, the difficulty rises and falls, and special waves
// come in between. It also counts the experience that the run is worth.
class EndlessRotation
{
public:
    EndlessRotation(GameplayWorld& world, WaveDirector& director) : world(world), director(director) {}

    void Begin(); // a run; in any other it does nothing from then on
    void Update(float seconds);
    void OnWaveFinished();    // that counts
    void OnSpecialDefeated(); // the last one is over
    void ResetTier();         // easy again, for a hero who has been revived

    bool QueueSpecial(bool isExcluded); // false when none is due
    void CountDownToSpecial() { untilSpecial -= untilSpecial > 0; }

    int GetTier() const { return tier; }
    int GetExperience() const; // so far

private:
    void ChangeLab();
    void ChangeTier();
    void DrawTargetTier();
    int ComputeReward() const; // for the waves since the last one
    const DefLabWaveSet* GetSpecialWaves() const;

    GameplayWorld& world;
    WaveDirector& director;
    bool isOn = false;

    RandomBag<const DefLab*> labs;
    int wavesInLab = 0;
    int wavesUntilLab = 0;
    float musicPause = -1; // until the new laboratory's music; below 0: it plays

    RandomBag<int> tiers;
    int tier = 0;
    int targetTier = 0;
    int wavesInTier = 0;
    int wavesUntilTier = 0;

    RandomBag<SpecialWaves> specials;
    RandomBag<const DefWave*> specialWaves; // of the next one
    std::optional<SpecialWaves> special;    // that comes, or the last one
    bool isSpecialPrepared = false;         // its first wave was there
    int untilSpecial = -1;

    int wavesSinceReward = 0;
    int killsAtReward = 0;
    int reward = 0;
};
}
