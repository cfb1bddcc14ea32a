#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// A level meter made of its children: in the frame "perfBar" the bar "perfBarFg" grows from the bottom.
// "slidingIndicator" marks the recent peak and sinks slowly; "maxIndicator" is as wide as the frame.
class ComponentProfileBar : public ComponentVisual
{
public:
    Property<float> percentageValue{this, "percentageValue", 0};         // 0 to 1
    Property<float> percentageValuePeak{this, "percentageValuePeak", 0}; // the recent peak; updated automatically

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
