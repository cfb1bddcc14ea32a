/*
 * Decides which weapon the hero holds and when it fires. Update advances the timers, asks
 * WantsToShoot and passes the weapon to Handle, whose phases run from Holstered through Drawing,
 * Ready and Holstering back to Holstered. Drawing and Holstering last until the animation on Track
 * is complete, and the weapon fires only in Ready, through FireWhenDue. Drops from the jetpack do
 * not depend on the phase.
 */
#include "game/gameplay/hero/HeroWeapon.h"

#include "engine/core/Random.h"
#include "game/defs/DefBadge.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefSoundCue.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/HeroAttachments.h"
#include "game/gameplay/hero/HeroUpgrades.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/RunPowerups.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
namespace
{
constexpr int Track = 1; // track of the hero's figure; the first one has the flight animations
}

HeroWeapon::HeroWeapon(JetpackHero& hero)
    : hero(hero), fireRateBonus(hero.GetWorld().GetLoadout().GetBadgeValue(DefBadge::Type::FireRate))
{
}

// Choosing the weapon

const DefPowerup* HeroWeapon::GetDefault() const
{
    // Upgraded bullets replace the default weapon as a whole. Other methods compare addresses with
    // this result to tell the default from a power-up.
    const DefUpgrade::Level* const upgrade = hero.GetUpgrades().GetSettings(DefUpgrade::Type::BulletsMain);
    return upgrade && upgrade->powerup ? upgrade->powerup.Get() : hero.GetSettings().defaultWeapon.Get();
}

const DefPowerup* HeroWeapon::GetCurrent() const
{
    const DefPowerup* const active = hero.GetWorld().GetPowerups().GetActive();
    // A power-up of another kind leaves the default weapon in his hand.
    const bool isWeapon = active && (active->type == DefPowerup::Type::Weapon || active->heroAnims.usesHeroShootAnims);
    return isWeapon ? active : GetDefault();
}

// Timing

bool HeroWeapon::IsShootingByHand() const
{
    const DefControlScheme* const scheme = hero.GetControlScheme();
    return scheme && scheme->type == DefControlScheme::Type::Buttons && scheme->buttons.hasShoot;
}

bool HeroWeapon::WantsToShoot() const
{
    const GameplayWorld& world = hero.GetWorld();
    const DefPowerup* const active = hero.GetWorld().GetPowerups().GetActive();
    // The order sets the priority: a bonus that forbids shooting beats the button, the button
    // beats shootMode, and only with ShootMode::Default do the game mode and the waves decide.
    if (active && active->type == DefPowerup::Type::Bonus && !active->allowsShooting)
        return false;
    if (IsShootingByHand())
        return isShootHeld;
    if (shootMode != ShootMode::Default)
        return shootMode == ShootMode::Always;
    const DefGameMode* const mode = world.GetGameMode();
    const WaveDirector& waves = world.GetWaves();
    return (!mode || mode->hero.canShoot || mode->hero.powerup || mode->hero.vehicle) && !waves.IsShootingIgnored() &&
           (waves.IsFight() || waves.HasTargetsAhead());
}

void HeroWeapon::Update(float seconds)
{
    mainTime += seconds;
    extraTime += seconds;
    specialTime += seconds;
    isShooting = WantsToShoot();
    const DefPowerup* const weapon = GetCurrent();
    // The default weapon is out only while he shoots, unless the player shoots by hand. A
    // power-up's weapon stays out. The null check matters, as Handle dereferences the weapon when
    // isShown is true.
    Handle(weapon, weapon && (isShooting || IsShootingByHand() || weapon != GetDefault()));
    FireFromJetpack();
    PlaySoundLoop();
}

// Phases: drawing the weapon, shooting, putting it away.
void HeroWeapon::Handle(const DefPowerup* weapon, bool isShown)
{
    const bool isMoveOver = hero.GetEntity().IsAnimationComplete(Track);
    switch (phase)
    {
    case Phase::Holstered:
        if (!isShown)
            return;
        drawn = weapon;
        hero.PlayAnimation(weapon->heroAnims.start, false, Track);
        hero.GetAttachments().ShowWeapon(*weapon);
        phase = Phase::Drawing;
        return;
    case Phase::Drawing:
        if (isMoveOver)
            phase = Phase::Ready;
        return;
    case Phase::Ready:
        // A change of weapon, a new default from an upgrade included, first puts the old one away.
        // Holstered then draws the new one in a later step.
        if (isShown && drawn == weapon)
            return FireWhenDue(*weapon);
        return Holster();
    case Phase::Holstering:
        if (isMoveOver)
            PutAway();
        return;
    }
}

