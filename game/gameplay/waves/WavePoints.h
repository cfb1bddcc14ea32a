#pragma once

#include "game/gameplay/waves/WaveInstance.h"

namespace Tavrel
{
class GameEntity;
class GameplayWorld;

// Pays the points that a wave is worth: a share for the time it lasts, the rest for what is hurt and popped. So the way
// to the boss takes as many waves as the laboratory means, however well somebody plays.
class WavePoints
{
public:
    explicit WavePoints(GameplayWorld& world) : world(world) {}

    float GetBudget() const; // of a wave, by the player's jetpack

    void Begin(const WaveInstance& wave);
    void Watch(const GameEntity& entity); // its health is worth points
    void Update(float seconds);
    void End();    // what time still owes is paid, the rest is lost
    void Cancel(); // all is lost

    // A power-up or a ride pays a budget of its own while it lasts.
    void BeginExtra(int budgetPercent, float seconds);
    void EndExtra() { extraLeft = 0; }

private:
    struct Watched
    {
        int serial;
        float health;
        float pointsPerHealth;
    };
    void PayForTime(float amount);
    bool PayForDamage(Watched& watched); // false once there is nothing more to get

    GameplayWorld& world;
    std::vector<Watched> watchedEntities;
    float timeLeft = 0; // points, as the others
    float timeRate = 0; // a second
    float damageLeft = 0;
    float pointsPerHealth = 0;
    float extraLeft = 0;
    float extraRate = 0;
};
}
