#pragma once

#include "engine/ui/text/LineBreaker.h"

#include <cstdint>

namespace Tavrel
{
// Prepares a text that may contain letters written from right to left. These are stored in the order in which they are
// read, and have to be put into the order of their places on the screen, line by line.
class RightToLeft
{
public:
    explicit RightToLeft(std::u32string& text); // joins Arabic letters; the text's length doesn't change

    void Arrange(std::u32string& text, MarkupStyleMap& markup, const BrokenLine& line);

private:
    std::vector<uint32_t> kinds; // of the characters; empty if all are written from left to right
    std::vector<int8_t> levels;  // how deeply the directions are nested
    uint32_t direction = 0;      // of the whole text
};
}
