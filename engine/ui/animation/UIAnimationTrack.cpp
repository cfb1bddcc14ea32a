/*
 * Calculates the value of one animated property at a given time and writes it to the component.
 * Update finds the property by name once and remembers it, then looks for the first keyframe later
 * than the time and blends from the one before it. The start value is taken when the property is
 * found and again whenever the time is 0; ghost frames and keyframes with usesStartValue build on
 * it.
 */
#include "engine/ui/animation/UIAnimationTrack.h"

#include "engine/core/Format.h"
#include "engine/core/LerpModes.h"
#include "engine/core/MathHelpers.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// Interpolates between two values. Types that can't be interpolated keep the earlier value.
template <typename T>
T Blend(const T& a, const T& b, float part)
{
    if constexpr (std::is_same_v<T, float> || std::is_same_v<T, Vector2> || std::is_same_v<T, Vector3> ||
                  std::is_same_v<T, Vector4>)
        return a + (b - a) * part;
    else if constexpr (std::is_same_v<T, Rotation>)
        return Vector3(a) + (Vector3(b) - Vector3(a)) * part;
    else if constexpr (std::is_same_v<T, int32_t>)
    {
        // The difference is taken in 64 bits, because that of two distant 32-bit numbers would
        // overflow.
        const float value = float(a) + float(int64_t(b) - a) * part;
        // Rounds towards the earlier value, so the later one isn't shown too soon: at 0.99 of the
        // way, 0 to 10 gives 9 and 10 to 0 gives 1. The upper bound is the largest float below
        // 2^31; anything higher wouldn't fit the conversion.
        return int32_t(std::clamp(b < a ? std::ceil(value) : std::floor(value), -2147483648.0f, 2147483520.0f));
    }
    else if constexpr (std::is_same_v<T, Colour>)
    {
        const Vector4 from = a.ToFloats();
        const Vector4 to = b.ToFloats();
        // Calculated back from the target, so that a part of 1 gives exactly the target without a
        // rounding error.
        const Vector4 mixed = to - (to - from) * (1 - part);
        return Colour::FromFloats(mixed.x, mixed.y, mixed.z, mixed.w);
    }
    else
        return a;
}
}

template <typename T>
void UIAnimationTrackTyped<T>::Update(UIPropertyMap& properties, uint32_t milliseconds, bool hasGhostFrame)
{
    // The pointer is kept from here on, so a track must not be used for a second component; Clone
    // makes a fresh one for that.
    if (!property || milliseconds == 0)
    {
        if (!property)
            property = UIPropertyMap::Cast<T>(properties.Find(track->name));
        if (!property)
            return;
        startValue = property->GetLiveValue(); // without the offsets of modifiers, which would stay
    }

    const auto& keyframes = track->keyframes;
    if (keyframes.empty())
        return;
    // Takes the first later keyframe in stored order. With keyframes at 0, 100 and 200 and a time
    // of 100, it is the one at 200, and the blend starts at 100 with part 0.
    const auto next = std::find_if(keyframes.begin(), keyframes.end(),
                                   [=](const auto& keyframe) { return keyframe.time > milliseconds; });

    // If an animation enables and disables a component, its state doesn't change before the first keyframe, and a
    // single keyframe has no effect.
    const bool isEnabledTrack = track->name.Get().EqualsNoCase(std::string_view("enabled"));
    if (isEnabledTrack && (next == keyframes.begin() || keyframes.size() == 1))
        return;

    if (next == keyframes.end())
        property->SetValue(ValueOf(keyframes.back()));
    else if (next == keyframes.begin())
    {
        // The keyframe found is later than the current time, so its time can't be 0 here. With the
        // first keyframe at 200, a time of 50 gives 0.25.
        const float part = LerpModes::Apply(track->ghostInterpolation, float(milliseconds) / float(next->time));
        property->SetValue(hasGhostFrame ? Blend(startValue, ValueOf(*next), part) : ValueOf(*next));
    }
    else
    {
        const UIAnimationKeyframe<T>& previous = *(next - 1);
        // The search passed over the previous keyframe, so its time isn't later than the current
        // one, while that of the next is. Hence the unsigned subtractions can't wrap and the
        // divisor is at least 1.
        const float part = Clamp(float(milliseconds - previous.time) / float(next->time - previous.time), 0, 1);
        // The curve is that of the earlier keyframe; the one of the last keyframe is never used.
        property->SetValue(Blend(ValueOf(previous), ValueOf(*next), LerpModes::Apply(previous.interpolation, part)));
    }
}

template <typename T>
AsciiString UIAnimationTrackTyped<T>::GetDebugText() const
{
    AsciiString text = Format("track\n{  Name:{0}\n", track->name.Get());
    for (const UIAnimationKeyframe<T>& keyframe : track->keyframes)
        FormatPlaceholders(text, "  k{Time {0}ms, val: {1}, lerp: {2}}\n",
                           Format("{0}", keyframe.time).Pad(12, AsciiString::Align::Right),
                           PropertyValueToString(keyframe.value).Pad(12, AsciiString::Align::Left),
                           LerpModes::ToName(keyframe.interpolation));
    return text;
}

// The member templates are defined in this source file, so a type that isn't instantiated here
// fails to link.
template class UIAnimationTrackTyped<bool>;
template class UIAnimationTrackTyped<AsciiString>;
template class UIAnimationTrackTyped<Vector3>;
template class UIAnimationTrackTyped<Vector2>;
template class UIAnimationTrackTyped<float>;
template class UIAnimationTrackTyped<Rotation>;
template class UIAnimationTrackTyped<int32_t>;
template class UIAnimationTrackTyped<Colour>;
template class UIAnimationTrackTyped<Vector4>;
template class UIAnimationTrackTyped<uint32_t>;
}
