/*
 * Maps points and rectangles through a 2D affine transform, and chains transforms by
 * multiplication. The default values leave points unchanged.
 */
#pragma once

#include "engine/core/Rectangle.h"

namespace Tavrel
{
// x' = a x + c y + e, y' = b x + d y + f
struct AffineTransform
{
    float a = 1;
    float b = 0;
    float c = 0;
    float d = 1;
    float e = 0;
    float f = 0;

    Vector2 operator()(Vector2 p) const { return {a * p.x + c * p.y + e, b * p.x + d * p.y + f}; }
    AffineTransform operator*(const AffineTransform& inner) const // applies `inner` first
    {
        return {a * inner.a + c * inner.b, b * inner.a + d * inner.b,     a * inner.c + c * inner.d,
                b * inner.c + d * inner.d, a * inner.e + c * inner.f + e, b * inner.e + d * inner.f + f};
    }
    // The factor by which areas grow; negative if the transform mirrors, 0 if it flattens
    // everything onto a line or point.
    float Determinant() const { return a * d - b * c; }
    Rectangle BoundsOf(const Rectangle& r) const
    {
        const Vector2 first = (*this)({r.left, r.top});
        Rectangle bounds{first.x, first.y, first.x, first.y};
        // Any corner can become an extreme after a turn, so all four are mapped. With x' = -y and
        // y' = x, the box from (0, 0) to (2, 1) becomes (-1, 0) to (0, 2).
        for (const Vector2 corner : {Vector2{r.right, r.top}, {r.right, r.bottom}, {r.left, r.bottom}})
        {
            const Vector2 p = (*this)(corner);
            bounds = bounds.Union({p.x, p.y, p.x, p.y});
        }
        return bounds;
    }
};
}
