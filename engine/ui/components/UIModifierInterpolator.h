#pragma once

#include "engine/ui/components/UIModifier.h"

#include <variant>

namespace Tavrel::VelloUI
{
// Smooths the changes of a property of its parent: it moves to a new value gradually, along a curve.
class UIModifierInterpolator : public UIModifier
{
public:
    Property<AsciiString> lerpMode{this, "lerpMode", "Linear"};                    // name of the curve
    Property<float> lerpTime{this, "lerpTime", 1};                                 // in seconds
    Property<bool> disableInputWhileActive{this, "disableInputWhileActive", true}; // disables the parent's input
    Property<AsciiString> lerpProperty{this, "lerpProperty", "position"};

    ComponentEvent<> startedInterpolationEvent{this, "OnInterpolationStarted"};
    ComponentEvent<> finishedInterpolationEvent{this, "OnInterpolationFinished"};

    void Update(float seconds) override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
    bool GetDropDownValues(const AsciiString& key, std::vector<AsciiString>& values) const override;

protected:
    void ApplyToTarget(Component& target) override;
    void OnModifierStarted() override;

private:
    using Value = std::variant<std::monostate, bool, AsciiString, Vector3, Vector2, float, Rotation, int32_t, Colour,
                               Vector4, uint32_t>;

    template <typename T>
    void Step(Component& target, UIPropertyMapEntry<T>& property);
    void Forget();

    const Component* lastTarget = nullptr; // only used for comparison
    Value from;                            // empty before the first step
    Value to;
    float elapsed = 0;
    float timeStep = 0;
    bool isInterpolating = false;
    bool isRetargeting = false; // the property has changed again during the interpolation
};
}
