/*
 * Holds what the vehicles share: reading the button, measuring floor and ceiling for the vehicle's
 * middle, and framing each step. Update copies the entity's position into place, lets the derived
 * Move change it, stops it at the ceiling and writes it back. A position that Move sets directly
 * on the entity is therefore overwritten.
 */
#include "game/gameplay/hero/RideTask.h"

#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/world/GameInput.h"
#include "game/gameplay/world/GameplayWorld.h"

#include <algorithm>

namespace Tavrel
{
RideTask::RideTask(const TaskStart& start)
    : BehaviorTask(start), settings(Get<MoveInputSettings>()), place(GetEntity().GetPosition()),
      speed(settings.startVelocityX)
{
    GetEntity().SetPositionMode(Coordinates::World); // the camera follows it
}

bool RideTask::IsHeld() const
{
    const GameInput* const input = GameInput::GetInstance();
    // In a game mode, the button does nothing until the logic has started.
    const bool isAllowed = input && (!GetWorld().GetGameMode() || GetWorld().IsLogicStarted());
    return isAllowed && (input->IsDown(GameInputButton::Jump) || input->WasPressedLatched(GameInputButton::Jump));
}

bool RideTask::WasPressed() const
{
    // IsHeld comes first because it is false without an input instance, which guards the pointer.
    return IsHeld() && GameInput::GetInstance()->WasPressedLatched(GameInputButton::Jump);
}

float RideTask::GetHalfHeight() const { return GetEntity().GetDefinition()->collision.groundCeilingSize; }
float RideTask::GetFloor() const { return GetWorld().GetView().GetFloorAt(place) - GetHalfHeight(); }
float RideTask::GetCeiling() const { return GetWorld().GetView().GetCeilingAt(place) + GetHalfHeight(); }

void RideTask::SendEvent(const DefRef<DefCustomEvent>& event)
{
    if (event)
        GetWorld().SendCustomEvent(*event, GetEntity(), EventAudience::World);
}

void RideTask::Update(float seconds)
{
    steps = seconds * 60;
    place = GetEntity().GetPosition();
    Move(seconds);
    // A smaller y is higher up. Upward speed is dropped here, but a fall goes on.
    if (place.y < GetCeiling())
    {
        place.y = GetCeiling();
        fall = std::max(fall, 0.0f);
    }
    GetEntity().SetPosition(place);
}
}
