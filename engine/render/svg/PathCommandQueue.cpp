/*
 * Records path commands so that they can be sent to another sink later, and keeps the bounds of
 * the outline up to date meanwhile. Commands and their numbers go into two parallel lists, and
 * Replay walks both in step. Each drawing call first widens the bounds by the tight box of its
 * segment, from the last recorded point to the new end, and then records itself. The boxes come
 * from the points where a curve turns back along an axis, not from its control points.
 */
#include "engine/render/svg/PathCommandQueue.h"

#include <cmath>
#include <numbers>

namespace Tavrel
{
namespace
{
constexpr float Pi = std::numbers::pi_v<float>;

Rectangle BoxOf(Vector2 a, Vector2 b)
{
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
}

void Widen(Rectangle& box, int axis, float value)
{
    float& low = axis == 0 ? box.left : box.top;
    float& high = axis == 0 ? box.right : box.bottom;
    low = std::min(low, value);
    high = std::max(high, value);
}

// Both ends are in the box from the start, so just the point where the derivative is 0 can widen
// it. For 0, 10, 0 on one axis, t is 0.5 and the curve reaches 5, not the control point's 10.
Rectangle QuadBox(Vector2 p0, Vector2 p1, Vector2 p2)
{
    Rectangle box = BoxOf(p0, p2);
    for (int axis = 0; axis < 2; ++axis)
    {
        const float denominator = p0[axis] - 2 * p1[axis] + p2[axis];
        // A denominator of 0 means even movement along this axis; t = 0 is then ignored below.
        const float t = denominator != 0 ? (p0[axis] - p1[axis]) / denominator : 0;
        if (t > 0 && t < 1)
            Widen(box, axis, (1 - t) * (1 - t) * p0[axis] + 2 * t * (1 - t) * p1[axis] + t * t * p2[axis]);
    }
    return box;
}

Rectangle CubicBox(Vector2 p0, Vector2 p1, Vector2 p2, Vector2 p3)
{
    Rectangle box = BoxOf(p0, p3);
    for (int axis = 0; axis < 2; ++axis)
    {
        // The derivative is a t^2 + b t + c.
        const float a = -p0[axis] + 3 * p1[axis] - 3 * p2[axis] + p3[axis];
        // The common factor 3 is left out of a, b and c, which doesn't move the roots. For 0, 12,
        // 12, 0 they are 0, -24 and 12, so t is 0.5 and the curve reaches 9.
        const float b = 2 * (p0[axis] - 2 * p1[axis] + p2[axis]);
        const float c = p1[axis] - p0[axis];
        const auto include = [&](float t)
        {
            const float s = 1 - t;
            if (t > 0 && t < 1)
                Widen(box, axis,
                      s * s * s * p0[axis] + 3 * s * s * t * p1[axis] + 3 * s * t * t * p2[axis] +
                          t * t * t * p3[axis]);
        };
        const float discriminant = b * b - 4 * a * c;
        // Dividing by an `a` close to 0 would be unstable, so the equation is solved as a linear
        // one. With a negative discriminant the curve doesn't turn back on this axis.
        if (std::abs(a) < 1e-6f)
            include(b != 0 ? -c / b : 0);
        else if (discriminant >= 0)
            for (const float sign : {-1.0f, 1.0f})
                include((-b + sign * std::sqrt(discriminant)) / (2 * a));
    }
    return box;
}

// The arc's circle before it is stretched and turned; see the implementation notes of SVG 1.1.
Rectangle ArcBox(Vector2 from, Vector2 radii, float rotation, bool isLarge, bool isSweeping, Vector2 to)
{
    Rectangle box = BoxOf(from, to);
    radii = {std::abs(radii.x), std::abs(radii.y)};
    // Without a radius the arc counts as a straight line, which the box of its ends covers.
    if (radii.x == 0 || radii.y == 0 || from == to)
        return box;
    const float cosine = std::cos(rotation);
    const float sine = std::sin(rotation);
    const Vector2 half = (from - to) * 0.5f;
    // Half the chord, turned back and divided by the radii, so that the ellipse becomes a circle
    // of radius 1.
    const Vector2 p{(cosine * half.x + sine * half.y) / radii.x, (cosine * half.y - sine * half.x) / radii.y};
    const float distance = p.Length();
    // Above 1, the ellipse is too small to join the ends and is enlarged until it just does. From
    // (0, 0) to (4, 0) with radii of 1, the distance is 2 and the radii become 2.
    if (distance > 1)
        radii *= distance;
    const Vector2 unit = distance > 1 ? p / distance : p;
    // `unit` has length u and the centre is sqrt(1 - u * u) from the chord's middle, hence this
    // factor for a perpendicular of length u. The bounds guard against division by 0 and a
    // negative root.
    const float height = std::sqrt(std::max(0.0f, 1 / std::max(unit.Dot(unit), 1e-12f) - 1));
    // Two circles pass through both ends; the flags choose the side on which the centre lies.
    const Vector2 centre = Vector2{unit.y, -unit.x} * (isLarge == isSweeping ? -height : height);

    const float start = std::atan2(unit.y - centre.y, unit.x - centre.x);
    // atan2 may give the difference in the wrong direction, so a full turn corrects it: -270
    // degrees becomes 90 for a sweeping arc.
    float sweep = std::atan2(-unit.y - centre.y, -unit.x - centre.x) - start;
    if (isSweeping && sweep < 0)
        sweep += 2 * Pi;
    else if (!isSweeping && sweep > 0)
        sweep -= 2 * Pi;

    // The centre goes back through the radii and the rotation, and then to the middle of the
    // chord.
    const Vector2 middle = (from + to) * 0.5f + Vector2{cosine * centre.x * radii.x - sine * centre.y * radii.y,
                                                        sine * centre.x * radii.x + cosine * centre.y * radii.y};
    // The angles at which x and y of the turned ellipse reach a limit; the opposite limits are
    // half a turn further.
    const float extremes[2] = {std::atan2(-radii.y * sine, radii.x * cosine),
                               std::atan2(radii.y * cosine, radii.x * sine)};
    for (int axis = 0; axis < 2; ++axis)
        for (const float angle : {extremes[axis], extremes[axis] + Pi})
        {
            // How far the arc must travel in its own direction to get to the extreme. One that
            // lies 90 degrees ahead is 270 away for an arc that runs backwards. Beyond the sweep,
            // it isn't part of the arc.
            const float turn = std::remainder(angle - start, 2 * Pi);
            const float sweptAngle =
                isSweeping ? (turn < 0 ? turn + 2 * Pi : turn) : (turn > 0 ? 2 * Pi - turn : -turn);
            if (sweptAngle > std::abs(sweep))
                continue;
            const Vector2 point{radii.x * std::cos(angle), radii.y * std::sin(angle)};
            Widen(box, axis,
                  middle[axis] + (axis == 0 ? cosine * point.x - sine * point.y : sine * point.x + cosine * point.y));
        }
    return box;
}
}

// The amount of numbers must match what Replay takes for the command, or all later points would
// shift.
void PathCommandQueue::Record(Command command, std::initializer_list<float> numbers)
{
    commands.push_back(command);
    values.insert(values.end(), numbers);
}

// Commands with numbers put their end point last, so the final two values are the current point.
// An empty queue gives the default point.
Vector2 PathCommandQueue::GetLastPoint() const
{
    return values.size() < 2 ? Vector2() : Vector2{values[values.size() - 2], values.back()};
}

void PathCommandQueue::Include(const Rectangle& box) { bounds = bounds == Rectangle() ? box : bounds.Union(box); }

// A move alone doesn't widen the bounds; the next segment's box includes its starting point.
void PathCommandQueue::MoveTo(Vector2 point) { Record(Command::Move, {point.x, point.y}); }

void PathCommandQueue::LineTo(Vector2 point)
{
    // Must come before Record, after which GetLastPoint would return the new end. The curves and
    // arcs below depend on the same order.
    Include(BoxOf(GetLastPoint(), point));
    Record(Command::Line, {point.x, point.y});
}

void PathCommandQueue::QuadTo(Vector2 control, Vector2 end)
{
    Include(QuadBox(GetLastPoint(), control, end));
    Record(Command::Quad, {control.x, control.y, end.x, end.y});
}

void PathCommandQueue::CubicTo(Vector2 control1, Vector2 control2, Vector2 end)
{
    Include(CubicBox(GetLastPoint(), control1, control2, end));
    Record(Command::Cubic, {control1.x, control1.y, control2.x, control2.y, end.x, end.y});
}

void PathCommandQueue::ArcTo(Vector2 radii, bool isLarge, bool isSweeping, Vector2 end, float rotation)
{
    Include(ArcBox(GetLastPoint(), radii, rotation, isLarge, isSweeping, end));
    // The flags are stored as 1 or 0 to fit among the floats, and Replay reads them back as one
    // point.
    Record(Command::Arc, {radii.x, radii.y, rotation, isLarge ? 1.0f : 0.0f, isSweeping ? 1.0f : 0.0f, end.x, end.y});
}

void PathCommandQueue::ClosePath() { Record(Command::Close, {}); }

void PathCommandQueue::EndPath() { Record(Command::End, {}); }

// Leaves the queue unchanged, so it can be replayed again.
void PathCommandQueue::Replay(SvgPathSink& sink) const
{
    const float* v = values.data();
    const auto point = [&v]
    {
        v += 2;
        return Vector2{v[-2], v[-1]};
    };
    for (const Command command : commands)
        switch (command)
        {
        case Command::Move: sink.MoveTo(point()); break;
        case Command::Line: sink.LineTo(point()); break;
        case Command::Quad:
        {
            // Taken in a statement of its own, because the order in which arguments are evaluated
            // isn't fixed and each call moves the cursor.
            const Vector2 control = point();
            sink.QuadTo(control, point());
            break;
        }
        case Command::Cubic:
        {
            const Vector2 control1 = point();
            const Vector2 control2 = point();
            sink.CubicTo(control1, control2, point());
            break;
        }
        case Command::Arc:
        {
            const Vector2 radii = point();
            const float rotation = *v++;
            const Vector2 flags = point();
            sink.ArcTo(radii, flags.x != 0, flags.y != 0, point(), rotation);
            break;
        }
        case Command::Close: sink.ClosePath(); break;
        case Command::End: sink.EndPath(); break;
        }
}
}
