/*
 * Turns knob drags and pad input into values from 0 to 1 and places the knobs to match. Both
 * inputs end in Drag, which sets the two value properties. OnPropertyChanged derives the step
 * indices and shownValues from them, and Update moves the knobs to shownValues. ValueToPosition
 * and PositionToValue are inverses inside the track, so a change to one needs the same change in
 * the other.
 */
#include "engine/ui/components/ComponentSlideBar.h"

#include "engine/core/MathHelpers.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/DpadFocusManager.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentSlideBar, ComponentTexture> registration("ComponentSlideBar");
}

// Knobs

ComponentTexture* ComponentSlideBar::AdoptKnob(Component* child)
{
    auto* knob = GameCore::Cast<ComponentTexture>(child);
    // A child of another type leaves the slot empty. For the first knob, OnLoaded then tries once
    // more.
    if (!knob)
        return nullptr;
    knob->multiTouchEnabled = true;
    knob->retainsMultiTouchOwnership = true;
    knob->multiTouchEnabled.SaveLoadedValue();
    knob->retainsMultiTouchOwnership.SaveLoadedValue();
    knob->multiTouchDownEvent.Add({this, &ComponentSlideBar::OnSliderTouchDown});
    knob->multiTouchMovedEvent.Add({this, &ComponentSlideBar::OnSliderTouchMoved});
    return knob;
}

void ComponentSlideBar::OnCreated()
{
    ComponentTexture::OnCreated();
    AdoptFirstKnob();
}

void ComponentSlideBar::AdoptFirstKnob()
{
    Component* child = FindChild("sliderOne");
    if (!child)
        child = UserInterfaceManager::GetInstance().CreateComponentOfType(this, "ComponentTexture", "sliderOne");
    knobs[0] = AdoptKnob(child);
}

void ComponentSlideBar::UpdateSecondKnob()
{
    // Repeated calls change nothing once the knob is there, so its touch handlers are added only
    // once. Without a first knob there is nothing to clone, and the slot stays empty.
    if (!hasSecondSlider)
    {
        UserInterfaceManager::GetInstance().RemoveComponent(knobs[1].Get());
        knobs[1] = {};
    }
    else if (!knobs[1] && knobs[0])
    {
        auto* knob = GameCore::Cast<ComponentTexture>(FindChild("sliderTwo"));
        // Also reached if "sliderTwo" exists but isn't a texture.
        if (!knob)
        {
            const SmartPtr<ComponentTexture> copy = StaticCast<ComponentTexture>(knobs[0]->Clone());
            copy->SetName("sliderTwo");
            AddChild(copy);
            knob = copy.Get();
        }
        knobs[1] = AdoptKnob(knob);
    }
    Wake();
}

int ComponentSlideBar::FindKnob(const Component& component) const
{
    return knobs[0].Get() == &component ? 0 : knobs[1].Get() == &component ? 1 : -1;
}

// Values and places

bool ComponentSlideBar::AreSideBySide() const { return hasSecondSlider && !snapSliders && knobs[1]; }

// With fewer than two steps LastStep() is 0, and the check avoids dividing by it.
float ComponentSlideBar::ValueOfStep(float step) const { return LastStep() > 0 ? Clamp(step / LastStep(), 0, 1) : 0; }

float ComponentSlideBar::ValueToPosition(int knob, float value) const
{
    // The knob must exist. Update and the touch handlers check that before they call.
    const ComponentTexture& handle = *knobs[size_t(knob)].Get();
    const Rectangle track = GetLocalRect();
    const float x = track.left + Clamp(value, 0, 1) * track.Width() + handle.GetOriginOffset().x;
    // Side by side, the first knob ends at the value's point and the second begins there, so equal
    // values don't overlap. Otherwise the knob is centred: on a track from 0 to 200, value 0.5 and
    // a knob 20 wide give 90, without an origin offset.
    return x - handle.width * (AreSideBySide() ? (knob == 0 ? 1.0f : 0.0f) : 0.5f);
}

float ComponentSlideBar::PositionToValue(int knob, float x) const
{
    const ComponentTexture& handle = *knobs[size_t(knob)].Get();
    const Rectangle track = GetLocalRect();
    const float point =
        x - handle.GetOriginOffset().x + handle.width * (AreSideBySide() ? (knob == 0 ? 1.0f : 0.0f) : 0.5f);
    return track.Width() > 0 ? Clamp((point - track.left) / track.Width(), 0, 1) : 0;
}

// Dragging

void ComponentSlideBar::OnSliderTouchDown(Component& component, const UITouchInfo&, bool& handled)
{
    const int knob = FindKnob(component);
    if (knob < 0)
        return;
    handled = true;
    dragStart = knobs[size_t(knob)]->position->x;
}

