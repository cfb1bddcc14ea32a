/*
 * Keeps one component focused, moves that focus with directions and taps it on select. While
 * active, an update rebuilds the list of focusable components and animates them, then serves a
 * pending request or decides whether the focus may stay, and at last reads the input and steers.
 * While inactive it takes the focus away and lets what has grown shrink back. Focus, request and
 * awaited page are weak pointers that can turn null between frames, so they are checked again
 * before use. Scales are overridden for a single frame and have to be set anew each time.
 */
#include "engine/ui/input/DpadFocusManager.h"

#include "engine/ui/components/ComponentExpandingItem.h"
#include "engine/ui/components/ComponentGenericPageArray.h"
#include "engine/ui/components/ComponentScreen.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/InputManager.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr float FocusScale = 1.1f;
constexpr float FocusSeconds = 0.1f;
constexpr float EnoughSeen = 0.5f;
constexpr float CutOffPatience = 0.4f; // lists need a moment to scroll it into view
constexpr int FramesToAppear = 3;      // what takes a button's place is only known after it was drawn
constexpr float SurpriseSeconds = 0.4f;

const InputManager& Input() { return InputManager::GetInstance(); }

template <typename T>
T* FindAround(Component* component) // the component itself, or its nearest ancestor of this type
{
    // Ends at null too, so a null start or a missing ancestor gives null.
    while (component && !component->IsKindOf<T>())
        component = component->GetUIParent();
    return static_cast<T*>(component);
}

void BringIntoView(ComponentVisual& component)
{
    // The search goes on from the page's parent, since from the page itself it would find the same
    // page forever.
    for (auto* page = FindAround<ComponentGenericPage>(&component); page;
         page = FindAround<ComponentGenericPage>(page->GetUIParent())) // lists can be nested
        if (ComponentGenericPageArray* array = page->GetPageArray())
            array->ScrollToPageComponent(*page);
    auto* item = FindAround<ComponentExpandingItem>(&component);
    if (item && item->autoExpandOnDpadFocus)
        item->isExpandedDesired = true;
}
}

// A component that can get the focus now.
struct DpadFocusManager::Focusable
{
    explicit Focusable(ComponentVisual& component) : component(&component), rectangle(component.GetScreenRect()) {}

    Pointer component;
    Rectangle rectangle; // on the screen, at its size without focus
    float growth = 1;    // current scale
    float seenPart = 1;  // visible fraction
    float sinceChange = 0;
    bool isFocused = false;
    bool wasFocused = false; // before the last change

    float GetProgress() const // progress of growing or shrinking
    {
        // With FocusSeconds at 0.1, part is 0.25 after 0.025 seconds: a focused component is then
        // at 0.25, and one that has lost the focus at 0.75. One that never had it stays at 0.
        const float part = std::min(sinceChange / FocusSeconds, 1.0f);
        return isFocused ? part : wasFocused ? 1 - part : 0;
    }
    void SetFocused(bool value)
    {
        if (value == isFocused)
            return;
        // The new state is stored before the component is told, so its handler already sees it.
        // The time starts again at 0 for the opposite animation.
        wasFocused = std::exchange(isFocused, value);
        sinceChange = 0;
        ComponentVisual* shown = component.Get();
        if (!shown)
            return;
        value ? shown->OnDpadFocusGained() : shown->OnDpadFocusLost();
        if (value)
            BringIntoView(*shown);
    }
};

DpadFocusManager::DpadFocusManager() = default;

DpadFocusManager::~DpadFocusManager() = default;

ComponentVisual* DpadFocusManager::GetFocusedComponent() const { return focus.Get(); }

bool DpadFocusManager::IsFocusedWithin(const Component& component) const
{
    const Component* focused = focus.Get();
    return focused && focused != &component && focused->IsDescendantOf(&component);
}

ComponentVisual* DpadFocusManager::GetChosen() const { return focus.Get() ? focus.Get() : touched.Get(); }

float DpadFocusManager::GetFocusAnimationProgress(const ComponentVisual& component) const
{
    const Focusable* focusable = Find(&component);
    return focusable ? focusable->GetProgress() : 0;
}

