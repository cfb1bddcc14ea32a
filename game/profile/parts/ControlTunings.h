#pragma once

#include "game/defs/DefControlScheme.h"
#include "game/profile/parts/ProfileFields.h"

namespace Tavrel
{
// A control scheme that was tuned on this device.
struct ControlTuning
{
    void Bind(JsonSerializer& json);

    DefRef<DefControlScheme> scheme;
    float dragMultiplier = 1;
    float inertiaDeceleration = 0.9f;
};

class ControlTunings
{
public:
    void ListFields(ProfileFields<ControlTunings>& fields);

    bool Get(const DefControlScheme* scheme, ControlTuning& tuning) const; // false: not tuned, the content's values
    void Set(const ControlTuning& tuning);
    void Clear() { tunings.clear(); }

private:
    std::vector<ControlTuning> tunings;
};
}
