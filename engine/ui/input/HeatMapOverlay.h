#pragma once

#include "engine/core/Rectangle.h"
#include "engine/render/Texture2D.h"

#include <cstddef>
#include <vector>

namespace Tavrel
{
class MemoryBlockTextureSource;
struct TouchHeatMap;

// Shows where fingers have been: cold places are dark, hot ones red, green, yellow and at last white, and glow.
class HeatMapOverlay
{
public:
    HeatMapOverlay();
    ~HeatMapOverlay();

    void Draw(const TouchHeatMap& map, const Rectangle& place);   // over all that was drawn before, in pixels
    static std::vector<std::byte> Paint(const TouchHeatMap& map); // red, green, blue and alpha of each cell

private:
    SmartPtr<MemoryBlockTextureSource> source;
    SmartPtr<Texture2D> texture;
    size_t cellCount = 0;
};
}
