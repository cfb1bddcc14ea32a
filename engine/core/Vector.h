/*
 * Small vectors of two, three and four components for geometry, positions and colours. They are
 * plain aggregates, so braces fill them in member order, and operators return new values that the
 * assigning forms store back. Arithmetic is done in T, which means that the int variant truncates.
 * Functions here don't check indices or divisors.
 */
#pragma once

#include <cmath>

namespace Tavrel
{
// With int, results lose their fraction: the Length of (1, 1) is 1, and (3, -3) / 2 is (1, -1).
template <typename T>
struct _Vector2
{
    T x{};
    T y{};

    static const _Vector2 Zero;
    static const _Vector2 One;

    // Each index other than 0 gives y.
    T& operator[](int i) { return i == 0 ? x : y; }
    T operator[](int i) const { return i == 0 ? x : y; }
    constexpr _Vector2 operator+(_Vector2 o) const { return {x + o.x, y + o.y}; }
    constexpr _Vector2 operator-(_Vector2 o) const { return {x - o.x, y - o.y}; }
    // Multiplies component by component; the scalar product is Dot.
    constexpr _Vector2 operator*(_Vector2 o) const { return {x * o.x, y * o.y}; }
    constexpr _Vector2 operator*(T s) const { return {x * s, y * s}; }
    constexpr _Vector2 operator/(T s) const { return {x / s, y / s}; }
    constexpr _Vector2 operator-() const { return {-x, -y}; }
    _Vector2& operator+=(_Vector2 o) { return *this = *this + o; }
    _Vector2& operator-=(_Vector2 o) { return *this = *this - o; }
    _Vector2& operator*=(T s) { return *this = *this * s; }
    // Compares exactly, without a tolerance, so floats that went through different calculations
    // may differ.
    bool operator==(const _Vector2&) const = default;

    constexpr T Dot(_Vector2 o) const { return x * o.x + y * o.y; }
    // The z component of the three-dimensional product: (1, 0) with (0, 1) gives 1, the reverse
    // order -1, and parallel vectors 0.
    constexpr T Cross(_Vector2 o) const { return x * o.y - y * o.x; }
    T Length() const { return std::sqrt(Dot(*this)); }
    _Vector2 Normalised() const // zero stays zero
    {
        // hypot avoids overflow and underflow of the squares. With floats, Length of (1e-30, 0) is
        // 0, but this still gives (1, 0).
        const T length = std::hypot(x, y);
        return length > 0 ? *this / length : *this;
    }
};

template <typename T>
struct _Vector3
{
    T x{};
    T y{};
    T z{};

    static const _Vector3 Zero;
    static const _Vector3 One;
    static const _Vector3 UnitX;
    static const _Vector3 UnitZ;

    // Each index other than 0 and 1 gives z.
    T& operator[](int i) { return i == 0 ? x : i == 1 ? y : z; }
    T operator[](int i) const { return i == 0 ? x : i == 1 ? y : z; }
    constexpr _Vector2<T> XY() const { return {x, y}; }
    constexpr _Vector3 operator+(_Vector3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr _Vector3 operator-(_Vector3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr _Vector3 operator*(_Vector3 o) const { return {x * o.x, y * o.y, z * o.z}; }
    constexpr _Vector3 operator*(T s) const { return {x * s, y * s, z * s}; }
    constexpr _Vector3 operator/(T s) const { return {x / s, y / s, z / s}; }
    constexpr _Vector3 operator-() const { return {-x, -y, -z}; }
    _Vector3& operator+=(_Vector3 o) { return *this = *this + o; }
    _Vector3& operator-=(_Vector3 o) { return *this = *this - o; }
    _Vector3& operator*=(T s) { return *this = *this * s; }
    bool operator==(const _Vector3&) const = default;

    constexpr T Dot(_Vector3 o) const { return x * o.x + y * o.y + z * o.z; }
    // Perpendicular to both vectors, and the order matters: UnitX with (0, 1, 0) gives UnitZ, the
    // reverse its negative.
    constexpr _Vector3 Cross(_Vector3 o) const { return {y * o.z - z * o.y, z * o.x - x * o.z, x * o.y - y * o.x}; }
    T Length() const { return std::sqrt(Dot(*this)); }
    _Vector3 Normalised() const // zero stays zero
    {
        const T length = std::hypot(x, y, z);
        // A length that is not a number also fails this comparison, so such a vector comes back
        // unchanged.
        return length > 0 ? *this / length : *this;
    }
};

template <typename T>
struct _Vector4
{
    // The order matters: braces fill the components in it, and operator[] counts from x.
    T x{};
    T y{};
    T z{};
    T w{};

    static const _Vector4 Zero;
    static const _Vector4 One;

    T& operator[](int i) { return (&x)[i]; }
    T operator[](int i) const { return (&x)[i]; }
    constexpr _Vector4 operator+(_Vector4 o) const { return {x + o.x, y + o.y, z + o.z, w + o.w}; }
    constexpr _Vector4 operator-(_Vector4 o) const { return {x - o.x, y - o.y, z - o.z, w - o.w}; }
    constexpr _Vector4 operator*(T s) const { return {x * s, y * s, z * s, w * s}; }
    bool operator==(const _Vector4&) const = default;
};

// The constants are defined out here because the type is still incomplete within its own body.
template <typename T>
inline constexpr _Vector2<T> _Vector2<T>::Zero{0, 0};
template <typename T>
inline constexpr _Vector2<T> _Vector2<T>::One{1, 1};
template <typename T>
inline constexpr _Vector3<T> _Vector3<T>::Zero{0, 0, 0};
template <typename T>
inline constexpr _Vector3<T> _Vector3<T>::One{1, 1, 1};
template <typename T>
inline constexpr _Vector3<T> _Vector3<T>::UnitX{1, 0, 0};
template <typename T>
inline constexpr _Vector3<T> _Vector3<T>::UnitZ{0, 0, 1};
template <typename T>
inline constexpr _Vector4<T> _Vector4<T>::Zero{0, 0, 0, 0};
template <typename T>
inline constexpr _Vector4<T> _Vector4<T>::One{1, 1, 1, 1};

using Vector2 = _Vector2<float>;
using Vector2i = _Vector2<int>;
using Vector3 = _Vector3<float>;
using Vector4 = _Vector4<float>;
}
