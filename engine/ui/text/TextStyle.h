#pragma once

#include "engine/core/Colour.h"
#include "engine/core/Vector.h"
#include "engine/ui/text/Font.h"

#include <vector>

namespace Tavrel
{
// A colour in a vertical gradient, from 0 (top) to 1 (bottom)
struct GradientStop
{
    float position;
    Colour colour;
};

// How a text's letters look. Offsets are in layout units, with y pointing up as in content files.
struct TextStyle
{
    enum class ShadowStyle : int
    {
        Soft = 0,
        Hard = 1
    }; // other values: no shadow

    SmartPtr<Font> font;
    float fontSize = 10;
    int characterSpacing = 0;          // in pixels
    float curveRadius = 0;             // radius for a text on a circle; 0: straight
    std::vector<GradientStop> colours; // from top to bottom; empty: white

    float strokeSize = 0;
    Colour strokeColour = ColourWhite;
    float secondStrokeSize = 0;
    Colour secondStrokeColour = ColourWhite;
    Vector2 secondStrokeOffset;
    float shadowSize = 0;
    Colour shadowColour = ColourWhite;
    Vector2 shadowOffset;
    ShadowStyle shadowStyle = ShadowStyle::Soft;
    float innerGlowSize = 0;
    Colour innerGlowColour = ColourWhite;
    float bevelSize = 0;
    float bevelDepth = 0;
    float bevelAzimuth = 0;
    float bevelZenith = 0;
    Colour bevelColourA = ColourWhite;
    Colour bevelColourB = ColourWhite;
};
}
