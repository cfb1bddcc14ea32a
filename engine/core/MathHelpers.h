#pragma once

#include "engine/core/Colour.h"
#include "engine/core/Vector.h"

#include <cmath>
#include <cstdint>

namespace Tavrel
{
inline constexpr float Pi = 3.1415927f;
inline constexpr float RadiansPerDegree = 0.017453292f;

// Comparing. Tests with a tolerance are false if a value is NaN.
inline bool NearlyEqual(float a, float b, float tolerance) { return std::abs(a - b) < tolerance; }
inline bool NearlyEqual(Vector2 a, Vector2 b, float tolerance)
{
    return NearlyEqual(a.x, b.x, tolerance) && NearlyEqual(a.y, b.y, tolerance);
}
inline bool NearlyEqual(Vector3 a, Vector3 b, float tolerance)
{
    return NearlyEqual(a.XY(), b.XY(), tolerance) && NearlyEqual(a.z, b.z, tolerance);
}
inline bool NearlyZero(float a, float tolerance) { return std::abs(a) < tolerance; }
inline bool IsUniform(Vector3 v, float tolerance)
{
    return NearlyEqual(v.x, v.y, tolerance) && NearlyEqual(v.y, v.z, tolerance) && NearlyEqual(v.z, v.x, tolerance);
}
constexpr int Sign(float x) { return (x > 0) - (x < 0); }
constexpr int SignWithTolerance(float value, float tolerance)
{
    return value >= tolerance ? 1 : value <= -tolerance ? -1 : 0;
}
constexpr int CompareWithTolerance(float a, float b, float tolerance) { return SignWithTolerance(a - b, tolerance); }

// Limits and wrapping
constexpr float Clamp(float value, float low, float high) // low if low > high, and for NaN
{
    return !(value > low) ? low : value >= high ? high : value;
}
constexpr Vector2 Clamp(Vector2 v, Vector2 low, Vector2 high)
{
    return {Clamp(v.x, low.x, high.x), Clamp(v.y, low.y, high.y)};
}
inline float WrapFloat(float a, float b) { return b * (a / b - std::floor(a / b)); } // to between 0 and b
constexpr int IntRemainder(int a, int b) { return b == 0 ? a : b == -1 ? 0 : a % b; }
float WrapAngle(float radians); // to between -pi and pi; 0 for infinity and NaN

// Whole numbers
uint32_t NextPowerOfTwo(uint32_t n);     // 0 for 0
uint32_t PreviousPowerOfTwo(uint32_t n); // 1 for 0

// Rounding and units
inline float RoundHalfAwayFromZero(float x) { return std::trunc(x + (x >= 0 ? 0.5f : -0.5f)); }
Vector4 RoundToDecimals(Vector4 v, int places);
constexpr uint32_t SecondsToMilliseconds(float seconds) { return seconds > 0 ? uint32_t(seconds * 1000 + 0.5f) : 0; }
constexpr float MillisecondsToSeconds(uint32_t milliseconds) { return float(milliseconds) * 0.001f; }

// Smoothing: each sixtieth of a second covers the given part (0 to 1) of the remaining distance.
float Approach(float current, float target, float rate, float seconds);
int Approach(int current, int target, float rate, float seconds);
uint32_t Approach(uint32_t current, uint32_t target, float rate, float seconds);
Vector2 Approach(Vector2 current, Vector2 target, float rate, float seconds);
Vector3 Approach(Vector3 current, Vector3 target, float rate, float seconds);
Vector4 Approach(Vector4 current, Vector4 target, float rate, float seconds);
Colour Approach(Colour current, Colour target, float rate, float seconds);
float TimeToApproach(float current, float target, float rate, float tolerance); // in seconds; -1 if it never gets there

// Angles
Vector4 EulerToQuaternion(Vector3 degrees);
float SinTable16(uint32_t angle); // 65536 is a full turn
float CosTable16(uint32_t angle);
}
