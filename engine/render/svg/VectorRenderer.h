#pragma once

#include "engine/render/svg/SvgStyle.h"

namespace Tavrel
{
// Receives a path, command by command.
class SvgPathSink
{
public:
    virtual ~SvgPathSink() = default;

    virtual void MoveTo(Vector2 point) = 0;
    virtual void LineTo(Vector2 point) = 0;
    virtual void QuadTo(Vector2 control, Vector2 end) = 0;
    virtual void CubicTo(Vector2 control1, Vector2 control2, Vector2 end) = 0;
    virtual void ArcTo(Vector2 radii, bool isLarge, bool isSweeping, Vector2 end, float rotation) = 0; // radians
    virtual void ClosePath() = 0;
    virtual void EndPath() = 0;
};

// Draws shapes. A node sets its style, passes its path and draws it.
class VectorRenderer : public SvgPathSink
{
public:
    virtual void SetStyle(const SvgRenderStyle& style, const Rectangle& bounds) = 0; // begins a new path
    virtual void DrawPath() = 0;
    virtual void DrawEllipse(const SvgRenderStyle& style, Vector2 centre, Vector2 radii) = 0;
};
}
