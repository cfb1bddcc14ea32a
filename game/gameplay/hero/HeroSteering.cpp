/*
 * Turns finger or stick input into movement of the hero across the screen. Update picks the method
 * for the present control scheme, both methods end in Move, and Stop runs once when neither scheme
 * applies any more. Speeds here are in world units per call of Update, not per second.
 */
#include "game/gameplay/hero/HeroSteering.h"

#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/world/GameInput.h"

#include <algorithm>

namespace Tavrel
{
bool HeroSteering::IsBy(DefControlScheme::Type type) const
{
    const DefControlScheme* const scheme = hero.GetControlScheme();
    return scheme && scheme->type == type;
}

bool HeroSteering::HasFingerMoved() const
{
    constexpr float Moment = 0.15f;
    return idleTime <= Moment;
}

void HeroSteering::Update(float seconds)
{
    idleTime += seconds;
    if (IsBy(DefControlScheme::Type::Finger))
        FollowFinger(*hero.GetControlScheme());
    else if (IsBy(DefControlScheme::Type::VirtualStick))
        FollowStick(hero.GetControlScheme()->virtualStick);
    else if (isActive)
        Stop();
}

void HeroSteering::FollowFinger(const DefControlScheme& scheme)
{
    ControlTuning tuning;
    hero.GetWorld().GetLoadout().controls.Get(&scheme, tuning);
    // Without both a present and a previous finger there is no movement, so a new touch elsewhere
    // does not make him jump.
    const Vector2 movement = finger && lastFinger ? (*finger - *lastFinger) * tuning.dragMultiplier : Vector2::Zero;
    lastFinger = finger;
    if (movement != Vector2::Zero)
        idleTime = 0;
    // With inertia and a deceleration of 0.5, a single drag of 10 moves him by 10, 5, 2.5 and so
    // on. Without inertia nothing is carried over.
    momentum = scheme.finger.hasInertia ? momentum + movement : movement;
    Move(momentum);
    momentum *= scheme.finger.hasInertia ? tuning.inertiaDeceleration : 0;
}

void HeroSteering::FollowStick(const ControlVirtualStick& settings)
{
    const GameInput* const input = GameInput::GetInstance();
    const bool isLeft = stick.x < 0 || (input && input->IsDown(GameInputButton::Left));
    const bool isRight = stick.x > 0 || (input && input->IsDown(GameInputButton::Right));
    float wanted = 0;
    float change = settings.accelerationX;
    if (isLeft != isRight)
        wanted = isRight ? settings.speedX : -settings.speedX;
    else if (settings.returnsToStartX)
    {
        wanted = -settings.returnSpeedX;
        change = settings.decelerationX;
    }
    // The speed nears the wanted one by at most one change per step: with speedX 6 and
    // accelerationX 2 it goes 2, 4, 6.
    stickSpeed += std::clamp(wanted - stickSpeed, -change, change);
    Move({stickSpeed, 0});
}

// The camera keeps its pace, so both the hero's position and the camera's offset change.
void HeroSteering::Move(Vector2 movement)
{
    isActive = true;
    if (movement == Vector2::Zero)
        return;
    WorldView& view = hero.GetWorld().GetView();
    const float reach = WorldView::GetLogicSize().x * 0.5f;
    const DefControlScheme& scheme = *hero.GetControlScheme();
    const float limit = scheme.type == DefControlScheme::Type::Finger ? scheme.finger.limitPositionRight : 0;
    const float before = view.GetHeroOffset();
    const float after = std::clamp(before - movement.x, std::min(limit - reach, reach), reach);
    view.DragHeroOffset(after);
    GameEntity& entity = hero.GetEntity();
    // He moves by what the offset really changed, so both stop together at the edge. With a reach
    // of 500, an offset of 480 and a movement of -50, he moves by only -20.
    entity.SetPosition(entity.GetPosition() + Vector2{before - after, movement.y});
}

void HeroSteering::Stop()
{
    hero.GetWorld().GetView().ResetHeroOffset();
    momentum = {};
    stickSpeed = 0;
    isActive = false;
}
}
