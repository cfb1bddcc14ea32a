#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// A component's movement from one component's position to another's.
struct ComponentVisual::MoveTo
{
    GameCore::GameCoreEntityWeakPtr<ComponentVisual> start;
    GameCore::GameCoreEntityWeakPtr<ComponentVisual> end;
    float elapsed = 0;
    int lerpMode = 0;
    bool isPlaying = false;
    bool isSetting = false; // it is changing the time fraction itself, so that isn't a seek
};
}
