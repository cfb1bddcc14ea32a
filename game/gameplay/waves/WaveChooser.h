#pragma once

#include "game/gameplay/waves/WaveBags.h"
#include "game/gameplay/waves/WaveInstance.h"

namespace Tavrel
{
class DefPowerup;
class GameplayWorld;
class WaveDirector;

// Chooses the next wave: what the laboratory's plan has for the way to its boss, what a power-up brings along, or what
// a game mode is made of.
class WaveChooser
{
public:
    WaveChooser(GameplayWorld& world, WaveDirector& director) : world(world), director(director) {}

    void Begin();     // for a run
    void BuildBags(); // for the laboratory
    void QueueNext(); // whenever nothing is played
    const DefWave* DrawWave(const DefWaveFamily& family);

    void OnWaveBegins(const WaveInstance& wave); // a power-up may come with it
    int GetMinibossPercent() const { return minibossPercent; }

private:
    static constexpr int WavesBetweenSelections = 2;

    struct Exclusions // what has to wait for an entity to go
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

    // Waves until something comes; -1: it doesn't
    int untilWowMoment = -1;
    int untilPowerup = -1;
    int untilSelection = 0;
};
}
