/*
 * Gives drawings levels so that those of one style can share a level wherever the order between
 * them doesn't matter. After Begin, Place must be called in drawing order, since it only looks at
 * drawings placed before. A grid limits its comparisons to drawings nearby. CanResize tells
 * whether a placed drawing could take other bounds with all levels kept.
 */
#include "engine/ui/core/DrawLevels.h"

#include <algorithm>

namespace Tavrel
{
void DrawLevels::Begin(const Rectangle& screen, size_t expectedCount)
{
    area = screen;
    placed.clear();
    placed.reserve(expectedCount);
    for (std::vector<uint32_t>& cell : cells)
        cell.clear();
}

DrawLevels::Cells DrawLevels::CellsOf(const Rectangle& b) const
{
    // Written so that a position that isn't a number gives a cell too.
    const auto cell = [](float value, float start, float size, int count)
    { return int(std::max(0.0f, std::min(float(count - 1), (value - start) / size * float(count)))); };
    // At least 1, so that an empty area doesn't cause a division by zero.
    const float width = std::max(area.Width(), 1.0f);
    const float height = std::max(area.Height(), 1.0f);
    return {cell(b.left, area.left, width, Columns), cell(b.top, area.top, height, Rows),
            cell(b.right, area.left, width, Columns), cell(b.bottom, area.top, height, Rows)};
}

int DrawLevels::Place(const Rectangle& bounds, int style, bool isStrict)
{
    const Cells covered = CellsOf(bounds);
    const auto number = uint32_t(placed.size());
    int level = 0;
    for (int row = covered.top; row <= covered.bottom; ++row)
        for (int column = covered.left; column <= covered.right; ++column)
        {
            std::vector<uint32_t>& cell = cells[row * Columns + column];
            for (const uint32_t other : cell)
            {
                const Placed& below = placed[other];
                // Over a drawing on level 3, the same style may stay on 3, another needs 4.
                // Meeting a drawing again in a further cell does no harm, as the level only rises.
                if (const int lowest = below.level + (below.style != style);
                    lowest > level && (isStrict || below.isStrict) && below.bounds.Intersects(bounds))
                    level = lowest;
            }
            cell.push_back(number);
        }
    placed.push_back({bounds, level, style, isStrict});
    return level;
}

bool DrawLevels::CanResize(size_t position, const Rectangle& bounds) const
{
    const Placed& own = placed[position];
    // Goes through all drawings, because the grid only knows the former bounds. An overlap is
    // allowed if the levels follow the drawing order, if level and style are equal, or if neither
    // drawing is strict.
    for (size_t i = 0; i < placed.size(); ++i)
    {
        const Placed& other = placed[i];
        const bool isInOrder = (i < position ? other.level < own.level : other.level > own.level) ||
                               (other.level == own.level && other.style == own.style) ||
                               !(own.isStrict || other.isStrict);
        if (!isInOrder && i != position && other.bounds.Intersects(bounds))
            return false;
    }
    return true;
}
}
