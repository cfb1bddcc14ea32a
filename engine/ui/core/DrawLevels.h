#pragma once

#include "engine/core/Rectangle.h"

#include <cstdint>
#include <vector>

namespace Tavrel
{
// Distributes what is drawn, from back to front, over as few levels as possible. What lies over something that came
// earlier gets a higher level, or the same when both are drawn alike. So all of a level can be drawn at once, and in
// few draws, and the picture stays the same. Only those that aren't sorted strictly may change places among themselves.
class DrawLevels
{
public:
    void Begin(const Rectangle& screen);
    int Place(const Rectangle& bounds, int style, bool isStrict); // the level
    const Rectangle& GetArea() const { return area; }

    // Whether the piece at this position can take up another rectangle on the same level.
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
    std::vector<uint32_t> cells[Columns * Rows]; // what was placed there
};
}
