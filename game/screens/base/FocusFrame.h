#pragma once

#include "engine/core/Rectangle.h"
#include "engine/entity/GameCoreEntity.h"

namespace Tavrel
{
class ComponentVisual;

// The frame around the element that has the focus of keys or a controller, on any screen. It slides from one element to
// the next. On another screen it fades in, while a second frame fades out where it was.
class FocusFrame
{
public:
    void Update(); // once a frame, when everything is where it will be drawn

private:
    void TurnTo(ComponentVisual* next, const ComponentVisual& frame, ComponentVisual& former);
    void Place(ComponentVisual& frame, float seconds);

    GameCore::GameCoreEntityWeakPtr<ComponentVisual> chosen;
    Rectangle start; // where it comes from
    float way = 0;   // 1: it is still there, 0: it has arrived
    float shown = 0; // opacity, without that of the element
    double breathSeconds = 0;
};
}
