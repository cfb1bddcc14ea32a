/*
 * Lets a finger drag the content and lets it drift to a stop afterwards. A touch sets the state to
 * Dragged, Update then has FollowFinger measure the finger's distance, and Scroll moves the
 * content towards it. Keyboard-style focus stands for holding the finger: once no component in
 * this subtree has it, dragging turns into Drifting, and Scroll returns to Idle when nothing moves
 * any more. Steps are per update and don't depend on the elapsed time.
 */
#include "engine/ui/components/ComponentPanZoom.h"

#include "engine/core/MathHelpers.h"
#include "engine/ui/core/UserInterfaceManager.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr float ShortestDrag = 3.5f;
constexpr float SmallestStep = 0.0001f;

const RegisterComponentType<ComponentPanZoom, ComponentGenericScrollingPane> registration("ComponentPanZoom",
                                                                                          {.isDrawn = TakesPart::No});

// Content that is smaller than the pane stays at its start.
float GetWayBack(float place, float paneLength, float contentLength)
{
    // Example: a pane of 100 with content of 300 allows places from -200 to 0, so -230 gives 30
    // and 20 gives -20. Content of 60 allows just 0.
    return Clamp(place, std::min(paneLength - contentLength, 0.0f), 0) - place;
}
}

void ComponentPanZoom::OnLoaded()
{
    ComponentGenericScrollingPane::OnLoaded();
    GetScrollableSpace().originFromCenter = false;
    GetScrollableSpace().origin = Vector3{};
}

// Touches. A component in the pane may have the finger first, and keeps it until the finger has moved far enough.

void ComponentPanZoom::StartDragging(Vector2 point)
{
    touchStart = point;
    dragged = {};
    // The target is computed from this position and the whole distance since the touch, so that
    // rounding and lag don't build up over the updates.
    scrollAtTouch = GetScrollPosition();
    wasFar = false;
    state = State::Dragged;
    Wake();
    scrollStartedEvent(*this);
}

void ComponentPanZoom::OnTouchDown(Vector2 point, bool& handled)
{
    ComponentGenericScrollingPane::OnTouchDown(point, handled);
    RequestFocus();
    handled = true;
    StartDragging(point);
}

void ComponentPanZoom::OnTouchDownObscured(Vector2 point, bool& handled)
{
    ComponentGenericScrollingPane::OnTouchDownObscured(point, handled);
    // The touch went to a component inside the pane. The drag is prepared here, but the focus
    // stays where it is and the touch isn't marked as handled.
    if (IsFocusInSubtree())
        StartDragging(point);
}

void ComponentPanZoom::OnTouchUp(Vector2 point, bool& handled)
{
    ComponentGenericScrollingPane::OnTouchUp(point, handled);
    handled = true;
    ReleaseFocus();
}

void ComponentPanZoom::OnTouchUpHeldOutside(Vector2 point, bool& handled)
{
    ComponentGenericScrollingPane::OnTouchUpHeldOutside(point, handled);
    ReleaseFocus();
}

void ComponentPanZoom::FollowFinger()
{
    if (!IsFocusInSubtree())
    {
        state = State::Drifting;
        return;
    }
    const UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    const Vector2 distance = ScreenToLocal(manager.GetPointerPosition()) - touchStart;
    // A locked axis counts neither for the movement nor for the distance that is needed to take
    // the focus.
    const Vector2 moved = {allowPanHorizontal ? distance.x : 0, allowPanVertical ? distance.y : 0};
    if (!HasFocus())
    {
        // Waits for one update, so that a pane inside this one can take the finger first.
        const auto* inner = GameCore::Cast<ComponentGenericScrollingPane>(manager.GetFocus());
        if (wasFar && !(inner && inner->IsDragging()))
            RequestFocus();
        // Takes effect in the next update: a finger that is 4 away now leads to a request for the
        // focus one update later.
        wasFar = moved.Length() >= ShortestDrag;
        // An inner pane that holds the finger keeps this content still. With another kind of
        // component, such as a button, the content follows at once, even before the focus is
        // taken.
        if (inner && !HasFocus())
            return;
    }
    dragged = moved;
}

// Movement

void ComponentPanZoom::Update(float seconds)
{
    ComponentGenericScrollingPane::Update(seconds);
    if (state == State::Dragged)
        FollowFinger();
    Scroll();
}

void ComponentPanZoom::Scroll()
{
    const ComponentVisual& space = GetScrollableSpace();
    const Vector2 scroll = GetScrollPosition();
    Vector2 step;
    // Covers a fraction of what is left: at 0.95 and a distance of 100 the steps are 95, then
    // 4.75. While drifting, each step is a fraction of the last, such as 10, 6.5, 4.2.
    if (state == State::Dragged)
        step = (scrollAtTouch + dragged - scroll) * draggedMovementDelta;
    else if (state == State::Drifting)
        step = speed * driftDelta;

    const Vector2 wanted = scroll + step;
    const Vector2 wayBack = {GetWayBack(wanted.x, width, space.width), GetWayBack(wanted.y, height, space.height)};
    const Vector2 correction =
        wayBack * (state == State::Dragged ? outOfBoundsMovementDraggedDelta : outOfBoundsMovementDriftDelta);

    // Excludes the correction, so that being pulled back to an edge doesn't feed the drift.
    speed = step;
    const bool isStill =
        NearlyEqual(step, Vector2::Zero, SmallestStep) && NearlyEqual(correction, Vector2::Zero, SmallestStep);
    if (!isStill)
        SetScrollPosition(wanted + correction);
    // A finger at rest still needs updates, because its next movement is noticed only by polling.
    if (!isStill || state == State::Dragged)
        Wake();
    else if (state == State::Drifting)
    {
        state = State::Idle;
        speed = {};
        scrollStoppedEvent(*this);
    }
}
}
