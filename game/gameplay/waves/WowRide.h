#pragma once

#include "game/defs/DefWowMoment.h"
#include "game/defs/RandomBag.h"

namespace Tavrel
{
class GameplayWorld;
class WaveDirector;

// A short ride in a vehicle: it takes the place of the waves that were played, and brings its own.
class WowRide
{
public:
    WowRide(GameplayWorld& world, WaveDirector& director) : world(world), director(director) {}

    static bool HasAny(); // that the player owns
    void Begin();         // a run, without a ride
    void SaveBag();
    void StartRandom();
    void Start(const DefWowMoment& wanted); // nothing while one goes on
    void Update(float seconds);
    void Hurt(float seconds) { elapsed += seconds; }
    void Stop(); // at once, and the waves go on

    const DefWowMoment* Get() const { return moment.Get(); }
    float GetDuration() const;
    float GetElapsed() const { return moment ? elapsed : 0; }
    const DefWaveFamily* DrawFamily();

private:
    static const DefWowSkin* GetSkin(const DefWowMoment& moment);
    void ClearWorld() const;

    GameplayWorld& world;
    WaveDirector& director;
    DefRef<DefWowMoment> moment;
    float elapsed = 0;
    float musicPosition = 0; // of the laboratory's
    RandomBag<const DefWowMoment*> moments;
    RandomBag<const DefWaveFamily*> families;
};
}
