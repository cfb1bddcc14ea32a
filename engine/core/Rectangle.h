/*
 * Describes an axis-aligned rectangle by its four edges and computes sizes, tests and combinations
 * from them. The right and bottom edges lie outside it, so neighbours that share an edge have no
 * point in common and don't intersect. Nothing puts swapped edges in order; IsEmpty recognises
 * them instead.
 */
#pragma once

#include "engine/core/Vector.h"

#include <algorithm>

namespace Tavrel
{
template <typename T>
struct TavrelRectangleT
{
    T left{};
    T top{};
    T right{};
    T bottom{};

    static constexpr TavrelRectangleT FromSize(T x, T y, T width, T height) { return {x, y, x + width, y + height}; }

    constexpr T Width() const { return right - left; }
    constexpr T Height() const { return bottom - top; }
    constexpr _Vector2<T> Position() const { return {left, top}; }
    constexpr _Vector2<T> Size() const { return {Width(), Height()}; }
    // For integers the division drops the fraction: edges 0 and 5 give 2.
    constexpr _Vector2<T> Centre() const { return {(left + right) / 2, (top + bottom) / 2}; }
    constexpr bool IsEmpty() const { return right <= left || bottom <= top; }
    constexpr bool Contains(_Vector2<T> p) const { return p.x >= left && p.x < right && p.y >= top && p.y < bottom; }
    constexpr bool Intersects(const TavrelRectangleT& o) const
    {
        return left < o.right && o.left < right && top < o.bottom && o.top < bottom;
    }
    constexpr TavrelRectangleT Intersection(const TavrelRectangleT& o) const // an empty one may have its edges swapped
    {
        return {std::max(left, o.left), std::max(top, o.top), std::min(right, o.right), std::min(bottom, o.bottom)};
    }
    // An empty rectangle still counts with its edges, so a union with one of size 0 stretches the
    // bounds to that point.
    constexpr TavrelRectangleT Union(const TavrelRectangleT& o) const
    {
        return {std::min(left, o.left), std::min(top, o.top), std::max(right, o.right), std::max(bottom, o.bottom)};
    }
    constexpr TavrelRectangleT Moved(_Vector2<T> by) const
    {
        return {left + by.x, top + by.y, right + by.x, bottom + by.y};
    }
    bool operator==(const TavrelRectangleT&) const = default;
};

using Rectangle = TavrelRectangleT<float>;
using IntRectangle = TavrelRectangleT<int>;
}