void DpadFocusManager::Request(ComponentVisual& component, bool isTapped)
{
    // There is room for one request: a later one replaces an earlier one that hasn't been served,
    // whether focus or tap.
    requested = &component;
    isRequestedTap = isTapped;
}

void DpadFocusManager::OnTouched(ComponentVisual* button)
{
    if (focus.Get() && button) // a focus that can be seen follows; otherwise it would seem to mark what was chosen
        Request(*button, false);
    touched = button;
    // Without an active controller, the next update now rests and takes the focus away, until one
    // of the keys is pressed again.
    isSteeredByKeys = false;
}

DpadFocusManager::Focusable* DpadFocusManager::Find(const ComponentVisual* component) const
{
    // Entries are held by unique_ptr, so the result stays good while the list is rearranged, but
    // not once Refresh or Rest has dropped the entry.
    for (const auto& focusable : focusables)
        if (component && focusable->component.Get() == component)
            return focusable.get();
    return nullptr;
}

void DpadFocusManager::SetFocus(ComponentVisual* component)
{
    // A call counts as a deliberate choice even if the focus stays the same. KeepOrReplaceFocus
    // sets the flag again afterwards when the choice was its own.
    isDefault = false;
    Focusable* chosen = Find(component);
    ComponentVisual* former = focus.Get();
    // A component that isn't in the list counts as null, which takes the focus from the former
    // one.
    ComponentVisual* now = chosen ? component : nullptr;
    if (now == former)
        return;
    focus = now;
    // Null is not remembered, so lastFocus still knows the component after the focus was taken
    // away.
    if (now)
        lastFocus = now;
    if (Focusable* left = Find(former))
        left->SetFocused(false);
    else if (former) // it is no longer visible, or paused by a dialog
    {
        // No entry is left that could shrink it, so it goes back to its plain scale at once and is
        // told directly.
        former->scale.SetFrameOverride(former->scale.GetLiveValue());
        former->OnDpadFocusLost();
    }
    if (chosen)
        chosen->SetFocused(true);
    // Comes last, so that listeners find the focus and both components already changed.
    focusChanged(former, now);
}

// Frames

bool DpadFocusManager::IsActive()
{
    constexpr int Keys[] = {InputCode::Up,    InputCode::Down,  InputCode::Left,
                            InputCode::Right, InputCode::Space, InputCode::Return};
    const bool isPressed =
        std::any_of(std::begin(Keys), std::end(Keys), [](int key) { return Input().IsPressed(key); });
    // Needs the old value of isSteeredByKeys, which is why that is updated only afterwards. It is
    // true just in the frame in which a key takes over, not while the keys already steer.
    isWoken = isPressed && !isSteeredByKeys && !Input().IsControllerActive();
    isSteeredByKeys |= isPressed;
    return isEnabled && (isSteeredByKeys || Input().IsControllerActive());
}

void DpadFocusManager::Update(float seconds)
{
    if (!IsActive())
        return Rest(seconds);
    Refresh();
    // The exchange stands first in the condition because it has to store this frame's state in any
    // case. The branch is taken in the frame in which an empty list becomes filled.
    if (std::exchange(hadNothing, focusables.empty()) && !focusables.empty())
        reader.IgnoreSelectFor(SurpriseSeconds); // the player is still pressing it to fly
    // Has to precede requests and steering: it works out the rectangles without focus scale, by
    // which Tap, FindIn and Search go.
    for (const auto& focusable : focusables)
        Animate(*focusable, seconds);

    // Points to the list entry and not to the request, so it can still be used after requested is
    // cleared.
    const Focusable* wanted = Find(requested.Get());
    if (wanted || isRequestedTap || (requested.Get() && !requested.Get()->allowDpadFocus))
        requested = {}; // otherwise, it waits until the component takes input
    // A tap ends the update here: the focus stays where it is, and the pad isn't read in this
    // frame.
    if (wanted && isRequestedTap)
        return Tap(wanted->rectangle);
    const ComponentVisual* former = focus.Get();
    if (wanted)
        SetFocus(wanted->component.Get());
    else
        KeepOrReplaceFocus(seconds);
    if (focus.Get() != former && !isWoken)
        reader.IgnoreSelectFor(SurpriseSeconds); // a press that comes now was meant for the former button

    const DpadInput input = reader.Read(seconds, isWoken);
    // With a focus, input steers it. Without one, a direction only picks a starting point, and may
    // then pick components that have dpadFocusNeedsDirection.
    if (const Focusable* current = Find(focus.Get()))
        Steer(*current, input);
    else if (input.IsDirected())
        SetFocus(ChooseDefault(true));
}

