#pragma once

#include "engine/ui/components/UIModifier.h"

#include <variant>

namespace Tavrel::VelloUI
{
// Smooths the changes of a property of its parent: a new value is not shown at once, but reached along a curve.
class UIModifierInterpolator : public UIModifier
{
public:
    Property<AsciiString> lerpMode{this, "lerpMode", "Linear"};                    // the curve's name
    Property<float> lerpTime{this, "lerpTime", 1};                                 // in seconds
    Property<bool> disableInputWhileActive{this, "disableInputWhileActive", true}; // the parent's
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

    const Component* lastTarget = nullptr; // only to be compared
    Value from;                            // nothing before the first step
    Value to;
    float elapsed = 0;
    float timeStep = 0;
    bool isInterpolating = false;
    bool isRetargeting = false; // the property has changed again meanwhile
};
}
