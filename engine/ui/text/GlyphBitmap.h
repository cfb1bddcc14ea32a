#pragma once

#include "engine/core/Vector.h"
#include "engine/ui/text/GlyphEffect.h"

#include <cstdint>
#include <vector>

namespace Tavrel
{
// How much of each pixel a glyph covers, row by row from the top.
struct GlyphBitmap
{
    GlyphBitmap(int width, int height) : width(width), height(height), coverage(size_t(width) * size_t(height)) {}

    uint8_t& At(int x, int y) { return coverage[size_t(y) * size_t(width) + size_t(x)]; }
    uint8_t At(int x, int y) const { return coverage[size_t(y) * size_t(width) + size_t(x)]; }

    // Turns the letter into one of its effect layers. The bitmap must have room for the effect around the letter.
    void Apply(const GlyphEffect& effect);

    int width;
    int height;
    std::vector<uint8_t> coverage;

private:
    struct EdgePixel
    {
        int x, y;
        uint8_t coverage;
    };

    struct Slope // of a bevelled pixel
    {
        Vector2 inwards;
        float distance = 1e7f; // from the outline
    };

    std::vector<EdgePixel> FindEdge() const;
    std::vector<Slope> MeasureSlopes(float size) const;
    Vector2 GetInwards(const std::vector<Slope>& slopes, int x, int y) const;
    void Grow(int radius);
    void Blur(int radius, uint8_t outside);
    void GlowInside(int radius);
    void Bevel(const GlyphEffect& light);
};
}
