#pragma once

#include "game/defs/DefBossRush.h"
#include "game/defs/DefCoinPattern.h"
#include "game/defs/RandomBag.h"

namespace Tavrel
{
class GameplayWorld;
class WaveDirector;

// The boss rush: one boss after another, with a short rest before each. Some give a life back.
class BossRush
{
public:
    enum class Status
    {
        Off, // another kind of run
        Running,
        Won,
        Lost
    };

    BossRush(GameplayWorld& world, WaveDirector& director) : world(world), director(director) {}

    void Begin(); // for each run; stays off unless it is a boss rush
    void Update(float seconds);

    Status GetStatus() const;
    bool HasWon() const { return isOn && phase >= Phase::Won && !isLost; } // the player may still watch the end
    bool TakeHit();                                                        // false for the last life
    int GetLives() const { return lives; }
    bool HasLifeBack() const { return hasLifeBack; } // for the last boss
    int GetDefeated() const { return defeated; }
    float GetEnemyHealthFactor() const;
    const DefBossRushBoss* GetBoss() const { return boss.Get(); } // current or last one; null before the first

private:
    enum class Phase
    {
        Start,
        Waiting, // for the hero to be ready
        Fighting,
        Won,
        Over
    };
    void Fight(float seconds);
    void BeginIntro();
    void LayCoins();
    void BeginFight();
    void ShowEnd(const DefRef<DefEntity>& entity);

    GameplayWorld& world;
    WaveDirector& director;
    bool isOn = false;
    Phase phase = Phase::Start;
    std::vector<DefRef<DefBossRushBoss>> bosses; // the remaining ones
    RandomBag<const DefCoinPattern*> figures;
    DefRef<DefBossRushBoss> boss;
    int lives = 0;
    int bossesSinceLife = 0;
    bool hasLifeBack = false;
    bool isIntroStarted = false;
    float introTime = 0;
    int defeated = 0;
    bool isFighting = false;
    bool isLost = false;
    float lastMoment = 0;
};
}
