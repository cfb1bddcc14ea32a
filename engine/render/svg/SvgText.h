#pragma once

#include "engine/render/svg/VectorRenderer.h"

#include <string_view>
#include <vector>

namespace Tavrel
{
// Reads the small languages inside SVG attributes.
class SvgTextReader
{
public:
    explicit SvgTextReader(std::string_view text) : text(text) {}

    bool IsAtEnd() const { return text.empty(); }
    char Peek() const { return text.empty() ? '\0' : text.front(); }
    char Take();

    void SkipBlanks();
    void SkipSeparators(); // blanks and commas
    bool Accept(char wanted);
    bool AcceptNoCase(std::string_view wanted);

    std::optional<float> ReadNumber();     // leaves a unit behind it
    std::optional<float> ReadPercentage(); // "50%" is 0.5, and so is "0.5"
    std::string_view ReadName();           // letters, digits, "_" and "-"
    std::string_view ReadUntil(char end);  // also skips the end character
    std::string_view Rest() const { return text; }

private:
    std::string_view text;
};

bool ParseColour(std::string_view text, Colour& colour); // if it fails, the colour doesn't change
std::optional<SvgPaint> ParsePaint(std::string_view text);
std::optional<AffineTransform> ParseTransformList(std::string_view text);
std::optional<Rectangle> ParseViewBox(std::string_view text);
std::vector<Vector2> ParsePolyPoints(std::string_view text);
void ParsePathData(std::string_view text, SvgPathSink& sink);
}
