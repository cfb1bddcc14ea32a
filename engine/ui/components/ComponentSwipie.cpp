/*
 * Scrolls a row of pages and tracks which one is current. Update runs in a fixed order: finger,
 * delayed target, pending jump, Scroll, and then the current page and culling if something moved.
 * StartMove sets movePage, the page a move is heading for, and Scroll advances according to the
 * state. shownPage is the highlighted page and currentPage its public property. When they differ,
 * a change of currentPage is taken as a request to move.
 */
#include "engine/ui/components/ComponentSwipie.h"

#include "engine/core/LerpModes.h"
#include "engine/core/MathHelpers.h"
#include "engine/ui/animation/UICallback.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentSwipie, ComponentGenericPageArray> registration("ComponentSwipie",
                                                                                     {.isDrawn = TakesPart::No});

constexpr float SmallestStep = 0.0001f; // slower movement counts as stopped

ComponentSwipiePage::Culling ParseCulling(const AsciiString& mode)
{
    using Culling = ComponentSwipiePage::Culling;
    constexpr std::pair<std::string_view, Culling> Modes[] = {
        {"SetEnabled", Culling::Enabled}, {"SetUpdating", Culling::Updating}, {"SetVisible", Culling::Visible}};
    for (const auto& [name, culling] : Modes)
        if (mode.EqualsNoCase(name))
            return culling;
    // An unknown name turns into None rather than an error.
    return Culling::None;
}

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
    // Needed before the clamp, whose upper end would be -1 without pages.
    if (swipie->GetPageCount() == 0)
        return ScriptResult::Continue;
    // Counted from the current page, not from a pending target, so two quick calls don't add up.
    // With 5 pages, 4 forward from page 3 ends at page 4. The sum is made in 64 bits so that a
    // huge number can't overflow.
    const auto page = int(std::clamp<int64_t>(int64_t(swipie->currentPage) + by, 0, swipie->GetPageCount() - 1));
    if (isInstant.value_or(false))
        swipie->JumpToPage(page);
    else
        swipie->targetPage = page;
    // Setting targetPage only asks for the move: Update starts it after targetPageDelay.
    return ScriptResult::Continue;
}

const ScriptFunction scrollPages(
    "ScrollPages", ScrollPages,
    "@Function: ScrollPages(string targetComponent, int numPages, bool instant)@Description:  Scroll the target "
    "component, by the specified number of pages.\n  Use negative values to scroll backwards.\n\n@Param 1: "
    "targetComponent: The target Swipie.@Param 2: numPages       : The number of pages to scroll. Use negative value "
    "for backwards.@Param 3: instant        : (Optional, default=false) Scroll there instantly, or over time.");
}

// Positions along the axis. The scroll position is where the content starts, so it decreases towards later pages.

float ComponentSwipie::GetPageStart(const ComponentSwipiePage& page) const
{
    // The position is that of the page's origin, so the scaled origin offset is taken off to get
    // its edge.
    return page.position.GetLiveValue()[axis] - page.GetOriginOffset()[axis] * page.scale.GetLiveValue()[axis];
}

float ComponentSwipie::GetPageNotch(const ComponentSwipiePage& page) const
{
    return GetPageStart(page) + GetPageLength(page) * detentNotchContent;
}

float ComponentSwipie::GetSnapPosition(int page) const
{
    // The scroll position that puts the page's notch on the row's notch. With the row's notch at
    // 400 and a page of length 200 starting at 600, a detentNotchContent of 0.5 gives 400 - 700 =
    // -300. An index out of range uses the first or last page.
    return pages.empty() ? 0 : GetNotch() - GetPageNotch(At(std::clamp(page, 0, CountPages() - 1)));
}

int ComponentSwipie::FindCountedPage(int from, int step) const
{
    // Step is 1 or -1. A start outside the pages gives -1, which ends the loop in FindNearestPage.
    for (int page = from; page >= 0 && page < CountPages(); page += step)
        if (At(page).IsCountedPage())
            return page;
    return -1;
}

