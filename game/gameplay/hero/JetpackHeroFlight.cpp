/*
 * Brings the hero into the run and then moves him, by jetpack or on a vehicle. The intro and
 * flight updates share Fly, which gathers the speed settings, lets the forces of bosses change
 * them, steps the flight and copies the position back to the entity. Steering runs before it where
 * the player has control, and the death check follows it, because a later request must not replace
 * Dying. On a vehicle none of this runs: he is hidden and simply follows it until it is gone.
 */
#include "game/defs/DefAmount.h"
#include "game/defs/DefBossRush.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefSoundCue.h"
#include "game/defs/DefSprite.h"
#include "game/defs/DefTag.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/HeroAttachments.h"
#include "game/gameplay/hero/HeroUpgrades.h"
#include "game/gameplay/hero/HeroWeapon.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameInput.h"
#include "game/gameplay/world/RunControl.h"
#include "game/gameplay/world/RunPowerups.h"

#include <algorithm>

// The hero's intro, flight and rides.
namespace Tavrel
{
// Intro

void JetpackHero::EnterIntro()
{
    GameEntity& entity = GetEntity();
    flight.velocity = {};
    // Positions mark the middle of his body and y grows downwards, so standing means half his
    // height less than the floor.
    flight.position = {0, WorldView::Floor - GetHalfHeight()};
    entity.SetPosition(flight.position);
    entity.isHidden = true;
    hasStarted = isThrusting = false;
}

// He runs in; the player can use the jetpack a second later.
void JetpackHero::UpdateIntro(float seconds)
{
    constexpr float Wait = 2;
    constexpr float RunUp = 4;
    if (!GetWorld().IsStoryRun() && GetWorld().GetKind() != RunKind::Endless)
        return UpdateModeIntro(seconds);
    if (!hasStarted && stateTime <= Wait)
        return;
    if (!hasStarted)
    {
        GetWorld().BreakWall();
        flight.position.x = -GetEntity().GetSize().x;
        GetEntity().SetPosition(flight.position);
        Start();
        // RunUp and the earliest thrust count from the moment he appears. He is hidden for 2
        // seconds, may thrust after 1 more and is flying 4 after appearing, about 6 in all.
        stateTime = 0;
    }
    steering.Update(seconds);
    Fly(seconds);
    weapon->Update(seconds);
    if (stateTime > RunUp)
        requestedState = State::Flying;
}

// Game modes and the boss rush have their own intro scene, which releases him.
void JetpackHero::UpdateModeIntro(float seconds)
{
    constexpr float StartX = 5000; // far from the world's start
    const DefGameMode* const mode = GetWorld().GetGameMode();
    if (!hasStarted)
    {
        const bool isFree = mode && mode->verticalLimits.type != VerticalLimits::Type::Default;
        GetEntity().SetPosition({StartX, isFree ? 0 : WorldView::Floor - GetHalfHeight()});
        // Without a floor to run on he would fall during the scene; LeaveIntro lets go of him.
        flight.isHeld = IsInFreeChallenge();
        Start();
    }
    Fly(seconds);
    weapon->Update(seconds);
    if (!GetWorld().IsHeroReleased())
        return;
    // Must come before MountVehicle, whose request for Riding replaces this one.
    requestedState = State::Flying;
    flight.velocity.y = 0;
    if (mode && mode->hero.vehicle)
    {
        MountVehicle(mode->hero.vehicle.Get());
        if (GameEntity* mount = GetVehicle())
            mount->SetHealth(GetEntity().GetHealth());
    }
    else if (mode && mode->hero.powerup)
        GetWorld().GetPowerups().Give(mode->hero.powerup.Get(), true);
}

void JetpackHero::Start()
{
    hasStarted = true;
    GetEntity().isHidden = false;
    // The speed is set before the target, as GetMinimumSpeed may read the current velocity.
    flight.velocity = {GetMinimumSpeed(), 0};
    targetSpeed = GetMinimumSpeed();
    StartJetpack();
    if (HudControl* hud = HudControl::GetInstance())
        hud->ShowStart();
}

void JetpackHero::LeaveIntro()
{
    const DefGameMode* const mode = GetWorld().GetGameMode();
    if (!mode)
        return;
    if (mode->hero.health.type == GameModeHero::HealthType::Bar && mode->hero.health.barHealth)
    {
        const float health = float(mode->hero.health.barHealth->amount);
        // The vehicle may have been mounted just before with the hero's old health, so both get
        // the mode's bar.
        for (GameEntity* each : {&GetEntity(), GetVehicle()})
            if (each)
            {
                each->SetMaxHealth(health);
                each->SetHealth(health);
            }
    }
    if (IsInFreeChallenge())
        flight.isHeld = false;
}

bool JetpackHero::IsInFreeChallenge() const
{
    const DefGameMode* const mode = GetWorld().GetGameMode();
    return mode && mode->IsChallenge() && mode->verticalLimits.type == VerticalLimits::Type::Free;
}

void JetpackHero::StartJetpack()
{
    EntityAttachments& effects = GetEntity().attachments;
    // Calling this again while the effect still plays does not start a second one.
    if (jetpackSkin && !effects.IsPlaying(jetpackEffect))
        jetpackEffect = effects.Play(jetpackSkin->effect);
    attachments->ShowIdleJetpack();
}

// Flying

void JetpackHero::UpdateFlying(float seconds)
{
    steering.Update(seconds);
    Fly(seconds);
    CheckDeath();
    weapon->Update(seconds);
    upgrades->Update(seconds);
    // The request is kept until it can be served. A pending Dying takes precedence, which is why
    // CheckDeath has to run first.
    if (takeOff.isRequested && GetWorld().GetKind() != RunKind::BossRush && requestedState == state)
    {
        takeOff.isRequested = false;
        requestedState = State::FinalPrepare;
    }
    flightTime += seconds;
}

float JetpackHero::GetHalfHeight() const { return GetEntity().GetDefinition()->collision.groundCeilingSize; }

bool JetpackHero::IsOnGround() const
{
    const Vector2 position = GetEntity().GetPosition();
    return position.y >= GetWorld().GetView().GetFloorAt(position) - GetHalfHeight();
}

// The boss rush comes before the game mode. Null means no ramp, and speeds then come from the
// hero's own settings.
const VelocityRamp* JetpackHero::GetVelocityRamp() const
{
    if (GetWorld().GetKind() == RunKind::BossRush)
        return &GetDefs<DefBossRushBoss>().velocity;
    const DefGameMode* const mode = GetWorld().GetGameMode();
    return mode && mode->hero.velocity.isCustom ? &mode->hero.velocity : nullptr;
}

float JetpackHero::GetMinimumSpeed() const
{
    const VelocityRamp* const ramp = GetVelocityRamp();
    // With a ramp this is not a constant: a minimum of 4 gives 7 once he flies at 7, so he is not
    // slowed down.
    return ramp ? std::max(flight.velocity.x, ramp->min) : settings.startSpeed;
}

// Starts from the hero's own values, then the power-up's, then the ramp's, which replaces speed
// and inertia but leaves the power-up's thrust and gravity. It is no plain getter, since a ramp
// may raise flight.velocity.x.
JetpackFlight::Settings JetpackHero::GetFlightSettings(float seconds)
{
    JetpackFlight::Settings flying;
    flying.targetSpeed = targetSpeed;
    flying.velocityBase = settings.jetpackVelocityBase;
    flying.velocityScalar = settings.jetpackVelocityScalar;
    if (powerup && powerup->jetpackPhysics.overwritesSpeed)
    {
        flying.inertia = powerup->jetpackPhysics.inertia;
        flying.targetSpeed = powerup->jetpackPhysics.speed;
        flying.thrust = powerup->jetpackPhysics.thrust;
        flying.gravity = powerup->jetpackPhysics.gravity;
    }
    // No ramp while dying: Bounce calls this too, and lifting the speed back to the minimum would
    // keep the slide from ending.
    if (const VelocityRamp* ramp = IsDying() ? nullptr : GetVelocityRamp())
    {
        // From 4 to 10 in 60 seconds gains 0.1 a second. Without a time the gain is the whole
        // maximum, and the clamp below puts him there at once.
        const float gain =
            ramp->timeFromMinToMax > 0 ? (ramp->max - ramp->min) / ramp->timeFromMinToMax * seconds : ramp->max;
        flight.velocity.x = std::max(flight.velocity.x, ramp->min);
        flying.inertia = 0;
        flying.targetSpeed = std::clamp(flight.velocity.x + gain, ramp->min, std::max(ramp->min, ramp->max));
    }
    return flying;
}

// An unknown tag and a tag that no entity carries both give null. With several carriers the first
// one counts.
GameEntity* JetpackHero::FindForce(std::string_view tag) const
{
    const DefEntityTag* const wanted = GetDefs<DefEntityTag>().FindById(tag);
    const std::span<GameEntity* const> found =
        wanted ? GetWorld().GetEntitiesWithTag(wanted) : std::span<GameEntity* const>();
    return found.empty() ? nullptr : found.front();
}

// Some bosses invert gravity, or pull him to a height.
void JetpackHero::FeelForces(JetpackFlight::Settings& flying, float seconds)
{
    constexpr float DrawingSpeed = 60;
    // Set afresh in each flight step, so gravity turns back as soon as the carrier is gone.
    GetEntity().isFlipped = FindForce("turns_gravity");
    if (GetEntity().isFlipped)
    {
        // Both signs turn, so the jetpack still works against gravity and now pushes him down.
        flying.gravity = -flying.gravity;
        flying.thrust = -flying.thrust;
    }
    if (const GameEntity* drawing = FindForce("draws_hero"))
    {
        const float distance = drawing->GetPosition().y - flight.position.y;
        // At most 60 units a second, or 1 in a sixtieth. The clamp moves him just the remaining
        // distance when that is less, so he does not swing past the height.
        flight.position.y += std::clamp(distance, -DrawingSpeed * seconds, DrawingSpeed * seconds);
    }
}

bool JetpackHero::WantsThrust() const
{
    constexpr float EarliestThrust = 1; // after the start
    const bool isAllowed = state == State::Flying ||
                           (state == State::Intro && hasStarted && stateTime > EarliestThrust) ||
                           (state == State::FinalPrepare && !takeOff.isPullingBack);
    // With the finger scheme he goes where the steering takes him, so there is no thrust to ask
    // for.
    if (!isAllowed || (GetWorld().GetGameMode() && !GetWorld().IsLogicStarted()) ||
        steering.IsBy(DefControlScheme::Type::Finger))
        return false;
    // Up is negative on the stick. A stick at rest falls through to the jump button.
    if (steering.IsBy(DefControlScheme::Type::VirtualStick) && !GetControlScheme()->virtualStick.isHorizontalOnly &&
        steering.stick != Vector2::Zero)
        return steering.stick.y < 0;
    const GameInput* const input = GameInput::GetInstance();
    return input && (input->IsDown(GameInputButton::Jump) || input->WasPressedLatched(GameInputButton::Jump));
}

void JetpackHero::Fly(float seconds)
{
    const bool wantsThrust = WantsThrust();
    const bool isFinger = steering.IsBy(DefControlScheme::Type::Finger);
    if (isFinger && state != State::Frozen)
    {
        // Gravity works on him only when the finger is lifted and the scheme allows it. Clearing
        // the vertical speed stops an old fall from carrying on underneath.
        flight.isHeld = steering.finger || !GetControlScheme()->finger.hasGravity;
        if (flight.isHeld)
            flight.velocity.y = 0;
    }
    // The entity's position leads between steps, so moves made outside the flight are taken over
    // here.
    flight.position = GetEntity().GetPosition();
    JetpackFlight::Settings flying = GetFlightSettings(seconds);
    FeelForces(flying, seconds);
    flight.Step(flying, wantsThrust, GetHalfHeight(), GetWorld().GetView(), seconds);
    GetEntity().SetPosition(flight.position);
    // A finger gives no thrust, so moving through the air stands in for it.
    isThrusting = isFinger ? IsAirborne() && steering.HasFingerMoved() : wantsThrust;
    // The ice and power-ups with animations of their own would otherwise be overwritten in each
    // step.
    if (state != State::Frozen && (!powerup || powerup->heroAnims.usesHeroRunAnims))
        Animate(wantsThrust);
}

void JetpackHero::Animate(bool wantsThrust)
{
    HeroAnimator::Situation situation;
    situation.isOnGround = IsOnGround();
    situation.isGoingUp = !situation.isOnGround && (flight.velocity.y < 0 || wantsThrust || isThrusting);
    situation.isThrusting = IsThrusting();
    situation.wantsThrust = wantsThrust;
    const float fallen = GetWorld().GetView().GetFloorAt(flight.position) - flight.fallStart;
    // A fall from the ceiling to the normal floor gives 1, one from halfway 0.5.
    situation.fallShare = std::clamp(fallen / (WorldView::Floor - WorldView::Ceiling), 0.0f, 1.0f);
    situation.speed = flight.velocity.x;
    animator.Update(situation);
}

void JetpackHero::CheckDeath()
{
    const bool isDead = !IsInvulnerable() && GetEntity().GetHealth() <= 0;
    // Losing the vehicle in a challenge kills him even while he is protected.
    if (isDead || isVehicleLost)
        requestedState = State::Dying;
    // There may be no floor to land on, so he is held, and UpdateDying can finish in the air.
    if (isVehicleLost && IsInFreeChallenge())
        flight.isHeld = true;
}

// Riding

void JetpackHero::MountVehicle(const DefEntity* definition)
{
    GameEntity* const old = GetVehicle();
    if (!definition)
    {
        // Nothing else is needed to dismount: UpdateRiding finds the mount dead and asks for
        // Flying.
        if (state == State::Riding && old)
            old->Kill();
        return;
    }
    if (state != State::Intro && state != State::Flying && state != State::Frozen)
        return;
    steering.Stop();
    GameEntity* const mounted = GetWorld().Spawn(definition, EntityKind::Hero);
    mounted->SetPosition(GetEntity().GetPosition() + definition->spawnPosition);
    mounted->growsIntoView = true;
    // The serial is kept instead of a pointer, as the vehicle can be removed at any time;
    // GetVehicle looks it up anew.
    vehicle = mounted->GetSerial();
    requestedState = State::Riding;
    const DefWowMoment* const moment = GetWorld().GetWaves().GetWowMoment();
    if (!moment)
        return;
    if (const DefWowSkin* look = GetWorld().GetLoadout().GetSkin(*moment); look && skin)
        if (const DefSprite* sprite = look->GetSpriteForCharacter(skin->character.Get()))
            mounted->SetSpriteDefinition(sprite);
}

GameEntity* JetpackHero::GetVehicle() const { return vehicle ? GetWorld().Find(vehicle) : nullptr; }

// The vehicle's figure includes him, and it takes the hits.
void JetpackHero::EnterRiding()
{
    weapon->PutAway();
    isThrusting = false;
    GetEntity().isHidden = true;
    GetEntity().isCollidable = false;
}

void JetpackHero::UpdateRiding(float seconds)
{
    const GameEntity* const mount = GetVehicle();
    // Following the mount also means he reappears where it was lost.
    if (mount && mount->IsAlive())
        GetEntity().SetPosition(mount->GetPosition());
    else
        requestedState = State::Flying;
    flightTime += seconds;
}

void JetpackHero::LeaveRiding()
{
    GameEntity& entity = GetEntity();
    entity.isHidden = false;
    entity.isCollidable = true;
    entity.SetRotation(0);
    const DefGameMode* const mode = GetWorld().GetGameMode();
    // Read by CheckDeath in the next flying step, which turns the loss into a death. Outside
    // challenges he just flies on.
    isVehicleLost = mode && mode->IsChallenge();
    if (IsInFreeChallenge())
        animator.Play(HeroAnim::DeadFloorUp, true);
    ProtectFor(settings.invulnerabilityTime.vehicleLost);
    animator.Restart(HeroAnimator::Move::JumpUp);
}
}
