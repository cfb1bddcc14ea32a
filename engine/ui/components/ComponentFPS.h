#pragma once

#include "engine/ui/components/ComponentText.h"

#include <deque>

namespace Tavrel
{
// Shows the frame rate of the last second: "fpsText" is updated all the time, "fpsIntervalText" once a second.
class ComponentFPS : public ComponentVisual
{
public:
    void OnLoaded() override;
    void Update(float seconds) override;

private:
    ComponentText* MakeText();

    std::deque<double> frames; // times of the last frames, in seconds
    double now = 0;
    double lastRefresh = 0;
    uint64_t lastFrame = 0;
    GameCore::GameCoreEntityWeakPtr<ComponentText> text;
    GameCore::GameCoreEntityWeakPtr<ComponentText> intervalText;
};
}
