#pragma once

#include "game/gameplay/waves/WaveBags.h"
#include "game/gameplay/waves/WaveInstance.h"

namespace Tavrel
{
class DefPowerup;
class GameplayWorld;
class WaveDirector;

// Chooses the next wave: from the laboratory's plan, from a power-up that brings its own, or from the game mode.
class WaveChooser
{
public:
    WaveChooser(GameplayWorld& world, WaveDirector& director) : world(world), director(director) {}

    void Begin();     // at the start of a run
    void BuildBags(); // for the laboratory
    void QueueNext(); // if a new wave is needed
    bool HasBegun() const { return !isFirst; }
    const DefWave* DrawWave(const DefWaveFamily& family);

    void OnWaveBegins(const WaveInstance& wave); // may bring in a power-up
    int GetMinibossPercent() const { return minibossPercent; }
    void PostponeMiniboss() { isMinibossDone = false; } // its wave was dropped, for a ride for example

private:
    static constexpr int WavesBetweenSelections = 2;

    struct Exclusions // what must wait until some entity is gone
    {
        bool boss = false;
        bool miniboss = false;
        bool wowMoment = false;
    };
    Exclusions FindExclusions() const;

    void QueueForGameMode();
    void QueueForRide();
    void QueueForLab();
    bool QueueFollowUp(const DefPowerup* powerup);
    bool QueueForStory(const Exclusions& exclusions);
    bool QueueUpgrades();
    bool QueueWowMoment(const Exclusions& exclusions);
    void QueueRegular(const Exclusions& exclusions);
    bool QueuePowerupSelection(std::optional<WavesType> section);
    void DrawCountdowns();

    GameplayWorld& world;
    WaveDirector& director;
    WaveBags bags;
    bool isFirst = true;
    bool isCinematicPlayed = false;
    bool isPreBossStarted = false;
    bool isMinibossDone = false;
    int minibossPercent = 100;

    // Waves until it comes; -1: never
    int untilWowMoment = -1;
    int untilPowerup = -1;
    int untilSelection = 0;
};
}
