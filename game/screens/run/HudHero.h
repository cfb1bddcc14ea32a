#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Rectangle.h"

namespace Tavrel
{
class ComponentVisual;
class GameplayWorld;

// The large hero of a panel. He comes from the place of the one in the run, grows on the way, and returns there when
// the panel closes. So there is always one hero to be seen.
class HudHero
{
public:
    explicit HudHero(AsciiString element) : element(std::move(element)) {}

    // Returns how far he is out of the place that he comes from, from 0 to 1. The animation is that of the hero there.
    float Update(const Rectangle& origin, const AsciiString& animation, bool isPanelOpen, float seconds);
    void Hide(bool isHidden) const; // while he is the one in front of another panel
    Rectangle GetPlace() const;     // on the screen
    static Rectangle GetPlaceInRun(const GameplayWorld& world);

private:
    ComponentVisual* Find() const; // null while his panel is closed
    void ChangePose(ComponentVisual& figure, const AsciiString& animationInRun);
    void Place(ComponentVisual& figure, const Rectangle& origin) const;

    AsciiString element;
    AsciiString pose; // an animation, while he is in his own place
    bool isComing = false;
    float time = 0;  // since he began to come or to return
    float start = 0; // how far out he was then
    float out = 0;   // 0: where he comes from; 1: in his own place; more for a moment, when he arrives
};
}