void DpadFocusManager::Rest(float seconds)
{
    // Has to come before the clean-up: the component that loses the focus starts at a progress of
    // 1 and so stays in the list until it has shrunk. Entries whose component is gone must be
    // erased before Animate, which uses the component unchecked.
    SetFocus(nullptr);
    std::erase_if(focusables,
                  [](const auto& focusable) { return !focusable->component.Get() || focusable->GetProgress() == 0; });
    for (const auto& shrinking : focusables)
        Animate(*shrinking, seconds);
    // After a time of being disabled, the first frame with something to focus ignores select for a
    // moment. A mere lack of keys and controller doesn't count as having had nothing.
    hadNothing = !isEnabled;
    if (isRequestedTap)
        requested = {}; // drops the tap; a request for the focus can wait
}

void DpadFocusManager::KeepOrReplaceFocus(float seconds)
{
    const ComponentVisual* focused = focus.Get();
    const Focusable* held = Find(focused);
    missingFrames = held ? 0 : missingFrames + 1;
    cutOffTime = held && held->seenPart < EnoughSeen ? cutOffTime + seconds : 0;
    const bool isCutOff = cutOffTime > CutOffPatience; // its list has scrolled on without it
    // Gives the focus back after a time without one, for example after Rest. Whether it was a
    // default is restored too, since SetFocus has just cleared that.
    if (!held && Find(lastFocus.Get()) && !lastFocus.Get()->dpadFocusNeedsDirection)
    {
        SetFocus(lastFocus.Get());
        isDefault = isLastDefault;
        return;
    }
    // A focus that the player or a request has chosen stays while it can be seen. A default one
    // goes on, to be compared with what else is there.
    if (held && !isCutOff && !isDefault)
        return;
    if (const auto* page = held ? nullptr : FindAround<ComponentGenericPage>(focus.Get()))
    {
        if (ComponentVisual* successor = FindIn(*page, focused->GetScreenRect()))
            return SetFocus(successor); // a card has exchanged its button
        // The count is 1 in the first frame without the component, so the first two frames wait,
        // and the third goes on to the default.
        if (missingFrames < FramesToAppear && page->CanReceiveInput())
            return;
    }

    ComponentVisual* best = ChooseDefault(false);
    // A default focus of priority 1 gives way to priority 2, but not to another 1, so it doesn't
    // hop between equals. One that is cut off gives way to any.
    if (held && !isCutOff && (!best || best->dpadFocusPriority <= focused->dpadFocusPriority))
        return;
    // Worked out before SetFocus, which clears isDefault. What replaces a chosen focus that was
    // cut off counts as chosen as well.
    const bool isStillDefault = !held || isDefault;
    SetFocus(best);
    isDefault = isStillDefault;
    if (best)
        isLastDefault = isDefault;
    cutOffTime = 0;
}

