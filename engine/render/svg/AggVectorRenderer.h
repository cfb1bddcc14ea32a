/*
 * Declares a vector renderer that draws into pixels supplied by its caller. The path calls collect
 * an outline between SetStyle and DrawPath, while an ellipse needs a single call.
 */
#pragma once

#include "engine/render/svg/VectorRenderer.h"

#include <cstddef>
#include <memory>
#include <span>

namespace Tavrel
{
// Draws shapes with smooth edges into pixels of blue, green, red and alpha, with colours multiplied by alpha.
class AggVectorRenderer final : public VectorRenderer
{
public:
    AggVectorRenderer(std::span<std::byte> pixels, int width, int height);
    ~AggVectorRenderer() override;

    void MoveTo(Vector2 point) override;
    void LineTo(Vector2 point) override;
    void QuadTo(Vector2 control, Vector2 end) override;
    void CubicTo(Vector2 control1, Vector2 control2, Vector2 end) override;
    void ArcTo(Vector2 radii, bool isLarge, bool isSweeping, Vector2 end, float rotation) override;
    void ClosePath() override;
    // Nothing to finish here: the path waits in the canvas until DrawPath.
    void EndPath() override {}

    void SetStyle(const SvgRenderStyle& newStyle, const Rectangle& newBounds) override;
    void DrawPath() override;
    void DrawEllipse(const SvgRenderStyle& newStyle, Vector2 centre, Vector2 radii) override;

private:
    // Defined in the source file, which keeps AGG's headers away from users of this class.
    struct Canvas;
    class Outline;

    // The template's body is in the source file too, so it can be used just there.
    template <typename Source>
    void RenderPath(Source& curves);
    void RenderPaint(const SvgPaint& paint, float opacity);
    void RenderGradient(const SvgGradient& gradient);
    double GetScale() const; // pixels per unit

    std::unique_ptr<Canvas> canvas;
    SvgRenderStyle style;
    // In the shape's own units, before the transform. Gradients measured by the box depend on it,
    // and DrawPath uses it to refuse paths that reach too far.
    Rectangle bounds;
};
}
