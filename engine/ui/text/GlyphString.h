#pragma once

#include "engine/render/TextureAtlas.h"
#include "engine/ui/core/ClipRegion.h"
#include "engine/ui/core/DrawList.h"
#include "engine/ui/text/TextFonts.h"
#include "engine/ui/text/TextStyle.h"

namespace Tavrel
{
// Where and how to draw a text on the screen.
struct TextPlacement
{
    TaggedMatrix transform;
    Vector2 offset;                   // added to the text's origin before the transform
    const ClipRegion* clip = nullptr; // in screen coordinates; null: no clipping
    Colour tint = ColourWhite;
    SmartPtr<EffectPropertyValues> effect;
    bool snapsToPixels = false; // starts each line on a whole pixel if the text isn't rotated
};

// One layer of a line of text: all its glyphs with the same effect. The origin is at the start of the baseline; y
// points down. Keeps the pictures of its glyphs in memory.
class GlyphString
{
public:
    struct Settings
    {
        GlyphEffect effect;
        float spacing = 0;
        float curveRadius = 0;
        const MarkupStyleMap* colours = nullptr; // optional colours for its letters
        std::vector<GradientStop> gradient;
    };

    // Creates a line from a part of the text. `fonts` belong to the whole text.
    GlyphString(std::u32string_view text, size_t start, size_t end, const TextFonts& fonts, Settings settings);

    const IntRectangle& GetBounds() const { return bounds; } // at least as wide as the line's advance
    void Draw(DrawList& list, const TextPlacement& placement) const;

private:
    struct Quad
    {
        Vector2 position; // position of the glyph on its baseline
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
