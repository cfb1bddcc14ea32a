#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Colour.h"
#include "engine/render/svg/AffineTransform.h"

#include <optional>
#include <vector>

namespace Tavrel
{
struct SvgGradientStop
{
    float offset = 0;
    Colour colour = ColourWhite;
};

struct SvgGradient
{
    enum class Kind
    {
        Linear,
        Radial
    };
    enum class Units
    {
        NotGiven,
        ObjectBoundingBox,
        UserSpaceOnUse
    };
    enum class Spread
    {
        NotGiven,
        Pad,
        Reflect,
        Repeat
    };

    Kind kind = Kind::Linear;
    Units units = Units::NotGiven;
    Spread spread = Spread::NotGiven;
    std::vector<SvgGradientStop> stops; // in the file's order
    AffineTransform transform;
    AsciiString href;         // the gradient with the values that this one lacks
    Vector2 start{0, 0};      // linear
    Vector2 end{1, 0};        // linear
    Vector2 centre{0.5, 0.5}; // radial
    Vector2 focus{0.5, 0.5};  // radial
    float radius = 0.5;       // radial
};

struct SvgPaint
{
    enum class Kind
    {
        None,
        Colour,
        Reference
    };

    Kind kind = Kind::None;
    Colour colour = ColourBlack;
    AsciiString reference;                 // a gradient's identifier
    const SvgGradient* gradient = nullptr; // set after reading the document; null for an unknown one
};

enum class FillRule
{
    NonZero,
    EvenOdd
};

enum class LineCap
{
    Butt,
    Round,
    Square
};

enum class LineJoin
{
    Miter,
    Round,
    Bevel
};

// A node's own style; the rest is inherited from its parents.
struct SvgStyle
{
    std::optional<float> strokeWidth;
    std::optional<SvgPaint> stroke;
    std::optional<SvgPaint> fill;
    std::optional<float> fillOpacity;
    std::optional<FillRule> fillRule;
    std::optional<LineCap> lineCap;
    std::optional<LineJoin> lineJoin;
    std::optional<float> miterLimit;
    std::optional<AffineTransform> transform;
};

// The complete style for drawing a node
struct SvgRenderStyle
{
    static const SvgPaint Black;

    float strokeWidth = 0;
    const SvgPaint* stroke = &Black;
    const SvgPaint* fill = &Black;
    float fillOpacity = 1;
    FillRule fillRule = FillRule::NonZero;
    LineCap lineCap = LineCap::Butt;
    LineJoin lineJoin = LineJoin::Miter;
    float miterLimit = 4;
    AffineTransform transform; // to pixels

    SvgRenderStyle Inherit(const SvgStyle& style) const; // refers to the style's paints
};
}
