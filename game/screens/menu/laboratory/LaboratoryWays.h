#pragma once

#include "engine/core/Random.h"
#include "engine/models/LabModel.h"

namespace Tavrel
{
// The way of the first node that a model's first clip moves: a conveyor belt's, or a camera's.
class LaboratoryPath
{
public:
    explicit LaboratoryPath(SmartPtr<LabModel> model);

    bool IsEmpty() const { return duration <= 0; }
    float GetDuration() const { return duration; }
    const LabModel* GetModel() const { return model.Get(); }
    Matrix44 GetPlace(float time) const; // begins again after its end

private:
    const SmartPtr<LabModel> model; // may be none
    float duration = 0;
    int node = 0;
};

// Somebody who walks from one waypoint to the next, rests at some of them, and looks at the player there.
class LaboratoryWanderer
{
public:
    explicit LaboratoryWanderer(SmartPtr<LabModel> ways); // starts where a waypoint says "spawn"

    void Update(float seconds);
    bool IsWalking() const { return restTime <= 0 && target >= 0; }
    Matrix44 GetPlace() const;

private:
    Vector3 GetPosition(int node) const { return ways->nodeTransforms[size_t(node)].key.translation; }
    void Arrive();
    void TurnTo(float wanted, float seconds);

    const SmartPtr<LabModel> ways; // may be none
    Random random{7};              // of its own, so that nothing else changes with it
    int former = -1;
    int target = -1;
    Vector3 position;
    float heading = 0; // in radians, 0 towards whoever looks
    float restTime = 0;
};
}
