#pragma once

#include "engine/core/Colour.h"
#include "engine/core/Vector.h"
#include "engine/ui/text/Font.h"

#include <vector>

namespace Tavrel
{
// A colour somewhere between a text's top, 0, and its bottom, 1
struct GradientStop
{
    float position;
    Colour colour;
};

// How the letters of a text look. Offsets are in the units of layout; y points up in them, as content has it.
struct TextStyle
{
    enum class ShadowStyle : int
    {
        Soft = 0,
        Hard = 1
    }; // others: none

    SmartPtr<Font> font;
    float fontSize = 10;
    int characterSpacing = 0;          // in pixels
    float curveRadius = 0;             // of the circle on which the text stands; 0: none
    std::vector<GradientStop> colours; // from top to bottom; white when there are none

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
