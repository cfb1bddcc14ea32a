#pragma once

#include "game/defs/DefIdentities.h"
#include "game/defs/DefMoveSettings.h"
#include "game/gameplay/behavior/BehaviorTask.h"

namespace Tavrel
{
// Lets the player steer a vehicle. Each kind of vehicle derives from this. Speeds are in units per sixtieth of a
// second, y down.
class RideTask : public BehaviorTask
{
public:
    explicit RideTask(const TaskStart& start);

protected:
    // The same button as for flying
    bool IsHeld() const;
    bool WasPressed() const; // since the last step

    float GetHalfHeight() const;
    float GetFloor() const; // the height of the vehicle's middle when it stands
    float GetCeiling() const;
    bool IsOnFloor() const { return place.y >= GetFloor(); }
    void SendEvent(const DefRef<DefCustomEvent>& event);

    // Reads the entity's place, calls Move, and writes the place back.
    void Update(float seconds) final;
    virtual void Move(float seconds) = 0;

    const MoveInputSettings& settings;
    Vector2 place;
    float speed;     // forwards
    float fall = 0;  // downwards
    float steps = 1; // sixtieths of a second since the last update
};
}
