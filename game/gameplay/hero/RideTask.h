#pragma once

#include "game/defs/DefIdentities.h"
#include "game/defs/DefMoveSettings.h"
#include "game/gameplay/behavior/BehaviorTask.h"

namespace Tavrel
{
// Turns what the player presses into the movement of a vehicle. Each kind of vehicle derives from this. Speeds are in
// units for a sixtieth of a second, y down.
class RideTask : public BehaviorTask
{
public:
    explicit RideTask(const TaskStart& start);

protected:
    // The button with which the hero flies, too
    bool IsHeld() const;
    bool WasPressed() const; // since the last step

    float GetHalfHeight() const;
    float GetFloor() const; // where the vehicle's middle is when it stands
    float GetCeiling() const;
    bool IsOnFloor() const { return place.y >= GetFloor(); }
    void SendEvent(const DefRef<DefCustomEvent>& event);

    // Steps read the entity's place first, and write it last.
    void Update(float seconds) final;
    virtual void Move(float seconds) = 0;

    const MoveInputSettings& settings;
    Vector2 place;
    float speed;    // ahead
    float fall = 0; // downwards
};
}
