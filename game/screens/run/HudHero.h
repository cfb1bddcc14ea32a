#pragma once

#include "engine/core/AsciiString.h"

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

    // Returns how far he is out of the run, from 0 to 1.
    float Update(const GameplayWorld& world, bool isPanelOpen, float seconds);

private:
    void Place(ComponentVisual& figure, const GameplayWorld& world) const;

    AsciiString element;
    bool isComing = false;
    float time = 0;  // since he began to come or to return
    float start = 0; // how far out he was then
    float out = 0;   // 0: in the run; 1: in his own place; more for a moment, when he arrives
};
}
