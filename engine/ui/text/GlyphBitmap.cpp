/*
 * Turns the coverage of a letter into a stroke, a shadow, an inner glow or a bevel, in place.
 * Strokes and bevels start from the edge pixels: a stroke stamps a soft disc on each, while a
 * bevel gathers from them how far pixels are from the outline and which way leads inwards, and
 * then shades them. The shadow is a blur, and the inner glow is the blur of the inverted letter,
 * cut to the letter's shape. Whatever doesn't fit into the bitmap is lost.
 */
#include "engine/ui/text/GlyphBitmap.h"

#include <algorithm>
#include <array>
#include <map>
#include <optional>
#include <utility>

namespace Tavrel
{
namespace
{
// A soft disc around an edge pixel, scaled by how much the glyph covers the pixel
class StrokeStamp
{
public:
    StrokeStamp(int radius, uint8_t coverage) : size(2 * (radius + 1)), values(size_t(size) * size_t(size))
    {
        const int half = size / 2;
        // The three lowest bits of the coverage are dropped, as in the index that Grow uses, so
        // one stamp serves eight values. More coverage moves the disc's rim outwards: with radius
        // 2, a pixel 2 away gets 220 at coverage 255, but 11 at coverage 8.
        const float start = float(coverage & 0xF8) / 255;
        for (int y = -half; y < half; ++y)
            for (int x = -half; x < half; ++x)
                values[size_t((y + half) * size + x + half)] =
                    ValueAt(std::hypot(float(x), float(y)) - start, float(radius));
    }

    int GetSize() const { return size; }
    uint8_t At(int x, int y) const { return values[size_t(y * size + x)]; }

private:
    static uint8_t ValueAt(float distance, float radius)
    {
        if (distance >= radius)
            return 0;
        if (distance < 0.01f)
            return 255;
        return uint8_t(std::clamp(1 - std::pow(distance / radius, radius + 1), 0.0f, 1.0f) * 255);
    }

