/*
 * Evaluates interpolation curves by number and translates between numbers and names. One table
 * pairs each name with a function, and every lookup goes through it. The functions are closed
 * formulas or interpolate linearly between a hundred byte samples; templates derive the power
 * curves and join in and out halves. Input is meant to run from 0 to 1, and Apply passes it on
 * unclamped.
 */
#include "engine/core/LerpModes.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>

namespace Tavrel::LerpModes
{
namespace
{
constexpr float Pi = 3.1415927f;
constexpr float HalfPi = 1.5707964f;
constexpr float TwoPi = 6.2831855f;

using Samples = std::array<uint8_t, 100>;

// Curves drawn by an artist, with a byte for each hundredth.
constexpr Samples EaseOutEaseInSamples = {
    0,   0,   0,   1,   2,   2,   3,   3,   4,   5,   6,   7,   7,   9,   10,  11,  12,  13,  15,  16,
    18,  19,  21,  23,  25,  27,  29,  31,  33,  35,  38,  40,  43,  45,  49,  52,  55,  59,  63,  67,
    71,  75,  80,  85,  90,  97,  103, 110, 118, 126, 135, 143, 150, 156, 162, 168, 173, 178, 183, 187,
    191, 195, 199, 202, 205, 208, 211, 214, 217, 219, 222, 224, 227, 229, 231, 233, 234, 235, 237, 239,
    241, 242, 242, 244, 245, 246, 247, 248, 248, 250, 251, 251, 252, 252, 253, 253, 254, 254, 255, 255,
};

constexpr Samples EaseOutHardInSamples = {
    0,  0,  0,  0,  0,  0,  0,  0,  0,  0,   0,   0,   0,   0,   0,   0,   0,   0,   1,   1,   1,   1,   2,   2,   3,
    3,  3,  3,  4,  5,  5,  6,  6,  7,  7,   8,   8,   9,   10,  10,  11,  12,  13,  13,  14,  15,  16,  17,  18,  19,
    20, 21, 22, 24, 25, 26, 28, 29, 30, 32,  33,  36,  37,  39,  41,  43,  45,  46,  49,  51,  53,  56,  59,  61,  64,
    67, 70, 73, 76, 80, 83, 87, 91, 95, 100, 105, 109, 115, 121, 126, 133, 140, 147, 156, 166, 176, 189, 203, 223, 255,
};

constexpr Samples EaseOutLinearInSamples = {
    0,   0,   0,   0,   0,   1,   1,   2,   2,   3,   3,   5,   5,   6,   7,   7,   8,   9,   10,  10,
    11,  12,  13,  13,  14,  16,  17,  19,  20,  21,  23,  25,  27,  28,  30,  33,  35,  37,  38,  41,
    43,  44,  47,  49,  52,  55,  58,  61,  63,  67,  71,  75,  78,  82,  86,  90,  93,  97,  101, 105,
    109, 113, 117, 121, 124, 128, 132, 135, 140, 143, 147, 151, 155, 158, 162, 166, 170, 174, 178, 181,
    185, 189, 193, 197, 201, 205, 208, 212, 216, 220, 223, 227, 231, 235, 239, 242, 246, 249, 252, 255,
};

constexpr Samples HardOutEaseInSamples = {
    0,   34,  54,  69,  81,  92,  101, 109, 116, 123, 130, 136, 142, 147, 152, 156, 161, 165, 169, 172,
    176, 179, 183, 186, 188, 191, 194, 197, 200, 202, 204, 207, 209, 211, 213, 215, 216, 219, 220, 222,
    224, 225, 227, 228, 230, 231, 232, 234, 235, 236, 237, 238, 239, 240, 241, 242, 243, 244, 244, 245,
    245, 246, 247, 248, 248, 249, 249, 249, 250, 250, 250, 251, 252, 252, 253, 253, 253, 253, 254, 254,
    254, 254, 254, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255,
};

constexpr Samples LinearOutEaseInSamples = {
    0,   4,   8,   12,  16,  20,  24,  27,  31,  35,  39,  43,  47,  50,  54,  58,  62,  66,  69,  73,
    77,  81,  85,  89,  93,  97,  101, 105, 108, 112, 116, 120, 123, 127, 131, 135, 139, 143, 146, 150,
    154, 158, 162, 166, 169, 173, 177, 181, 185, 189, 192, 194, 198, 200, 203, 205, 208, 210, 212, 214,
    216, 219, 221, 222, 224, 225, 228, 229, 231, 232, 233, 235, 236, 237, 238, 240, 241, 242, 243, 244,
    245, 246, 246, 247, 248, 249, 249, 250, 250, 251, 251, 252, 252, 253, 253, 253, 254, 254, 255, 255,
};

template <const Samples& Table>
float Sampled(float t)
{
    constexpr float Scale = 0.003921569f;
    const float x = std::max(t, 0.0f) * float(Table.size() - 1);
    // The negated comparison also catches NaN, which std::max lets through here. Everything from t
    // = 1 on ends at the last sample, so Table[i + 1] below stays inside the table.
    if (!(x < float(Table.size() - 1)))
        return float(Table.back()) * Scale;
    const auto i = size_t(x);
    // With LinearOutEaseInSamples and t = 0.5, x is 49.5, so the result lies halfway between
    // samples 189 and 192: 190.5 / 255, or about 0.747.
    const float from = float(Table[i]) * Scale;
    return from + (x - float(i)) * (float(Table[i + 1]) * Scale - from);
}

float Power(float base, int exponent)
{
    float product = base;
    for (int i = 1; i < exponent; ++i)
        product *= base;
    return product;
}

template <int Exponent>
float EaseIn(float t)
{
    return Power(t, Exponent);
}

// Powers of t - 1 are negative for odd exponents and positive for even ones, hence the two forms.
// At t = 0.5, exponent 3 gives -0.125 + 1 = 0.875 and exponent 2 gives 1 - 0.25 = 0.75.
template <int Exponent>
float EaseOut(float t)
{
    return Exponent % 2 ? Power(t - 1, Exponent) + 1 : 1 - Power(t - 1, Exponent);
}

template <int Exponent>
float EaseInOut(float t)
{
    return t < 0.5f ? EaseIn<Exponent>(2 * t) / 2 : (EaseOut<Exponent>(2 * t - 1) + 1) / 2;
}

// Four parabolas of equal steepness, which meet at height 1 where t is 1, 2 and 2.5 parts of 2.75.
// The dips between them reach down to 0.75, 0.9375 and 0.984375, so each dip is a quarter as deep
// as the one before.
float BounceOut(float t)
{
    if (t < 0.36363637f)
        return 7.5625f * t * t;
    if (t < 0.72727275f)
        return 7.5625f * Power(t - 0.54545456f, 2) + 0.75f;
    if (double(t) < 2.5 / 2.75)
        return 7.5625f * Power(t - 0.8181818f, 2) + 0.9375f;
    return 7.5625f * Power(t - 0.95454544f, 2) + 0.984375f;
}

float BounceIn(float t) { return 1 - BounceOut(1 - t); }

float BackIn(float t) { return t * t * (2.70158f * t - 1.70158f); }
// The same as 1 - BackIn(1 - t). Where BackIn(0.5) dips to about -0.088, this overshoots to about
// 1.088.
float BackOut(float t) { return Power(t - 1, 2) * (2.70158f * (t - 1) + 1.70158f) + 1; }

float BackInOut(float t)
{
    const float u = 2 * t;
    const float s = u - 2;
    return u < 1 ? 0.5f * u * u * (3.5949094f * u - 2.5949094f) : 0.5f * (s * s * (3.5949094f * s + 2.5949094f) + 2);
}

// The maximum keeps the root real when t is beyond 1 or -1. CircleOut can pass t - 1 because only
// the square of t counts.
float CircleIn(float t) { return 1 - std::sqrt(std::max(1 - t * t, 0.0f)); }
float CircleOut(float t) { return 1 - CircleIn(t - 1); }

// The formula alone would give 2^-10, about 0.001, at t = 0, so a test makes that end exact;
// ExponentialOut does the same at t = 1.
float ExponentialIn(float t) { return t == 0 ? 0 : float(std::exp2(10.0 * (t - 1))); }
float ExponentialOut(float t) { return t == 1 ? 1 : float(1 - std::exp2(-10.0 * t)); }

// A sine with a period of 0.3 within an envelope that grows from 2^-10 to 1. The shift by 0.075 is
// a quarter of the period, which puts a crest at t = 1.
float ElasticIn(float t)
{
    return t == 0 || t == 1 ? t : std::exp2(10 * (t - 1)) * std::sin((t - 1 - 0.075f) * -TwoPi / 0.3f);
}

float ElasticOut(float t)
{
    return t == 0 || t == 1 ? t : float(std::exp2(-10.0 * t) * std::sin((t - 0.075f) * TwoPi / 0.3f) + 1);
}

float ElasticInOut(float t)
{
    if (t == 0 || t == 1)
        return t;
    constexpr float Period = 0.45000002f;
    // v runs from -1 to 1. At v = 0 the wave is -1, so the two formulas give 0.5 and -0.5 + 1, and
    // the halves meet at 0.5.
    const float v = 2 * t - 1;
    const double wave = std::sin((v - Period / 4) * TwoPi / Period);
    return float(v < 0 ? -0.5 * std::exp2(10.0 * v) * wave : 0.5 * std::exp2(-10.0 * v) * wave + 1);
}

// Joins two curves, one for each half. Both run from 0 to 1.
template <float (*In)(float), float (*Out)(float)>
float Halves(float t)
{
    return t < 0.5f ? In(2 * t) / 2 : (Out(2 * t - 1) + 1) / 2;
}

struct Mode
{
    AsciiString name;
    float (*curve)(float t);
};

// In the order of their numbers
const std::vector<Mode>& GetModes()
{
    // Files store positions in this list, so a new curve belongs at the end; inserting one would
    // renumber those after it. EaseInSine, for example, is 9. Not all curves run from 0 to 1: Snap
    // stays at 0, and SCurve goes from about 0.0025 to 0.9975. The list is never destroyed, so
    // references from ToName stay valid.
    static const auto* const modes = new std::vector<Mode>{
        {"Linear", [](float t) { return t; }},
        {"Sin", [](float t) { return (std::sin((t + 1.5f) * Pi) + 1) * 0.5f; }},
        {"SCurve", [](float t) { return 1 / (std::pow(2.7182817f, 6 * (1 - 2 * t)) + 1); }},
        {"Snap", [](float) { return 0.0f; }},
        {"EaseOutEaseIn", Sampled<EaseOutEaseInSamples>},
        {"EaseOutHardIn", Sampled<EaseOutHardInSamples>},
        {"EaseOutLinearIn", Sampled<EaseOutLinearInSamples>},
        {"HardOutEaseIn", Sampled<HardOutEaseInSamples>},
        {"LinearOutEaseIn", Sampled<LinearOutEaseInSamples>},
        {"EaseInSine", [](float t) { return 1 - std::cos(t * HalfPi); }},
        {"EaseInCubic", EaseIn<3>},
        {"EaseInQuint", EaseIn<5>},
        {"EaseInCirc", CircleIn},
        {"EaseInBack", BackIn},
        {"EaseInQuad", EaseIn<2>},
        {"EaseInQuart", EaseIn<4>},
        {"EaseInExpo", ExponentialIn},
        {"EaseInElastic", ElasticIn},
        {"EaseInBounce", BounceIn},
        {"EaseOutSine", [](float t) { return std::sin(t * HalfPi); }},
        {"EaseOutCubic", EaseOut<3>},
        {"EaseOutQuint", EaseOut<5>},
        {"EaseOutCirc", CircleOut},
        {"EaseOutBack", BackOut},
        {"EaseOutQuad", EaseOut<2>},
        {"EaseOutQuart", EaseOut<4>},
        {"EaseOutExpo", ExponentialOut},
        {"EaseOutElastic", ElasticOut},
        {"EaseOutBounce", BounceOut},
        {"EaseInOutSine", [](float t) { return -0.5f * (std::cos(Pi * t) - 1); }},
        {"EaseInOutCubic", EaseInOut<3>},
        {"EaseInOutQuint", EaseInOut<5>},
        {"EaseInOutCirc", Halves<CircleIn, CircleOut>},
        {"EaseInOutBack", BackInOut},
        {"EaseInOutQuad", EaseInOut<2>},
        {"EaseInOutQuart", EaseInOut<4>},
        {"EaseInOutExpo", Halves<ExponentialIn, ExponentialOut>},
        {"EaseInOutElastic", ElasticInOut},
        {"EaseInOutBounce", Halves<BounceIn, BounceOut>},
    };
    return *modes;
}

bool IsMode(int mode) { return mode >= 0 && size_t(mode) < GetModes().size(); }
}

float Apply(int mode, float t) { return IsMode(mode) ? GetModes()[size_t(mode)].curve(t) : t; }

int FromName(const AsciiString& name)
{
    const auto& modes = GetModes();
    const auto found = std::find_if(modes.begin(), modes.end(), [&](const Mode& mode) { return mode.name == name; });
    return found == modes.end() ? Invalid : int(found - modes.begin());
}

const AsciiString& ToName(int mode)
{
    // "Invalid" isn't in the list, so FromName turns it back into -1.
    static const AsciiString* const invalid = new AsciiString("Invalid");
    return IsMode(mode) ? GetModes()[size_t(mode)].name : *invalid;
}

std::vector<AsciiString> AllNames()
{
    std::vector<AsciiString> names;
    for (const Mode& mode : GetModes())
        names.push_back(mode.name);
    return names;
}
}
