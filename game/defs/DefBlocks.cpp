/*
 * Holds the JSON binding of field groups that several records share, along with the small
 * calculations that belong to them. ApplyEase bends a linear progress into a curve,
 * RangeRule::Pick draws a weighted random number, and FormatRaceTime turns hundredths of a second
 * into text. None of the calculations changes the data it works on, though Pick advances the
 * global random generator.
 */
#include "game/defs/DefBlocks.h"

#include "engine/core/Format.h"
#include "engine/core/Random.h"

#include <cmath>

namespace Tavrel
{
template <>
inline constexpr auto NamesOf<EntityEffectAttachment::PositionMode> = MakeNames("bone", "logic");
template <>
inline constexpr auto NamesOf<EntityEffectAttachment::Rotation> = MakeNames("none", "entity");

void EntityEffectAttachment::Bind(JsonSerializer& json)
{
    json.Field("effect", effect);
    json.Field("stop_on", stopOn);
    json.Field("stop_mode", stopMode);
    json.Field("attached", isAttached);
    json.Field("coordinates", coordinates);
    json.Field("position_mode", positionMode);
    json.Field("offset", offset);
    json.Field("bone", bone);
    json.Field("rotation", rotation);
    json.Field("rotation_offset", rotationOffset);
    json.Field("scale", scale);
    json.Field("soundcue", soundCue);
    json.Field("stop_sound_on_finish", stopsSoundOnFinish);
}

// Only the "in" curves are written out. An "out" curve is the same one turned round, 1 - f(1 - t),
// and inOut joins two halves.
float ApplyEase(Ease ease, float progress)
{
    const auto quart = [](float t) { return t * t * t * t; };
    const auto elastic = [](float t) // swings with growing strength
    {
        constexpr float Turns = 3.3333333f * 6.2831855f / 3;
        // The ends are pinned because the formula misses 0 slightly: at t = 0 it would give about
        // -0.0005.
        return t <= 0 ? 0 : t >= 1 ? 1 : -std::pow(2.0f, 10 * t - 10) * std::sin((10 * t - 10.75f) * Turns / 10 * 3);
    };
    // Each half runs the curve at double speed and half height. With quart, 0.25 gives 0.5^4 / 2 =
    // 0.03125 and 0.75 gives 1 - 0.03125 = 0.96875.
    const auto inOut = [progress](const auto& curve)
    { return progress < 0.5f ? curve(progress * 2) / 2 : 1 - curve(2 - progress * 2) / 2; };
    switch (ease)
    {
    case Ease::QuartIn: return quart(progress);
    case Ease::QuartOut: return 1 - quart(1 - progress);
    case Ease::QuartInOut: return inOut(quart);
    case Ease::ElasticIn: return elastic(progress);
    case Ease::ElasticOut: return 1 - elastic(1 - progress);
    case Ease::ElasticInOut: return inOut(elastic);
    default: return progress;
    }
}

void Footsteps::Bind(JsonSerializer& json)
{
    json.Field("left", left);
    json.Field("right", right);
    json.Field("landing", landing);
}

void VelocityRamp::Bind(JsonSerializer& json)
{
    json.Field("min", min);
    json.Field("max", max);
    json.Field("time_from_min_to_max", timeFromMinToMax);
}

void RangeRule::Bind(JsonSerializer& json)
{
    json.Field("enabled", isEnabled);
    json.Field("min", min);
    json.Field("max", max);
    json.Field("center", center);
    json.Field("width", width);
}

int RangeRule::Pick() const
{
    // Also keeps a width of 0 out of the division below. A reversed range gives min.
    if (max <= min || width == 0)
        return min;
    // A bell on a floor: the value at the centre weighs 14, those far away 4.
    const auto weight = [this](int value)
    {
        const float distance = float(value - center) / float(width);
        return int(std::lround(10 * std::pow(2.71f, -distance * distance / 2) + 4));
    };
    int total = 0;
    for (int value = min; value <= max; ++value)
        total += weight(value);
    // Walks through the values, taking each weight off the draw until nothing is left. For 0 to 2
    // with centre 1 and width 1 the weights are 10, 14 and 10: a draw of 11 leaves 1 after value
    // 0, so the result is 1.
    int left = Random::GetGlobal().NextBetween(1, total);
    int value = min;
    while (value < max && (left -= weight(value)) > 0)
        ++value;
    return value;
}

void Picture::Bind(JsonSerializer& json)
{
    json.Field("icon_texture", texture);
    json.Field("icon_atlas", atlas);
}

AsciiString FormatRaceTime(int hundredths)
{
    AsciiString text;
    const auto add = [&](int number, char after)
    {
        text.AppendChar(char('0' + number / 10 % 10)).AppendChar(char('0' + number % 10));
        if (after)
            text.AppendChar(after);
    };
    const int minutes = hundredths / 6000;
    // add() writes just the last two digits, so the hundreds go first: 123 minutes become "1" and
    // then "23".
    if (minutes >= 100)
        text.AppendInt(minutes / 100);
    add(minutes, ':');
    add(hundredths / 100 % 60, '.');
    add(hundredths % 100, '\0');
    return text;
}
}
