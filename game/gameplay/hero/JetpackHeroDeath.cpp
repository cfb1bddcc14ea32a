/*
 * Takes the hero from a hit to death, ice or recovery. A damage report settles at once what health
 * remains, by the rules of the game mode, the boss rush or the last chance, while the effects wait
 * for ShowDamage, which reads the health that finally stands. The states for freezing, dying,
 * lying dead and reviving hand over by setting requestedState. They share flight.velocity, tumble
 * and revival: the tumble decides the pose in which he lies and gets up, and revival carries the
 * speed across the death.
 */
#include "engine/core/MathHelpers.h"
#include "engine/core/Random.h"
#include "game/defs/DefBadge.h"
#include "game/defs/DefBossRush.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefSkin.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/HeroAttachments.h"
#include "game/gameplay/hero/HeroUpgrades.h"
#include "game/gameplay/hero/HeroWeapon.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/waves/BossRush.h"
#include "game/gameplay/waves/WaveDifficulty.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameInput.h"
#include "game/gameplay/world/RunScore.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

// Damage, freezing, death and revival of the hero.
namespace Tavrel
{
// Hits

void JetpackHero::OnDamage(const DamageReport& report)
{
    GameEntity& entity = GetEntity();
    animator.ShowHurt(report.element);
    hurtBy = report.element;
    timeWithoutDamage = 0;
    ProtectFor(settings.invulnerabilityTime.damageReceived);
    safeTime = settings.invulnerabilityTime.damageReceived;

    // A report that starts at zero health or takes nothing off is no loss, so it costs neither a
    // life nor a boss rush hit.
    const bool isLoss = report.healthBefore > 0 && report.healthAfter < report.healthBefore;
    const DefGameMode* const mode = GetWorld().GetGameMode();
    if (mode && mode->hero.health.type == GameModeHero::HealthType::Lives)
    {
        if (!isLoss)
            return;
        GetWorld().GetScore().AddLives(-1);
        // Lives replace the health bar here: while one is left the damage is undone, and with the
        // last one gone health drops to 0, which CheckDeath turns into Dying.
        entity.SetHealth(GetWorld().GetScore().GetLives() < 1 ? 0 : report.healthBefore);
    }
    else if (mode && mode->hero.health.type == GameModeHero::HealthType::Invulnerable)
        entity.SetHealth(report.healthBefore);
    else if (GetWorld().GetKind() == RunKind::BossRush)
    {
        // A false result from TakeHit kills him outright, however much health the hit had left.
        if (isLoss)
            entity.SetHealth(GetWorld().GetWaves().GetBossRush().TakeHit() ? report.healthBefore : 0);
    }
    else if (report.healthAfter <= 0 && settings.lastChance.isEnabled)
        TakeLastChance(report.healthBefore);
}

// Saves him from a deadly hit only if he had enough health before it. With a maximum of 200 and
// healthPercent 30, a hit taken at 50 is 25 percent and still kills, while one taken at 60 is 30
// percent and leaves him alive. The test for a positive maximum also keeps the division valid.
void JetpackHero::TakeLastChance(float healthBefore)
{
    const HeroSettings::LastChance& chance = settings.lastChance;
    const float whole = GetEntity().GetMaxHealth();
    if (whole <= 0 || healthBefore * 100 / whole < float(chance.healthPercent))
        return;
    const int left = Random::GetGlobal().NextBetween(chance.newHealthPercentMin, chance.newHealthPercentMax);
    GetEntity().SetHealth(whole * float(left) / 100);
}

// A freezing hit uses its own value and ignores badges. Otherwise the first matching badge with a
// positive value wins, and further ones do not add up. The call also plays that badge's effect, so
// it is more than a query.
float JetpackHero::GetDamageReduction(DamageElement element)
{
    if (isFreezingHit)
        return float(settings.freeze.damagePercent);
    for (const DefBadge& badge : GetDefs<DefBadge>())
        if (badge.type == DefBadge::Type::Resistance && badge.resistance == element)
            if (const float value = GetWorld().GetLoadout().GetValue(badge); value > 0)
            {
                GetEntity().attachments.Play(badge.effect);
                return value;
            }
    return 0;
}

bool JetpackHero::IsInvulnerable() const
{
    // Outside Flying and Frozen nothing hurts him. That also keeps CheckDeath from starting a
    // second death in other states while health is still 0.
    return HasWon() || (powerup && powerup->isInvulnerable) || (state != State::Flying && state != State::Frozen);
}

void JetpackHero::ProtectFor(float seconds)
{
    const bool isBossRush = GetWorld().GetKind() == RunKind::BossRush;
    GetEntity().ProtectFor(seconds * (isBossRush ? GetDefs<DefBossRushBoss>().invulnerabilityFactor : 1));
}

void JetpackHero::StartAgainSafely()
{
    constexpr float Time = 1;
    ProtectFor(Time);
    // The longer time wins, so a restart cannot cut short the flashing of an earlier hit.
    safeTime = std::max(safeTime, Time);
}

// Shows how long he is invulnerable after a hit, a revive or a break
void JetpackHero::FlashWhileSafe(float seconds)
{
    constexpr float Pause = 0.3f;
    safeTime = std::max(safeTime - seconds, 0.0f);
    // The pause runs on in states that do not flash, so flashing can begin at once on return to
    // Flying. One second of safety gives about four blinks, at 0, 0.3, 0.6 and 0.9.
    untilFlash -= seconds;
    if (safeTime == 0 || untilFlash > 0 || state != State::Flying)
        return;
    GetEntity().StartBlink();
    untilFlash = Pause;
}

// One step after the hit, when its outcome is known
void JetpackHero::ShowDamage()
{
    const bool isAlive = GetEntity().GetHealth() > 0;
    if (hurtBy)
    {
        // The element is added as an offset, so the damage and the death events must each stand in
        // the order of DamageElement. An element of value 2 fires the event two places after the
        // basic one.
        const HeroEvent first = isAlive ? HeroEvent::DamageReceivedBasic : HeroEvent::DieBasic;
        if (isAlive || !isDeathShown)
            FireEvent(HeroEvent(int(first) + int(*hurtBy)));
        if (isAlive && skin)
            GetEntity().attachments.PlaySound(skin->flinchSoundCue.Get());
        if (!isAlive && !isDeathShown && skin && skin->character)
            GetEntity().attachments.PlaySound(skin->character->deathSoundCue.Get());
        // Remembers that the death was shown, so more hits on a dead hero stay silent. Health
        // above zero clears it again below.
        isDeathShown |= !isAlive;
        hurtBy.reset();
    }
    if (isAlive)
        isDeathShown = false;
}

// Frozen

void JetpackHero::EnterFrozen()
{
    weapon->PutAway();
    frozen.timeLeft = settings.freeze.freezeTime;
    frozen.touchesLeft = settings.freeze.touches;
    // The handle is kept because LeaveFrozen has to stop this effect.
    frozen.effect = GetEntity().attachments.Play(settings.freezeEffectIdle);
    GetEntity().attachments.Play(settings.freezeEffectStart);
    animator.Play(HeroAnim::Freeze, false);
    flight.velocity.y = 0;
    flight.isHeld = true; // he hangs in the air
    isThrusting = false;
    GetEntity().tint = Colour::FromBytes(70, 118, 128); // icy; 128 is full strength
}

void JetpackHero::UpdateFrozen(float seconds)
{
    Fly(seconds);
    CheckDeath();
    frozen.timeLeft -= seconds;
    if (GameInput::GetInstance() && GameInput::GetInstance()->WasPressedLatched(GameInputButton::Jump))
    {
        --frozen.touchesLeft;
        GetEntity().attachments.Play(settings.freezeEffectTouch);
        animator.Play(HeroAnim::FreezeTouch, false);
    }
    // Enough touches or enough time break the ice. The comparison with state lets a Dying request
    // from CheckDeath stand; without it a hero killed in the ice would fly on.
    if ((frozen.touchesLeft <= 0 || frozen.timeLeft <= 0) && requestedState == state)
        requestedState = State::Flying;
    flightTime += seconds;
}

void JetpackHero::LeaveFrozen()
{
    GetEntity().attachments.Stop(std::exchange(frozen.effect, 0));
    GetEntity().attachments.Play(settings.freezeEffectBreak);
    ProtectFor(settings.freeze.invincibilityTime);
    flight.isHeld = false;
    GetEntity().tint = ColourWhite;
    animator.Restart(HeroAnimator::Move::JumpDown);
}

// Dying: he tumbles through the air, bounces, slides and lies still.

namespace
{
constexpr float MinSpin = 8 * RadiansPerDegree; // per sixtieth of a second
constexpr float MaxSpin = 18 * RadiansPerDegree;
constexpr float Gravity = 14.4f;
constexpr float AirDrag = 0.98f; // speed left after a sixtieth of a second
constexpr float FloorDrag = 0.94f;
constexpr float SpinDrag = 0.97f;
constexpr float LandingTurn = 0.8f; // the angle goes as fast as the pose of the slide, which has its own, comes
constexpr float HardBounce = 4;
constexpr float Stillness = 1.0f / 15;
}

void JetpackHero::EnterDying()
{
    GetEntity().isFlipped = false;
    steering.Stop();
    weapon->PutAway();
    // LeaveReviving works out the new target speed from this.
    revival.speedAtDeath = targetSpeed;
    tumble.spin = Random::GetGlobal().NextBetween(-MinSpin / 4, MinSpin / 4);
    tumble.isSliding = isThrusting = false;
    PlayBounce();
    const auto entities = GetWorld().GetEntities().size(); // dying ones may spawn others
    // An index stays valid when OnHeroDied makes the list grow, which an iterator might not.
    for (size_t i = 0; i < entities; ++i)
        if (GameEntity& each = *GetWorld().GetEntities()[i]; &each != &GetEntity() && each.GetController())
            each.GetController()->OnHeroDied();
    attachments->ComeLoose();
}

void JetpackHero::PlayBounce()
{
    constexpr int Count = 3;
    const int drawn = int(Random::GetGlobal().NextBelow(Count));
    // Avoids showing the same pose twice running: drawing 2 after 2 gives 0. The three bounce
    // animations must follow each other in HeroAnim.
    tumble.bounce = drawn == tumble.bounce ? (drawn + 1) % Count : drawn;
    animator.Play(HeroAnim(int(HeroAnim::DeadBounce1) + tumble.bounce), true);
}

void JetpackHero::UpdateDying(float seconds)
{
    // Drag factors are meant for a sixtieth of a second, so they are raised to this power. At 30
    // updates a second steps is 2 and the floor leaves 0.94 * 0.94, about 0.88, of the speed.
    const float steps = seconds * 60;
    Vector2& velocity = flight.velocity;
    const bool isOnGround = IsOnGround();
    // Positive y is downwards. The test skips a hero who is already rising from his last bounce.
    if (isOnGround && velocity.y > 0)
        Bounce(seconds);
    if (!flight.isHeld)
        velocity.y = (velocity.y + seconds * Gravity) * std::pow(AirDrag, steps);
    if (isOnGround || flight.isHeld)
    {
        // This is 4/15, about 0.27. Drag alone only shrinks the speed by a share, so below this a
        // fixed amount comes off in each update too and brings him to rest sooner.
        constexpr float AlmostStill = 16 * Stillness / 4;
        velocity.x *= std::pow(FloorDrag, steps);
        if (velocity.x <= AlmostStill)
            velocity.x -= 1.0f / 480;
    }
    if (velocity.x <= Stillness && (isOnGround || flight.isHeld))
    {
        // After a win he gets up directly, skipping Dead with its lost life and paused sound. A
        // held hero may stop in mid-air, as he will not reach a floor.
        requestedState = HasWon() ? State::Reviving : State::Dead;
        velocity.x = 0;
    }
    MoveFreely(seconds);
    if (tumble.isSliding)
    {
        // Turns him level by a share of what is left: 90 degrees become 72 after one step and 57.6
        // after two.
        GetEntity().SetRotation(GetEntity().GetRotation() * std::pow(LandingTurn, steps));
        return animator.Play(tumble.isFaceDown ? HeroAnim::DeadSlideDown : HeroAnim::DeadSlideUp, true);
    }
    tumble.spin *= std::pow(SpinDrag, steps);
    GetEntity().SetRotation(GetEntity().GetRotation() + tumble.spin * steps);
}

void JetpackHero::Bounce(float seconds)
{
    float& fall = flight.velocity.y;
    const float scale = JetpackFlight::GetTimeScale(GetFlightSettings(seconds), flight.velocity.x, seconds);
    const float strength = std::min(scale * fall * 0.125f, 4.0f);
    if (fall > HardBounce)
    {
        PlayBounce();
        FireEvent(HeroEvent::DyingBounce);
    }
    else if (!tumble.isSliding)
    {
        constexpr float Turn = 2 * std::numbers::pi_v<float>;
        // Folds whole turns away, leaving half a turn at most to either side. A rotation of 350
        // degrees becomes -10, so he slides face up and has only 10 degrees to unwind.
        const float angle = std::remainder(GetEntity().GetRotation(), Turn);
        tumble.isFaceDown = angle > 0;
        tumble.isSliding = true;
        GetEntity().SetRotation(angle);
        FireEvent(HeroEvent::DyingSlide);
        if (jetpackSkin)
            tumble.slideSound = GetEntity().attachments.PlaySound(jetpackSkin->sounds.slide.Get());
    }
    tumble.spin = tumble.isSliding ? 0 : strength * Random::GetGlobal().NextBetween(MinSpin, MaxSpin);
    // Landing at 10 throws him up at 9.9; at 4 or less he stays down. The spin above must be
    // worked out first, as its strength comes from the old fall speed.
    fall = fall > HardBounce ? fall * -0.99f : 0;
}

void JetpackHero::MoveFreely(float seconds)
{
    const WorldView& view = GetWorld().GetView();
    // Velocities are distances per sixtieth of a second, hence the factor 60.
    Vector2 position = GetEntity().GetPosition() + flight.velocity * (seconds * 60);
    const float highest = view.GetCeilingAt(position) + GetHalfHeight();
    const float lowest = view.GetFloorAt(position) - GetHalfHeight();
    // Where floor and ceiling are closer than his height, highest would exceed lowest, and
    // std::clamp needs ordered bounds. The floor wins then.
    position.y = std::clamp(position.y, std::min(highest, lowest), lowest);
    GetEntity().SetPosition(position);
}

// Dead

void JetpackHero::EnterDead()
{
    const WaveDirector& waves = GetWorld().GetWaves();
    // Noted at death for LeaveReviving: dying to a boss or miniboss does not lower the speed.
    revival.keepsSpeed = waves.IsBossFight() || waves.IsMinibossWave();
    GetEntity().SetRotation(0);
    animator.Play(tumble.isFaceDown ? HeroAnim::DeadFloorDown : HeroAnim::DeadFloorUp, true);
    GetEntity().attachments.StopSound(std::exchange(tumble.slideSound, 0));
    GetEntity().attachments.Stop(std::exchange(eventEffect, 0));
    if (GetWorld().GetGameMode())
        GetWorld().GetScore().AddLives(-1);
    GameSoundManager::GetInstance()->SetGameplayPaused(true);
}

// Reviving

void JetpackHero::EnterReviving()
{
    revival.isGettingUp = false;
    GetEntity().SetRotation(0);
    // EnterDead stops this sound too, but a hero who has won comes here straight from Dying.
    GetEntity().attachments.StopSound(std::exchange(tumble.slideSound, 0));
    GameSoundManager::GetInstance()->SetGameplayPaused(false);
    FireEvent(HeroEvent::ReviveStart);
    if (!HasWon())
        ReportToMissions(MissionType::Revive);
}

void JetpackHero::UpdateReviving(float seconds)
{
    constexpr float Hop = -1.5f;
    if (!revival.isGettingUp && stateTime < settings.anims.reviveDelay)
        return;
    if (!revival.isGettingUp)
    {
        revival.isGettingUp = true;
        animator.Play(tumble.isFaceDown ? HeroAnim::DeadReviveDown : HeroAnim::DeadReviveUp, false);
        // MoveFreely adds no gravity, so he rises steadily at 1.5 per sixtieth, or 90 units a
        // second, until the animation ends or the ceiling stops him.
        flight.velocity = {0, Hop};
        attachments->Return();
    }
    else if (GetEntity().IsAnimationComplete())
        requestedState = State::Flying;
    else
        MoveFreely(seconds);
}

void JetpackHero::LeaveReviving()
{
    if (!HasWon()) // otherwise there is still loot to collect
        GetWorld().ClearEntities({}, nullptr);
    GetEntity().SetHealth(GetEntity().GetMaxHealth());
    ProtectFor(settings.invulnerabilityTime.revive);
    safeTime = settings.invulnerabilityTime.revive;
    animator.Restart();
    // Drops a hit not yet shown, or it would be played on the revived hero.
    hurtBy.reset();
    if (!steering.IsBy(DefControlScheme::Type::Original))
    {
        constexpr float OffsetAfterRevive = 180;
        GetWorld().GetView().SetHeroOffset(OffsetAfterRevive);
    }
    attachments->Attach();

    targetSpeed = revival.speedAtDeath;
    // Lowers the speed only when he died at least as fast as at the last lowering, so quick deaths
    // in a row do not add up. With a step of 0.5 and 2 times, dying at 10 restarts him towards 9;
    // dying again at 9.5 costs nothing, since 9.5 is below the remembered 10.
    if (!revival.keepsSpeed && targetSpeed >= revival.speedBeforeDeath)
    {
        const int times = GetWorld().GetWaves().GetDifficulty().GetSettings().reviveDecreaseTimesHeroSpeed;
        targetSpeed = std::max(targetSpeed - settings.incrSpeedPerWave * float(times), GetMinimumSpeed());
        revival.speedBeforeDeath = revival.speedAtDeath;
    }
    constexpr float MinStart = 3;
    // He sets off at 3 or more but not above the target: a minimum of 2 gives 3 with a target of
    // 9, and 2.5 with a target of 2.5.
    flight.velocity.x = std::min(std::max(GetMinimumSpeed(), MinStart), targetSpeed);
    flight.isHeld = false;
    // EnterDying put the weapon away, so a power-up that is still running needs it loaded again.
    if (powerup)
        weapon->Reload();
    FireEvent(HeroEvent::ReviveCompleted);
    upgrades->ApplyAll();
}
}
