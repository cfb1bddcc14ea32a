#pragma once

#include "engine/render/TextureAtlas.h"
#include "engine/ui/core/ClipRegion.h"
#include "engine/ui/core/DrawList.h"
#include "engine/ui/text/TextFonts.h"
#include "engine/ui/text/TextStyle.h"

namespace Tavrel
{
// Where and how a text is drawn on the screen.
struct TextPlacement
{
    TaggedMatrix transform;
    Vector2 offset;                   // of the text's origin, before the transform
    const ClipRegion* clip = nullptr; // in screen coordinates; none: nothing is cut off
    Colour tint = ColourWhite;
    SmartPtr<EffectPropertyValues> effect;
    bool snapsToPixels = false; // each line starts on a whole pixel, when it lies straight
};

// One layer of a line of text: all its glyphs with one effect. The origin lies on the baseline where the text starts,
// y points down. It keeps the pictures of its glyphs alive.
class GlyphString
{
public:
    struct Settings
    {
        GlyphEffect effect;
        float spacing = 0;
        float curveRadius = 0;
        const MarkupStyleMap* colours = nullptr; // whose colours its letters take
        std::vector<GradientStop> gradient;
    };

    // The line is a part of the text whose fonts are given.
    GlyphString(std::u32string_view text, size_t start, size_t end, const TextFonts& fonts, Settings settings);

    const IntRectangle& GetBounds() const { return bounds; } // at least as wide as the pen went
    void Draw(DrawList& list, const TextPlacement& placement) const;

private:
    struct Quad
    {
        Vector2 position; // of the glyph on its baseline
        Rectangle picture;
        Rectangle texture;
        float angle = 0;
        uint32_t page = 0;
        Colour colour;
        bool hasOwnColour = false;
    };
    class Painter;

    void ApplyCurve(float radius);
    void UpdateBounds();
    uint32_t FindPage(TextureAtlasPage* page);

    std::vector<Quad> quads;
    std::vector<TextureAtlasPage*> pages;
    SmartPtr<TextureAtlas> atlas;
    std::vector<GradientStop> gradient;
    IntRectangle bounds;
    float advance = 0;
    bool isBent = false;
};
}
