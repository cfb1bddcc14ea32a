/*
 * Keeps drag and inertia values that override those of a control scheme's definition. Set leaves
 * at most one entry per scheme, and Get falls back to the definition when it finds none.
 */
#include "game/profile/parts/ControlTunings.h"

namespace Tavrel
{
void ControlTuning::Bind(JsonSerializer& json)
{
    json.Field("control_scheme", scheme);
    json.Field("finger_drag_multiplier", dragMultiplier);
    json.Field("finger_inertia_decc", inertiaDeceleration);
}

void ControlTunings::ListFields(ProfileFields<ControlTunings>& fields)
{
    fields.Add("debug_control_schemes", &ControlTunings::tunings, Merge::Local);
    if (fields.IsReading())
        ForgetMissing(tunings, &ControlTuning::scheme);
}

bool ControlTunings::Get(const DefControlScheme* scheme, ControlTuning& tuning) const
{
    for (const ControlTuning& known : tunings)
        if (scheme && known.scheme == scheme)
        {
            tuning = known;
            return true;
        }
    // Without a scheme there is no definition to ask, so the defaults of ControlTuning are
    // repeated here.
    tuning = {scheme, scheme ? scheme->finger.dragMultiplier : 1, scheme ? scheme->finger.inertiaDeceleration : 0.9f};
    return false;
}

void ControlTunings::Set(const ControlTuning& tuning)
{
    // Erasing first turns the push below into a replacement.
    std::erase_if(tunings, [&](const ControlTuning& known) { return known.scheme == tuning.scheme; });
    if (tuning.scheme)
        tunings.push_back(tuning);
}
}
