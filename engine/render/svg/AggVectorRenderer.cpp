/*
 * Draws SVG shapes into a pixel buffer with Anti-Grain Geometry. SetStyle clears the path and
 * stores the style, the path calls then collect vertices, and DrawPath flattens the curves and
 * hands them to RenderPath; DrawEllipse does all of this in one call. RenderPath simplifies the
 * outline, then loads the fill and after it the stroke into one shared rasterizer. RenderPaint and
 * RenderGradient colour whatever shape the rasterizer holds at that moment, so each shape must be
 * loaded just before it is painted.
 */
#include "engine/render/svg/AggVectorRenderer.h"

#include <agg_conv_curve.h>
#include <agg_conv_stroke.h>
#include <agg_conv_transform.h>
#include <agg_ellipse.h>
#include <agg_path_storage.h>
#include <agg_pixfmt_rgba.h>
#include <agg_rasterizer_scanline_aa.h>
#include <agg_renderer_scanline.h>
#include <agg_rendering_buffer.h>
#include <agg_scanline_p.h>
#include <agg_scanline_u.h>
#include <agg_span_allocator.h>
#include <agg_span_gradient.h>
#include <agg_span_interpolator_linear.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace Tavrel
{
namespace
{
using PixelAccess = agg::pixfmt_bgra32;
using RendererBase = agg::renderer_base<PixelAccess>;
using Rasterizer = agg::rasterizer_scanline_aa<agg::rasterizer_sl_clip_dbl>; // accepts coordinates of any size

constexpr double HairlineWidth = 0.6;
constexpr double GradientLength = 256; // in AGG's gradient space, where a gradient has this many colours

// AGG takes its six numbers in the same order, with x' = a x + c y + e.
agg::trans_affine ToAgg(const AffineTransform& t) { return {t.a, t.b, t.c, t.d, t.e, t.f}; }

agg::rgba8 ToAgg(Colour colour, float opacity = 1)
{
    // The product is clamped before it is cut to an integer: alpha 255 at opacity 0.5 gives 127.
    const float alpha = std::clamp(float(colour.Alpha()) * opacity, 0.0f, 255.0f);
    return {colour.Red(), colour.Green(), colour.Blue(), unsigned(alpha)};
}

agg::line_cap_e ToAgg(LineCap cap)
{
    return cap == LineCap::Butt ? agg::butt_cap : cap == LineCap::Round ? agg::round_cap : agg::square_cap;
}

agg::line_join_e ToAgg(LineJoin join)
{
    return join == LineJoin::Miter   ? agg::miter_join_revert // a bevel beyond the limit
           : join == LineJoin::Round ? agg::round_join
                                     : agg::bevel_join;
}

// In damaged files, multiplied transforms can become huge.
bool IsDrawable(const AffineTransform& t)
{
    constexpr float Largest = 1e9f;
    // The negated comparison also refuses NaN, for which `>=` would be false.
    for (const float value : {t.a, t.b, t.c, t.d, t.e, t.f})
        if (!(std::abs(value) < Largest))
            return false;
    return true;
}

using GradientTable = std::array<agg::rgba8, 256>;

// Samples the stops at 256 even positions from 0 to 1. Positions up to the first stop take its
// colour, and those beyond the last stop take the last colour. There must be at least one stop,
// which RenderPaint ensures.
GradientTable BuildGradientTable(const std::vector<SvgGradientStop>& stops)
{
    GradientTable table;
    size_t next = 0;
    for (size_t i = 0; i < table.size(); ++i)
    {
        const float position = float(i) / 255;
        // `next` only moves forward, so the stops are expected in rising order of offset.
        while (next < stops.size() && position > stops[next].offset)
            ++next;
        if (next == 0 || next == stops.size())
        {
            table[i] = ToAgg(stops[next == 0 ? 0 : next - 1].colour);
            continue;
        }
        const SvgGradientStop& before = stops[next - 1];
        const SvgGradientStop& after = stops[next];
        // The loop has passed `before` but not `after`, so the divisor is above 0 even where stops
        // share an offset. With stops at 0.25 and 0.75, entry 102 is at 0.4 and the part is 0.3.
        const float part = (position - before.offset) / (after.offset - before.offset);
        table[i] = ToAgg(after.colour.BlendedWith(before.colour, part));
    }
    return table;
}

// From unit space, where the gradient runs along x from 0 to 1 or from the centre to the unit circle, to its own units
AffineTransform GetGradientVector(const SvgGradient& gradient)
{
    if (gradient.kind == SvgGradient::Kind::Radial)
        return {gradient.radius, 0, 0, gradient.radius, gradient.centre.x, gradient.centre.y};
    // The second column is the axis turned by a right angle, so colour bands cross the axis
    // squarely. From (10, 0) to (10, 50), the unit point (0.5, 0) lands on (10, 25).
    const Vector2 axis = gradient.end - gradient.start;
    return {axis.x, axis.y, -axis.y, axis.x, gradient.start.x, gradient.start.y};
}
}

// An outline of straight lines. Points that nearly coincide are merged, because a stroke could turn the wrong way
// between them.
class AggVectorRenderer::Outline
{
public:
    // Copies the whole source, since the fill and the stroke each read the outline again. The
    // tolerance is in the source's units.
    template <typename Source>
    void Take(Source& source, double newTolerance)
    {
        tolerance = newTolerance;
        vertices.clear();
        size_t start = 0;
        double x = 0;
        double y = 0;
        source.rewind(0);
        for (unsigned command; !agg::is_stop(command = source.vertex(&x, &y));)
        {
            // Remembers where the subpath begins, for comparison when it closes. A starting point
            // is kept even if it is near the previous one.
            if (agg::is_move_to(command))
                start = vertices.size();
            else if (agg::is_close(command) && vertices.size() > start + 2 && IsNear(vertices.back(), vertices[start]))
                vertices.pop_back();
            else if (agg::is_vertex(command) && !vertices.empty() && IsNear(vertices.back(), {x, y, command}))
                continue;
            vertices.push_back({x, y, command});
        }
    }

    void rewind(unsigned) { next = 0; }
    // With `rewind`, this gives the interface that AGG's converters expect of a vertex source. The
    // stop command ends the outline.
    unsigned vertex(double* x, double* y)
    {
        if (next == vertices.size())
            return agg::path_cmd_stop;
        *x = vertices[next].x;
        *y = vertices[next].y;
        return vertices[next++].command;
    }

private:
    struct Vertex
    {
        double x;
        double y;
        unsigned command;
    };

    // False if `a` is a command without a point of its own, such as a closing one.
    bool IsNear(const Vertex& a, const Vertex& b) const
    {
        return agg::is_vertex(a.command) && std::abs(a.x - b.x) < tolerance && std::abs(a.y - b.y) < tolerance;
    }

    std::vector<Vertex> vertices;
    size_t next = 0;
    double tolerance = 0;
};

// The drawing state kept between calls. `pixels` refers to `buffer` and `base` to `pixels`, so
// these members must stay declared in this order, and the canvas mustn't be moved.
struct AggVectorRenderer::Canvas
{
    // The bytes are used in place: they must outlive the canvas and hold width * height * 4 bytes,
    // with no padding between rows.
    Canvas(std::span<std::byte> bytes, int width, int height)
        : buffer(reinterpret_cast<agg::int8u*>(bytes.data()), unsigned(width), unsigned(height), width * 4),
          pixels(buffer), base(pixels)
    {
        rasterizer.clip_box(0, 0, width, height);
    }

    // Paints the rasterizer's current shape. Each pixel is mapped into gradient space, where
    // `function` turns it into a distance, and 0 to GradientLength selects an entry of the table.
    template <typename GradientFunction>
    void PaintGradient(agg::trans_affine pixelsToGradient, GradientFunction function, GradientTable& table)
    {
        agg::span_interpolator_linear<> interpolator(pixelsToGradient);
        agg::span_gradient<agg::rgba8, agg::span_interpolator_linear<>, GradientFunction, GradientTable> spans(
            interpolator, function, table, 0, GradientLength);
        agg::render_scanlines_aa(rasterizer, mixedScanline, base, allocator, spans);
    }

    agg::rendering_buffer buffer;
    PixelAccess pixels;
    RendererBase base;
    Rasterizer rasterizer;
    agg::scanline_p8 solidScanline;
    agg::scanline_u8 mixedScanline;
    agg::span_allocator<agg::rgba8> allocator;
    agg::path_storage path;
    Outline outline;
};

AggVectorRenderer::AggVectorRenderer(std::span<std::byte> pixels, int width, int height)
    : canvas(std::make_unique<Canvas>(pixels, width, height))
{
}

// Defined here because Canvas is incomplete in the header, and the unique_ptr needs the full type
// to delete it.
AggVectorRenderer::~AggVectorRenderer() = default;

void AggVectorRenderer::MoveTo(Vector2 point) { canvas->path.move_to(point.x, point.y); }

void AggVectorRenderer::LineTo(Vector2 point) { canvas->path.line_to(point.x, point.y); }

void AggVectorRenderer::QuadTo(Vector2 control, Vector2 end)
{
    canvas->path.curve3(control.x, control.y, end.x, end.y);
}

void AggVectorRenderer::CubicTo(Vector2 control1, Vector2 control2, Vector2 end)
{
    canvas->path.curve4(control1.x, control1.y, control2.x, control2.y, end.x, end.y);
}

void AggVectorRenderer::ArcTo(Vector2 radii, bool isLarge, bool isSweeping, Vector2 end, float rotation)
{
    // AGG wants the rotation, in radians, before the flags, and converts the arc into curves as it
    // adds it.
    canvas->path.arc_to(radii.x, radii.y, rotation, isLarge, isSweeping, end.x, end.y);
}

void AggVectorRenderer::ClosePath()
{
    if (canvas->path.total_vertices() > 1)
        canvas->path.close_polygon();
}

// Must come before the path calls, because it drops the vertices collected so far. RenderPath
// dereferences `fill` and `stroke` unchecked, so neither may be null; a missing paint is one of
// kind None.
void AggVectorRenderer::SetStyle(const SvgRenderStyle& newStyle, const Rectangle& newBounds)
{
    style = newStyle;
    bounds = newBounds;
    canvas->path.remove_all();
}

// The square root of the area factor, a mean of both directions: stretching by 2 and 8 gives 4.
double AggVectorRenderer::GetScale() const { return std::sqrt(std::abs(double(style.transform.Determinant()))); }

void AggVectorRenderer::DrawPath()
{
    constexpr double Farthest = 1e6; // pixels; longer curves would be divided endlessly
    // How far the shape gets from the origin in its own units. Reaching 5000 units at 300 pixels
    // each makes 1.5 million, so the path isn't drawn. The negated test below refuses NaN as well.
    const double reach =
        std::max({std::abs(bounds.left), std::abs(bounds.top), std::abs(bounds.right), std::abs(bounds.bottom)});
    if (canvas->path.total_vertices() < 2 || !(reach * GetScale() < Farthest))
        return;
    agg::conv_curve<agg::path_storage> curves(canvas->path);
    // Curves are divided before they are transformed, so AGG must be told how many pixels a unit
    // will cover. The lower bound keeps this above 0.
    curves.approximation_scale(std::max(GetScale(), 1e-3));
    RenderPath(curves);
}

void AggVectorRenderer::DrawEllipse(const SvgRenderStyle& newStyle, Vector2 centre, Vector2 radii)
{
    SetStyle(newStyle, {centre.x - radii.x, centre.y - radii.y, centre.x + radii.x, centre.y + radii.y});
    // Enough corners to keep the outline within an eighth of a pixel
    const double radius = (std::abs(radii.x) + std::abs(radii.y)) / 2 * GetScale();
    // The cosine of half the angle between corners is radius / (radius + 0.125). A radius of 100
    // pixels gives about 0.1 radians and 62 corners; tiny ellipses still get 8.
    const double angle = std::acos(radius / (radius + 0.125)) * 2;
    const double steps = std::clamp(2 * std::numbers::pi / std::max(angle, 1e-3), 8.0, 4000.0);
    agg::ellipse ellipse(centre.x, centre.y, radii.x, radii.y, unsigned(steps));
    RenderPath(ellipse);
}

template <typename Source>
void AggVectorRenderer::RenderPath(Source& curves)
{
    constexpr double SmallestStep = 0.01; // in pixels

    // Has to come before the division by the scale, which is 0 for a flattened shape.
    if (!IsDrawable(style.transform) || GetScale() == 0)
        return;
    Outline& outline = canvas->outline;
    // Turns the pixel distance into path units: at a scale of 4, points closer than 0.0025 units
    // on both axes are merged.
    outline.Take(curves, SmallestStep / GetScale());
    agg::trans_affine toPixels = ToAgg(style.transform);
    Rasterizer& rasterizer = canvas->rasterizer;
    rasterizer.filling_rule(style.fillRule == FillRule::EvenOdd ? agg::fill_even_odd : agg::fill_non_zero);
    agg::conv_transform<Outline> transformed(outline, toPixels);
    if (style.fill->kind != SvgPaint::Kind::None)
    {
        // The rasterizer accumulates shapes, so without a reset the previous one would be painted
        // again.
        rasterizer.reset();
        rasterizer.add_path(transformed);
        RenderPaint(*style.fill, style.fillOpacity);
    }
    if (style.stroke->kind == SvgPaint::Kind::None)
        return;

    // Generic because the two strokes below have different types. `scale` sets how finely round
    // joins and caps are divided.
    const auto setUp = [this](auto& stroke, double width, double scale)
    {
        stroke.width(width);
        stroke.line_cap(ToAgg(style.lineCap));
        stroke.line_join(ToAgg(style.lineJoin));
        stroke.inner_join(agg::inner_round);
        stroke.miter_limit(std::max(style.miterLimit, 1.0f));
        stroke.approximation_scale(scale);
    };
    rasterizer.reset();
    if (style.strokeWidth > 0)
    {
        // The stroke is built in path units and then transformed, so an uneven scale distorts its
        // width together with the shape.
        agg::conv_stroke<Outline> stroke(outline);
        setUp(stroke, style.strokeWidth, std::clamp(GetScale(), 1e-3, 1e3));
        agg::conv_transform<agg::conv_stroke<Outline>> transformedStroke(stroke, toPixels);
        rasterizer.add_path(transformedStroke);
    }
    else // a hairline at any scale
    {
        // Here the outline is transformed first, so the width is in pixels and no scale affects
        // it.
        agg::conv_stroke<agg::conv_transform<Outline>> stroke(transformed);
        setUp(stroke, HairlineWidth, 1);
        rasterizer.add_path(stroke);
    }
    RenderPaint(*style.stroke, 1);
}

// A gradient that is missing or has fewer than two stops paints nothing.
void AggVectorRenderer::RenderPaint(const SvgPaint& paint, float opacity)
{
    if (paint.kind == SvgPaint::Kind::Colour)
        agg::render_scanlines_aa_solid(canvas->rasterizer, canvas->solidScanline, canvas->base,
                                       ToAgg(paint.colour, opacity));
    else if (paint.gradient && paint.gradient->stops.size() >= 2)
        RenderGradient(*paint.gradient);
}

void AggVectorRenderer::RenderGradient(const SvgGradient& gradient)
{
    AffineTransform toPixels = style.transform;
    // These gradients are given in fractions of the shape's box, so the unit square is stretched
    // over its untransformed bounds.
    if (gradient.units == SvgGradient::Units::ObjectBoundingBox)
        toPixels = toPixels * AffineTransform{bounds.Width(), 0, 0, bounds.Height(), bounds.left, bounds.top};
    // The rightmost transform applies first: unit space, the gradient's own transform, the box if
    // used, then the shape's transform.
    toPixels = toPixels * gradient.transform * GetGradientVector(gradient);
    // AGG multiplies the other way round, with the left one applied first: 256 gradient units
    // shrink to 1 before they go to pixels.
    const agg::trans_affine fromGradient = agg::trans_affine_scaling(1 / GradientLength) * ToAgg(toPixels);
    GradientTable table = BuildGradientTable(gradient.stops);
    // A box without width or height, for instance, leaves nothing to invert, so the shape gets the
    // colour at the gradient's end.
    if (!IsDrawable(toPixels) || std::abs(fromGradient.determinant()) < 1e-12)
    {
        agg::render_scanlines_aa_solid(canvas->rasterizer, canvas->solidScanline, canvas->base, table.back());
        return;
    }

    const agg::trans_affine inverse = ~fromGradient;
    // The adaptors keep a pointer to `function`, which lives until the painting call returns.
    // Without an adaptor, distances outside the table take its first or last colour.
    const auto paint = [&](auto function)
    {
        using Function = decltype(function);
        if (gradient.spread == SvgGradient::Spread::Reflect)
            canvas->PaintGradient(inverse, agg::gradient_reflect_adaptor<Function>(function), table);
        else if (gradient.spread == SvgGradient::Spread::Repeat)
            canvas->PaintGradient(inverse, agg::gradient_repeat_adaptor<Function>(function), table);
        else
            canvas->PaintGradient(inverse, function, table);
    };
    // The radial functions work around the centre in gradient space, so the offset is scaled by
    // the radius: 5 units of a radius of 20 become 64.
    const Vector2 focus = gradient.focus - gradient.centre;
    if (gradient.kind == SvgGradient::Kind::Linear)
        paint(agg::gradient_x());
    else if (focus == Vector2())
        paint(agg::gradient_radial_d());
    else
        paint(agg::gradient_radial_focus(GradientLength, double(focus.x / gradient.radius) * GradientLength,
                                         double(focus.y / gradient.radius) * GradientLength));
}
}
