#pragma once

#include "game/defs/DefAppCommand.h"
#include "game/defs/DefPowerup.h"

namespace Tavrel
{
class JetpackHero;
enum class EntityKind;

// The hero's weapon. He draws it and fires by himself while there is something to hit, unless a script or the control
// scheme says otherwise.
class HeroWeapon
{
public:
    using ShootMode = DefAppCommand::ShootMode;

    explicit HeroWeapon(JetpackHero& hero);

    void Update(float seconds); // once per step while the hero may shoot
    void PutAway();             // at once
    void Reload();              // makes the next shots immediate
    void StopDropEffect();      // when the jetpack's flame goes out
    const DefPowerup* GetDefault() const;
    const DefPowerup* GetCurrent() const; // the power-up's weapon, or his own

    ShootMode shootMode = ShootMode::Default;
    bool isShootHeld = false;  // by a touch, a key or a controller
    bool isEventFired = false; // by a jetpack that shoots with its animation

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
    float GetBubbleSize() const;
    bool IsCritical(const DefPowerup& weapon);

    JetpackHero& hero;
    const float fireRateBonus; // seconds
    Phase phase = Phase::Holstered;
    DefRef<DefPowerup> drawn;
    bool isShooting = false;
    float mainTime = 0; // since the last shot
    float extraTime = 0;
    float specialTime = 0;
    float specialInterval = -1; // until the jetpack's next one; negative: not rolled yet
    int shotsUntilCritical = 0;
    int loopSound = 0;
    int dropEffect = 0; // of the last thing that the jetpack dropped
};
}
