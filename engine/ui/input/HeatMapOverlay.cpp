/*
 * Turns a grid of touch counts into a coloured picture with a glow and draws it as a textured
 * quad. Paint scales the cells to a heat from 0 to 1, GetColour maps each heat to a colour and an
 * opacity, and AddGlow lets bright cells shine on their neighbours. Draw paints the whole map
 * again on each call and keeps its texture until the map's size changes.
 */
#include "engine/ui/input/HeatMapOverlay.h"

#include "engine/render/MemoryBlockTextureSource.h"
#include "engine/render/MetalShaderManager.h"
#include "engine/render/Texture2D_iPhone.h"
#include "engine/ui/core/DrawList.h"
#include "engine/ui/core/ScreenProjection.h"
#include "engine/ui/input/TouchHeatMaps.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Tavrel
{
namespace
{
using Texel = std::array<int, 4>; // red, green, blue, alpha

constexpr int Cold = 127; // alpha of cells that were never touched; others are more opaque
constexpr int GlowRadius = 8;

struct Stop
{
    float place;
    Texel colour;
};
// Places must rise strictly from 0 to 1, since GetColour divides by the gap between neighbouring
// stops. The alpha here isn't used.
constexpr Stop Ramp[] = {{0, {0, 0, 0, 0}},
                         {0.02f, {143, 0, 0, 0}},
                         {0.5f, {0, 255, 0, 0}},
                         {0.65f, {255, 255, 0, 0}},
                         {1, {255, 255, 255, 0}}};

// Blends the two stops around the heat. At 0.26, halfway between 0.02 and 0.5, the result is about
// red 72, green 127, blue 0. Heat 0 stays at the first stop, which has none before it to blend
// with.
Texel GetColour(float heat)
{
    size_t next = 0;
    while (next + 1 < std::size(Ramp) && Ramp[next].place < heat)
        ++next;
    const Stop& to = Ramp[next];
    const Stop& from = Ramp[next == 0 ? 0 : next - 1];
    const float part = next == 0 ? 0 : (heat - from.place) / (to.place - from.place);
    Texel colour;
    for (size_t i = 0; i < 3; ++i)
        colour[i] = from.colour[i] + int(float(to.colour[i] - from.colour[i]) * part);
    // Runs from 127 at heat 0 to 255 at heat 1. The small addend keeps a product just below a
    // whole number from being cut down by one.
    colour[3] = Cold + int(heat * 255 + 0.001f) * 128 / 255;
    return colour;
}

// Adds light. Colours that would become brighter than white keep their hue.
void AddLight(Texel& to, const Texel& light, float strength)
{
    int brightest = 255;
    for (size_t i = 0; i < 3; ++i)
        brightest = std::max(brightest, to[i] += int(float(light[i]) * strength));
    // Scales all three channels by the same factor: a sum of 400, 100, 0 becomes 255, 63, 0. Up to
    // 255 nothing changes.
    for (size_t i = 0; i < 3; ++i)
        to[i] = to[i] * 255 / brightest;
    to[3] = std::max(to[3], int(float(light[3]) * strength));
}

// Spreads a cell's light to its neighbours in the row or column
void Spread(std::vector<Texel>& to, size_t cell, const Texel& light, int place, int length, int step)
{
    for (int distance = -GlowRadius; distance <= GlowRadius; ++distance)
        if (const int target = place + distance; target >= 0 && target < length)
            AddLight(to[size_t(ptrdiff_t(cell) + distance * step)], light,
                     1 - float(std::abs(distance)) / float(GlowRadius));
}

// Spreads in two passes, first along rows and then along columns, which costs far less than
// visiting a full square around each cell. The first pass writes to a separate buffer, so fresh
// glow isn't taken for a hot cell. The light's alpha is too low to raise a cell's own, so the glow
// changes colours and leaves opacity alone.
void AddGlow(std::vector<Texel>& texels, int width, int height)
{
    std::vector<Texel> rows(texels.size());
    for (size_t i = 0; i < texels.size(); ++i)
        if (const Texel& hot = texels[i]; hot[3] > Cold)
        {
            const float heat = float(hot[3] - Cold) / 128;
            Texel light = {0, 0, 0, hot[3] - Cold};
            // Just the part of a channel above Cold shines, so yellow at heat 0.65 glows and dark
            // red hardly does.
            for (size_t channel = 0; channel < 3; ++channel)
                light[channel] = int(heat * float(std::max(hot[channel] - Cold, 0)));
            Spread(rows, i, light, int(i) % width, width, 1);
        }
    for (size_t i = 0; i < rows.size(); ++i)
        if (rows[i][0] + rows[i][1] + rows[i][2] > 0)
            Spread(texels, i, rows[i], int(i) / width, height, width);
}
}

HeatMapOverlay::HeatMapOverlay() = default;
HeatMapOverlay::~HeatMapOverlay() = default;

std::vector<std::byte> HeatMapOverlay::Paint(const TouchHeatMap& map)
{
    constexpr float SmallestRange = 0.1f;
    // Needs at least one cell, because both results are dereferenced.
    const auto [coldest, hottest] = std::minmax_element(map.cells.begin(), map.cells.end());
    // Keeps an even map from dividing by zero and from showing tiny differences at full strength:
    // cells of 0 and 0.05 give heats of 0 and 0.5.
    const float range = std::max(*hottest - *coldest, SmallestRange);
    std::vector<Texel> texels;
    for (const float cell : map.cells)
        texels.push_back(GetColour((cell - *coldest) / range));
    AddGlow(texels, int(map.width), int(map.height));

    std::vector<std::byte> pixels;
    for (const Texel& texel : texels)
        for (const int channel : texel)
            pixels.push_back(std::byte(channel));
    return pixels;
}

void HeatMapOverlay::Draw(const TouchHeatMap& map, const Rectangle& place)
{
    // The source and the texture are made together for one size, so both are replaced when either
    // side changes.
    if (!texture || width != map.width || height != map.height)
    {
        width = map.width;
        height = map.height;
        TextureDescriptor descriptor;
        descriptor.pixelFormat = PixelFormatRgba8;
        descriptor.width = uint16_t(map.width);
        descriptor.height = uint16_t(map.height);
        descriptor.nominalWidth = map.width;
        descriptor.nominalHeight = map.height;
        source = MakeSmart<MemoryBlockTextureSource>(descriptor);
        texture = iPhone::Texture2D_iPhone::Create(source, true, RescaleMode::Scale, false);
    }
    source->SetPixels(Paint(map));

    MetalShaderManager& matrices = MetalShaderManager::GetInstance();
    matrices.ResetMatrices();
    matrices.SetProjectionMatrix(MakeScreenProjection(place));
    DrawList list;
    list.AddFan(MakeQuad(place), {texture, BlendMode::Alpha, nullptr});
    list.Draw();
}
}
