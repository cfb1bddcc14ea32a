#pragma once

#include "engine/core/Rectangle.h"
#include "engine/render/Texture2D.h"

#include <cstddef>
#include <vector>

namespace Tavrel
{
class MemoryBlockTextureSource;
struct TouchHeatMap;

// Shows where the screen was touched: from dark (never) through red, green and yellow to glowing white (most).
class HeatMapOverlay
{
public:
    HeatMapOverlay();
    ~HeatMapOverlay();

    void Draw(const TouchHeatMap& map, const Rectangle& place); // draws over everything so far; the place is in pixels
    static std::vector<std::byte> Paint(const TouchHeatMap& map); // returns red, green, blue and alpha for each cell

private:
    SmartPtr<MemoryBlockTextureSource> source;
    SmartPtr<Texture2D> texture;
    uint32_t width = 0;
    uint32_t height = 0;
};
}
