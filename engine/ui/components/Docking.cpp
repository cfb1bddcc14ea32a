/*
 * Places docked children in the parent's content rectangle less its layout margins. DockChildren
 * gathers them with CollectLaidOut and then goes through corners, edges, fills and lines in a
 * fixed order, as each pass uses the space that the ones before it left. That space is kept in
 * Space, which shrinks after a corner or edge child that displaces others. Sizes come from the
 * children's current rectangles, so they must be set before docking. Within a pass, children keep
 * their order in the tree.
 */
#include "engine/ui/components/Docking.h"

#include "engine/ui/components/ComponentVisual.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// The space that is left for components docked at each edge, and for those that fill the parent.
struct Space
{
    // All five start out equal and then shrink separately. A corner cuts only the strips of its
    // two edges, so "rest" still reaches into the corners until an edge is taken.
    Rectangle top, left, bottom, right, rest;

    // A corner takes space from the two edges that meet there.
    void TakeCorner(UIDock dock, const Rectangle& taken)
    {
        // In an area of 100 x 100, a TopLeft child of 20 x 10 moves top.left to 20 and left.top to
        // 10. A child docked at the top then starts beside it, and one docked at the left starts
        // below it.
        const bool isLeft = dock == UIDock::TopLeft || dock == UIDock::BottomLeft;
        const bool isTop = dock == UIDock::TopLeft || dock == UIDock::TopRight;
        CutOff(isTop ? top : bottom, isLeft ? UIDock::Left : UIDock::Right, taken);
        CutOff(isLeft ? left : right, isTop ? UIDock::Top : UIDock::Bottom, taken);
    }
    void TakeEdge(UIDock dock, const Rectangle& taken)
    {
        // The edge's own strip is cut too, so a second child at the same edge is placed next to
        // the first one instead of over it.
        for (Rectangle* area : {&top, &left, &bottom, &right, &rest})
            CutOff(*area, dock, taken);
    }

private:
    static void CutOff(Rectangle& area, UIDock side, const Rectangle& taken)
    {
        // The side names the border of the area that moves inwards. Because of max and min, a
        // border can't move back outwards when a smaller child follows a larger one.
        switch (side)
        {
        case UIDock::Top: area.top = std::max(area.top, taken.bottom); break;
        case UIDock::Left: area.left = std::max(area.left, taken.right); break;
        case UIDock::Bottom: area.bottom = std::min(area.bottom, taken.top); break;
        case UIDock::Right: area.right = std::min(area.right, taken.left); break;
        default: break;
        }
    }
};

Rectangle PlaceAtCorner(UIDock dock, const Rectangle& area, Vector2 size)
{
    // The child keeps its size. For right and bottom corners the position is measured back from
    // the far border: a width of 30 in an area from 0 to 100 starts at 70.
    const bool isLeft = dock == UIDock::TopLeft || dock == UIDock::BottomLeft;
    const bool isTop = dock == UIDock::TopLeft || dock == UIDock::TopRight;
    return Rectangle::FromSize(isLeft ? area.left : area.right - size.x, isTop ? area.top : area.bottom - size.y,
                               size.x, size.y);
}

Rectangle PlaceAtEdge(UIDock dock, const Space& space, Vector2 size)
{
    // The child keeps its thickness and is stretched along the edge over what the corners left.
    // The default case is Right, so only the four edges may be passed.
    switch (dock)
    {
    case UIDock::Top: return {space.top.left, space.top.top, space.top.right, space.top.top + size.y};
    case UIDock::Left: return {space.left.left, space.left.top, space.left.left + size.x, space.left.bottom};
    case UIDock::Bottom:
        return {space.bottom.left, space.bottom.bottom - size.y, space.bottom.right, space.bottom.bottom};
    default: return {space.right.right - size.x, space.right.top, space.right.right, space.right.bottom};
    }
}

Rectangle FitInto(const Rectangle& area, Vector2 size)
{
    // An empty size has no aspect to keep and would divide by zero below, so the child gets the
    // whole area.
    if (size.x <= 0 || size.y <= 0)
        return area;
    // The smaller ratio makes both directions fit. A size of 200 x 100 in an area of 100 x 100
    // gives min(0.5, 1), thus 100 x 50 with 25 free above and below. Small children are enlarged
    // in the same way.
    const Vector2 fitted = size * std::min(area.Width() / size.x, area.Height() / size.y);
    const Vector2 corner = area.Centre() - fitted / 2;
    return Rectangle::FromSize(corner.x, corner.y, fitted.x, fitted.y);
}