void HeroWeapon::Holster()
{
    phase = Phase::Holstering;
    if (!drawn)
        return;
    hero.PlayAnimation(drawn->heroAnims.stop, false, Track);
    hero.GetAttachments().PlayOnWeapon(drawn->spriteAnimStop, false);
}

void HeroWeapon::PutAway()
{
    phase = Phase::Holstered;
    // With drawn cleared, PlaySoundLoop stops the loop. One left running would be kept for the
    // next weapon, since a new loop starts only when loopSound is 0.
    drawn = nullptr;
    isShooting = false;
    hero.GetEntity().ClearAnimation(Track);
    hero.GetAttachments().HideWeapon();
    PlaySoundLoop();
}

void HeroWeapon::Reload()
{
    constexpr float Long = 1000;
    // Makes main and extra shots due at once for periods below 1000 seconds. Drops from the
    // jetpack keep their own time.
    mainTime = extraTime = Long;
}

void HeroWeapon::PlaySoundLoop()
{
    const DefSoundCue* const sound = isShooting && drawn ? drawn->shootingSoundLoop.Get() : nullptr;
    if (!sound)
        hero.GetEntity().attachments.StopSound(std::exchange(loopSound, 0));
    else if (!loopSound)
        loopSound = hero.GetEntity().attachments.PlaySound(sound);
}

// Shots

float HeroWeapon::GetMainPeriod(const DefPowerup& weapon) const
{
    if (&weapon != GetDefault())
        return weapon.shootPeriodMain;
    const DefUpgrade::Level* const upgrade = hero.GetUpgrades().GetSettings(DefUpgrade::Type::FireRateIncrease);
    // Bonus and increment are seconds taken off: 0.5 less 0.05 and 0.1 leaves 0.35. At zero or
    // below, a shot is due in every step.
    return weapon.shootPeriodMain - fireRateBonus - (upgrade ? upgrade->increment : 0);
}

void HeroWeapon::FireWhenDue(const DefPowerup& weapon)
{
    const bool hasMain = isShooting && mainTime > GetMainPeriod(weapon);
    const bool hasExtra = isShooting && (weapon.cannonUp || weapon.cannonDown) && extraTime > weapon.shootPeriodExtra;
    if (hasMain)
        FireMain(weapon);
    if (hasExtra)
    {
        FireExtra(weapon);
        extraTime = 0;
    }
    // These upgrades have no timer of their own. They go with a main or an extra shot, and just
    // once if both are due in the same step.
    if (hasMain || hasExtra)
        for (const auto type :
             {DefUpgrade::Type::BulletsSide, DefUpgrade::Type::BulletsDiagonal, DefUpgrade::Type::BulletsBack})
            if (const DefUpgrade::Level* extra = hero.GetUpgrades().GetSettings(type); extra && extra->powerup)
            {
                Spawn(*extra->powerup, extra->powerup->cannon.Get(), extra->powerup->cannonBone, EntityKind::HeroExtra);
                FireExtra(*extra->powerup);
            }
    ShowShooting(hasMain);
}

void HeroWeapon::ShowShooting(bool hasFired)
{
    const DefPowerup::HeroAnims& anims = drawn->heroAnims;
    HeroAttachments& attachments = hero.GetAttachments();
    if (drawn->shootMode == DefPowerup::ShootMode::Loop)
    {
        hero.PlayAnimation(isShooting ? anims.shoot : anims.idle, true, Track);
        if (hasFired || !isShooting)
            attachments.PlayOnWeapon(isShooting ? drawn->spriteAnimShoot : drawn->spriteAnimIdle, true);
        return;
    }
    const bool isOver = hero.GetEntity().IsAnimationComplete(Track);
    // In Restart mode a shot cuts the running animation short. Otherwise a shot that falls within
    // it lets it finish. Idle follows when the animation is over and no new shot came.
    if (hasFired && (isOver || drawn->shootMode == DefPowerup::ShootMode::Restart))
    {
        hero.GetEntity().ClearAnimation(Track);
        hero.PlayAnimation(anims.shoot, false, Track);
        attachments.PlayOnWeapon(drawn->spriteAnimShoot, false);
    }
    else if (isOver)
    {
        hero.PlayAnimation(anims.idle, true, Track);
        attachments.PlayOnWeapon(drawn->spriteAnimIdle, true);
    }
}