int ComponentSwipie::FindNearestPage(float scroll, std::optional<Limits> limits) const
{
    const auto measure = [&](int page)
    {
        const float stop = GetSnapPosition(page);
        // With limits, a page is measured at the place where scrolling to it would really end.
        return std::abs((limits ? Clamp(stop, limits->low, limits->high) : stop) - scroll);
    };
    int nearest = -1;
    for (int page = FindCountedPage(0, 1); page >= 0; page = FindCountedPage(page + 1, 1))
        if (nearest < 0 || measure(page) < measure(nearest))
            nearest = page;
    return nearest;
}

ComponentSwipie::Limits ComponentSwipie::GetLimits()
{
    const auto before = float(scrollableSpaceMarginsTop);
    const auto after = float(scrollableSpaceMarginsBottom);
    const int first = FindCountedPage(0, 1);
    if (snapToPages && !clampAllRowsVisible && first >= 0)
        return {GetSnapPosition(FindCountedPage(CountPages() - 1, -1)) - after, GetSnapPosition(first) + before};
    return {std::min(GetSpareLength(), 0.0f) - after, before};
}

float ComponentSwipie::GetSpareLength()
{
    // Negative if the content is longer than the row.
    return GetLength(*this) - GetLength(GetScrollableSpace()) - float(scrollableSpaceMarginsBottom);
}

// Movement

void ComponentSwipie::StartMove(int page)
{
    if (page < 0 || pages.empty())
        return;
    // A negative page was refused above, but one past the end means the last.
    movePage = std::min(page, CountPages() - 1);
    snapStart = GetScroll();
    snapElapsed = 0;
    snapDuration = TimeToApproach(snapStart, GetSnapPosition(movePage), snapToPagesDelta, 1);
    // Snapping runs for snapDuration along a curve. Moving approaches its target until the steps
    // become too small.
    state = snapToPages ? State::Snapping : State::Moving;
    isJumpPending = false;
    // Clears the request, or Update would start the same move again.
    targetPage = -1;
    targetPageChangedEvent(*this, std::exchange(formerTarget, movePage), movePage);
    Wake();
}

// Keeps the current page in place when pages change their sizes, until something scrolls.
void ComponentSwipie::RestAtPage()
{
    const auto [low, high] = GetLimits();
    SetScroll(Clamp(GetSnapPosition(movePage), low, high));
    speed = 0;
    state = State::Idle;
    // Read after SetScroll, so that this move isn't taken for a later one.
    movesAtRest = GetMoveCount();
}

void ComponentSwipie::LeafThrough()
{
    const int last = CountPages() - 1;
    if (last < 1)
        return;
    // Turns round at the ends: three pages give 0, 1, 2, 1, 0. In between, the direction is kept.
    isLeafingBack = currentPage >= last || (isLeafingBack && currentPage > 0);
    targetPage = currentPage + (isLeafingBack ? -1 : 1);
}

void ComponentSwipie::JumpToPage(int page)
{
    UpdatePages();
    if (pages.empty())
        return;
    PerformLayout();
    // StartMove sets movePage and sends the event, and RestAtPage then ends the move at once. Both
    // need the layout made above.
    StartMove(std::max(page, 0));
    RestAtPage();
    CullPages(); // loads the visible pages, which determines their size
    PerformLayout();
    UpdateCurrentPage();
}