    int size;
    std::vector<uint8_t> values;
};

// The stamps of one radius, by the upper bits of the coverage
using StrokeStamps = std::array<std::optional<StrokeStamp>, 32>;

// All letters of a text have outlines of the same width, so stamps are kept. A screen needs few radii.
StrokeStamps& GetStamps(int radius)
{
    constexpr size_t MostRadii = 16;
    static thread_local std::map<int, StrokeStamps> known;
    // Clearing ends the life of stamps handed out earlier on this thread, so a caller must not
    // keep the reference across calls.
    if (known.size() >= MostRadii && !known.contains(radius))
        known.clear();
    return known[radius];
}

// Rounds angles and depths, so that more glyphs can be shared.
float Quantise(float part, float steps)
{
    return part > 0 ? std::floor(std::min(part, 1.0f) * steps + 0.5f) / steps : 0;
}
}

void GlyphBitmap::Apply(const GlyphEffect& effect)
{
    // Without a size the letter stays as it is. A bevel still runs, and as no distance is below a
    // size of 0, it empties the bitmap.
    if (!(effect.size > 0) && effect.kind != GlyphEffect::Kind::Bevel)
        return;
    switch (effect.kind)
    {
    case GlyphEffect::Kind::None: break;
    case GlyphEffect::Kind::Stroke: return Grow(int(effect.size));
    case GlyphEffect::Kind::SoftShadow: return Blur(int(effect.size), 0);
    case GlyphEffect::Kind::InnerGlow: return GlowInside(int(effect.size));
    case GlyphEffect::Kind::Bevel: return Bevel(effect);
    }
}

std::vector<GlyphBitmap::EdgePixel> GlyphBitmap::FindEdge() const
{
    std::vector<EdgePixel> edge;
    // The outermost pixels are left out, so that the four neighbours can be read without range
    // checks.
    for (int y = 1; y < height - 1; ++y)
        for (int x = 1; x < width - 1; ++x)
        {
            const uint8_t here = At(x, y);
            if (here && (here < 255 || !At(x - 1, y) || !At(x + 1, y) || !At(x, y - 1) || !At(x, y + 1)))
                edge.push_back({x, y, here});
        }
    return edge;
}

void GlyphBitmap::Grow(int radius)
{
    StrokeStamps& stamps = GetStamps(radius);
    // The edge is collected before the first stamp is set, so pixels added by the stroke don't
    // grow in turn.
    for (const EdgePixel& pixel : FindEdge())
    {
        std::optional<StrokeStamp>& known = stamps[pixel.coverage >> 3];
        if (!known)
            known.emplace(radius, pixel.coverage);
        const StrokeStamp& stamp = *known;
        const int left = pixel.x - stamp.GetSize() / 2;
        const int top = pixel.y - stamp.GetSize() / 2;
        for (int y = std::max(top, 0); y < std::min(top + stamp.GetSize(), height); ++y)
            for (int x = std::max(left, 0); x < std::min(left + stamp.GetSize(), width); ++x)
                At(x, y) = std::max(At(x, y), stamp.At(x - left, y - top));
    }
}

void GlyphBitmap::Blur(int radius, uint8_t outside)
{
    // Sizes below 1 arrive as 0, which the weights would divide by; the layer is left empty.
    if (radius < 1)
        return std::fill(coverage.begin(), coverage.end(), uint8_t(0));
    std::vector<float> weights;
    float sum = 0;
    for (int i = -radius; i <= radius; ++i)
    {
        // For radius 2 the squared weights are 0.04, 0.49, 1, 0.49 and 0.04, which are then
        // divided by their sum of 2.06.
        const float weight = std::clamp(1.2f - float(std::abs(i)) / float(radius), 0.0f, 1.0f);
        weights.push_back(weight * weight);
        sum += weights.back();
    }
    for (float& weight : weights)
        weight /= sum;

    const auto blurLine = [&](size_t first, size_t step, int length)
    {
        static thread_local std::vector<uint8_t> line;
        // A padded copy, because the coverage is overwritten while neighbours still need the old
        // values. Pixel i is at i + radius, so the first tap reads the one a radius before it.
        line.assign(size_t(length + 2 * radius), outside);
        for (int i = 0; i < length; ++i)
            line[size_t(i + radius)] = coverage[first + step * size_t(i)];
        for (int i = 0; i < length; ++i)
        {
            float value = 0;
            for (size_t tap = 0; tap < weights.size(); ++tap)
                value += weights[tap] * float(line[size_t(i) + tap]);
            coverage[first + step * size_t(i)] = uint8_t(std::min(value, 255.0f));
        }
    };
    for (int x = 0; x < width; ++x)
        blurLine(size_t(x), size_t(width), height);
    for (int y = 0; y < height; ++y)
        blurLine(size_t(y) * size_t(width), 1, width);
}

void GlyphBitmap::GlowInside(int radius)
{
    const std::vector<uint8_t> letter = coverage;
    for (uint8_t& value : coverage)
        value = uint8_t(255 - value);
    // Beyond the bitmap there is no letter, which is 255 once inverted; with 0 the glow would
    // weaken near the border.
    Blur(radius, 255);
    for (size_t i = 0; i < coverage.size(); ++i)
        coverage[i] = uint8_t(coverage[i] * letter[i] / 255);
}

std::vector<GlyphBitmap::Slope> GlyphBitmap::MeasureSlopes(float size) const
{
    const int reach = int(size);
    std::vector<Slope> slopes(coverage.size());
    for (const EdgePixel& edge : FindEdge())
        for (int y = std::max(-reach, -edge.y); y < std::min(height - edge.y, reach); ++y)
            for (int x = std::max(-reach, -edge.x); x < std::min(width - edge.x, reach); ++x)
            {
                if (!At(edge.x + x, edge.y + y))
                    continue;
                Slope& slope = slopes[size_t(edge.y + y) * size_t(width) + size_t(edge.x + x)];
                if (x == 0 && y == 0)
                    slope.inwards = {};
                const float length = std::hypot(float(x), float(y));
                // A fully covered edge pixel counts as 1 away from the outline, one with coverage
                // 51 as 0.2.
                const float distance = length + float(edge.coverage) / 255;
                slope.distance = std::min(slope.distance, distance);
                if (length > 0.01f)
                    slope.inwards += Vector2{float(x), float(y)} / length * (size + 2 - distance);
            }
    return slopes;
}

// The direction away from the outline, smoothed over the neighbouring pixels
Vector2 GlyphBitmap::GetInwards(const std::vector<Slope>& slopes, int x, int y) const
{
    Vector2 inwards;
    for (int row = std::max(y - 1, 0); row <= std::min(y + 1, height - 1); ++row)
        for (int column = std::max(x - 1, 0); column <= std::min(x + 1, width - 1); ++column)
            inwards += slopes[size_t(row) * size_t(width) + size_t(column)].inwards;
    return inwards.Normalised();
}

void GlyphBitmap::Bevel(const GlyphEffect& light)
{
    constexpr float FullTurn = 6.28318f;
    constexpr float QuarterTurn = 1.570795f;
    // Azimuths fall on steps of 24 degrees and zeniths on steps of 30: an azimuth of 100 becomes
    // 96, and a zenith of 40 becomes 30.
    const float azimuth = Quantise(light.azimuth / FullTurn, 15) * FullTurn;
    const float zenith = Quantise(light.zenith / QuarterTurn, 3) * QuarterTurn;
    const float depth = Quantise(light.depth / 10, 63) * 10;
    const Vector3 towardsLight{std::cos(azimuth) * std::cos(zenith), -std::sin(azimuth) * std::cos(zenith),
                               std::sin(zenith)};
    const std::vector<Slope> slopes = MeasureSlopes(light.size);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
        {
            const float distance = slopes[size_t(y) * size_t(width) + size_t(x)].distance;
            uint8_t& value = At(x, y);
            const uint8_t letter = std::exchange(value, uint8_t(0));
            if (!(distance < light.size))
                continue;
            const Vector2 inwards = GetInwards(slopes, x, y);
            // Positive where the way inwards points against the light by more than an eighth. With
            // azimuth 0, a direction of (-1, 0) gives 0.875, and (1, 0) gives -1.125, which is
            // skipped.
            const float away = std::sin(azimuth) * inwards.y - std::cos(azimuth) * inwards.x - 0.125f;
            if (away <= 0)
                continue;
            const float slope = 1 - std::clamp(distance / light.size, 0.0f, 1.0f);
            const Vector3 normal =
                Vector3{inwards.x * slope, inwards.y * slope, depth * std::sqrt(1 - slope * slope)}.Normalised();
            const float shade = std::clamp((1 - normal.Dot(towardsLight)) * 255, 0.0f, 255.0f);
            // Fades out over the last 1.5 pixels: at size 4 and distance 3.25 it is 0.5, and
            // squared 0.25.
            const float fade = std::min(light.size - distance, 1.5f) / 1.5f;
            value = std::min(letter, uint8_t(fade * fade * std::min(2 * away, 1.0f) * shade));
        }
}
}
