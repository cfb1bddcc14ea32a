#include "engine/ui/components/ComponentSwipie.h"

#include "engine/core/LerpModes.h"
#include "engine/core/MathHelpers.h"
#include "engine/ui/animation/UICallback.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentSwipie, ComponentGenericScrollingPane> registration("ComponentSwipie",
                                                                                         {.isDrawn = TakesPart::No});

constexpr float ShortestDrag = 3; // a finger never lies quite still

ScriptResult ScrollPages(Component* self, AsciiString path, int by, std::optional<bool> isInstant)
{
    Component* target = UserInterfaceManager::GetInstance().ResolvePath(*self, path);
    auto* swipie = GameCore::Cast<ComponentSwipie>(target);
    if (!swipie)
    {
        LogScript(self,
                  target ? "ScrollPages> Target is not a scrollable page array. {0}"
                         : "ScrollPages> Target not found. {0}",
                  path);
        return ScriptResult::Abort;
    }
    if (swipie->GetPageCount() == 0)
        return ScriptResult::Continue;
    const auto page = int(std::clamp<int64_t>(int64_t(swipie->currentPage) + by, 0, swipie->GetPageCount() - 1));
    if (isInstant.value_or(false))
        swipie->JumpToPage(page);
    else
        swipie->targetPage = page;
    return ScriptResult::Continue;
}

const ScriptFunction scrollPages(
    "ScrollPages", ScrollPages,
    "@Function: ScrollPages(string targetComponent, int numPages, bool instant)@Description:  Scroll the target "
    "component, by the specified number of pages.\n  Use negative values to scroll backwards.\n\n@Param 1: "
    "targetComponent: The target Swipie.@Param 2: numPages       : The number of pages to scroll. Use negative value "
    "for backwards.@Param 3: instant        : (Optional, default=false) Scroll there instantly, or over time.");
}

// Places along the axis. The scroll position is that of the content's start: it gets smaller towards later pages.

float ComponentSwipie::GetPageStart(const ComponentSwipiePage& page) const
{
    return (*page.position)[axis] - page.GetOriginOffset()[axis] * (*page.scale)[axis];
}

float ComponentSwipie::GetPageNotch(const ComponentSwipiePage& page) const
{
    return GetPageStart(page) + GetPageLength(page) * detentNotchContent;
}

float ComponentSwipie::GetSnapPosition(int page) const
{
    return pages.empty() ? 0 : GetNotch() - GetPageNotch(*pages[std::min(size_t(std::max(page, 0)), pages.size() - 1)]);
}

void ComponentSwipie::SetScroll(float scroll)
{
    Vector2 place = GetScrollPosition();
    place[axis] = scroll;
    SetScrollPosition(place);
}

int ComponentSwipie::FindCountedPage(int from, int step) const
{
    for (int page = from; page >= 0 && page < int(pages.size()); page += step)
        if (pages[size_t(page)]->IsCountedPage())
            return page;
    return -1;
}

int ComponentSwipie::FindNearestPage(float scroll) const
{
    int nearest = -1;
    for (int page = FindCountedPage(0, 1); page >= 0; page = FindCountedPage(page + 1, 1))
        if (nearest < 0 || std::abs(GetSnapPosition(page) - scroll) < std::abs(GetSnapPosition(nearest) - scroll))
            nearest = page;
    return nearest;
}

ComponentSwipie::Limits ComponentSwipie::GetLimits()
{
    const auto before = float(scrollableSpaceMarginsTop);
    const auto after = float(scrollableSpaceMarginsBottom);
    const int first = FindCountedPage(0, 1);
    if (snapToPages && !clampAllRowsVisible && first >= 0)
        return {GetSnapPosition(FindCountedPage(int(pages.size()) - 1, -1)) - after, GetSnapPosition(first) + before};
    return {std::min(GetSpareLength(), 0.0f) - after, before};
}

float ComponentSwipie::GetSpareLength()
{
    return GetLength(*this) - GetLength(GetScrollableSpace()) - float(scrollableSpaceMarginsBottom);
}

// Touches. A button in a page keeps a finger's moves to itself, so the swipie looks where the finger is, and takes it
// over once it drags.

void ComponentSwipie::StartTracking()
{
    const Vector2 finger = UserInterfaceManager::GetInstance().GetPointerPosition();
    isTracking = true;
    touchStart = ScreenToLocal(finger)[axis];
    scrollAtTouch = GetScroll();
    speed = 0;
    state = State::Idle;
    targetPage = -1;
    tappedPage = -1;
    for (int page = FindCountedPage(0, 1); page >= 0; page = FindCountedPage(page + 1, 1))
        if (pages[size_t(page)]->IsPointInside(finger))
            tappedPage = page;
    Wake();
}