// The distance that the content drifts in this time, while it gets slower
float ComponentSwipie::Drift(float sixtieths)
{
    const float rate = std::max(*driftDelta, 0.0f);
    const float remaining = std::pow(rate, sixtieths);
    // The sum of the steps that shrink by the rate each sixtieth of a second, so the distance
    // doesn't depend on the frame rate. Speed 10 and rate 0.5 over 2 sixtieths give 5 + 2.5 = 7.5
    // and leave speed 2.5. Rate 1 would divide by zero and is handled apart.
    const float distance = speed * (rate == 1 ? sixtieths : rate * (1 - remaining) / (1 - rate));
    speed *= remaining;
    return distance;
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

    // The speed is divided by the time below, so it can't be zero.
    if (seconds <= 0)
        return;
    const float sixtieths = seconds * 60;
    // Worked out again in each update, so a move still ends at its page if page sizes change on
    // the way.
    const float target = Clamp(GetSnapPosition(movePage), low, high);
    if (state == State::Snapping)
    {
        snapElapsed += seconds;
        if (snapDuration <= snapElapsed)
            return RestAtPage();
        const float part = LerpModes::Apply(LerpModes::FromName(snapToPagesLerpMode), snapElapsed / snapDuration);
        const float next = snapStart + (target - snapStart) * part;
        speed = (next - scroll) / sixtieths;
        return SetScroll(next);
    }

    float step = 0;
    float pull = outOfBoundsMovementDriftDelta;
    if (state == State::Drifting)
        step = Drift(sixtieths);
    else if (state == State::Dragged)
    {
        // The goal is the scroll position at the start of the drag plus the finger's way since
        // then.
        step = Approach(0.0f, fingerNow - fingerStart + scrollAtStart - scroll, draggedMovementDelta, seconds);
        pull = outOfBoundsMovementDraggedDelta;
    }
    else if (state == State::Moving)
        step = Approach(0.0f, target - scroll, scrollToDelta, seconds);
    // Drift has already updated the speed. For the others it is kept per sixtieth of a second, the
    // unit that Drift expects.
    if (state != State::Drifting)
        speed = step / sixtieths;

    const float wanted = scroll + step;
    // Zero inside the limits. With a low end of -500 and a wanted position of -520, the gap to
    // close is 20. This also brings back an idle row that a layout change has left outside.
    const float correction = Approach(0.0f, Clamp(wanted, low, high) - wanted, pull, seconds);
    const float slowest = stopMovementThreshold * sixtieths;
    const bool isStill = std::abs(step) < slowest && std::abs(correction) < slowest;
    // A finger that holds still must not end the drag.
    if (isStill && state != State::Dragged)
    {
        speed = 0;
        // The approach stops just short of the target, so the rest is added here.
        if (state == State::Moving)
            SetScroll(target);
        state = State::Idle;
        return;
    }
    SetScroll(wanted + correction);
    Wake();
}

// The page at the notch becomes the current one, and stays it until the notch is well outside the page. A row that
// rests anywhere may end before its last page reaches the notch. There, that page is the current one.
void ComponentSwipie::UpdateCurrentPage()
{
    // The row's notch in the coordinates of the pages.
    const float notch = GetNotch() - GetScroll();
    const auto slack = float(std::max(*highlightedPagePadding, 0));
    const bool isAtEnd = !snapToPages && GetSpareLength() < 0 && GetScroll() < GetLimits().low + 1;
    if (!isAtEnd && shownPage >= 0 && shownPage < CountPages())
    {
        const ComponentSwipiePage& page = At(shownPage);
        const float start = GetPageStart(page);
        // With a padding of 20, a page from 600 to 800 stays current while the notch is between
        // 580 and 820. This prevents flicker between neighbours.
        if (page.IsCountedPage() && notch > start - slack && notch < start + GetPageLength(page) + slack)
        {
            currentPage = shownPage;
            return;
        }
    }
    const int nearest = isAtEnd ? FindCountedPage(CountPages() - 1, -1) : FindNearestPage(GetScroll());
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
            UserInterfaceManager::GetInstance().BringToFront(*next); // above its neighbours
        }
    }
    // Set before currentPage, so that OnPropertyChanged finds them equal and doesn't start a move.
    // Both are -1 if no page counts.
    shownPage = nearest;
    currentPage = nearest;
}