// Places the children next to each other with equal gaps, centred in the other direction.
void Distribute(const std::vector<ComponentVisual*>& children, const Rectangle& area, bool isHorizontal)
{
    float free = isHorizontal ? area.Width() : area.Height();
    for (const ComponentVisual* child : children)
        free -= isHorizontal ? child->GetRectInParent().Width() : child->GetRectInParent().Height();
    // There is a gap before the first child and after the last, hence one more than there are
    // children. With a width of 100 and two children of 20, the gap is 60 / 3 = 20 and they start
    // at 20 and 60. If the children are too large, the gap is negative and they overlap.
    const float gap = free / float(children.size() + 1);

    float along = (isHorizontal ? area.left : area.top) + gap;
    for (ComponentVisual* child : children)
    {
        const Vector2 size = child->GetRectInParent().Size();
        const Vector2 centred = area.Centre() - size / 2;
        child->SetRectInParent(isHorizontal ? Rectangle::FromSize(along, centred.y, size.x, size.y)
                                            : Rectangle::FromSize(centred.x, along, size.x, size.y));
        along += gap + (isHorizontal ? size.x : size.y);
    }
}
}

void CollectLaidOut(const Component& parent, std::vector<ComponentVisual*>& children)
{
    // A disabled component is skipped with everything below it. The search doesn't go into a
    // visual component, since that one lays out its own children. Results are appended, so the
    // caller passes an empty list.
    for (Component* child = parent.GetFirstChild(); child; child = child->GetNextSibling())
        if (!child->IsEnabled())
            continue;
        else if (child->IsKindOf<ComponentVisual>())
            children.push_back(static_cast<ComponentVisual*>(child));
        else
            CollectLaidOut(*child, children);
}

static bool HasDocked(const Component& parent)
{
    // Comparing with None also rules out Invalid, which is -1. Disabled children count here, but
    // they are left out when the children are collected.
    for (const Component* child = parent.GetFirstChild(); child; child = child->GetNextSibling())
        if (child->IsKindOf<ComponentVisual>() ? static_cast<const ComponentVisual*>(child)->GetDock() > UIDock::None
                                               : HasDocked(*child))
            return true;
    return false;
}

void DockChildren(const Component& parent)
{
    if (!HasDocked(parent))
        return;
    std::vector<ComponentVisual*> docked;
    CollectLaidOut(parent, docked);
    std::erase_if(docked, [](const ComponentVisual* child) { return child->GetDock() <= UIDock::None; });

    const Rectangle content = parent.GetContentRect();
    const Rectangle margins = parent.GetLayoutMargins();
    const Rectangle area = {content.left + margins.left, content.top + margins.top, content.right - margins.right,
                            content.bottom - margins.bottom};
    Space space{area, area, area, area, area};

    // Calls place for each child with this dock value. The size is read just before the call, thus
    // before the child's rectangle is replaced.
    const auto forEachAt = [&](UIDock dock, auto place)
    {
        for (ComponentVisual* child : docked)
            if (child->GetDock() == dock)
                place(*child, child->GetRectInParent().Size());
    };
    // Top corners are placed in the top strip and bottom corners in the bottom strip, so several
    // children in one corner line up horizontally. After a TopLeft child of width 20, the next one
    // starts at 20.
    for (const UIDock corner : {UIDock::TopLeft, UIDock::TopRight, UIDock::BottomLeft, UIDock::BottomRight})
        forEachAt(corner,
                  [&](ComponentVisual& child, Vector2 size)
                  {
                      const bool isTop = corner == UIDock::TopLeft || corner == UIDock::TopRight;
                      const Rectangle place = PlaceAtCorner(corner, isTop ? space.top : space.bottom, size);
                      child.SetRectInParent(place);
                      // A child that doesn't displace others takes no space, so later ones can
                      // overlap it.
                      if (child.displaceAtDock)
                          space.TakeCorner(corner, place);
                  });
    // The order decides who gets the full length: Top goes first, Left starts below it, Bottom
    // starts to the right of Left, and Right gets what is between Top and Bottom.
    for (const UIDock edge : {UIDock::Top, UIDock::Left, UIDock::Bottom, UIDock::Right})
        forEachAt(edge,
                  [&](ComponentVisual& child, Vector2 size)
                  {
                      const Rectangle place = PlaceAtEdge(edge, space, size);
                      child.SetRectInParent(place);
                      if (child.displaceAtDock)
                          space.TakeEdge(edge, place);
                  });
    // Filling takes no space. Several filling children, and the lines below, all share the same
    // rectangle.
    forEachAt(UIDock::Fill, [&](ComponentVisual& child, Vector2) { child.SetRectInParent(space.rest); });
    forEachAt(UIDock::FillKeepAspect,
              [&](ComponentVisual& child, Vector2 size) { child.SetRectInParent(FitInto(space.rest, size)); });

    for (const UIDock line :
         {UIDock::DistributeH, UIDock::DistributeHReverse, UIDock::DistributeV, UIDock::DistributeVReverse})
    {
        std::vector<ComponentVisual*> inLine;
        forEachAt(line, [&](ComponentVisual& child, Vector2) { inLine.push_back(&child); });
        // Reversing the list puts the last child at the left or top.
        if (line == UIDock::DistributeHReverse || line == UIDock::DistributeVReverse)
            std::reverse(inLine.begin(), inLine.end());
        if (!inLine.empty())
            Distribute(inLine, space.rest, line == UIDock::DistributeH || line == UIDock::DistributeHReverse);
    }
}
}
