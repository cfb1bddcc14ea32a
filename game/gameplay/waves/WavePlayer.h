#pragma once

#include "engine/core/Vector.h"
#include "game/gameplay/waves/WaveInstance.h"

namespace Tavrel
{
class DefCoinPattern;
class GameEntity;
class GameplayWorld;
class WaveDirector;

// Spawns a wave's elements at their times and places.
class WavePlayer
{
public:
    WavePlayer(GameplayWorld& world, WaveDirector& director) : world(world), director(director) {}

    static void Begin(WaveInstance& wave);
    bool Play(WaveInstance& wave, float seconds); // one step; true once everything has been spawned
    void SpawnCoins(const DefCoinPattern& pattern, Vector2 position, WaveInstance* wave); // null: no wave

private:
    bool PlayDrawn(WaveInstance& wave);
    bool PlayScripted(WaveInstance& wave);
    bool PlayRandom(WaveInstance& wave, float seconds);

    void SpawnDrawn(WaveInstance& wave, const WaveCustomVisualElement& element);
    void SkipEmptyTime(WaveInstance& wave) const;
    GameEntity* Spawn(WaveInstance& wave, const DefEntity* definition, Vector2 position);
    void SetCoinSource(GameEntity& entity) const;
    float GetEdgeFor(const DefEntity& definition) const; // just off screen

    GameplayWorld& world;
    WaveDirector& director;
};
}
