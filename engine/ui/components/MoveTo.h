#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// A component's way from the place of one component to that of another.
struct ComponentVisual::MoveTo
{
    GameCore::GameCoreEntityWeakPtr<ComponentVisual> start;
    GameCore::GameCoreEntityWeakPtr<ComponentVisual> end;
    float elapsed = 0;
    int lerpMode = 0;
    bool isPlaying = false;
    bool isSetting = false; // its own changes of the time fraction are no seeks
};
}
