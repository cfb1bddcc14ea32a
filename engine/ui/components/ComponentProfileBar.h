#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// A level meter out of its children: in the frame "perfBar" the filling "perfBarFg" grows from the bottom, the
// "slidingIndicator" stays at the highest level and sinks slowly, and the "maxIndicator" is as wide as the frame.
class ComponentProfileBar : public ComponentVisual
{
public:
    Property<float> percentageValue{this, "percentageValue", 0};         // 0 to 1
    Property<float> percentageValuePeak{this, "percentageValuePeak", 0}; // follows by itself

    void OnLoaded() override;
    void Update(float seconds) override;

private:
    using Part = GameCore::GameCoreEntityWeakPtr<ComponentVisual>;

    void UpdatePeak(float level, float seconds);

    Part frame;
    Part filling;
    Part slidingIndicator;
    Part maxIndicator;
};
}
