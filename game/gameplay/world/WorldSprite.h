#pragma once

#include "engine/core/Recycled.h"
#include "game/gameplay/skeleton/SpineInstance.h"
#include "game/gameplay/world/Motion.h"

#include <optional>

namespace Tavrel
{
// A figure that the world draws: an entity's body, its shadow, its health bar, a piece of scenery. The world owns it;
// see GameplayWorld::AddSprite.
struct WorldSprite : Recycled
{
    SpineInstance figure;
    Motion motion;
    int layer = 0;                   // place of the render layer in its list, from the back
    int depth = 0;                   // within the layer, from the back
    size_t order = 0;                // breaks ties; set by the world in each frame
    bool updatesFirst = false;       // before the entities of a step, else after them
    bool updatesWhileFrozen = false; // while an effect holds everything else still
    std::optional<float> timeLeft;   // seconds, once it is on its way out; see GameplayWorld::ShrinkSprite
};
}
