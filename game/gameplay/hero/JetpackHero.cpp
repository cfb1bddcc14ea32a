#include "game/gameplay/hero/JetpackHero.h"

#include "game/defs/DefBehavior.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefSprite.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/HeroAttachments.h"
#include "game/gameplay/hero/HeroUpgrades.h"
#include "game/gameplay/hero/HeroWeapon.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameInput.h"
#include "game/profile/PlayerProfile.h"

#include <algorithm>

// How the hero runs, flies and steers.
namespace Tavrel
{
JetpackHero::JetpackHero(GameEntity& entity)
    : EntityController(entity), settings(*entity.GetDefinition()->behavior->hero), animator(entity, settings),
      jetpackSkin(GetProfile()->GetJetpackSkin()), skin(GetProfile()->GetHeroSkin()),
      attachments(std::make_unique<HeroAttachments>(*this)), weapon(std::make_unique<HeroWeapon>(*this)),
      upgrades(std::make_unique<HeroUpgrades>(*this))
{
    entity.diesWithoutHealth = false; // he has a way of his own to die
    entity.animationListener = this;
    ChangeState(State::Intro);
}

JetpackHero::~JetpackHero() { GetEntity().animationListener = nullptr; }

GameplayWorld& JetpackHero::GetWorld() const { return GetEntity().GetWorld(); }
const DefSprite* JetpackHero::GetSprite() const { return skin ? skin->sprite.Get() : nullptr; }

void JetpackHero::ChangeState(State next)
{
    Leave(state);
    Enter(next, state);
    state = requestedState = next;
    stateTime = 0;
}

void JetpackHero::Enter(State next, State)
{
    if (next != State::Intro)
        return;
    flight.velocity = {};
    flight.position = {0, WorldView::Floor - GetEntity().GetDefinition()->collision.groundCeilingSize};
    GetEntity().SetPosition(flight.position);
    hasStarted = isThrusting = false;
}

void JetpackHero::Leave(State) {}

void JetpackHero::Update(float seconds)
{
    if (requestedState != state)
        ChangeState(requestedState);
    switch (state)
    {
    case State::Intro: UpdateIntro(seconds); break;
    case State::Flying: UpdateFlying(seconds); break;
    default: break;
    }
    stateTime += seconds;
    timeWithoutDamage += seconds;
    attachments->Update(seconds);
}

void JetpackHero::UpdateVisual() { attachments->Place(); }

// He runs up, and the player gets the jetpack a moment later.
void JetpackHero::UpdateIntro(float seconds)
{
    constexpr float RunUp = 2;
    constexpr float Flight = 4;
    if (!hasStarted && stateTime > RunUp)
    {
        hasStarted = true;
        stateTime = 0;
        flight.velocity = {GetMinimumSpeed(), 0};
        targetSpeed = GetMinimumSpeed();
    }
    if (!hasStarted)
        return;
    Fly(seconds);
    if (stateTime > Flight)
        requestedState = State::Flying;
}

void JetpackHero::UpdateFlying(float seconds)
{
    Fly(seconds);
    flightTime += seconds;
}

float JetpackHero::GetMinimumSpeed() const { return settings.startSpeed; }

JetpackFlight::Settings JetpackHero::GetFlightSettings(float)
{
    JetpackFlight::Settings flying;
    flying.targetSpeed = targetSpeed;
    flying.velocityBase = settings.jetpackVelocityBase;
    flying.velocityScalar = settings.jetpackVelocityScalar;
    return flying;
}

bool JetpackHero::WantsThrust() const
{
    constexpr float EarliestThrust = 1; // after the start
    const bool isAllowed =
        state == State::Flying || (state == State::Intro && hasStarted && stateTime > EarliestThrust);
    return isAllowed && GameInput::GetInstance()->IsDown(GameInputButton::Jump);
}

void JetpackHero::Fly(float seconds)
{
    const float halfHeight = GetEntity().GetDefinition()->collision.groundCeilingSize;
    const WorldView& view = GetWorld().GetView();
    const bool wantsThrust = WantsThrust();
    flight.position = GetEntity().GetPosition();
    flight.Step(GetFlightSettings(seconds), wantsThrust, halfHeight, view, seconds);
    GetEntity().SetPosition(flight.position);
    isThrusting = wantsThrust;

    HeroAnimator::Situation situation;
    const float floor = view.GetFloorAt(flight.position);
    situation.isOnGround = flight.position.y >= floor - halfHeight;
    situation.isGoingUp = !situation.isOnGround && (flight.velocity.y < 0 || wantsThrust);
    situation.isThrusting = IsThrusting();
    situation.wantsThrust = wantsThrust;
    situation.fallShare = std::clamp((floor - flight.fallStart) / (WorldView::Floor - WorldView::Ceiling), 0.0f, 1.0f);
    animator.Update(situation);
}

bool JetpackHero::IsThrusting() const { return isThrusting; }

bool JetpackHero::AcceptsWaves() const { return state == State::Flying || state == State::Riding; }

GameEntity* JetpackHero::GetVehicle() const { return vehicle ? GetWorld().Find(vehicle) : nullptr; }

bool JetpackHero::IsAboveMotionSicknessSpeed() const { return flight.velocity.x > settings.motionSicknessSpeed; }
bool JetpackHero::IsFinalBoostRunning() const { return false; }
bool JetpackHero::GetRunEnd(RunOutcome&, FinishReason&) const { return false; }
void JetpackHero::OnDamage(const DamageReport&) {}
float JetpackHero::GetDamageReduction(DamageElement) { return 0; }
bool JetpackHero::IsInvulnerable() const { return state != State::Flying && state != State::Frozen; }
bool JetpackHero::GetPoint(const AsciiString&, Vector2&) const { return false; }
void JetpackHero::OnSpineEvent(const AsciiString&) {}
}
