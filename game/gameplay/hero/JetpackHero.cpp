/*
 * Runs the hero as a state machine. Requests from outside and from the states themselves only set
 * requestedState; the next Update carries out the change, leaving the old state before entering
 * the new one, and then lets the current state move him. Damage display, mission reports,
 * attachments and exhaust follow in the same step. The remaining methods answer questions about
 * the run from the state, the waves and the game mode. Several of them compare states with < or >,
 * so the order of the State enum matters.
 */
#include "game/gameplay/hero/JetpackHero.h"

#include "game/defs/DefBehavior.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefSoundCue.h"
#include "game/defs/DefSprite.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/HeroAttachments.h"
#include "game/gameplay/hero/HeroUpgrades.h"
#include "game/gameplay/hero/HeroWeapon.h"
#include "game/gameplay/hero/JetpackExhaust.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/waves/WaveDifficulty.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/RunScore.h"

#include <algorithm>

namespace Tavrel
{
// Members are initialised in the order of their declaration, and the exhaust's constructor already
// asks the hero for his jetpack skin and attachments. Both must therefore stay declared before it.
JetpackHero::JetpackHero(GameEntity& entity)
    : EntityController(entity), settings(*entity.GetDefinition()->behavior->hero), animator(*this),
      jetpackSkin(GetWorld().GetLoadout().jetpackSkin), skin(GetWorld().GetLoadout().heroSkin),
      attachments(std::make_unique<HeroAttachments>(*this)), exhaust(std::make_unique<JetpackExhaust>(*this)),
      weapon(std::make_unique<HeroWeapon>(*this)), upgrades(std::make_unique<HeroUpgrades>(*this))
{
    entity.diesWithoutHealth = false; // his death is handled here
    entity.animationListener = this;
    EnterIntro();
}

// Defined here because the header only declares the classes that the unique_ptrs own, and deleting
// them needs the full types.
JetpackHero::~JetpackHero()
{
    GetEntity().animationListener = nullptr;
    if (state == State::Dead)
        GameSoundManager::GetInstance()->SetGameplayPaused(false);
}

GameplayWorld& JetpackHero::GetWorld() const { return GetEntity().GetWorld(); }
const DefSprite* JetpackHero::GetSprite() const { return skin ? skin->sprite.Get() : nullptr; }

// States

void JetpackHero::ChangeState(State next)
{
    Leave(state);
    const State from = std::exchange(state, next);
    // Set before Enter, so that a request made while entering survives until the next step.
    requestedState = next;
    stateTime = 0;
    isFreezingHit = false;
    Enter(next, from);
}

void JetpackHero::Enter(State next, State from)
{
    switch (next)
    {
    case State::Intro: return EnterIntro();
    case State::Flying:
        // States after Frozen are those from Dying on, so this applies when he comes back from a
        // death, not after a ride or a freeze. He then hangs without gravity until the first
        // thrust, which clears isHeld.
        if (from > State::Frozen && IsInFreeChallenge())
            flight.isHeld = true;
        return StartJetpack();
    case State::Riding: return EnterRiding();
    case State::Frozen: return EnterFrozen();
    case State::Dying: return EnterDying();
    case State::Dead: return EnterDead();
    case State::Reviving: return EnterReviving();
    case State::FinalPrepare: return EnterFinalPrepare();
    case State::FinalBoost: return EnterFinalBoost();
    }
}

void JetpackHero::Leave(State from)
{
    switch (from)
    {
    case State::Intro: return LeaveIntro();
    // The number is zeroed along with the stop, so that no later call can stop this effect again
    // by an outdated number.
    case State::Flying: return GetEntity().attachments.Stop(std::exchange(jetpackEffect, 0));
    case State::Riding: return LeaveRiding();
    case State::Frozen: return LeaveFrozen();
    case State::Reviving: return LeaveReviving();
    default: return;
    }
}

void JetpackHero::Update(float seconds)
{
    // The one place in a step where the state changes. Of several requests made since the last
    // step, the latest wins, and a request for the present state does nothing.
    if (requestedState != state)
        ChangeState(requestedState);
    effectPause = std::max(effectPause - seconds, 0.0f);
    stateTime += seconds;
    if (!IsThrusting())
        weapon->StopDropEffect();
    UpdatePowerup();
    Cheer(seconds);
    UpdateState(seconds);
    ShowDamage();
    FlashWhileSafe(seconds);
    // Repeated in each step of the fight, so a speed set through SetVelocity doesn't outlast this
    // point.
    if (GetWorld().GetWaves().IsBossFight() &&
        GetWorld().GetKind() != RunKind::Endless) // endless runs continue after the boss
        targetSpeed = settings.endSpeed;
    if (GetWorld().GetOutcome() != RunOutcome::Running)
        GetEntity().isInvulnerable = true; // nobody dies after the end

    timeWithoutDamage += seconds;
    if (MissionsService* missions = MissionsService::GetInstance())
        missions->ReportNoDamageTime(timeWithoutDamage);
    attachments->Update(seconds);
    // The exhaust asks the attachments for its nozzle and the entity for its position, so it comes
    // after both have been updated.
    exhaust->Update(seconds);
}

void JetpackHero::UpdateState(float seconds)
{
    switch (state)
    {
    case State::Intro: return UpdateIntro(seconds);
    case State::Flying: return UpdateFlying(seconds);
    case State::Riding: return UpdateRiding(seconds);
    case State::Frozen: return UpdateFrozen(seconds);
    case State::Dying: return UpdateDying(seconds);
    case State::Dead:
        // Requests the state directly instead of through RequestRevive, so this revival isn't
        // counted and the wave difficulty doesn't hear of it.
        if (HasWon()) // by a last shot that was on its way
            requestedState = State::Reviving;
        return;
    case State::Reviving: return UpdateReviving(seconds);
    case State::FinalPrepare: return UpdateFinalPrepare(seconds);
    case State::FinalBoost: return UpdateFinalBoost(seconds);
    }
}

void JetpackHero::UpdateVisual() { attachments->Place(); }

// Requests

void JetpackHero::RequestRevive()
{
    // The second test matters when this is called twice before the next step: the state is still
    // Dead then, and the revival would be counted twice.
    if (state != State::Dead || requestedState == State::Reviving)
        return;
    requestedState = State::Reviving;
    ++revival.count;
    GetWorld().GetWaves().GetDifficulty().OnHeroRevived();
}

void JetpackHero::Freeze()
{
    if (state != State::Flying)
        return;
    requestedState = State::Frozen;
    isFreezingHit = true;
}

void JetpackHero::OnWaveCompleted(bool isFinal)
{
    // The final wave only leaves a note here and doesn't touch the speed. Other waves add their
    // increment in the states from Intro to Frozen; the clamp also brings a script's speed back
    // into the hero's range.
    if (isFinal)
        takeOff.isRequested = true;
    else if (state <= State::Frozen)
        targetSpeed = std::clamp(targetSpeed + settings.incrSpeedPerWave, settings.startSpeed, settings.endSpeed);
}

// Questions

bool JetpackHero::IsThrusting() const
{
    const bool hasNoFlame = state == State::Riding || state == State::Dying || state == State::Dead ||
                            state == State::Reviving || state == State::FinalBoost || takeOff.isPullingBack;
    if (hasNoFlame || (powerup && powerup->hidesFlame))
        return false;
    // A jetpack that is always on shows its flame in the air even without thrust, but not on the
    // ground.
    return isThrusting || (jetpackSkin && jetpackSkin->isAlwaysOn && IsAirborne());
}

bool JetpackHero::HasWon() const
{
    // Only story runs can be won this way. The win holds from the final wave's completion through
    // both final states, or as soon as the boss is beaten.
    return GetWorld().IsStoryRun() &&
           (takeOff.isRequested || state >= State::FinalPrepare || GetWorld().GetWaves().IsBossBeaten());
}

bool JetpackHero::AcceptsWaves() const
{
    return state == State::Flying || state == State::Riding || state == State::Frozen;
}

bool JetpackHero::IsAboveMotionSicknessSpeed() const { return flight.velocity.x > settings.motionSicknessSpeed; }

bool JetpackHero::CanStartWowMoment() const
{
    constexpr float MinFlight = 2;
    const GameplayWorld& world = GetWorld();
    // The lab has no start to wait for; elsewhere the run's logic must have started as well.
    const bool hasStart = !world.IsInLab();
    return AcceptsWaves() && flightTime > MinFlight && (!hasStart || world.IsLogicStarted());
}

// Checks the game mode's end conditions. If several hold, the last one is the reason.
bool JetpackHero::GetRunEnd(RunOutcome& outcome, FinishReason& reason) const
{
    const DefGameMode* const mode = GetWorld().GetGameMode();
    if (!mode || state == State::Intro)
        return false;
    const WaveDirector& waves = GetWorld().GetWaves();
    bool isOver = false;
    outcome = RunOutcome::Won;
    const auto end = [&](FinishReason why)
    {
        reason = why;
        isOver = true;
    };

    // Death doesn't end a run whose mode makes him invulnerable, but a lost vehicle does.
    const bool isDead = state == State::Dead && mode->hero.health.type != GameModeHero::HealthType::Invulnerable;
    if (mode->finish.whenHeroDies && (isVehicleLost || isDead))
    {
        outcome = RunOutcome::GameOver;
        end(FinishReason::HeroDie);
    }
    // Extra time extends the mode's duration: 60 seconds plus 15 extra end the run once its time
    // exceeds 75.
    const float limit = mode->score.duration + GetWorld().extraTime;
    if (mode->finish.whenTimeIsUp && mode->score.hasDuration && GetWorld().GetRunTime() > limit)
    {
        if (!mode->finish.isTimeUpWin)
            outcome = RunOutcome::TimeOut;
        end(FinishReason::TimeUp);
    }
    // While he is dying or dead, having played all waves doesn't count. An empty list of waves
    // never ends the run here.
    if (mode->finish.whenLastWaveFinished && !mode->waves.waves.empty() && waves.HasPlayedAll() &&
        state != State::Dying && state != State::Dead)
        end(FinishReason::LastWaveFinished);
    if (mode->finish.whenMaxScoreReached && GetWorld().GetScore().ComputeChallengeScore().total >= mode->score.maxScore)
        end(FinishReason::MaxScoreReached);
    return isOver;
}

const DefControlScheme* JetpackHero::GetControlScheme() const
{
    const DefControlSchemesList& schemes = GetDefs<DefControlScheme>();
    // Empty when no wave has a kind at present. That case and a kind without a scheme of its own
    // both fall back to the default scheme.
    const std::optional<WavesType> kind = GetWorld().GetWaves().GetCurrentKind();
    const DefControlScheme* ofWave = kind ? schemes.schemesPerWaveType[size_t(*kind)].Get() : nullptr;
    return ofWave ? ofWave : schemes.defaultScheme.Get();
}

bool JetpackHero::GetPoint(const AsciiString& bone, Vector2& point) const
{
    return attachments && attachments->GetPoint(bone, point);
}
}
