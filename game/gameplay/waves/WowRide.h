#pragma once

#include "game/defs/DefWowMoment.h"
#include "game/defs/RandomBag.h"

namespace Tavrel
{
class GameplayWorld;
class SavedBags;
class WaveDirector;

// A short ride in a vehicle, which replaces the current waves with its own.
class WowRide
{
public:
    WowRide(GameplayWorld& world, WaveDirector& director) : world(world), director(director) {}

    bool HasAny() const { return !moments.IsEmpty(); } // the player owns one
    void Begin();                                      // at the start of a run
    void SaveBag(SavedBags& bags) const;               // so that the next run draws the remaining ones first
    void StartRandom();                                // one that the player owns
    void Start(const DefWowMoment& wanted);            // ignored during a ride
    void Update(float seconds);
    void Hurt(float seconds) { elapsed += seconds; } // shortens it
    void Stop();                                     // at once

    const DefWowMoment* Get() const { return moment.Get(); }
    float GetTimeLeft() const; // part of its duration, from 1 to 0
    const DefWaveFamily* DrawFamily();

private:
    float GetDuration() const; // upgrades make it longer
    void ClearWorld(bool keepsCoins) const;

    GameplayWorld& world;
    WaveDirector& director;
    DefRef<DefWowMoment> moment;
    float elapsed = 0;
    RandomBag<const DefWowMoment*> moments;
    RandomBag<const DefWaveFamily*> families;
};
}
