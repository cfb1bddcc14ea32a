/*
 * Implements numeric helpers: angle wrapping, powers of two, rounding, smoothing towards a target,
 * and sines from a table. The overloads of Approach for integers, vectors and colours all come
 * down to the one for a single float, which advances in steps of a sixtieth of a second.
 * TimeToApproach counts those same steps instead of solving for the time.
 */
#include "engine/core/MathHelpers.h"

#include <algorithm>
#include <array>
#include <bit>

namespace Tavrel
{
namespace
{
constexpr float Step = 0.016666668f; // the time that rates are given for
constexpr int TableSize = 4096;

const std::array<float, TableSize>& GetSineTable()
{
    static const auto table = []
    {
        std::array<float, TableSize> sines;
        for (int i = 0; i < TableSize; ++i)
            sines[size_t(i)] = float(std::sin(2 * 3.14159265358979 * i / TableSize));
        return sines;
    }();
    return table;
}

template <typename Integer>
Integer ApproachInteger(Integer current, Integer target, float rate, float seconds)
{
    return Integer(RoundHalfAwayFromZero(Approach(float(current), float(target), rate, seconds)));
}
}

float WrapAngle(float radians)
{
    constexpr float HalfTurn = 3.14159f;
    constexpr float Turn = 6.28318f;
    if (!std::isfinite(radians))
        return 0;
    if (std::abs(radians) > 100 * Turn) // subtracting would take too long, or never end
        radians = std::fmod(radians, Turn);
    while (radians > HalfTurn)
        radians -= Turn;
    while (radians < -HalfTurn)
        radians += Turn;
    return radians;
}

// 5 gives 8, and 8 stays 8. Above 0x80000000 the next power doesn't fit into 32 bits, and
// std::bit_ceil would be undefined, so the result is 0.
uint32_t NextPowerOfTwo(uint32_t n) { return n == 0 || n > 0x80000000u ? 0 : std::bit_ceil(n); }
uint32_t PreviousPowerOfTwo(uint32_t n) { return std::bit_floor(std::max(n, 1u)); }

Vector4 RoundToDecimals(Vector4 v, int places)
{
    const float factor = std::pow(10.0f, float(places));
    for (int i = 0; i < 4; ++i)
        v[i] = RoundHalfAwayFromZero(v[i] * factor) / factor;
    return v;
}

float Approach(float current, float target, float rate, float seconds)
{
    // A frame within 0.0001 seconds of a sixtieth counts as exactly one step, so slight timing
    // jitter doesn't change the result.
    if (NearlyEqual(seconds, Step, 0.0001f))
        return current + rate * (target - current);
    // With current 0, target 10, rate 0.5 and 0.025 seconds, one whole step gives 5, and the half
    // step left over adds 0.5 * 0.5 * 5 = 1.25.
    for (; seconds >= Step; seconds -= Step)
        current += rate * (target - current);
    if (seconds > 0)
        current += seconds / Step * rate * (target - current);
    return current;
}

int Approach(int current, int target, float rate, float seconds)
{
    return ApproachInteger(current, target, rate, seconds);
}

uint32_t Approach(uint32_t current, uint32_t target, float rate, float seconds)
{
    return ApproachInteger(current, target, rate, seconds);
}

Vector2 Approach(Vector2 current, Vector2 target, float rate, float seconds)
{
    return {Approach(current.x, target.x, rate, seconds), Approach(current.y, target.y, rate, seconds)};
}

Vector3 Approach(Vector3 current, Vector3 target, float rate, float seconds)
{
    const Vector2 xy = Approach(current.XY(), target.XY(), rate, seconds);
    return {xy.x, xy.y, Approach(current.z, target.z, rate, seconds)};
}

Vector4 Approach(Vector4 current, Vector4 target, float rate, float seconds)
{
    for (int i = 0; i < 4; ++i)
        current[i] = Approach(current[i], target[i], rate, seconds);
    return current;
}

Colour Approach(Colour current, Colour target, float rate, float seconds)
{
    const Vector4 mixed = Approach(current.ToFloats(), target.ToFloats(), rate, seconds);
    const auto rounded = [](float channel) { return RoundHalfAwayFromZero(channel); };
    return Colour::FromFloats(rounded(mixed.x), rounded(mixed.y), rounded(mixed.z), rounded(mixed.w));
}

float TimeToApproach(float current, float target, float rate, float tolerance)
{
    constexpr int MaxSteps = 1024;
    if (tolerance < 0)
        return -1;
    if (NearlyEqual(current, target, tolerance))
        return 0;
    if (rate < 0.0001f)
        return -1;
    int steps = 0;
    // From 0 to 1 with rate 0.5 and tolerance 0.1, the distance shrinks to 0.5, 0.25, 0.125 and
    // 0.0625: four steps, or about 0.067 seconds. The step limit caps the result at about 17
    // seconds.
    while (steps < MaxSteps && !NearlyEqual(current, target, tolerance))
    {
        current = current * (1 - rate) + target * rate;
        ++steps;
    }
    return float(steps) * Step;
}

Vector4 EulerToQuaternion(Vector3 degrees)
{
    const Vector3 half = degrees * (RadiansPerDegree / 2);
    const float sa = std::sin(half.x), ca = std::cos(half.x);
    const float sb = std::sin(half.y), cb = std::cos(half.y);
    const float sc = std::sin(half.z), cc = std::cos(half.z);
    // The product qy * qz * qx of the three single rotations, stored as x, y, z, w. 90 degrees
    // about x gives about (0.707, 0, 0, 0.707).
    return {sa * cb * cc + ca * sb * sc, ca * sb * cc + sa * cb * sc, ca * cb * sc - sa * sb * cc,
            ca * cb * cc - sa * sb * sc};
}

// Drops the lowest 4 bits, as 65536 / 16 = 4096 entries, and wraps with the mask: 16384 reads
// entry 1024, which is 1.
float SinTable16(uint32_t angle) { return GetSineTable()[angle >> 4 & (TableSize - 1)]; }
float CosTable16(uint32_t angle) { return GetSineTable()[((angle >> 4) + TableSize / 4) & (TableSize - 1)]; }
}