// This may draw a random number and set the cooldown, so it must be asked just once per main shot.
// FireMain counts the critical shot itself too: with a criticalCooldown of 3, at most one shot in
// three is critical.
bool HeroWeapon::IsCritical(const DefPowerup& weapon)
{
    if (&weapon != GetDefault() || !weapon.cannonCritical || shotsUntilCritical > 0)
        return false;
    const float chance = hero.GetWorld().GetLoadout().GetBadgeValue(DefBadge::Type::CriticalDamage);
    // The chance is in percent: 25 succeeds for draws below 25, and 0 never succeeds.
    if (Random::GetGlobal().NextBetween(0.0f, 100.0f) >= chance)
        return false;
    shotsUntilCritical = weapon.criticalCooldown;
    return true;
}

// Bubbles that hurt more are larger. Even the first upgrade shows.
float HeroWeapon::GetBubbleSize() const
{
    constexpr float Growth = 0.55f;
    constexpr float Largest = 2.2f;
    const Loadout& loadout = hero.GetWorld().GetLoadout();
    const DefJetpacksList& jetpacks = GetDefs<DefJetpack>();
    if (!loadout.jetpack)
        return 1;
    float attack = jetpacks.GetAttack(*loadout.jetpack, loadout.cannonLevel);
    if (const DefUpgrade::Level* upgrade = hero.GetUpgrades().GetSettings(DefUpgrade::Type::AttackIncrease))
        attack *= 1 + upgrade->increment / 100;
    // The gain is measured against the first jetpack at level 0. The root lets small gains show: 4
    // percent more attack gives a size of 1.11, double gives 1.55 and five times gives 2.1, close
    // to the limit. The inner max keeps a weaker attack from a negative root.
    const float gain = attack / jetpacks.GetAttack(*jetpacks.begin(), 0) - 1;
    return std::min(1 + Growth * std::sqrt(std::max(gain, 0.0f)), Largest);
}

void HeroWeapon::Spawn(const DefPowerup& weapon, const DefEntity* shot, const AsciiString& bone, EntityKind kind)
{
    GameEntity* const spawned = hero.GetEntity().SpawnChild(shot, kind, bone);
    if (!spawned)
        return;
    spawned->SetScale(spawned->GetScale() * GetBubbleSize());
    spawned->growsIntoView = true; // large bubbles would cover his face at once
    spawned->growsWithEnemies = weapon.usesEnemyMultiplier;
    spawned->fliesOn = hero.GetUpgrades().GetLevel(DefUpgrade::Type::BulletsThrough) >= 0;
}

void HeroWeapon::FireMain(const DefPowerup& weapon)
{
    Spawn(weapon, (IsCritical(weapon) ? weapon.cannonCritical : weapon.cannon).Get(), weapon.cannonBone,
          EntityKind::Hero);
    mainTime = 0;
    shotsUntilCritical = std::max(shotsUntilCritical - 1, 0);
}

void HeroWeapon::FireExtra(const DefPowerup& weapon)
{
    Spawn(weapon, weapon.cannonUp.Get(), weapon.cannonUpBone, EntityKind::HeroExtra);
    Spawn(weapon, weapon.cannonDown.Get(), weapon.cannonDownBone, EntityKind::HeroExtra);
}

// Some jetpacks drop things, at intervals or on an animation event.
void HeroWeapon::FireFromJetpack()
{
    const DefJetpackSkin* const jetpack = hero.GetJetpackSkin();
    if (!jetpack || !jetpack->cannonDownEntity || !hero.IsThrusting())
        return;
    const bool isTimed = jetpack->cannonDownSpawnMode == DefJetpackSkin::SpawnMode::Time;
    // A negative interval asks for a new draw. It is then kept until the drop, as drawing again in
    // each step would favour short gaps.
    if (isTimed && specialInterval < 0)
        specialInterval = Random::GetGlobal().NextBetween(jetpack->cannonDownTimeMin, jetpack->cannonDownTimeMax);
    // The time also runs while he is not thrusting, so a timed drop that came due in a pause
    // follows as soon as the thrust returns.
    if (isTimed ? specialTime < specialInterval : !isEventFired)
        return;
    hero.GetEntity().SpawnChild(jetpack->cannonDownEntity.Get(), EntityKind::HeroSpecial, jetpack->cannonDownBone);
    // The old effect must be stopped before its handle is overwritten, or nothing here could stop
    // it later.
    StopDropEffect();
    dropEffect = hero.GetEntity().attachments.Play(jetpack->cannonDownEffect);
    specialTime = 0;
    specialInterval = -1;
    isEventFired = false;
}

void HeroWeapon::StopDropEffect() { hero.GetEntity().attachments.Stop(std::exchange(dropEffect, 0)); }
}