void DpadFocusManager::Steer(const Focusable& current, DpadInput input)
{
    ComponentVisual& component = *current.component.Get();
    component.OnDpadQuery(input);
    // Any press, even one that leads nowhere, turns a default into a choice. The remembered flag
    // follows, so that the choice is still known when the focus comes back.
    isDefault &= !input.select && !input.IsDirected();
    isLastDefault &= isDefault;
    if (input.select)
        return Tap(current.rectangle);
    // A page that StayInList has scrolled to gets the focus once something in it is focusable,
    // ahead of any direction pressed in this frame. Until then, a new direction gives up the wait.
    if (const ComponentGenericPage* page = awaitedPage.Get())
        if (ComponentVisual* arrived = FindIn(*page, current.rectangle))
        {
            awaitedPage = {};
            return SetFocus(arrived);
        }
    if (!input.IsDirected())
        return;
    awaitedPage = {};
    ComponentVisual* next = FindNamedTarget(component, input);
    // A target named by the component wins over geometry. Otherwise the nearest hit is only a
    // proposal, which StayInList may replace.
    if (!next)
        next = StayInList(current, input, Search(current.rectangle, input));
    if (!next)
        return;
    requested = {}; // the player has chosen
    SetFocus(next);
}

void DpadFocusManager::Animate(Focusable& focusable, float seconds) const
{
    ComponentVisual& component = *focusable.component.Get();
    // It has grown around its origin, so it shrinks towards that.
    const Vector2 origin = component.LocalToScreen({});
    // With a growth of 1.1, a corner 110 to the right of the origin goes back to 100. The growth
    // used is that of the last frame, so it may only be updated after the rectangle is done.
    const auto shrink = [&](Vector2 corner) { return origin + (corner - origin) / focusable.growth; };
    const Rectangle shown = component.GetScreenRect();
    const Vector2 topLeft = shrink({shown.left, shown.top});
    const Vector2 bottomRight = shrink({shown.right, shown.bottom});
    focusable.rectangle = {topLeft.x, topLeft.y, bottomRight.x, bottomRight.y};

    focusable.sinceChange += seconds;
    // Halfway through the animation this gives 1 + 0.1 * 0.5 = 1.05.
    focusable.growth = component.dpadOnFocusScaleEnabled ? 1 + (FocusScale - 1) * focusable.GetProgress() : 1.0f;
    if (focusable.growth != 1)
        component.scale.SetFrameOverride(component.scale.GetLiveValue() * focusable.growth);
}

// Components that can be focused

void DpadFocusManager::Refresh()
{
    std::vector<std::unique_ptr<Focusable>> former;
    // The old entries are kept at hand so that components still present can take theirs back,
    // along with the state of their animation.
    former.swap(focusables);
    const UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    bool hasDialog = false;
    // With the active screens A, dialog 1, B and dialog 2 in this order, only what is in dialog 2
    // remains: each dialog empties the list, and B is skipped because a dialog came before it.
    for (Component* screen = interface.GetRoot()->GetFirstChild(); screen; screen = screen->GetNextSibling())
    {
        if (!interface.IsScreenActive(*screen))
            continue;
        const bool isDialog = screen->IsKindOf<ComponentScreenDialog>();
        if (isDialog) // the topmost one takes all input
            focusables.clear();
        hasDialog |= isDialog;
        if (isDialog || !hasDialog)
            AddFocusables(*screen, former);
    }
}

void DpadFocusManager::AddFocusables(Component& component, std::vector<std::unique_ptr<Focusable>>& former)
{
    if (!component.CanReceiveInput() || !component.IsUpdating())
        return;
    auto* visual = GameCore::Cast<ComponentVisual>(&component);
    const Component* only = UserInterfaceManager::GetInstance().GetInputRestriction();
    // While input is restricted to one component, others need ignoreSingleInput. Those left out
    // are still searched for children, as the permitted one may be below them.
    if (const float seenPart =
            visual && visual->allowDpadFocus && (!only || only == visual || visual->ignoreSingleInput)
                ? GetSeenPart(*visual)
                : 0;
        seenPart > 0)
    {
        // Entries that were taken back leave a null behind in former, hence the test of focusable
        // itself.
        const auto known =
            std::find_if(former.begin(), former.end(),
                         [visual](const auto& focusable) { return focusable && focusable->component.Get() == visual; });
        focusables.push_back(known != former.end() ? std::move(*known) : std::make_unique<Focusable>(*visual));
        focusables.back()->seenPart = seenPart;
    }
    for (Component* child = component.GetFirstChild(); child; child = child->GetNextSibling())
        AddFocusables(*child, former);
}