void ComponentSwipie::OnTouchDown(Vector2 point, bool& handled)
{
    ComponentGenericScrollingPane::OnTouchDown(point, handled);
    RequestFocus();
    handled = true;
    StartTracking();
}

void ComponentSwipie::OnTouchDownObscured(Vector2 point, bool& handled)
{
    ComponentGenericScrollingPane::OnTouchDownObscured(point, handled);
    if (IsFocusInSubtree())
        StartTracking();
}

void ComponentSwipie::FollowTouch()
{
    if (!isTracking)
        return;
    if (!IsFocusInSubtree())
        return StopTracking();
    const auto* other = GameCore::Cast<ComponentGenericScrollingPane>(UserInterfaceManager::GetInstance().GetFocus());
    if (IsLocked() || (other && other != this && other->IsDragging()))
        return;
    const float finger = ScreenToLocal(UserInterfaceManager::GetInstance().GetPointerPosition())[axis];
    if (state == State::Dragged || std::abs(finger - touchStart) < std::max(*startMovementThreshold, ShortestDrag))
        return;
    state = State::Dragged;
    touchStart = finger;
    scrollAtTouch = GetScroll();
    RequestFocus();
    dragStartedEvent(*this);
}

void ComponentSwipie::StopTracking()
{
    isTracking = false;
    if (state == State::Dragged)
    {
        state = State::Drifting;
        dragStoppedEvent(*this);
    }
    if (targetPage < 0 && (state == State::Idle || state == State::Drifting)) // what a button asked for comes first
        ChooseTarget();
    Wake();
}

void ComponentSwipie::OnTouchUp(Vector2 point, bool& handled)
{
    ComponentGenericScrollingPane::OnTouchUp(point, handled);
    handled = true;
    FollowTouch(); // it may have moved since the last update
    const bool isTap = isTracking && !IsDragging();
    ReleaseFocus();
    StopTracking();
    if (isTap && tappedPage >= 0)
        Tap(tappedPage);
}

void ComponentSwipie::OnTouchUpHeldOutside(Vector2 point, bool& handled)
{
    ComponentGenericScrollingPane::OnTouchUpHeldOutside(point, handled);
    handled = true;
    ReleaseFocus();
    StopTracking();
}

void ComponentSwipie::Tap(int page)
{
    if (page == currentPage)
        return highlightedPageTappedEvent(*this);
    if (scrollToTappedPage)
        targetPage = page;
    pageTappedEvent(*this, page);
}

// After a finger has left: the page at which the movement would end, or the next one after a short flick.
void ComponentSwipie::ChooseTarget()
{
    const float scroll = GetScroll();
    const int nearest = FindNearestPage(scroll);
    if (!snapToPages || nearest < 0)
        return;

    const auto [low, high] = GetLimits();
    if (scroll < low || scroll > high)
        speed = 0;
    float end = scroll;
    if (driftDelta >= 0 && driftDelta < 1)
        end += speed * driftDelta / (1 - driftDelta);

    int target = FindNearestPage(end);
    const float fromSnap = scroll - GetSnapPosition(nearest);
    const bool runsAway = speed != 0 && fromSnap * speed >= 0;
    if (allowSwipieFlick && target == nearest && runsAway && std::abs(speed) >= stopMovementThreshold)
    {
        const int step = speed > 0 ? -1 : 1;
        if (const int next = FindCountedPage(nearest + step, step); next >= 0)
            target = next;
    }
    targetPage = target;
}

// Movement

void ComponentSwipie::StartMove(int page)
{
    if (page < 0 || pages.empty())
        return;
    movePage = std::min(page, int(pages.size()) - 1);
    snapStart = GetScroll();
    snapElapsed = 0;
    snapDuration = TimeToApproach(snapStart, GetSnapPosition(movePage), snapToPagesDelta, 1);
    state = snapToPages ? State::Snapping : State::Moving;
    isJumpPending = false;
    targetPage = -1;
    targetPageChangedEvent(*this, std::exchange(formerTarget, movePage), movePage);
    Wake();
}

void ComponentSwipie::JumpToPage(int page)
{
    UpdatePages();
    if (pages.empty())
        return;
    PerformLayout();
    StartMove(std::max(page, 0));
    SetScroll(GetSnapPosition(movePage));
    state = State::Idle;
    UpdateCurrentPage();
}

