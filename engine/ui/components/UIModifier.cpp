/*
 * Runs a modifier's life cycle and lets it show a property with an offset without changing the
 * property's own value. The first update after enabling starts it, each Update applies it to its
 * target, and disabling stops it. ShowWithOffset works with frame overrides, and a list shared by
 * all modifiers records what was shown, so that offsets on different axes of one property combine
 * within a frame and don't pile up over several.
 */
#include "engine/ui/components/UIModifier.h"

#include "engine/core/Timing.h"
#include "engine/ui/components/UIModifierGroup.h"

#include <algorithm>

namespace Tavrel::VelloUI
{
namespace
{
const RegisterComponentType<UIModifier, Component> registration("UIModifier", {.kinds = {"Component", "UIModifier"},
                                                                               .childKinds = {"UIModifier"}});

// How many numbers a property type has
template <typename T>
constexpr int NumberCount = 0;
template <>
constexpr int NumberCount<float> = 1;
template <>
constexpr int NumberCount<Vector2> = 2;
template <>
constexpr int NumberCount<Vector3> = 3;
template <>
constexpr int NumberCount<Rotation> = 3;
template <>
constexpr int NumberCount<Vector4> = 4;
template <>
constexpr int NumberCount<Colour> = 4;

template <typename T>
Vector4 ToNumbers(const T& value)
{
    if constexpr (std::is_same_v<T, float>)
        return {value, 0, 0, 0};
    else if constexpr (std::is_same_v<T, Colour>)
        return value.ToFloats();
    else
    {
        Vector4 numbers;
        for (int i = 0; i < NumberCount<T>; ++i)
            numbers[i] = value[i];
        return numbers;
    }
}

template <typename T>
T FromNumbers(const Vector4& numbers)
{
    if constexpr (std::is_same_v<T, float>)
        return numbers.x;
    else if constexpr (std::is_same_v<T, Colour>)
        return Colour::FromFloats(numbers.x, numbers.y, numbers.z, numbers.w);
    else
    {
        T value;
        for (int i = 0; i < NumberCount<T>; ++i)
            value[i] = numbers[i];
        return value;
    }
}

// What modifiers have shown in this frame and the last one. Several can change the same property.
struct ShownOffset
{
    const UIPropertyMapEntryGeneric* property;
    uint64_t frame;
    Vector4 numbers;
};
// The property pointers are only compared, and entries that aren't renewed are dropped by a later
// search.
std::vector<ShownOffset> shownOffsets;

// The reference is valid only until the next call, which can erase or add entries.
ShownOffset& FindShownOffset(const UIPropertyMapEntryGeneric& property, const Vector4& own)
{
    const uint64_t now = Timing::GetInstance().GetFrameNumber();
    std::erase_if(shownOffsets, [now](const ShownOffset& shown) { return shown.frame + 1 < now; });
    const auto found = std::find_if(shownOffsets.begin(), shownOffsets.end(),
                                    [&](const ShownOffset& shown) { return shown.property == &property; });
    if (found != shownOffsets.end())
        return *found;
    // Frame 0 and the property's own numbers mean that nothing has been shown yet; the caller
    // fills in the real ones.
    shownOffsets.push_back({&property, 0, own});
    return shownOffsets.back();
}
}

void UIModifier::Play()
{
    // Going through false lets a running modifier stop before it starts anew.
    enabled = false;
    enabled = true;
}

void UIModifier::Stop() { enabled = false; }

Component* UIModifier::GetTarget() const
{
    Component* parent = GetUIParent();
    const auto* group = GameCore::Cast<UIModifierGroup>(parent);
    // Inside a group, the modifier works on the group's target instead of the group itself.
    return group ? group->GetTarget() : parent;
}

float UIModifier::GetTimeStep(float seconds) const
{
    const auto* parent = GameCore::Cast<UIModifier>(GetUIParent());
    return parent ? parent->GetTimeStep(seconds) : seconds;
}

UIPropertyMapEntryGeneric* UIModifier::GetStandardProperty(int kind) { return kind == 4 ? &toggle : nullptr; }

void UIModifier::Update(float)
{
    Wake();
    if (Component* target = GetTarget())
        ApplyToTarget(*target);
}

void UIModifier::OnEnabledFirstUpdate()
{
    Component::OnEnabledFirstUpdate();
    // Set here and not in Play, so OnModifierStopped is called only after a start. A modifier that
    // is disabled before its first update reports neither.
    isActive = true;
    OnModifierStarted();
}

void UIModifier::OnLoaded()
{
    Component::OnLoaded();
    visible = false;
    inputEnabled = false;
}

void UIModifier::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    Component::OnPropertyChanged(property);
    if (&property == &enabled && isActive && !IsEnabled())
    {
        // Cleared before the call, so a change of enabled from within OnModifierStopped doesn't
        // report the stop twice.
        isActive = false;
        OnModifierStopped();
    }
    // A modifier is neither drawn nor clicked, so setting either property to true is undone at
    // once.
    for (Property<bool>* alwaysOff : {&visible, &inputEnabled})
        if (&property == alwaysOff && *alwaysOff)
            *alwaysOff = false;
    if (&property == &toggle && toggle && IsLoaded())
    {
        if (isActive)
            Stop();
        else
            Play();
        // Works like a push button: it returns to false, so the next true is a change again.
        toggle = false;
    }
}

// With an own value of (10, 20), an offset of 2 on axis 0 shows (12, 20), and 3 on axis 1 in the
// same frame shows (12, 23). On the same axis the last call wins, because each offset is added to
// the own value.
void UIModifier::ShowWithOffset(UIPropertyMapEntryGeneric& property, int axis, float offset)
{
    const auto show = [&]<typename T>()
    {
        // Types without numbers, and axes that the type doesn't have, are ignored.
        if constexpr (NumberCount < T >> 0)
        {
            if (axis >= NumberCount<T>)
                return;
            auto& entry = static_cast<UIPropertyMapEntry<T>&>(property);
            const Vector4 own = ToNumbers(entry.GetLiveValue());
            Vector4 shown = ToNumbers(entry.GetValue());
            ShownOffset& last = FindShownOffset(property, own);
            const uint64_t now = Timing::GetInstance().GetFrameNumber();
            // If the value is still what modifiers showed in an earlier frame, this frame starts
            // again from the own value. A value that differs was set by something else and is kept
            // on the other axes.
            if (last.frame != now && shown == last.numbers)
                shown = own; // otherwise last frame's offsets would stay
            shown[axis] = own[axis] + offset;
            const T value = FromNumbers<T>(shown);
            // Stores the numbers after conversion to the type and back, since the comparison in
            // the next frame is exact and a conversion may round.
            last = {&property, now, ToNumbers(value)};
            entry.SetFrameOverride(value);
        }
    };
    WithPropertyType(property.GetType(), show);
}
}
