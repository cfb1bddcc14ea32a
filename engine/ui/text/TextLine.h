#pragma once

#include "engine/ui/text/GlyphString.h"
#include "engine/ui/text/LineBreaker.h"

#include <array>
#include <memory>

namespace Tavrel
{
// A line of text with its effects. Each effect is a layer with the same letters.
class TextLine
{
public:
    enum Layer // from back to front
    {
        Shadow,
        SecondStroke,
        Stroke,
        Fill,
        InnerGlow,
        BevelA,
        BevelB,
        LayerCount
    };

    TextLine(std::u32string_view text, BrokenLine range, const TextFonts& fonts, const MarkupStyleMap& markup,
             const TextStyle& style);

    const BrokenLine& GetRange() const { return range; } // the characters of the text in this line
    const IntRectangle& GetBounds() const { return layers[Fill]->GetBounds(); } // relative to its origin
    void Draw(DrawList& list, const TextPlacement& placement, Layer layer) const;

    Vector2 position; // position of its origin

private:
    struct LayerLook
    {
        Colour colour;
        Vector2 offset;
    };

    BrokenLine range;
    std::array<std::unique_ptr<const GlyphString>, LayerCount> layers; // null for unused effects
    std::array<LayerLook, LayerCount> looks;
};
}