void ComponentSwipie::Scroll(float seconds)
{
    const float scroll = GetScroll();
    const auto [low, high] = GetLimits();
    if (IsLocked())
    {
        speed = 0;
        state = State::Idle;
        return SetScroll(GetSpareLength() * necAlign);
    }

    const float target = Clamp(GetSnapPosition(movePage), low, high);
    if (state == State::Snapping)
    {
        snapElapsed += seconds;
        const bool isThere = snapDuration <= snapElapsed;
        const float part =
            isThere ? 1 : LerpModes::Apply(LerpModes::FromName(snapToPagesLerpMode), snapElapsed / snapDuration);
        const float next = isThere ? target : snapStart + (target - snapStart) * part;
        speed = isThere ? 0 : next - scroll;
        if (isThere)
            state = State::Idle;
        return SetScroll(next);
    }

    float step = 0;
    float pull = outOfBoundsMovementDriftDelta;
    if (state == State::Dragged)
    {
        const float finger = ScreenToLocal(UserInterfaceManager::GetInstance().GetPointerPosition())[axis];
        step = (finger - touchStart + scrollAtTouch - scroll) * draggedMovementDelta;
        pull = outOfBoundsMovementDraggedDelta;
    }
    else if (state == State::Drifting)
        step = speed * driftDelta;
    else if (state == State::Moving)
        step = (target - scroll) * scrollToDelta;

    const float wanted = scroll + step;
    const float correction = pull * (Clamp(wanted, low, high) - wanted);
    const float smallest = std::max(*stopMovementThreshold, 0.0001f);
    const bool isStill = std::abs(step) < smallest && std::abs(correction) < smallest;
    if (isStill && state != State::Dragged)
    {
        speed = 0;
        if (state == State::Moving)
            SetScroll(target);
        state = State::Idle;
        return;
    }
    speed = step;
    SetScroll(wanted + correction);
    Wake();
}

// The page under the notch is the current one; another one must get there well before it changes.
void ComponentSwipie::UpdateCurrentPage()
{
    const float notch = GetNotch() - GetScroll();
    const auto slack = float(std::max(*highlightedPagePadding, 0));
    if (shownPage >= 0 && shownPage < int(pages.size()))
    {
        const ComponentSwipiePage& page = *pages[size_t(shownPage)];
        const float start = GetPageStart(page);
        if (page.IsCountedPage() && notch > start - slack && notch < start + GetPageLength(page) + slack)
        {
            currentPage = shownPage;
            return;
        }
    }
    const int nearest = FindNearestPage(GetScroll());
    if (nearest != shownPage)
    {
        if (ComponentSwipiePage* former = GetPage(shownPage))
        {
            former->StopAnimation("pageHighlight_In", true);
            former->PlayAnimation("pageHighlight_Out");
        }
        if (ComponentSwipiePage* next = GetPage(nearest))
        {
            next->StopAnimation("pageHighlight_Out", true);
            next->PlayAnimation("pageHighlight_In");
        }
    }
    shownPage = nearest;
    currentPage = nearest;
}

void ComponentSwipie::Update(float seconds)
{
    ComponentGenericScrollingPane::Update(seconds); // lays out
    if (!IsLoaded())
        return;
    UpdateDots();
    if (pages.empty())
        return;

    FollowTouch();
    if (targetPage >= 0)
    {
        if (targetDelay <= 0.0001f)
            StartMove(targetPage);
        targetDelay -= seconds;
    }
    if (isJumpPending)
        JumpToPage(currentPage);
    Scroll(seconds);
    UpdateCurrentPage();
    LoadPages();
    DimPages(seconds);
    UpdateScrollbar(seconds);

    const bool isIdle = state == State::Idle;
    if (isIdle != std::exchange(wasIdle, isIdle))
        (isIdle ? scrollStoppedEvent : scrollStartedEvent)(*this);
    if (!isIdle || isTracking || targetPage >= 0)
        Wake();
}

// Changes

void ComponentSwipie::OnLoaded()
{
    ComponentGenericScrollingPane::OnLoaded();
    axis = orientation->EqualsNoCase(std::string_view("horizontal")) ? 0 : 1;
    shownPage = formerPage = currentPage;
    UpdatePages();
}

void ComponentSwipie::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentGenericScrollingPane::OnPropertyChanged(property);
    if (!IsLoaded())
        return;
    if (&property == &numPages)
        UpdatePages();
    else if (&property == &targetPage)
        targetDelay = targetPageDelay;
    else if (&property == &currentPage)
    {
        if (currentPage != shownPage)
            StartMove(currentPage);
        currentPageChangedEvent(*this);
        if (const int former = std::exchange(formerPage, *currentPage); former != formerPage)
            currentPageChangedEventEx(*this, former, formerPage);
    }
    else if (&property == &orientation)
    {
        axis = orientation->EqualsNoCase(std::string_view("horizontal")) ? 0 : 1;
        isJumpPending = true;
        InvalidateLayout();
    }
    else if (&property == &pageDimmingEnabled)
        for (const auto& page : pages)
            page->colour.RestoreLoadedValue();
    else if (&property == &pagesFillLaterally)
        InvalidateLayout();
}
}
