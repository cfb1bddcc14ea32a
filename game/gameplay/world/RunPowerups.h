#pragma once

#include "game/defs/DefPowerup.h"
#include "game/defs/RandomBag.h"

#include <array>
#include <map>

namespace Tavrel
{
class GameplayWorld;

// The power-up that the hero has, and which ones he may get next.
class RunPowerups
{
public:
    explicit RunPowerups(GameplayWorld& world) : world(world) {}
    void Reset();               // for the next run
    void Update(float seconds); // once a step
    void SavePools();           // so that the next run goes on with what wasn't drawn yet

    const DefPowerup* GetActive() const { return active.Get(); }   // null for none
    const DefPowerup* GetPending() const { return pending.Get(); } // likewise: it waits for the player's button
    float GetTime() const { return active ? time : 0; }
    float GetDuration() const; // 0 without one
    bool IsExpired() const;
    bool IsEnding() const; // the warning is on
    float GetAttackFactor(bool isExtraShot) const;

    void Give(const DefPowerup* powerup, bool isForced = false); // at once, or when the player asks for it
    void GiveRandom();  // or lets the player choose, as the game's settings say
    void GivePending(); // the player has pressed the button for it
    void End();

    // The wave director asks for the waves that come with it.
    enum class WavePhase
    {
        During,
        After,
        Done
    };
    WavePhase wavePhase = WavePhase::During;
    std::optional<float> forcedDuration;

    // Three to choose from
    bool HasCandidate() const; // something that the player owns
    const std::array<DefRef<DefPowerup>, 3>& GetChoices() const { return choices; }
    void DrawChoices();
    std::map<int, DefRef<DefPowerup>> offered; // by the serial of the entity that shows it

private:
    void Activate();
    void RebuildPools();

    GameplayWorld& world;
    DefRef<DefPowerup> active;
    DefRef<DefPowerup> pending;
    float time = 0;
    std::array<RandomBag<const DefPowerup*>, 2> pools; // by DefPowerup::Type
    std::array<DefRef<DefPowerup>, 3> choices;
};
}
