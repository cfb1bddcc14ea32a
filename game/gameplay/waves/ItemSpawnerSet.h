#pragma once

#include "game/defs/DefItemSpawner.h"
#include "game/defs/RandomBag.h"

namespace Tavrel
{
class GameplayWorld;

// Items that fly by independently of the waves, each after a number of waves or seconds set in the content. Also spawns
// event tokens, and stickers in endless runs, up to the player's daily limit.
class ItemSpawnerSet
{
public:
    explicit ItemSpawnerSet(GameplayWorld& world) : world(world) {}

    void Rebuild();             // at the start of a run
    void Update(float seconds); // once per step
    void OnWaveFinished();

private:
    struct Spawner
    {
        explicit Spawner(const DefItemSpawner& definition);
        void DrawThresholds();
        bool IsDue(float seconds, int labProgress);

        DefRef<DefItemSpawner> definition;
        RandomBag<const DefEntity*> entities;
        int waves = 0; // since the last one
        float time = 0;
        int spawned = 0;
        int waveThreshold = 0;
        float timeThreshold = 0;
        int progressThreshold = 0;
        int most = 0; // per run
    };
    bool IsBlocked() const;
    void UpdateGifts(float seconds);
    void Spawn(const DefEntity* entity);

    GameplayWorld& world;
    std::vector<Spawner> spawners; // the last one to spawn is at the end
    float pause = 0;
    float tokenPause = 0;
    float stickerPause = 0;
};
}
