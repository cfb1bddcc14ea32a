/*
 * Provides a 4x4 matrix for combining transforms and applying them to points. The factories lay
 * out their elements for row vectors, which the product and the point transforms rely on. A
 * default-constructed matrix is the identity.
 */
#pragma once

#include "engine/core/Vector.h"

namespace Tavrel
{
// Four rows of four. Points are row vectors (p' = p * M), so elements 12 to 14 are the translation, and a * b applies a
// first.
template <typename T>
struct _Matrix44
{
    T m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static const _Matrix44 Identity;

    static constexpr _Matrix44 Translation(_Vector3<T> t)
    {
        return {{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, t.x, t.y, t.z, 1}};
    }
    static constexpr _Matrix44 Scale(_Vector3<T> s) { return {{s.x, 0, 0, 0, 0, s.y, 0, 0, 0, 0, s.z, 0, 0, 0, 0, 1}}; }
    static _Matrix44 RotationZ(T radians)
    {
        // A positive angle turns x towards y: with 90 degrees, (1, 0, 0) becomes (0, 1, 0).
        const T c = std::cos(radians);
        const T s = std::sin(radians);
        return {{c, s, 0, 0, -s, c, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};
    }

    constexpr _Matrix44 operator*(const _Matrix44& o) const
    {
        _Matrix44 product;
        for (int row = 0; row < 4; ++row)
            for (int column = 0; column < 4; ++column)
            {
                T sum = 0;
                for (int i = 0; i < 4; ++i)
                    sum += m[4 * row + i] * o.m[4 * i + column];
                product.m[4 * row + column] = sum;
            }
        return product;
    }
    bool operator==(const _Matrix44&) const = default;

    constexpr _Vector4<T> Transform(_Vector4<T> p) const
    {
        return {p.x * m[0] + p.y * m[4] + p.z * m[8] + p.w * m[12], p.x * m[1] + p.y * m[5] + p.z * m[9] + p.w * m[13],
                p.x * m[2] + p.y * m[6] + p.z * m[10] + p.w * m[14],
                p.x * m[3] + p.y * m[7] + p.z * m[11] + p.w * m[15]};
    }
    constexpr _Vector3<T> TransformPoint(_Vector3<T> p) const // doesn't divide by w
    {
        // The 1 in w makes the translation count; Transform with w = 0 leaves it out, as
        // directions need.
        const _Vector4<T> q = Transform({p.x, p.y, p.z, 1});
        return {q.x, q.y, q.z};
    }
};

// Defined outside because the type is still incomplete within its own body; the initialisers of m
// supply the values.
template <typename T>
inline constexpr _Matrix44<T> _Matrix44<T>::Identity{};

using Matrix44 = _Matrix44<float>;
}
