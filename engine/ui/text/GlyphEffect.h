#pragma once

#include <cmath>

namespace Tavrel
{
// What a glyph's picture shows: the plain letter, or one of the effects drawn below and above it.
struct GlyphEffect
{
    enum class Kind
    {
        None,
        Stroke,     // the letter, enlarged by the size
        SoftShadow, // the letter, blurred by the size
        InnerGlow,  // along the inside of the outline
        Bevel       // the side facing away from the light
    };

    Kind kind = Kind::None;
    float size = 0; // in pixels
    float depth = 0;
    float azimuth = 0; // direction of the light, in radians
    float zenith = 0;

    static GlyphEffect Stroke(float size) { return {Kind::Stroke, size}; }
    static GlyphEffect SoftShadow(float size) { return {Kind::SoftShadow, size}; }
    static GlyphEffect InnerGlow(float size) { return {Kind::InnerGlow, size}; }
    static GlyphEffect Bevel(float size, float depth, float azimuth, float zenith)
    {
        constexpr float FullTurn = 6.28318f;
        const auto wrap = [](float angle) { return angle - FullTurn * std::floor(angle / FullTurn); };
        return {Kind::Bevel, size, depth, wrap(azimuth), wrap(zenith)};
    }

    bool operator==(const GlyphEffect&) const = default;
};
}