float DpadFocusManager::GetSeenPart(const ComponentVisual& component) const
{
    const UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    const Rectangle whole = component.GetScreenRect();
    Rectangle seen = whole.Intersection(interface.GetScreenRegion().GetBounds());
    bool isPassed = false;
    if (seen.IsEmpty() || !interface.GetRoot()->ClipToUnoccluded(seen, component, isPassed))
        return 0;
    seen =
        seen.Intersection(component.GetUIParent()->GetClipRegion().GetBounds()); // its list may have scrolled past it
    const float area = seen.IsEmpty() ? 0 : seen.Width() * seen.Height();
    // A button of 100 by 50 of which 50 by 50 shows gives 0.5. One scrolled wholly out of its list
    // gets 0.001 instead of 0, which keeps it in the list of focusables.
    return std::max(area / (whole.Width() * whole.Height()), 0.001f);
}

ComponentVisual* DpadFocusManager::ChooseDefault(bool isDirected) const
{
    ComponentVisual* best = nullptr;
    std::pair<bool, float> bestRank; // whether it is seen well, and its priority
    for (const auto& focusable : focusables)
    {
        ComponentVisual* component = focusable->component.Get();
        // Pairs compare their first part first: a well visible component of priority 1 beats a
        // mostly hidden one of priority 5. Among equals, the first in tree order stays.
        const std::pair<bool, float> rank{focusable->seenPart >= EnoughSeen, component->dpadFocusPriority};
        if ((isDirected || !component->dpadFocusNeedsDirection) && (!best || rank > bestRank))
        {
            best = component;
            bestRank = rank;
        }
    }
    return best;
}

void DpadFocusManager::Tap(const Rectangle& rectangle)
{
    const Vector2 centre = rectangle.Position() + rectangle.Size() / 2;
    const Vector2 screen = UserInterfaceManager::GetInstance().GetScreenSize();
    // Touches are given as fractions of the screen: on 1920 by 1080, a centre at (960, 270)
    // becomes (0.5, 0.25).
    InputManager::GetInstance().SpoofTouch({centre.x / screen.x, centre.y / screen.y});
}

// Where a direction leads

ComponentVisual* DpadFocusManager::FindNamedTarget(ComponentVisual& from, const DpadInput& input) const
{
    struct Row
    {
        bool isAsked;
        const AsciiString& path;
    };
    ComponentVisual* target = nullptr;
    // A later row overwrites an earlier one, so with left and up held together the target for up
    // wins, if both can be focused.
    for (const Row& row : {Row{input.left, from.dpadTargetLeft},
                           {input.right, from.dpadTargetRight},
                           {input.up, from.dpadTargetUp},
                           {input.down, from.dpadTargetDown}})
        if (row.isAsked && !row.path.IsEmpty())
        {
            Component* found = UserInterfaceManager::GetInstance().ResolvePath(from, row.path);
            if (auto* visual = GameCore::Cast<ComponentVisual>(found); Find(visual))
                target = visual;
        }
    return target;
}

// A list's next page comes before what lies around the list. One that is out of sight is scrolled to, and gets the
// focus when it appears.
ComponentVisual* DpadFocusManager::StayInList(const Focusable& from, const DpadInput& input, ComponentVisual* found)
{
    const bool isSideways = input.left || input.right;
    const int step = (isSideways ? input.left : input.up) ? -1 : 1;
    // Goes from the innermost list outwards and passes over lists that run across the pressed
    // direction. In a horizontal list, left on page 3 asks for page 2.
    for (auto* page = FindAround<ComponentGenericPage>(from.component.Get()); page;
         page = FindAround<ComponentGenericPage>(page->GetUIParent()))
    {
        ComponentGenericPageArray* list = page->GetPageArray();
        if (!list || list->IsHorizontal() != isSideways)
            continue;
        if (found && found->IsDescendantOf(list))
            return found;
        ComponentGenericPage* next = list->GetPage(page->dataSourceIndex + step);
        if (!next || !next->enabled)
            continue;
        if (ComponentVisual* neighbour = FindIn(*next, from.rectangle))
            return neighbour;
        if (next->IsEnabled() && next->GetScreenRect().Intersects(list->GetScreenRect()))
            continue; // there is nothing in it to focus
        // Null makes Steer leave the focus where it is, while awaitedPage lets a later frame
        // complete the move.
        if (list->ScrollToPageComponent(*next))
        {
            awaitedPage = next;
            return nullptr;
        }
    }
    return found;
}

