/*
 * Moves an entity in ways its controller has no part in: a body falls, a magnetic item flies to
 * the hero, a figure recoils and turns, floor and ceiling hold it back. UpdateMotion does at most
 * one of the first two per call, and falling comes first. Touching a border can feed back into
 * this, since TouchBorder may call Kill or StartFall. Falling and magnet speeds are per step, at
 * 60 steps a second, while `velocity` is per second.
 */
#include "engine/core/Random.h"
#include "game/defs/DefAction.h"
#include "game/defs/DefBadge.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayWorld.h"

#include <cmath>
#include <numbers>

// Movement that doesn't depend on the controller.
namespace Tavrel
{
void GameEntity::UpdateMotion(float seconds)
{
    if (fall)
        Fall(seconds);
    else if (definition && definition->isMagnetic)
        UpdateMagnet();
}

// Falling bodies

void GameEntity::StartFall()
{
    if (fall)
        return;
    constexpr float MaxSpin = 0.14f; // a step
    // From units per second to units per step: 120 becomes 2.
    Vector2 start = velocity / 60;
    if (positionMode == Coordinates::View && world.GetHero()) // which moves with the camera, and the camera with him
        start.x += world.GetHero()->GetVelocity().x / 60;
    SetPositionMode(Coordinates::World);
    fall = Fallen{start, Random::GetGlobal().NextBetween(-MaxSpin, MaxSpin)};
    if (definition && definition->physics.usesAnimations)
        PlayAnimation("die", true);
}

// Falls, bounces while fast enough, then slides to a stop.
void GameEntity::Fall(float seconds)
{
    constexpr float Gravity = 0.24f; // speeds are per step
    constexpr float SpeedToBounce = 2;
    constexpr float Bounce = -0.5f;
    const float steps = seconds * 60;
    const float floor = world.GetView().GetFloorAt(GetPosition()) - GetSize().y * 0.5f;
    Vector2 position = GetPosition() + fall->velocity * steps;
    // Gravity and drag balance at 11.76 units per step, as 0.98 * (11.76 + 0.24) = 11.76, so a
    // long fall settles at that speed.
    fall->velocity.y = std::pow(0.98f, steps) * (fall->velocity.y + Gravity * steps);
    SetRotation(rotation + fall->spin * steps);
    if (position.y >= floor)
    {
        const bool bounces = fall->velocity.y > SpeedToBounce;
        if (bounces && definition)
            attachments.Play(definition->effects.onPhysicsGround);
        position.y = floor;
        // A landing at speed 3 goes back up at 1.5; at 2 or less, the body loses its vertical
        // speed and spin. Resting exactly at floor height still counts as contact, so friction
        // goes on slowing its slide.
        fall->velocity.y *= bounces ? Bounce : 0;
        fall->velocity.x *= std::pow(0.94f, steps);
        fall->spin *= bounces ? 1 : 0;
    }
    SetPosition(position);
}

// Badges

// Flies to the hero, accelerating.
void GameEntity::UpdateMagnet()
{
    constexpr float Acceleration = 2; // units per step
    constexpr float MaxSpeed = 10;
    GameEntity* hero = world.GetHero();
    if (!hero || !IsAlive() || GetBoxes().empty() || !IsMagnetNear()) // without boxes it has been taken already
        return;
    // `place` must be in view space like the target below, so the mode is switched once, when the
    // attraction begins.
    if (!std::exchange(isAttracted, true))
        SetPositionMode(Coordinates::View);
    magnetSpeed = std::min(magnetSpeed + Acceleration, MaxSpeed);
    const Vector2 target = hero->GetPositionIn(Coordinates::View);
    const Vector2 offset = target - place;
    const Vector2 step = offset.Normalised() * magnetSpeed;
    // Each axis stops at the target instead of overshooting: 4 units away with a step of 10, it
    // lands on it. This writes `place` directly, so the boxes must be invalidated here.
    place = {std::abs(step.x) >= std::abs(offset.x) ? target.x : place.x + step.x,
             std::abs(step.y) >= std::abs(offset.y) ? target.y : place.y + step.y};
    boxes.Invalidate();
    if (const DefBadge* badge = DefBadge::FindFirst(DefBadge::Type::Magnet))
        world.GetHeroController()->PlayEffectThrottled(badge->effect);
}

bool GameEntity::IsMagnetNear()
{
    if (!world.IsInLab() || world.GetWaves().GetWowMoment())
        return false;
    if (world.GetHeroController()->HasWon()) // all that the boss has left is his
        return true;
    if (!magnetRadius)
        magnetRadius = world.GetLoadout().GetBadgeValue(DefBadge::Type::Magnet);
    // Once attracted, it keeps coming even if the hero gets out of range. A radius of 0 never
    // starts an attraction.
    return isAttracted ||
           (*magnetRadius > 0 && (world.GetHero()->GetPosition() - GetPosition()).Length() < *magnetRadius);
}

// Recoil

void GameEntity::StartRecoil()
{
    if (definition && definition->sprite.recoilAmount > 0 && definition->sprite.recoilDuration > 0 &&
        recoilProgress >= 1)
        recoilProgress = 0;
}

void GameEntity::UpdateRecoil(float seconds)
{
    if (recoilProgress < 1)
        recoilProgress = std::min(recoilProgress + seconds / definition->sprite.recoilDuration, 1.0f);
}

float GameEntity::GetRecoilOffset() const
{
    // Goes out and back in a straight line: an amount of 8 gives 4 at a quarter of the time, 8 at
    // half and 4 again at three quarters.
    return recoilProgress < 1 ? definition->sprite.recoilAmount * (1 - std::abs(1 - 2 * recoilProgress)) : 0;
}

// Turns towards its direction of movement, the shorter way round.
void GameEntity::UpdateOrientation()
{
    using Automatic = EntityPhysics::AutoOrientation;
    if (!definition || orientation == OrientationOverride::Disabled)
        return;
    const EntityPhysics& physics = definition->physics;
    const bool isInverse = orientation == OrientationOverride::Default ? physics.autoOrientation == Automatic::Inverse
                                                                       : orientation == OrientationOverride::Inverse;
    if (orientation == OrientationOverride::Default && physics.autoOrientation == Automatic::Disabled)
        return;

    constexpr float Pi = std::numbers::pi_v<float>;
    const Vector2 movement = previousPlace - place;
    // Movement of one unit or less keeps the old target, so an almost still entity doesn't twitch.
    // Moving right gives (-d, 0), so atan2 is -Pi/2 and the target Pi, or 2 Pi if inverse, before
    // the offset.
    if (movement.Length() > 1)
        orientationTarget =
            (isInverse ? 1.5f : 0.5f) * Pi - std::atan2(movement.x, movement.y) + physics.autoOrientationOffset;
    const float turn = std::remainder(orientationTarget - rotation, 2 * Pi);
    // The speed is squared: 0.5 covers a quarter of the remaining turn per call, so turning slows
    // down near the target.
    if (turn != 0)
        SetRotation(rotation + turn * physics.autoOrientationSpeed * physics.autoOrientationSpeed);
}

// Floor and ceiling

void GameEntity::KeepBetweenFloorAndCeiling()
{
    if (!definition)
        return;
    using Clamp = EntityCollision::Clamp;
    const EntityCollision& rules = definition->collision;
    const bool isKeptAnywhere = rules.groundCeilingClamp != Clamp::None;
    if (!isKeptAnywhere && rules.onGround == EntityCollision::OnBorder::None &&
        rules.onCeiling == EntityCollision::OnBorder::None)
        return;

    const WorldView& view = world.GetView();
    const Vector2 position = GetPosition();
    if (rules.groundCeilingClamp == Clamp::Both && view.HasObstacles())
    {
        const Vector2 kept = view.ClampToBounds(position, rules.groundCeilingSize);
        if (kept == position)
            return;
        SetPosition(kept);
        // As y points down, being moved up means that it was below the floor.
        TouchBorder(kept.y < position.y ? rules.onGround : rules.onCeiling);
        return;
    }
    const float ground = view.GetFloorHeight() + rules.groundOffset;
    const float ceiling = view.GetCeilingHeight();
    // Both are taken before clamping moves it, so the reactions below still know what was touched;
    // they also come where nothing is clamped.
    const bool isOnGround = position.y >= ground;
    const bool isOnCeiling = position.y <= ceiling;
    if (isOnGround && (rules.groundCeilingClamp == Clamp::Both || rules.groundCeilingClamp == Clamp::Ground))
        SetPosition({position.x, ground});
    if (isOnCeiling && (rules.groundCeilingClamp == Clamp::Both || rules.groundCeilingClamp == Clamp::Ceiling))
        SetPosition({position.x, ceiling});
    if (isOnGround)
        TouchBorder(rules.onGround);
    if (isOnCeiling)
        TouchBorder(rules.onCeiling);
}

void GameEntity::TouchBorder(EntityCollision::OnBorder reaction)
{
    if (reaction == EntityCollision::OnBorder::Die)
        Kill();
    else if (reaction == EntityCollision::OnBorder::EnablePhysics)
        StartFall();
}
}
