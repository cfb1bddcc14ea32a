#pragma once

#include "engine/core/Vector.h"
#include "game/defs/DefEntity.h"

#include <algorithm>

namespace Tavrel
{
class SpineInstance;

// One of an entity's boxes, placed in the world.
struct PlacedBox
{
    Vector2 centre;
    Vector2 halfSize;
    float rotation = 0; // radians
    const DefBBox* definition = nullptr;
    bool isAttack = false; // it can hit, but not be hit
};
bool DoBoxesOverlap(const PlacedBox& a, const PlacedBox& b);

// An entity's active boxes, placed in the world on demand.
class EntityBoxes
{
public:
    // Activates the context's boxes; without a context, all of them.
    void SetContext(const EntityCollision& collision, const DefBBoxContext* context);
    void Invalidate() { isPlaced = false; } // after the entity has moved

    // A box with the name of one of the figure's attacks is placed where the attack hits, regardless of its offset, and
    // only exists while it does.
    const std::vector<PlacedBox>& Place(const EntityCollision& collision, Vector2 position, float rotation,
                                        const SpineInstance* figure, Vector2 figurePosition);

    void SetScale(float newScale);
    float GetScale() const { return scale; }
    // The farthest distance of any box from the entity's position
    float GetReach() const { return reach * std::max(scale, 1.0f); }

private:
    bool IsActive(size_t box) const { return mask.empty() || mask[box]; }

    float scale = 1;
    float reach = 0;
    std::vector<bool> mask; // empty: all boxes are active
    std::vector<PlacedBox> boxes;
    bool isPlaced = false;
};
}
