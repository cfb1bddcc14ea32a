#pragma once

#include "engine/ui/components/ComponentTexture.h"

#include <algorithm>
#include <array>

namespace Tavrel
{
// A track with one or two knobs, its children "sliderOne" and "sliderTwo". Each knob stands for a value from 0 to 1, or
// for the nearest of totalValues steps. The knobs can't pass but push each other.
class ComponentSlideBar : public ComponentTexture
{
public:
    Property<bool> hasSecondSlider{this, "hasSecondSlider", false};
    Property<uint32_t> totalValues{this, "totalValues", 2}; // number of steps
    Property<bool> snapSliders{this, "snapSliders", false};
    Property<float> sliderPosOne{this, "sliderPosOne", 0};
    Property<float> sliderPosTwo{this, "sliderPosTwo", 0};
    Property<uint32_t> sliderSnapIndexOne{this, "sliderSnapIndexOne", 0}; // the current step
    Property<uint32_t> sliderSnapIndexTwo{this, "sliderSnapIndexTwo", 0};

    Event<ComponentSlideBar&, int /*knob*/> valueChanged;
    float GetSliderValue(int knob) const { return knob == 0 ? sliderPosOne : knob == 1 ? *sliderPosTwo : 0; }

    void Update(float seconds) override;
    void OnCreated() override;
    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
    void OnDpadQuery(DpadInput& input) override; // left and right move the first knob

private:
    using KnobPtr = GameCore::GameCoreEntityWeakPtr<ComponentTexture>;

    ComponentTexture* AdoptKnob(Component* child);
    void AdoptFirstKnob();
    void UpdateSecondKnob();
    void OnSliderTouchDown(Component& knob, const UITouchInfo& touch, bool& handled);
    void OnSliderTouchMoved(Component& knob, const UITouchInfo& touch, bool& handled);
    void Drag(int knob, float value);

    int FindKnob(const Component& component) const; // -1 if it isn't a knob
    bool AreSideBySide() const;                     // knobs with the same value are drawn side by side
    float ValueToPosition(int knob, float value) const;
    float PositionToValue(int knob, float x) const;
    float LastStep() const { return totalValues > 1 ? float(totalValues - 1) : 0; }
    uint32_t StepOf(float value) const { return uint32_t(std::clamp(value, 0.0f, 1.0f) * LastStep() + 0.5f); }
    float ValueOfStep(float step) const;

    std::array<KnobPtr, 2> knobs;
    std::array<float, 2> shownValues{};
    float dragStart = 0; // the knob's position when the drag started
};
}
