/*
 * Prepares one line of text as a stack of layers, one glyph string for each effect in use and one
 * for the letters, and draws them one at a time. The constructor decides which layers exist and
 * stores their colours and offsets. Drawing adds these to the caller's placement, so the caller
 * can go through all lines layer by layer.
 */
#include "engine/ui/text/TextLine.h"

#include "engine/ui/text/FontSystem.h"

namespace Tavrel
{
namespace
{
// Multiplies the opacities: alpha 128 faded by 128 gives 64.
Colour Fade(Colour colour, int alpha)
{
    return Colour::FromBytes(colour.Red(), colour.Green(), colour.Blue(), uint8_t(colour.Alpha() * alpha / 255));
}
}

TextLine::TextLine(std::u32string_view text, BrokenLine range, const TextFonts& fonts, const MarkupStyleMap& markup,
                   const TextStyle& style)
    : range(range)
{
    const float spacing = float(style.characterSpacing) / FontSystem::GetInstance().GetScale();
    // Effects are as transparent as the first colour of the letters. Without colours, the letters
    // are white and opaque.
    const int fillAlpha = style.colours.empty() ? 255 : style.colours.front().colour.Alpha();
    const auto add = [&](Layer layer, float size, const GlyphEffect& effect, Colour colour, Vector2 offset = {})
    {
        // A size of 0 leaves the layer null, and Draw skips it.
        if (size > 0)
            layers[layer] =
                std::make_unique<GlyphString>(text, range.start, range.end, fonts,
                                              GlyphString::Settings{effect, spacing, style.curveRadius, nullptr, {}});
        // Style offsets have y pointing up, the layout has it pointing down.
        looks[layer] = {Fade(colour, fillAlpha), {offset.x, -offset.y}};
    };

    // Any other style adds no shadow, whatever its size.
    const bool isHard = style.shadowStyle == TextStyle::ShadowStyle::Hard;
    if (isHard || style.shadowStyle == TextStyle::ShadowStyle::Soft)
        add(Shadow, style.shadowSize,
            isHard ? GlyphEffect::Stroke(style.shadowSize) : GlyphEffect::SoftShadow(style.shadowSize),
            style.shadowColour, style.shadowOffset);
    add(SecondStroke, style.secondStrokeSize, GlyphEffect::Stroke(style.secondStrokeSize), style.secondStrokeColour,
        style.secondStrokeOffset);
    add(Stroke, style.strokeSize, GlyphEffect::Stroke(style.strokeSize), style.strokeColour);
    add(InnerGlow, style.innerGlowSize, GlyphEffect::InnerGlow(style.innerGlowSize), style.innerGlowColour);
    const auto bevel = [&style](float azimuth)
    { return GlyphEffect::Bevel(style.bevelSize, style.bevelDepth, azimuth, style.bevelZenith); };
    constexpr float HalfTurn = 3.14159f;
    add(BevelA, style.bevelSize, bevel(style.bevelAzimuth), style.bevelColourA);
    // The second bevel gets its light from the opposite direction.
    add(BevelB, style.bevelSize, bevel(style.bevelAzimuth + HalfTurn), style.bevelColourB);

    const MarkupStyleMap* colours = markup.IsEmpty() ? nullptr : &markup;
    // Exists for every line, because GetBounds reads this layer without a check.
    layers[Fill] =
        std::make_unique<GlyphString>(text, range.start, range.end, fonts,
                                      GlyphString::Settings{{}, spacing, style.curveRadius, colours, style.colours});
}

// The tint colours only the letters. Effects just take its alpha. Nothing brightens the shadow.
void TextLine::Draw(DrawList& list, const TextPlacement& placement, Layer layer) const
{
    if (!layers[layer])
        return;
    // A copy, since the caller uses the same placement for the other lines and layers.
    TextPlacement own = placement;
    own.offset += position + looks[layer].offset;
    if (layer != Fill)
        own.tint = Fade(looks[layer].colour, placement.tint.Alpha());
    if (layer == Shadow)
        own.effect = nullptr;
    layers[layer]->Draw(list, own);
}
}
