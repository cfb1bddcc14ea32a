#pragma once

#include "engine/ui/components/ComponentText.h"

#include <deque>

namespace Tavrel
{
// Shows how many frames the last second had: its text "fpsText" at all times, "fpsIntervalText" once a second.
class ComponentFPS : public ComponentVisual
{
public:
    void OnLoaded() override;
    void Update(float seconds) override;

private:
    ComponentText* MakeText();

    std::deque<double> frames; // when they were, in seconds
    double now = 0;
    double lastRefresh = 0;
    uint64_t lastFrame = 0;
    GameCore::GameCoreEntityWeakPtr<ComponentText> text;
    GameCore::GameCoreEntityWeakPtr<ComponentText> intervalText;
};
}
