/*
 * Chooses which of an entity's collision boxes count, places them in the world and tests two
 * placed boxes for overlap. SetContext fills the mask that Place goes by. Place computes the boxes
 * once and returns the same list until SetContext, SetScale or Invalidate clears isPlaced; until
 * then, a new position or rotation passed to it has no effect.
 */
#include "game/gameplay/entity/EntityBoxes.h"

#include "game/gameplay/skeleton/SpineInstance.h"

#include <cmath>
#include <utility>

namespace Tavrel
{
void EntityBoxes::SetContext(const EntityCollision& collision, const DefBBoxContext* context)
{
    mask.clear();
    isPlaced = false;
    if (context)
    {
        // A context without known names leaves every entry false, so no box is active, whereas an
        // empty mask activates all.
        mask.resize(collision.boxes.GetCount());
        for (const AsciiString& id : context->boxes)
            if (const int index = collision.boxes.IndexOf(collision.boxes.FindById(id.View())); index >= 0)
                mask[size_t(index)] = true;
    }
    // The distance to the centre plus half the diagonal covers a box at any rotation: offset (3,
    // 4) and size (6, 8) give 5 + 5 = 10.
    reach = 0;
    for (size_t i = 0; i < collision.boxes.GetCount(); ++i)
        if (IsActive(i))
            reach = std::max(reach, collision.boxes[i].offset.Length() + collision.boxes[i].size.Length() * 0.5f);
}

void EntityBoxes::SetScale(float newScale)
{
    scale = newScale;
    isPlaced = false;
}

const std::vector<PlacedBox>& EntityBoxes::Place(const EntityCollision& collision, Vector2 position, float rotation,
                                                 const SpineInstance* figure, Vector2 figurePosition)
{
    if (std::exchange(isPlaced, true))
        return boxes;
    boxes.clear();
    const float cosine = std::cos(rotation), sine = std::sin(rotation);
    for (size_t i = 0; i < collision.boxes.GetCount(); ++i)
    {
        if (!IsActive(i))
            continue;
        const DefBBox& box = collision.boxes[i];
        Vector2 hit;
        const SpineInstance::Attack attack =
            figure ? figure->FindAttack(box.GetId(), hit) : SpineInstance::Attack::Unknown;
        if (attack == SpineInstance::Attack::Resting)
            continue;
        const bool isHitting = attack == SpineInstance::Attack::Hitting;
        // The offset turns with the entity but isn't scaled; only the size is.
        const Vector2 offset = {box.offset.x * cosine - box.offset.y * sine,
                                box.offset.x * sine + box.offset.y * cosine};
        boxes.push_back({isHitting ? figurePosition + hit : position + offset, box.size * (scale * 0.5f), rotation,
                         &box, isHitting && box.damageType != DefBBox::DamageType::Invulnerable});
    }
    return boxes;
}

namespace
{
// Separating axis test along the sides of `box`.
bool OverlapAlongSides(const PlacedBox& box, const PlacedBox& other)
{
    const Vector2 offset = other.centre - box.centre;
    const float cosine = std::cos(box.rotation), sine = std::sin(box.rotation);
    const float turn = other.rotation - box.rotation;
    const float turnCosine = std::abs(std::cos(turn)), turnSine = std::abs(std::sin(turn));
    // How far the other box extends along this one's sides: a half size of (2, 1) at a quarter
    // turn reaches 1 along x and 2 along y.
    const float reachX = other.halfSize.x * turnCosine + other.halfSize.y * turnSine;
    const float reachY = other.halfSize.x * turnSine + other.halfSize.y * turnCosine;
    return std::abs(offset.x * cosine + offset.y * sine) < box.halfSize.x + reachX &&
           std::abs(offset.y * cosine - offset.x * sine) < box.halfSize.y + reachY;
}
}

bool DoBoxesOverlap(const PlacedBox& a, const PlacedBox& b)
{
    if (a.rotation == 0 && b.rotation == 0)
        return std::abs(a.centre.x - b.centre.x) < a.halfSize.x + b.halfSize.x &&
               std::abs(a.centre.y - b.centre.y) < a.halfSize.y + b.halfSize.y;
    // Both directions are needed, since a gap may show only along the sides of one box. Boxes that
    // merely touch don't overlap.
    return OverlapAlongSides(a, b) && OverlapAlongSides(b, a);
}
}
