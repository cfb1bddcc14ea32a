/*
 * Animates an item's height between two values and keeps its state, properties and events in step.
 * Request starts an animation unless the item is already open or opening, or closed or closing, as
 * asked; SetState can also jump straight to an end. Update counts the time and calls SetState once
 * GetMovedPart reaches 1. ShowState derives the height and what is visible from the state and the
 * elapsed time.
 */
#include "engine/ui/components/ComponentExpandingItem.h"

#include "engine/core/LerpModes.h"
#include "engine/core/MathHelpers.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentExpandingItem, ComponentWindow> registration("ComponentExpandingItem");

const AsciiString HeaderName = "Header";
const AsciiString ContentName = "Content";

void SetShown(Component* part, bool isShown)
{
    if (!part)
        return;
    part->enabled = isShown;
    part->visible = isShown;
    part->updating = isShown;
}
}

void ComponentExpandingItem::Request(bool isOpen)
{
    const bool isOpenOrOpening = state == State::Expanded || state == State::Expanding;
    if (isOpen != isOpenOrOpening)
        SetState(isOpen ? State::Expanding : State::Contracting);
}

void ComponentExpandingItem::SetState(State newState)
{
    if (newState == state)
        return;
    state = newState;
    elapsed = 0;
    ShowState();
    Wake();

    // The assignments below can call OnPropertyChanged. Without this flag, isExpanded turning
    // false at the start of closing would jump to Contracted and skip the animation.
    isTellingState = true;
    isExpanded = state == State::Expanded;
    if (!IsMoving())
        isExpandedDesired = state == State::Expanded;
    isTellingState = false;

    // The events come last, so that handlers find state and properties up to date and may change
    // them again.
    switch (state)
    {
    case State::Contracted: return contractedEvent(*this);
    case State::Expanded: return expandedEvent(*this);
    case State::Contracting: return contractingStartedEvent(*this);
    case State::Expanding: return expandingStartedEvent(*this);
    }
}

float ComponentExpandingItem::GetMovedPart() const
{
    const bool isOpening = state == State::Expanding;
    // Closing with a negative contractTime takes as long as opening.
    const float duration = isOpening || contractTime < 0 ? expandTime : contractTime;
    const float delay = isOpening ? expandDelay : 0;
    // With a delay of 100 and a time of 300, 250 ms give (250 - 100) / 300 = 0.5. A duration of
    // zero counts as finished at once, whatever the delay.
    return IsMoving() && duration > 0 ? Clamp((elapsed - delay) / duration, 0, 1) : 1;
}

void ComponentExpandingItem::ShowState()
{
    static const int curve = LerpModes::FromName("EaseOutQuint");
    const float moved = LerpModes::Apply(curve, GetMovedPart());
    const bool isForOpen = state == State::Expanded || state == State::Expanding;
    // Closing runs the same curve from the other end: with heights 100 and 200 and moved at 0.8,
    // opening gives 180 and closing 120.
    height = contractedHeight + (expandedHeight - contractedHeight) * (isForOpen ? moved : 1 - moved);
    clipsChildren = true;
    SetShown(FindChild(HeaderName), true);
    SetShown(FindChild(ContentName), state != State::Contracted);
}

void ComponentExpandingItem::Update(float seconds)
{
    if (IsMoving())
    {
        elapsed += seconds * 1000;
        Wake();
        if (GetMovedPart() >= 1)
            SetState(state == State::Expanding ? State::Expanded : State::Contracted);
    }
    // Runs at rest too, so changed height properties take effect, and a height set from outside is
    // replaced.
    ShowState();
    ComponentWindow::Update(seconds);
}

void ComponentExpandingItem::OnLoaded()
{
    ComponentWindow::OnLoaded();
    for (const AsciiString& part : {HeaderName, ContentName})
        if (!FindChild(part))
            GetOrCreateChild(part, ComponentTypeDescriptor::Of<ComponentVisual>());
    // Read before SetState, which may overwrite the property.
    const bool isOpenDesired = isExpandedDesired;
    SetState(isExpanded ? State::Expanded : State::Contracted);
    // SetState does nothing when the item starts contracted, so the height and the children are
    // set here.
    ShowState();
    if (isOpenDesired)
        Request(true);
}

void ComponentExpandingItem::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentWindow::OnPropertyChanged(property);
    // Values that arrive before loading is finished are left to OnLoaded.
    if (!IsLoaded() || isTellingState)
        return;
    if (&property == &isExpanded)
        SetState(isExpanded ? State::Expanded : State::Contracted);
    else if (&property == &isExpandedDesired)
        Request(isExpandedDesired);
    else if (&property == &canExpand && !canExpand)
        Request(false);
}

// Touches. During the animation they go to the components behind it.

void ComponentExpandingItem::OnTouchDown(Vector2 point, bool& handled)
{
    // Leaves handled as it is, so that the touch can go on to others.
    if (IsMoving() || !canExpand)
        return;
    RequestFocus();
    handled = true;
    ComponentWindow::OnTouchDown(point, handled);
}

void ComponentExpandingItem::OnTouchUp(Vector2 point, bool& handled)
{
    ReleaseFocus();
    handled = true;
    if (IsMoving())
        return;
    clickedEvent(*this);
    if (touchTogglesExpand)
    {
        // Read once, so that the event and the request agree even if a handler changes isExpanded.
        const bool isOpen = isExpanded;
        (isOpen ? clickedContractEvent : clickedExpandEvent)(*this);
        Request(!isOpen);
    }
    ComponentWindow::OnTouchUp(point, handled);
}

void ComponentExpandingItem::OnTouchUpHeldOutside(Vector2 point, bool& handled)
{
    ReleaseFocus();
    ComponentWindow::OnTouchUpHeldOutside(point, handled);
}
}
