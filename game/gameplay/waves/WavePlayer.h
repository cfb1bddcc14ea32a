#pragma once

#include "engine/core/Vector.h"
#include "game/gameplay/waves/WaveInstance.h"

namespace Tavrel
{
class DefCoinPattern;
class GameEntity;
class GameplayWorld;
class WaveDirector;

// Brings what a wave is made of into the world, each in its time and at its place.
class WavePlayer
{
public:
    WavePlayer(GameplayWorld& world, WaveDirector& director) : world(world), director(director) {}

    static void Begin(WaveInstance& wave);
    bool Play(WaveInstance& wave, float seconds); // one step; true once everything is out
    void SpawnCoins(const DefCoinPattern& pattern, Vector2 position, WaveInstance* wave); // none: they hold no wave

private:
    bool PlayDrawn(WaveInstance& wave);
    bool PlayScripted(WaveInstance& wave);
    bool PlayRandom(WaveInstance& wave, float seconds);

    void SpawnDrawn(WaveInstance& wave, const WaveCustomVisualElement& element);
    void SkipEmptyTime(WaveInstance& wave) const;
    GameEntity* Spawn(WaveInstance& wave, const DefEntity* definition, Vector2 position);
    void TellSource(GameEntity& entity) const;
    float GetEdgeFor(const DefEntity& definition) const; // where it stands just out of sight

    GameplayWorld& world;
    WaveDirector& director;
};
}
