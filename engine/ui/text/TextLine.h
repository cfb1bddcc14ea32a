#pragma once

#include "engine/ui/text/GlyphString.h"
#include "engine/ui/text/LineBreaker.h"

#include <array>
#include <memory>

namespace Tavrel
{
// A line of text with its effects, each a layer of the same letters.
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

    const BrokenLine& GetRange() const { return range; }                        // of the text's characters
    const IntRectangle& GetBounds() const { return layers[Fill]->GetBounds(); } // around its origin
    void Draw(DrawList& list, const TextPlacement& placement, Layer layer) const;

    Vector2 position; // of its origin

private:
    struct LayerLook
    {
        Colour colour;
        Vector2 offset;
    };

    BrokenLine range;
    std::array<std::unique_ptr<const GlyphString>, LayerCount> layers; // most texts have few of them
    std::array<LayerLook, LayerCount> looks;
};
}
