/*
 * Lets a component that has merely moved reuse its recorded vertices. Render records the drawing
 * together with its bounds, the component's place on the screen and how each edge lies to the clip
 * region. Follow compares the present state with that record and either stores the distance or
 * returns false, after which Render has to run again. Distances count from the recorded place, not
 * from the previous call, so rounding errors don't add up.
 */
#include "engine/ui/core/ComponentDrawing.h"

#include "engine/ui/core/Component.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// The two axes come first, then the origin. Follow relies on this order: the first four numbers
// must be unchanged, the last two may differ.
std::array<float, 6> PlaceOf(const Component& component)
{
    const float* m = component.GetWorldTransform().GetMatrix().m;
    return {m[0], m[1], m[4], m[5], m[12], m[13]};
}

bool IsWhole(float length) { return length == std::round(length); }
}

void ComponentDrawing::Render(Component& component)
{
    list.Clear();
    component.Render(list);
    isStrict = component.IsStrictlySorted();
    isOutdated = false;

    bounds = list.GetBounds();
    place = PlaceOf(component);
    distance = {};
    edges = FindEdges(component, bounds);
    // Texts may extend beyond the nearest clip region, and it isn't known here where an outer region cuts them off.
    const bool sticksOut = std::ranges::find(edges, Edge::Beyond) != edges.end();
    const bool drawsItself =
        std::ranges::any_of(list.GetPieces(), [](const DrawList::Piece& piece) { return bool(piece.callback); });
    canMove = !sticksOut && !drawsItself && component.Component::GetClipRegion().IsRectangle();
}

ComponentDrawing::Edges ComponentDrawing::FindEdges(const Component& component, const Rectangle& bounds)
{
    constexpr float Tolerance = 1e-3f;
    // Right and bottom edges are passed negated, so that a positive distance means inside for all
    // four: a drawing that ends at 90 in a region that ends at 100 gives -90 + 100 = 10.
    const auto find = [](float inner, float outer)
    {
        const float distance = inner - outer;
        return distance > Tolerance ? Edge::Inside : distance >= -Tolerance ? Edge::Touching : Edge::Beyond;
    };
    const Rectangle& region = component.Component::GetClipRegion().GetBounds();
    return {find(bounds.left, region.left), find(-bounds.right, -region.right), find(bounds.top, region.top),
            find(-bounds.bottom, -region.bottom)};
}

bool ComponentDrawing::Follow(const Component& component)
{
    const std::array<float, 6> now = PlaceOf(component);
    if (isOutdated || !canMove || list.IsEmpty() || !std::equal(now.begin(), now.begin() + 4, place.begin()))
        return false;
    const Vector2 moved = {now[4] - place[4], now[5] - place[5]};
    // An edge that touched the region may have been clipped there, and one that now reaches it
    // would need clipping. So the drawing is only kept while all four edges stay in the same
    // relation.
    if ((component.IsDrawnInWholePixels() && !(IsWhole(moved.x) && IsWhole(moved.y))) ||
        !component.Component::GetClipRegion().IsRectangle() || FindEdges(component, bounds.Moved(moved)) != edges)
        return false;
    distance = moved;
    return true;
}
}
