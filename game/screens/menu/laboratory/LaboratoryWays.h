#pragma once

#include "engine/core/Random.h"
#include "engine/models/LabModel.h"

#include <algorithm>

namespace Tavrel
{
// The path of a conveyor belt or a camera: the movement of the first node in a model's first clip.
class LaboratoryPath
{
public:
    explicit LaboratoryPath(SmartPtr<LabModel> model);

    bool IsEmpty() const { return duration <= 0; }
    float GetDuration() const { return duration; }
    const LabModel* GetModel() const { return model.Get(); }
    Matrix44 GetPlace(float time) const; // repeats after its end

private:
    const SmartPtr<LabModel> model; // may be null
    float duration = 0;
    int node = 0;
};

// A figure that walks between waypoints, rests at some of them, and looks at the player meanwhile.
class LaboratoryWanderer
{
public:
    explicit LaboratoryWanderer(SmartPtr<LabModel> ways); // starts at the waypoint of type "spawn"

    void Update(float seconds);
    void Rest(float seconds) { restTime = std::max(restTime, seconds); }
    bool IsWalking() const { return restTime <= 0 && target >= 0; }
    Matrix44 GetPlace() const;

private:
    Vector3 GetPosition(int node) const { return ways->nodeTransforms[size_t(node)].key.translation; }
    void Arrive();
    void TurnTo(float wanted, float seconds);

    const SmartPtr<LabModel> ways; // may be null
    Random random{7};              // its own, so that it doesn't influence anything else
    int former = -1;
    int target = -1;
    Vector3 position;
    float heading = 0; // in radians; 0: towards the player
    float restTime = 0;
};
}
