/*
 * Looks up the meter's parts after loading and fits them into the frame in each update. The peak
 * is tracked even without a frame, and a part that wasn't found or is gone is skipped.
 */
#include "engine/ui/components/ComponentProfileBar.h"

#include "engine/core/MathHelpers.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr float SinkingPerSecond = 1 / 3.0f;
constexpr float Border = 1; // width of the frame's border

const RegisterComponentType<ComponentProfileBar, ComponentVisual> registration("ComponentProfileBar");
}

void ComponentProfileBar::OnLoaded()
{
    ComponentVisual::OnLoaded();
    auto* found = FindComponent<ComponentVisual>("@perfBar");
    frame = found;
    if (!found)
        return;
    filling = found->FindComponent<ComponentVisual>("@perfBarFg");
    slidingIndicator = found->FindComponent<ComponentVisual>("@slidingIndicator");
    maxIndicator = found->FindComponent<ComponentVisual>("@maxIndicator");
}

void ComponentProfileBar::Update(float seconds)
{
    ComponentVisual::Update(seconds);
    Wake(); // the frame's size may change

    const float level = Clamp(percentageValue, 0, 1);
    UpdatePeak(level, seconds);
    const ComponentVisual* around = frame.Get();
    if (!around)
        return;
    const float bottom = around->height - 2 * Border;
    const float inside = around->width - 2 * Border;
    if (ComponentVisual* bar = filling.Get())
    {
        // The origin is at the bar's lower edge, so the bar grows upwards. With a frame height of
        // 100 and a level of 0.5, the bar is 49 high and its lower edge stays at 98.
        bar->origin = Vector3{bar->origin->x, bottom * level, bar->origin->z};
        bar->position = Vector3{Border, bottom, bar->position->z};
        bar->height = bottom * level;
        bar->width = inside;
    }
    if (ComponentVisual* peak = slidingIndicator.Get())
    {
        // Goes from bottom at a peak of 0 up to 2 at a peak of 1.
        peak->position = Vector3{Border, bottom + percentageValuePeak * (2 * Border - bottom), peak->position->z};
        peak->width = inside;
    }
    if (ComponentVisual* most = maxIndicator.Get())
        most->width = *around->width;
}

void ComponentProfileBar::UpdatePeak(float level, float seconds)
{
    // Sinks from 1 to 0 in three seconds, but not below the current level.
    percentageValuePeak = std::max(level, percentageValuePeak - seconds * SinkingPerSecond);
}
}