void ComponentSlideBar::OnSliderTouchMoved(Component& component, const UITouchInfo& touch, bool& handled)
{
    const int knob = FindKnob(component);
    if (knob < 0 || !touch.isDown || touch.owner != &component)
        return;
    handled = true;
    // Measured from the press and added to dragStart, so the knob doesn't jump to the finger and
    // no error builds up between moves.
    const float moved = ScreenToLocal(touch.position).x - ScreenToLocal(touch.pressPosition).x;
    Drag(knob, PositionToValue(knob, dragStart + moved));
}

void ComponentSlideBar::OnDpadQuery(DpadInput& input)
{
    constexpr float FreeStep = 0.1f;
    // With 5 steps, one press moves by 1 / 4 = 0.25.
    const float step = snapSliders && LastStep() > 0 ? 1 / LastStep() : FreeStep;
    if (input.left != input.right)
        Drag(0, Clamp(sliderPosOne + (input.right ? step : -step), 0, 1));
    // Cleared even if nothing moved, for example when both were pressed.
    input.left = input.right = false;
}

// Pushes the other knob along, but leaves it one step at the end.
void ComponentSlideBar::Drag(int knob, float value)
{
    const bool isFirst = knob == 0;
    Property<float>& own = isFirst ? sliderPosOne : sliderPosTwo;
    Property<float>& other = isFirst ? sliderPosTwo : sliderPosOne;
    if (hasSecondSlider && knobs[1] && snapSliders)
    {
        // The first knob can't take the last step, nor the second knob step 0, which leaves room
        // for the other. With 5 steps, dragging the first to 1.0 wants step 4 but gets 3: it
        // becomes 0.75 and the second is pushed to 1.0.
        const float wanted = float(StepOf(value));
        const float step = isFirst ? std::min(wanted, LastStep() - 1) : std::max(wanted, 1.0f);
        const float otherStep = float(StepOf(other));
        // Otherwise the value stays as dragged and only shownValues snaps: 0.3 of 5 steps is shown
        // at 0.25.
        if (step != wanted)
            value = ValueOfStep(step);
        if (isFirst ? otherStep <= step : otherStep >= step)
            other = ValueOfStep(isFirst ? step + 1 : step - 1);
    }
    else if (hasSecondSlider && knobs[1])
        other = isFirst ? std::max(*other, value) : std::min(*other, value);
    own = Clamp(value, 0, 1);
}

// Changes

void ComponentSlideBar::OnLoaded()
{
    ComponentTexture::OnLoaded();
    if (!knobs[0]) // otherwise this is a copy that has its knobs already
        AdoptFirstKnob();
    // When snapping, the loaded step index decides and replaces the loaded position: index 2 of 5
    // steps gives 0.5.
    if (snapSliders)
    {
        sliderPosOne = ValueOfStep(float(sliderSnapIndexOne));
        sliderPosTwo = ValueOfStep(float(sliderSnapIndexTwo));
        sliderPosOne.SaveLoadedValue();
        sliderPosTwo.SaveLoadedValue();
    }
    shownValues = {sliderPosOne, sliderPosTwo};
    UpdateSecondKnob();
}

void ComponentSlideBar::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentTexture::OnPropertyChanged(property);
    if (!IsLoaded())
        return;
    if (&property == &hasSecondSlider)
        UpdateSecondKnob();
    for (const int knob : {0, 1})
    {
        const Property<float>& value = knob == 0 ? sliderPosOne : sliderPosTwo;
        Property<uint32_t>& step = knob == 0 ? sliderSnapIndexOne : sliderSnapIndexTwo;
        float& shown = shownValues[size_t(knob)];
        if (&property == &value)
        {
            // The property keeps its exact value, while the index and the shown place are rounded
            // to a step.
            shown = value;
            if (snapSliders)
            {
                step = StepOf(value);
                shown = ValueOfStep(float(step));
            }
            valueChanged(*this, knob);
        }
        else if (&property == &snapSliders)
        {
            // The index is updated in both directions, but the knob returns to the exact value
            // when snapping ends.
            step = StepOf(value);
            shown = snapSliders ? ValueOfStep(float(step)) : value;
        }
        else if (&property == &totalValues && snapSliders)
        {
            step = StepOf(value);
            shown = ValueOfStep(float(step));
        }
        else if (&property == &step && snapSliders)
            shown = ValueOfStep(float(step));
    }
}

void ComponentSlideBar::Update(float seconds)
{
    // Done in each update, so the knobs follow a track that changes its width. Only x is replaced.
    ComponentTexture::Update(seconds);
    for (const int knob : {0, 1})
        if (ComponentTexture* handle = knobs[size_t(knob)].Get())
            handle->position =
                Vector3{ValueToPosition(knob, shownValues[size_t(knob)]), handle->position->y, handle->position->z};
}
}
