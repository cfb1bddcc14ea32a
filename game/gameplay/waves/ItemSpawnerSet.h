#pragma once

#include "game/defs/DefItemSpawner.h"
#include "game/defs/RandomBag.h"

namespace Tavrel
{
class GameplayWorld;

// Things that come by beside the waves, each after so many waves or seconds, as the content says. So do the tokens of a
// season and the stickers of endless runs, as many a day as the player may have.
class ItemSpawnerSet
{
public:
    explicit ItemSpawnerSet(GameplayWorld& world) : world(world) {}

    void Rebuild();             // for a run
    void Update(float seconds); // once a step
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
        int most = 0; // in this run
    };
    bool IsBlocked() const;
    void UpdateGifts(float seconds);
    void Spawn(const DefEntity* entity);

    GameplayWorld& world;
    std::vector<Spawner> spawners; // the one that spawned last is at the end
    float pause = 0;
    DefRef<DefEvent> season;
    int tokensLeft = 0;
    float tokenPause = 0;
    float stickerPause = 0;
};
}
