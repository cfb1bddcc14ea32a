/*
 * Watches one property of the target and, when its live value differs from the last settled one,
 * shows values between the two until lerpTime is over. Update advances the time first, because the
 * base class then leads to ApplyToTarget, which finds the property and calls Step with its type.
 * The old value is held in from, the one being approached in to. Forget empties both on a start, a
 * new target or another property name, and the next Step adopts the current value without
 * interpolating.
 */
#include "engine/ui/components/UIModifierInterpolator.h"

#include "engine/core/LerpModes.h"
#include "engine/core/MathHelpers.h"

namespace Tavrel::VelloUI
{
namespace
{
constexpr float ShortestTime = 0.01f;   // in seconds
constexpr float RetargetingRate = 0.8f; // fraction of the distance that is covered in 1/60 s

const RegisterComponentType<UIModifierInterpolator, UIModifier> registration("UIModifierInterpolator");
const AsciiString InputEnabledName = "inputEnabled";

// Interpolates between two values. Types that can't be interpolated change at the end.
template <typename T>
T Blend(const T& from, const T& to, float t)
{
    if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, AsciiString> || std::is_same_v<T, uint32_t>)
        return from;
    else if constexpr (std::is_same_v<T, int32_t>)
    {
        // Computed as double, since to - from can overflow an int, and rounded towards from, so
        // the final number isn't shown before t reaches 1: 0 to 10 at 0.55 gives 5.
        const double value = from + (double(to) - from) * t;
        return int32_t(to < from ? std::ceil(value) : std::floor(value));
    }
    else if constexpr (std::is_same_v<T, Colour>)
    {
        const Vector4 start = from.ToFloats();
        const Vector4 mixed = start + (to.ToFloats() - start) * t;
        return Colour::FromFloats(mixed.x, mixed.y, mixed.z, mixed.w);
    }
    else
        return from + (to - from) * t;
}

template <typename T>
T Follow(const T& value, const T& target, float seconds)
{
    // These can't go part of the way, so they switch only in a step that covers 99 % of the
    // distance; 1/60 s covers 80 %.
    if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, AsciiString>)
        return Approach(0.0f, 1.0f, RetargetingRate, seconds) >= 0.99f ? target : value;
    else
        return Approach(value, target, RetargetingRate, seconds);
}
}

void UIModifierInterpolator::Update(float seconds)
{
    timeStep = GetTimeStep(seconds);
    if (isInterpolating)
        elapsed += timeStep;
    UIModifier::Update(seconds);
}

void UIModifierInterpolator::ApplyToTarget(Component& target)
{
    if (lastTarget != &target)
        Forget();
    lastTarget = &target;
    if (UIPropertyMapEntryGeneric* property = target.FindProperty(lerpProperty))
        WithPropertyType(property->GetType(),
                         [&]<typename T>() { Step(target, static_cast<UIPropertyMapEntry<T>&>(*property)); });
}

template <typename T>
void UIModifierInterpolator::Step(Component& target, UIPropertyMapEntry<T>& property)
{
    const T current = property.GetLiveValue();
    if (!std::holds_alternative<T>(from))
        from = to = current;
    T& start = *std::get_if<T>(&from);
    T& end = *std::get_if<T>(&to);
    if (!isInterpolating)
    {
        // After a change of course, end may not have reached the value when the time was up. The
        // rest is then adopted at once, without a second interpolation.
        if (current == start || isRetargeting)
        {
            isRetargeting = isRetargeting && !(current == start);
            start = current;
            return;
        }
        elapsed = 0;
        isInterpolating = true;
        end = current;
        startedInterpolationEvent(*this);
        // Forget has emptied from and to by then, so start and end no longer refer to values.
        if (!isInterpolating) // a listener has restarted it
            return;
    }

    isRetargeting = !(current == end);
    // A value that changes again is followed by moving end, without restarting the time.
    end = isRetargeting ? Follow(end, current, timeStep) : current;
    const float t = LerpModes::Apply(LerpModes::FromName(lerpMode), Clamp(elapsed, 0, lerpTime) / lerpTime);
    property.SetFrameOverride(Blend(start, end, t));
    if (disableInputWhileActive)
        if (auto* input = target.FindProperty<bool>(InputEnabledName))
            input->SetFrameOverride(false);

    // The state is settled before the event, because a listener may start it again.
    if (elapsed >= lerpTime)
    {
        elapsed = 0;
        start = end;
        isInterpolating = false;
        finishedInterpolationEvent(*this);
    }
}

void UIModifierInterpolator::Forget()
{
    lastTarget = nullptr;
    from = to = Value();
    elapsed = 0;
    isInterpolating = false;
    isRetargeting = false;
}

void UIModifierInterpolator::OnModifierStarted()
{
    UIModifier::OnModifierStarted();
    Forget();
}

void UIModifierInterpolator::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    UIModifier::OnPropertyChanged(property);
    // Step divides by lerpTime, so 0 becomes 0.01.
    if (&property == &lerpTime && lerpTime < ShortestTime)
        lerpTime = ShortestTime;
    else if (&property == &lerpProperty)
        Forget();
}

bool UIModifierInterpolator::GetDropDownValues(const AsciiString& key, std::vector<AsciiString>& values) const
{
    if (key != AsciiString("UIModifierInterpolator.LerpProperties"))
        return UIModifier::GetDropDownValues(key, values);
    values.clear();
    if (const Component* target = GetTarget())
        for (size_t i = 0; i < target->GetPropertyMap().GetCount(); ++i)
        {
            const UIPropertyMapEntryGeneric& property = target->GetPropertyMap()[i];
            const UIPropertyType type = property.GetType();
            if (type != UIPropertyType::String && type != UIPropertyType::Colour && type != UIPropertyType::Uint)
                values.push_back(property.GetName().Get());
        }
    return true;
}
}