void ComponentSwipie::Update(float seconds)
{
    ComponentGenericPageArray::Update(seconds); // updates the layout
    if (!IsLoaded())
        return;
    UpdateDots();
    if (pages.empty())
        return;

    FollowFinger();
    if (targetPage >= 0)
    {
        // The delay starts when targetPage is set and runs down here. A started move also cancels
        // a pending jump.
        if (targetDelay <= SmallestStep)
            StartMove(targetPage);
        targetDelay -= seconds;
    }
    if (isJumpPending)
        JumpToPage(currentPage);
    Scroll(seconds);
    if (const uint32_t moves = GetMoveCount(); isSightChanged || moves != seenMoves)
    {
        // Both are reset before the calls, so a change made during them is handled in the next
        // update.
        seenMoves = moves;
        isSightChanged = false;
        UpdateCurrentPage();
        CullPages();
    }
    LoadPages();
    DimPages(seconds);
    UpdateScrollbar(seconds);

    const bool isIdle = state == State::Idle;
    // Only a change between idle and moving sends an event.
    if (isIdle != std::exchange(wasIdle, isIdle))
        (isIdle ? scrollStoppedEvent : scrollStartedEvent)(*this);
    // A waiting target needs further updates too, or its delay would never run out.
    if (!isIdle || finger || targetPage >= 0)
        Wake();
}

// Changes

ComponentSwipie::ComponentSwipie()
{
    receivesObscuredTouches = true;
    resetEvent.Add([this](Component&) { DimPages({}); });
}

void ComponentSwipie::OnLoaded()
{
    // Set first, so that the loaded page isn't reported as a change.
    formerPage = currentPage;
    ComponentGenericPageArray::OnLoaded();
    if (sortPagesOnInit)
        SortPages();
}

void ComponentSwipie::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentGenericPageArray::OnPropertyChanged(property);
    // Scroll compares with "less than", so with a threshold of 0 even a row at rest would never
    // count as still.
    if (&property == &stopMovementThreshold && stopMovementThreshold < SmallestStep)
        stopMovementThreshold = SmallestStep;
    else if (&property == &autoCullingMode)
        culling = ParseCulling(autoCullingMode);
    if (!IsLoaded())
        return;

    if (&property == &targetPage)
        targetDelay = targetPageDelay;
    else if (&property == &currentPage)
    {
        // They are equal if UpdateCurrentPage made the change. Otherwise someone asks for this
        // page.
        if (currentPage != shownPage)
            StartMove(currentPage);
        currentPageChangedEvent(*this);
        if (const int former = std::exchange(formerPage, *currentPage); former != formerPage)
            currentPageChangedEventEx(*this, former, formerPage);
    }
    else if (&property == &orientation)
        isJumpPending = true;
    else if (&property == &pageDimmingEnabled)
        for (const auto& page : pages)
            page->colour.RestoreLoadedValue();
    else if (&property == &pagesFillLaterally || &property == &autoCullingMode || &property == &autoCullingEnabled ||
             &property == &multiTemplate)
        InvalidateLayout();
}

void ComponentSwipie::OnOutlineChanged()
{
    ComponentGenericPageArray::OnOutlineChanged();
    // Has the current page and the culling checked again even if nothing scrolled.
    isSightChanged = true;
    Wake();
}

Json::Value ComponentSwipie::ToJson() const
{
    constexpr const char* StateNames[] = {"Idle", "Dragged", "Drifting", "SnapToPage", "MoveToScrollPos"};

    Json::Value json = ComponentGenericPageArray::ToJson();
    // The names are picked by the state's number, so their order must match the State enum.
    json["swipieState"] = StateNames[int(state)];
    json["scrolledPos"] = const_cast<ComponentSwipie*>(this)->GetScroll();
    json["scrollDiff"] = speed;
    json["snPDesScroll"] = GetSnapPosition(movePage);
    return json;
}
}
