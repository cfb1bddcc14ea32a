#pragma once

#include "engine/core/Rectangle.h"

#include <cstdint>
#include <vector>

namespace Tavrel
{
// Distributes drawings, given from back to front, over as few levels as possible, so that each level needs few draw
// calls. A drawing that overlaps an earlier one gets a higher level, or the same level if both have the same style. The
// picture stays the same; only drawings that aren't strictly sorted may change places.
class DrawLevels
{
public:
    void Begin(const Rectangle& screen, size_t expectedCount);
    int Place(const Rectangle& bounds, int style, bool isStrict); // returns the level
    const Rectangle& GetArea() const { return area; }

    // Whether the piece can get these bounds and stay on its level.
    bool CanResize(size_t position, const Rectangle& bounds) const;
    void Resize(size_t position, const Rectangle& bounds) { placed[position].bounds = bounds; }

private:
    static constexpr int Columns = 24;
    static constexpr int Rows = 14;

    struct Placed
    {
        Rectangle bounds;
        int level;
        int style;
        bool isStrict;
    };
    struct Cells
    {
        int left, top, right, bottom;
    };

    Cells CellsOf(const Rectangle& bounds) const;

    Rectangle area;
    std::vector<Placed> placed;
    std::vector<uint32_t> cells[Columns * Rows]; // indices of the drawings in each cell
};
}
