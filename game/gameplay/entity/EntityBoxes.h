#pragma once

#include "engine/core/Vector.h"
#include "game/defs/DefEntity.h"

#include <algorithm>

namespace Tavrel
{
class SpineInstance;

// One of an entity's boxes where it is now.
struct PlacedBox
{
    Vector2 centre;
    Vector2 halfSize;
    float rotation = 0; // radians
    const DefBBox* definition = nullptr;
    bool isAttack = false; // it hits, and nothing can hit it
};
bool DoBoxesOverlap(const PlacedBox& a, const PlacedBox& b);

// The boxes of an entity that count at the moment, placed in the world when somebody asks.
class EntityBoxes
{
public:
    // Only the context's boxes count; all do without one.
    void SetContext(const EntityCollision& collision, const DefBBoxContext* context);
    void Invalidate() { isPlaced = false; } // the entity has moved

    // A box that has the name of an attack of the figure is where the figure hits, and only while it does.
    const std::vector<PlacedBox>& Place(const EntityCollision& collision, Vector2 position, float rotation,
                                        const SpineInstance* figure, Vector2 figurePosition);

    void SetScale(float newScale);
    float GetScale() const { return scale; }
    float GetReach() const { return reach * std::max(scale, 1.0f); } // no box is farther from the entity's position

private:
    bool IsActive(size_t box) const { return mask.empty() || mask[box]; }

    float scale = 1;
    float reach = 0;
    std::vector<bool> mask; // empty: all boxes count
    std::vector<PlacedBox> boxes;
    bool isPlaced = false;
};
}
