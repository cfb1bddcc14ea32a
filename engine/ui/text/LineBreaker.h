#pragma once

#include "engine/ui/text/TextFonts.h"

namespace Tavrel
{
struct BrokenLine
{
    size_t start;
    size_t end;
};

struct BrokenText
{
    std::vector<BrokenLine> lines; // without the spaces and line ends between them
    bool isWordBroken = false;     // a word was wider than the line
};

constexpr float UnlimitedWidth = -1;

BrokenText SplitIntoLines(std::u32string_view text, const TextFonts& fonts, float spacing, float maxWidth);
float MeasureLine(std::u32string_view text, const TextFonts& fonts, float spacing); // measures up to the first line end
}