// The one nearest to a place
ComponentVisual* DpadFocusManager::FindIn(const ComponentGenericPage& page, const Rectangle& place) const
{
    ComponentVisual* nearest = nullptr;
    float nearestDistance = 0;
    for (const auto& focusable : focusables)
    {
        ComponentVisual* component = focusable->component.Get(); // null if a listener has just removed it
        // The page itself may be the answer too. A negative priority keeps a component from being
        // found here and in Search.
        if (!component || component->dpadFocusPriority < 0 || !(component == &page || component->IsDescendantOf(&page)))
            continue;
        const float distance = (focusable->rectangle.Centre() - place.Centre()).Length();
        if (!nearest || distance < nearestDistance)
        {
            nearest = component;
            nearestDistance = distance;
        }
    }
    return nearest;
}

// Searches first straight in that direction, as wide as the component, then everywhere on that side.
ComponentVisual* DpadFocusManager::Search(const Rectangle& from, const DpadInput& input) const
{
    constexpr float Gap = 5;
    const Vector2 screen = UserInterfaceManager::GetInstance().GetScreenSize();
    // Longer than the screen in either direction, so the beams reach past its edges.
    const float far = screen.x + screen.y;
    const Vector2 centre = from.Centre();
    struct Way
    {
        bool isAsked;
        Rectangle beam; // straight ahead
        Rectangle side;
    };
    // For a component from (100, 100) to (200, 150), right gives a beam from x = 150 on between y
    // = 100 and 150, and a side from x = 205 on. If several directions are held, the first row
    // that is asked for decides.
    const Way ways[] = {
        {input.left, {-far, from.top, centre.x, from.bottom}, {0, 0, from.left - Gap, screen.y}},
        {input.right, {centre.x, from.top, far, from.bottom}, {from.right + Gap, 0, screen.x, screen.y}},
        {input.up, {from.left, -far, from.right, centre.y}, {0, 0, screen.x, from.top - Gap}},
        {input.down, {from.left, centre.y, from.right, far}, {0, from.bottom + Gap, screen.x, screen.y}},
    };
    const Way* way = std::find_if(std::begin(ways), std::end(ways), [](const Way& each) { return each.isAsked; });
    if (way == std::end(ways))
        return nullptr;

    ComponentVisual* nearest = nullptr;
    // False sorts before true, so something straight ahead at distance 900 beats something beside
    // the beam at 50.
    std::pair<bool, float> least; // whether it is beside the beam, and its distance
    for (const auto& focusable : focusables)
    {
        ComponentVisual* component = focusable->component.Get();
        const Rectangle& rectangle = focusable->rectangle;
        if (!component || component == focus.Get() || component->dpadFocusPriority < 0)
            continue;
        if (rectangle.Intersection(from) == from)
            continue; // it is under the focused component, so it isn't in any direction
        // A list may only show an edge of it, which lies elsewhere.
        const Rectangle seen = rectangle.Intersection(component->GetUIParent()->GetClipRegion().GetBounds());
        const bool isAhead = !seen.IsEmpty() && seen.Intersects(way->beam);
        // It must stay clear of all four beams: what lies straight above isn't reached by pressing
        // right, even if it extends to that side.
        const bool isBeside = !component->directNavigationOnly && rectangle.Intersects(way->side) &&
                              std::none_of(std::begin(ways), std::end(ways),
                                           [&](const Way& each) { return rectangle.Intersects(each.beam); });
        const std::pair distance{!isAhead, (rectangle.Centre() - centre).Length()};
        if ((isAhead || isBeside) && (!nearest || distance < least))
        {
            nearest = component;
            least = distance;
        }
    }
    return nearest;
}
}
