#pragma once

#include "game/defs/DefBossRush.h"

namespace Tavrel
{
class GameplayWorld;
class WaveDirector;

// One boss after the other, with a moment of rest before each. Some give a life back.
class BossRush
{
public:
    enum class Status
    {
        Off, // the run is none
        Running,
        Won,
        Lost
    };

    BossRush(GameplayWorld& world, WaveDirector& director) : world(world), director(director) {}

    void Begin(); // a run; in any other it does nothing from then on
    void Update(float seconds);

    Status GetStatus() const;
    bool TakeHit(); // false with the last life
    int GetLives() const { return lives; }
    int GetDefeated() const { return defeated; }
    const DefBossRushBoss* GetBoss() const { return boss.Get(); } // the present or last one; null before the first

private:
    enum class Phase
    {
        Start,
        Waiting, // for the hero
        Fighting,
        Won,
        Over
    };
    void Fight(float seconds);
    void BeginIntro();
    void BeginFight();
    void ShowEnd(const DefRef<DefEntity>& entity);

    GameplayWorld& world;
    WaveDirector& director;
    bool isOn = false;
    Phase phase = Phase::Start;
    std::vector<DefRef<DefBossRushBoss>> bosses; // that are still to come
    DefRef<DefBossRushBoss> boss;
    int lives = 0;
    int bossesSinceLife = 0;
    bool isIntroStarted = false;
    float introTime = 0;
    int defeated = 0;
    bool isFighting = false;
    bool isLost = false;
    float lastMoment = 0;
};
}
