#include "engine/ui/components/ComponentCredits.h"

#include "engine/core/MathHelpers.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
namespace
{
constexpr float ShortestDrag = 3.5f;
constexpr float SmallestStep = 0.0001f;

const RegisterComponentType<ComponentCredits, ComponentGenericPageArray> registration("ComponentCredits",
                                                                                      {.isDrawn = TakesPart::No});
}

const ComponentTypeDescriptor& ComponentCredits::GetPageType() const
{
    return ComponentTypeDescriptor::Of<ComponentGenericPage>();
}

void ComponentCredits::OnLoaded()
{
    ComponentGenericPageArray::OnLoaded();
    GetScrollableSpace().originFromCenter = false;
    GetScrollableSpace().origin = Vector3{};
    GetScrollableSpace().clipsChildren = false; // in later loops, pages are outside its bounds
}

void ComponentCredits::ResetScrollPosition()
{
    constexpr float FirstPlace = 100; // so that the titles are visible at once
    constexpr float LaterPlace = 280;
    isAtStart = true;
    SetScroll(std::exchange(wasReset, true) ? LaterPlace : FirstPlace);
}

// Layout

void ComponentCredits::PerformLayout()
{
    const int across = 1 - axis;
    Vector2 size{width, height};
    size[axis] = 0;
    for (const auto& page : pages)
    {
        const Vector2 pageSize{page->width, page->height};
        size[axis] += pageSize[axis];
        size[across] = std::max(size[across], pageSize[across]);
    }
    GetScrollableSpace().width = size.x;
    GetScrollableSpace().height = size.y;

    Vector2 place;
    place[axis] = contentIsLooped ? GetLoopShift() : 0;
    for (const auto& page : pages)
    {
        const Vector2 origin = place + page->GetOriginOffset();
        page->position = Vector3{origin.x, origin.y, 0};
        place[axis] += GetLength(*page);
    }
}

// The scroll position never wraps. Instead, the pages move by whole loops once they are all out of sight.
float ComponentCredits::GetLoopShift()
{
    constexpr float Gap = 1.1f; // between two loops, as a multiple of the view's length
    constexpr float Tolerance = 0.0001f;

    const float view = GetLength(*this);
    const float content = GetLength(GetScrollableSpace());
    const float round = content + Gap * view;
    const float start = GetScroll();
    const float end = start + content;
    const float beyond = start > view ? end : end < 0 ? start - view : 0;
    return round > 0 ? -std::trunc(beyond / round + Tolerance) * round : 0;
}

// Movement

float ComponentCredits::GetStep(float seconds)
{
    constexpr float Ease = 0.05f; // fraction by which the speed approaches the wanted one in each update

    switch (state)
    {
    case State::Dragged: return (fingerNow - fingerStart + scrollAtStart - GetScroll()) * draggedMovementDelta;
    case State::Drifting: return speed * driftDelta;
    case State::AutoScrolling: return speed + (seconds * autoScrollSpeed - speed) * Ease;
    case State::Idle: break;
    }
    return 0;
}

float ComponentCredits::GetWayBack(float scroll)
{
    if (contentIsLooped)
        return 0;
    const float low = std::min(GetLength(*this) - GetLength(GetScrollableSpace()), 0.0f);
    const float pull = state == State::Dragged ? outOfBoundsMovementDraggedDelta : outOfBoundsMovementDriftDelta;
    return pull * (Clamp(scroll, low, 0) - scroll);
}

void ComponentCredits::Scroll(float seconds)
{
    if (state == State::AutoScrolling && !autoScrollEnabled)
        state = State::Drifting;
    const float scroll = GetScroll();
    float step = GetStep(seconds);
    const float wayBack = GetWayBack(scroll + step);
    if (state == State::Drifting && NearlyZero(step, SmallestStep) && NearlyZero(wayBack, SmallestStep))
    {
        state = State::Idle;
        step = 0;
        scrollStoppedEvent(*this);
    }
    const bool driftsItsWay = state == State::Drifting &&
                              SignWithTolerance(step, SmallestStep) == SignWithTolerance(autoScrollSpeed, SmallestStep);
    if (autoScrollEnabled && (state == State::Idle || driftsItsWay))
        state = State::AutoScrolling;
    speed = step;
    if (step + wayBack != 0)
        SetScroll(scroll + step + wayBack);
}

void ComponentCredits::Update(float seconds)
{
    ComponentGenericPageArray::Update(seconds); // updates the layout
    if (!IsLoaded())
        return;
    if (!std::exchange(isAtStart, true) && contentIsLooped)
        SetScroll(GetLength(*this)); // just out of sight
    if (finger)
        FollowFinger();
    Scroll(seconds);
    if (state != State::Idle)
        Wake();
}

// Touches. A component in the strip may have the finger first, and keeps it until the finger has moved far enough.

void ComponentCredits::StartTracking()
{
    const UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    finger = manager.GetPointerId();
    fingerStart = fingerNow = ScreenToLocal(manager.GetPointerPosition())[axis];
    scrollAtStart = GetScroll();
    state = State::Dragged;
    Wake();
    scrollStartedEvent(*this);
}

void ComponentCredits::FollowFinger()
{
    const UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    const UITouchInfo* touch = manager.GetTouch(finger);
    if (!touch || !touch->isDown || !IsFocusInSubtree())
        return StopTracking();
    if (IsNestedPaneDragging())
        return;
    const float now = ScreenToLocal(touch->position)[axis];
    if (!isDragging && std::abs(now - fingerStart) >= ShortestDrag)
    {
        isDragging = true;
        RequestFocus();
    }
    if (HasFocus() || !manager.GetFocus()->IsKindOf<ComponentGenericPageArray>())
        fingerNow = now;
}

void ComponentCredits::StopTracking()
{
    finger = 0;
    isDragging = false;
    if (state == State::Dragged)
        state = State::Drifting;
    ReleaseFocus();
    Wake();
}

void ComponentCredits::OnTouchDown(Vector2 point, bool& handled)
{
    ComponentGenericPageArray::OnTouchDown(point, handled);
    RequestFocus();
    handled = true;
    StartTracking();
}

void ComponentCredits::OnTouchDownObscured(Vector2 point, bool& handled)
{
    ComponentGenericPageArray::OnTouchDownObscured(point, handled);
    if (IsFocusInSubtree())
        StartTracking();
}

void ComponentCredits::OnTouchUp(Vector2 point, bool& handled)
{
    ComponentGenericPageArray::OnTouchUp(point, handled);
    handled = true;
    StopTracking();
}

void ComponentCredits::OnTouchUpHeldOutside(Vector2 point, bool& handled)
{
    ComponentGenericPageArray::OnTouchUpHeldOutside(point, handled);
    StopTracking();
}
}
