#pragma once

#include "game/defs/DefPowerup.h"
#include "game/defs/RandomBag.h"

#include <array>
#include <map>

namespace Tavrel
{
class GameplayWorld;
class SavedBags;

// The hero's power-up, and the ones he may get next.
class RunPowerups
{
public:
    explicit RunPowerups(GameplayWorld& world) : world(world) {}
    void Reset();                          // for the next run
    void Update(float seconds);            // once per step
    void SavePools(SavedBags& bags) const; // so that the next run draws the remaining ones first

    const DefPowerup* GetActive() const { return active.Get(); }   // null for none
    const DefPowerup* GetPending() const { return pending.Get(); } // null for none; waits for the player's button
    float GetTime() const { return active ? time : 0; }
    float GetDuration() const; // 0 without one
    bool IsExpired() const;
    bool IsEnding() const; // the warning is on
    float GetAttackFactor() const;

    void Give(const DefPowerup* powerup, bool isForced = false); // now, or on the player's button
    void GiveRandom();                                           // may let the player choose, depending on the settings
    void GivePending();                                          // on the player's button
    const DefPowerup* DrawRandom();                              // one that suits the wave; null: he owns none
    void End();

    // Progress of the waves that come with it, for the wave director.
    enum class WavePhase
    {
        During,
        After,
        Done
    };
    WavePhase wavePhase = WavePhase::During;
    std::optional<float> nextDuration; // for the next one, instead of its own

    // Three to choose from
    bool HasCandidate() const; // the player owns one that fits
    const std::array<DefRef<DefPowerup>, 3>& GetChoices() const { return choices; }
    void DrawChoices();
    std::map<int, DefRef<DefPowerup>> offered; // by the serial of the entity that shows it

private:
    void Activate();
    void RebuildPools();
    int GetLevel() const; // of the active one

    GameplayWorld& world;
    DefRef<DefPowerup> active;
    DefRef<DefPowerup> pending;
    float time = 0;
    std::optional<float> duration;                     // instead of its own
    std::array<RandomBag<const DefPowerup*>, 2> pools; // by DefPowerup::Type
    std::array<DefRef<DefPowerup>, 3> choices;
};
}
