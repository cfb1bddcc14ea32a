#pragma once

#include "game/defs/DefPowerup.h"

namespace Tavrel
{
class JetpackHero;
enum class EntityKind;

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

    explicit HeroWeapon(JetpackHero& hero);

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
        Holstering
    };
    bool IsShootingByHand() const; // only while the button is held
    bool WantsToShoot() const;
    void Handle(const DefPowerup* weapon, bool isShown);
    void ShowShooting(bool hasFired);
    void Holster();
    void PlaySoundLoop();

    void FireWhenDue(const DefPowerup& weapon);
    void FireMain(const DefPowerup& weapon);
    void FireExtra(const DefPowerup& weapon);
    void FireFromJetpack();
    void Spawn(const DefPowerup& weapon, const DefEntity* shot, const AsciiString& bone, EntityKind kind);
    float GetMainPeriod(const DefPowerup& weapon) const;
    bool IsCritical(const DefPowerup& weapon);

    JetpackHero& hero;
    const float fireRateBonus; // seconds
    Phase phase = Phase::Holstered;
    DefRef<DefPowerup> drawn;
    bool isShooting = false;
    float mainTime = 0; // since the last shot
    float extraTime = 0;
    float specialTime = 0;
    float specialInterval = -1; // until the jetpack's next one; below 0: to be drawn
    int shotsUntilCritical = 0;
    int loopSound = 0;
};
}
