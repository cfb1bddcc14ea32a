/*
 * Declares the tree that a drawing consists of: groups point to shapes and to other groups, and
 * each node carries its own style, which Draw merges with the parent's. Bounds and drawing go down
 * the tree through virtual functions, so a group needn't know what its children are.
 */
#pragma once

#include "engine/render/svg/PathCommandQueue.h"

namespace Tavrel
{
class SvgGroup;

// A shape or a group of a drawing. The document owns all of them.
class SvgNode
{
public:
    // Virtual because the document deletes nodes of all kinds through pointers to this class.
    virtual ~SvgNode() = default;

    // Lets a walk over the tree go down into groups; null means that there are no children.
    virtual const SvgGroup* AsGroup() const { return nullptr; }

    virtual Rectangle GetBounds() const = 0; // in its own units
    // In the units of the parent, so that a group can join the boxes of its children.
    Rectangle GetTransformedBounds() const
    {
        return style.transform ? style.transform->BoundsOf(GetBounds()) : GetBounds();
    }
    void Draw(const SvgRenderStyle& parentStyle, VectorRenderer& renderer) const;

    // Properties that are left empty take the parent's value when drawing.
    SvgStyle style;

protected:
    virtual void DrawShape(const SvgRenderStyle& effective, VectorRenderer& renderer) const = 0;
};

class SvgGroup : public SvgNode
{
public:
    const SvgGroup* AsGroup() const override { return this; }
    Rectangle GetBounds() const override; // bounds of everything that is drawn

    // Not owned. A node that is used several times stands in several lists. The lists must not
    // form a circle, because bounds and drawing are recursive.
    std::vector<const SvgNode*> children; // from back to front

protected:
    void DrawShape(const SvgRenderStyle& effective, VectorRenderer& renderer) const override;
};

class SvgLine final : public SvgNode
{
public:
    SvgLine(Vector2 start, Vector2 end) : start(start), end(end) {}
    Rectangle GetBounds() const override;

protected:
    void DrawShape(const SvgRenderStyle& effective, VectorRenderer& renderer) const override;

private:
    Vector2 start;
    Vector2 end;
};

class SvgPath final : public SvgNode
{
public:
    Rectangle GetBounds() const override { return path.GetBounds(); }

    PathCommandQueue path;

protected:
    void DrawShape(const SvgRenderStyle& effective, VectorRenderer& renderer) const override;
};

class SvgRect final : public SvgNode
{
public:
    SvgRect(const Rectangle& box, Vector2 radii);
    Rectangle GetBounds() const override { return box; }

protected:
    void DrawShape(const SvgRenderStyle& effective, VectorRenderer& renderer) const override;

private:
    Rectangle box;
    Vector2 radii;
};

class SvgEllipse final : public SvgNode
{
public:
    SvgEllipse(Vector2 centre, Vector2 radii) : centre(centre), radii(radii) {}
    Rectangle GetBounds() const override;

protected:
    void DrawShape(const SvgRenderStyle& effective, VectorRenderer& renderer) const override;

private:
    Vector2 centre;
    Vector2 radii;
};

class SvgPolyline : public SvgNode
{
public:
    SvgPolyline(std::vector<Vector2> points, bool isClosed) : points(std::move(points)), isClosed(isClosed) {}
    Rectangle GetBounds() const override;

protected:
    void DrawShape(const SvgRenderStyle& effective, VectorRenderer& renderer) const override;

private:
    // May be empty; then the bounds are all 0 and nothing is drawn.
    std::vector<Vector2> points;
    bool isClosed; // a polygon
};
}
