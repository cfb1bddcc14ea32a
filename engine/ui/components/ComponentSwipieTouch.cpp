#include "engine/core/MathHelpers.h"
#include "engine/ui/components/ComponentSwipie.h"
#include "engine/ui/core/UserInterfaceManager.h"

// A button on a page handles a finger's movements itself. So the swipie checks the finger's position in every frame,
// and takes over the finger once it is dragging.
namespace Tavrel
{
namespace
{
constexpr float ShortestDrag = 3; // a finger is never completely still
}

void ComponentSwipie::StartTracking(uint32_t touchId)
{
    const UITouchInfo* touch = UserInterfaceManager::GetInstance().GetTouch(touchId);
    if (!touch || isTouchLocked)
        return;
    finger = touchId;
    fingerStart = fingerNow = ScreenToLocal(touch->position)[axis];
    scrollAtStart = GetScroll();
    isFar = false;
    speed = 0;
    state = State::Idle;
    targetPage = -1;
    tappedPage = -1;
    for (int page = FindCountedPage(0, 1); page >= 0; page = FindCountedPage(page + 1, 1))
        if (At(page).IsPointInside(touch->position))
            tappedPage = page;
    Wake();
}

void ComponentSwipie::FollowFinger()
{
    if (!finger)
        return;
    const UITouchInfo* touch = UserInterfaceManager::GetInstance().GetTouch(finger);
    if (touch && touch->isDown && (multiTouchEnabled || IsFocusInSubtree()))
        MoveFinger(*touch);
    else
        StopTracking();
}

void ComponentSwipie::MoveFinger(const UITouchInfo& touch)
{
    const auto* owner = GameCore::Cast<ComponentGenericScrollingPane>(touch.owner);
    if (isTouchLocked || IsLocked() || IsNestedPaneDragging() || (owner && owner != this && owner->IsDragging()))
        return;
    fingerNow = ScreenToLocal(touch.position)[axis];
    if (IsDragging())
        return;
    const bool wasFar =
        std::exchange(isFar, std::abs(fingerNow - fingerStart) >= std::max(*startMovementThreshold, ShortestDrag));
    if (!isFar || (!wasFar && !HasFocus())) // a pane inside this one can take the finger first
        return;

    state = State::Dragged;
    fingerStart = fingerNow;
    scrollAtStart = GetScroll();
    RequestFocus();
    if (multiTouchEnabled)
    {
        UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
        if (touch.owner)
            manager.ReleaseTouch(touch.id, *touch.owner);
        manager.CaptureTouch(touch.id, *this);
    }
    dragStartedEvent(*this);
}

void ComponentSwipie::LiftFinger()
{
    if (!finger)
        return;
    if (const UITouchInfo* touch = UserInterfaceManager::GetInstance().GetTouch(finger))
        MoveFinger(*touch); // includes the movement since the last update
    const bool isTap = !IsDragging() && tappedPage >= 0;
    StopTracking();
    if (isTap)
        Tap(tappedPage);
}

void ComponentSwipie::StopTracking()
{
    finger = 0;
    ReleaseFocus();
    if (state == State::Dragged)
    {
        state = State::Drifting;
        if (const auto [low, high] = GetLimits(); GetScroll() < low || GetScroll() > high)
            speed = 0;
        dragStoppedEvent(*this);
    }
    if (targetPage < 0 && (state == State::Idle || state == State::Drifting)) // a page chosen by a button has priority
        ChooseTarget();
    Wake();
}

void ComponentSwipie::Tap(int page)
{
    if (page == currentPage)
        return highlightedPageTappedEvent(*this);
    if (scrollToTappedPage)
        targetPage = page;
    pageTappedEvent(*this, page);
}

// After the finger is lifted: chooses the page where the movement would end, or the next one after a short flick.
void ComponentSwipie::ChooseTarget()
{
    const float scroll = GetScroll();
    const Limits limits = GetLimits();
    const int nearest = FindNearestPage(scroll, limits);
    if (!snapToPages || nearest < 0)
        return;

    float end = scroll;
    if (driftDelta >= 0 && driftDelta < 1)
        end += speed * driftDelta / (1 - driftDelta);

    int target = FindNearestPage(end, limits);
    const float fromSnap = scroll - Clamp(GetSnapPosition(nearest), limits.low, limits.high);
    const bool runsAway = speed != 0 && fromSnap * speed >= 0;
    if (allowSwipieFlick && target == nearest && runsAway && std::abs(speed) >= stopMovementThreshold)
    {
        const int step = speed > 0 ? -1 : 1;
        if (const int next = FindCountedPage(nearest + step, step); next >= 0)
            target = next;
    }
    if (end < limits.low || end > limits.high)
        speed = 0;
    targetPage = target;
}

// Each notch is like a short flick.
bool ComponentSwipie::TurnWheel(Vector2 notches)
{
    constexpr float PartOfPane = 0.25f; // scrolled by one notch
    const auto [low, high] = GetLimits();
    if (notches[axis] == 0 || isTouchLocked || finger || IsLocked() || high - low < 1)
        return false;
    const float drift = driftDelta > 0 && driftDelta < 1 ? *driftDelta : 0.65f;
    const float end = GetScroll() + speed * drift / (1 - drift); // where it would stop by itself
    const float distance = Clamp(end - notches[axis] * PartOfPane * GetLength(*this), low, high) - end;
    speed += distance * (1 - drift) / drift;
    state = State::Drifting;
    ChooseTarget();
    Wake();
    return true;
}

// One finger

void ComponentSwipie::OnTouchDown(Vector2 point, bool& handled)
{
    ComponentGenericPageArray::OnTouchDown(point, handled);
    if (isTouchLocked)
        return;
    RequestFocus();
    handled = true;
    StartTracking(UserInterfaceManager::GetInstance().GetPointerId());
}

void ComponentSwipie::OnTouchDownObscured(Vector2 point, bool& handled)
{
    ComponentGenericPageArray::OnTouchDownObscured(point, handled);
    if (IsFocusInSubtree())
        StartTracking(UserInterfaceManager::GetInstance().GetPointerId());
}

void ComponentSwipie::OnTouchUp(Vector2 point, bool& handled)
{
    ComponentGenericPageArray::OnTouchUp(point, handled);
    handled = true;
    LiftFinger();
}

void ComponentSwipie::OnTouchUpHeldOutside(Vector2 point, bool& handled)
{
    ComponentGenericPageArray::OnTouchUpHeldOutside(point, handled);
    handled = true;
    StopTracking();
}

// Several fingers: follows the first one that touches it while it isn't dragged.

void ComponentSwipie::OnMultiTouchDown(const UITouchInfo& touch, bool& handled)
{
    ComponentGenericPageArray::OnMultiTouchDown(touch, handled);
    if (isTouchLocked)
        return;
    handled = true;
    if (finger || IsDragging())
        return;
    StartTracking(touch.id);
    if (IsFocusInSubtree() && !HasFocus()) // the same touch is pressing a button on the page
        tappedPage = -1;
}

void ComponentSwipie::OnMultiTouchMoved(const UITouchInfo& touch, bool& handled)
{
    ComponentGenericPageArray::OnMultiTouchMoved(touch, handled);
    handled |= touch.id == finger;
}

void ComponentSwipie::OnMultiTouchUp(const UITouchInfo& touch, bool& handled)
{
    ComponentGenericPageArray::OnMultiTouchUp(touch, handled);
    if (touch.id != finger)
        return;
    handled = true;
    LiftFinger();
}
}
