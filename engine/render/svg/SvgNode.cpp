/*
 * Works out the bounds of shapes and draws them. Draw merges a node's style into its parent's and
 * passes the result to DrawShape; a group hands it on to its children, so styles and transforms
 * build up on the way down. Apart from the ellipse, shapes talk to the renderer in a fixed order:
 * style, points, EndPath, DrawPath. Drawing changes nothing in the nodes, so one node can be drawn
 * several times under different parents.
 */
#include "engine/render/svg/SvgNode.h"

namespace Tavrel
{
const SvgPaint SvgRenderStyle::Black{SvgPaint::Kind::Colour, ColourBlack, {}, nullptr};

SvgRenderStyle SvgRenderStyle::Inherit(const SvgStyle& style) const
{
    // Given values replace the parent's and aren't multiplied: a fill opacity of 0.5 inside a
    // group with 0.5 stays 0.5. The paints are pointers into the node's style, so the result must
    // not outlive the node.
    SvgRenderStyle effective = *this;
    effective.strokeWidth = style.strokeWidth.value_or(strokeWidth);
    effective.stroke = style.stroke ? &*style.stroke : stroke;
    effective.fill = style.fill ? &*style.fill : fill;
    effective.fillOpacity = style.fillOpacity.value_or(fillOpacity);
    effective.fillRule = style.fillRule.value_or(fillRule);
    effective.lineCap = style.lineCap.value_or(lineCap);
    effective.lineJoin = style.lineJoin.value_or(lineJoin);
    effective.miterLimit = style.miterLimit.value_or(miterLimit);
    // The transform is the one property that is combined, with the parent's on the left and the
    // node's own on the right.
    if (style.transform)
        effective.transform = transform * *style.transform;
    return effective;
}

void SvgNode::Draw(const SvgRenderStyle& parentStyle, VectorRenderer& renderer) const
{
    DrawShape(parentStyle.Inherit(style), renderer);
}

Rectangle SvgGroup::GetBounds() const
{
    Rectangle bounds;
    // An all-zero box is left out, as a union with it would stretch the bounds to (0, 0). Boxes
    // (10, 10, 20, 20) and (30, 5, 40, 15) give (10, 5, 40, 20).
    for (const SvgNode* child : children)
        if (const Rectangle box = child->GetTransformedBounds(); box != Rectangle())
            bounds = bounds == Rectangle() ? box : bounds.Union(box);
    return bounds;
}

void SvgGroup::DrawShape(const SvgRenderStyle& effective, VectorRenderer& renderer) const
{
    for (const SvgNode* child : children)
        child->Draw(effective, renderer);
}

Rectangle SvgLine::GetBounds() const
{
    // The ends can lie either way round: (10, 2) to (4, 8) gives (4, 2, 10, 8).
    return {std::min(start.x, end.x), std::min(start.y, end.y), std::max(start.x, end.x), std::max(start.y, end.y)};
}

void SvgLine::DrawShape(const SvgRenderStyle& effective, VectorRenderer& renderer) const
{
    renderer.SetStyle(effective, GetBounds());
    renderer.MoveTo(start);
    renderer.LineTo(end);
    renderer.EndPath();
    renderer.DrawPath();
}

void SvgPath::DrawShape(const SvgRenderStyle& effective, VectorRenderer& renderer) const
{
    renderer.SetStyle(effective, GetBounds());
    path.Replay(renderer);
    renderer.EndPath();
    renderer.DrawPath();
}

// A radius reaches at most half the side: 8 on a width of 10 becomes 5, where the two arcs meet.
SvgRect::SvgRect(const Rectangle& box, Vector2 radii)
    : box(box), radii{std::min(radii.x, box.Width() / 2), std::min(radii.y, box.Height() / 2)}
{
}

void SvgRect::DrawShape(const SvgRenderStyle& effective, VectorRenderer& renderer) const
{
    const auto [left, top, right, bottom] = box;
    const auto [rx, ry] = radii;
    // Both radii must be positive. Otherwise the arcs are left out and dx and dy are 0, so that
    // the lines meet in the corners.
    const bool isRounded = rx > 0 && ry > 0;
    const auto corner = [&](Vector2 end)
    {
        if (isRounded)
            renderer.ArcTo(radii, false, true, end, 0);
    };
    const float dx = isRounded ? rx : 0;
    const float dy = isRounded ? ry : 0;

    renderer.SetStyle(effective, box);
    // Goes round from the top left by way of the right side. A box (0, 0, 10, 6) with radii (2, 1)
    // starts at (2, 0), runs to (8, 0), and bends to (10, 1).
    renderer.MoveTo({left + dx, top});
    renderer.LineTo({right - dx, top});
    corner({right, top + dy});
    renderer.LineTo({right, bottom - dy});
    corner({right - dx, bottom});
    renderer.LineTo({left + dx, bottom});
    corner({left, bottom - dy});
    renderer.LineTo({left, top + dy});
    corner({left + dx, top});
    renderer.ClosePath();
    renderer.EndPath();
    renderer.DrawPath();
}

Rectangle SvgEllipse::GetBounds() const
{
    return {centre.x - radii.x, centre.y - radii.y, centre.x + radii.x, centre.y + radii.y};
}

void SvgEllipse::DrawShape(const SvgRenderStyle& effective, VectorRenderer& renderer) const
{
    renderer.DrawEllipse(effective, centre, radii);
}

Rectangle SvgPolyline::GetBounds() const
{
    if (points.empty())
        return {};
    // Starts with the first point, since an all-zero box would pull (0, 0) into the bounds.
    Rectangle bounds{points[0].x, points[0].y, points[0].x, points[0].y};
    for (const Vector2 point : points)
        bounds = bounds.Union({point.x, point.y, point.x, point.y});
    return bounds;
}

void SvgPolyline::DrawShape(const SvgRenderStyle& effective, VectorRenderer& renderer) const
{
    if (points.empty())
        return;
    renderer.SetStyle(effective, GetBounds());
    renderer.MoveTo(points[0]);
    for (size_t i = 1; i < points.size(); ++i)
        renderer.LineTo(points[i]);
    if (isClosed)
        renderer.ClosePath();
    renderer.EndPath();
    renderer.DrawPath();
}
}
