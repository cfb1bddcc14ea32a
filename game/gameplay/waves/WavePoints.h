#pragma once

#include "game/gameplay/waves/WaveInstance.h"

namespace Tavrel
{
class GameEntity;
class GameplayWorld;

// Pays a wave's points: part of them over time, the rest for damage and pops. A wave is worth the same however long it
// takes, so the way to the boss always has about as many waves.
class WavePoints
{
public:
    explicit WavePoints(GameplayWorld& world) : world(world) {}

    float GetBudget() const; // points per wave, depending on the player's jetpack

    void Begin(const WaveInstance& wave);
    void Watch(const GameEntity& entity); // pays for damage to it
    void Update(float seconds);
    void End();    // pays the rest of the share for time
    void Cancel(); // pays nothing more

    // A power-up or a ride has its own budget, paid over its duration.
    void BeginExtra(int budgetPercent, float seconds);
    void EndExtra() { extraLeft = 0; }

private:
    struct Watched
    {
        int serial;
        float health; // that hasn't been paid for
        float pointsPerHealth;
    };
    void PayForTime(float amount);
    bool PayForDamage(Watched& watched); // false once there is nothing left to pay

    GameplayWorld& world;
    std::vector<Watched> watchedEntities;
    float timeLeft = 0; // in points, like the others
    float timeRate = 0; // per second
    float damageLeft = 0;
    float pointsPerHealth = 0;
    float extraLeft = 0;
    float extraRate = 0;
};
}
