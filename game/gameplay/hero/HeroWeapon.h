#pragma once

#include "game/defs/DefPowerup.h"

namespace Tavrel
{
class JetpackHero;

// Draws, fires and puts away what the hero shoots with. He shoots by himself as soon as there is something to hit,
// unless scripts or the control scheme say otherwise.
class HeroWeapon
{
public:
    enum class ShootMode
    {
        Automatic,
        Never,
        Always
    };

    explicit HeroWeapon(JetpackHero& hero) : hero(hero) {}

    void Update(float seconds); // once a step while the hero may shoot
    void PutAway();             // at once
    void Reload();              // the next shots come immediately
    const DefPowerup* GetDefault() const;
    const DefPowerup* GetCurrent() const; // the power-up's, or his own
    bool IsShooting() const { return isShooting; }

    ShootMode shootMode = ShootMode::Automatic;
    bool isShootHeld = false;  // by the button on the screen
    bool isEventFired = false; // of a jetpack that shoots with its animation

private:
    enum class Phase
    {
        Holstered,
        Drawing,
        Ready,
        Holstering,
        Away
    };
    bool WantsToShoot() const;
    void Fire(const DefPowerup& source, bool isMain, bool isExtra);

    JetpackHero& hero;
    Phase phase = Phase::Holstered;
    DefRef<DefPowerup> drawn;
    bool isShooting = false;
    float mainTime = 0;
    float extraTime = 0;
    float specialTime = 0;
    float specialInterval = -1;
    int shotsUntilCritical = 0;
    int loopSound = 0;
};
}
