/*
 * Routes key, text and touch events through the component tree and passes what the interface
 * doesn't take to the game's delegates. HandleInputEvent tries RouteEvent first, which keeps the
 * touch records up to date and picks the key, press, move or release path. These paths share the
 * pointer, the focus, each touch's owner and the list of targets under a point. Components steer
 * later events by taking the focus or by claiming a touch, and a release ends the claim.
 * FinishInputFrame has to run after a frame's events and after RecordTouches, because it makes the
 * current positions the previous ones.
 */
#include "engine/core/Timing.h"
#include "engine/entity/ComponentDeletion.h"
#include "engine/ui/components/ComponentButton.h"
#include "engine/ui/components/ComponentGenericScrollingPane.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/TouchHeatMaps.h"

#include <algorithm>

namespace Tavrel
{
// The first finger is the pointer, which presses and moves ordinary components. Other fingers only reach components
// with multi-touch. Input goes first to the component with the focus, then to the one that has claimed the touch, then
// to the components at that position, from top to bottom until one blocks it.

// Later movement belongs to the next frame.
void UserInterfaceManager::RecordTouches(float seconds)
{
    TouchHeatMap* map = heatMaps ? heatMaps->GetCurrent() : nullptr;
    if (!map)
        return;
    // Strokes are stored as fractions of the screen, so x = 960 on a screen 1920 wide becomes 0.5.
    const auto toPart = [this](Vector2 point) { return Vector2{point.x / screenSize.x, point.y / screenSize.y}; };
    for (const auto& touch : touches)
        if (touch->isDown)
            map->AddStroke(toPart(touch->previousPosition), toPart(touch->position), seconds);
}

// Closes the frame for every touch that is still down. Without this, the next frame's strokes
// would start at the old positions and cover the same movement twice.
void UserInterfaceManager::FinishInputFrame()
{
    pointer.previousPosition = pointer.position;
    bool isAnyDown = false;
    for (const auto& touch : touches)
        if (touch->isDown)
        {
            touch->previousPosition = touch->position;
            isAnyDown = true;
        }
    // RouteEvent clears the pointer's id on a release. This catches a pointer that is still set
    // although no touch is down, which would otherwise keep the next press from becoming the
    // pointer. A locked focus stays.
    if (pointer.id && !isAnyDown)
    {
        pointer.id = 0;
        if (const Component* focused = GetFocus(); focused && !isFocusLocked)
            ClearFocus(focused);
    }
}

bool UserInterfaceManager::HandleInputEvent(const UIInputEvent& event)
{
    if (!root)
        return false;
    // Handlers may ask for screens to be removed while raw component pointers are still in use
    // further up the call. As long as deletion is deferred, RemoveScreenByName only queues them.
    const ComponentDeletion::Deferral deferral;
    return RouteEvent(event) || PassToGame(event);
}

// Returns true if the event must not reach the game. That can be the case even if no component
// handled it, for instance when one has the focus or blocks input.
bool UserInterfaceManager::RouteEvent(const UIInputEvent& event)
{
    using Kind = UIInputEvent::Kind;
    if (event.kind == Kind::KeyDown)
        return RouteKey(event.key);
    // Nothing is delivered here. A component with the focus merely keeps key releases and text
    // from the game.
    if (event.kind == Kind::KeyUp || event.kind == Kind::Text)
        return GetFocus() != nullptr;

    // The reference stays valid even if handling this event adds more touches, because the list
    // holds pointers to separately allocated records.
    UITouchInfo& touch = GetOrAllocTouch(event.touchId);
    touch.position = event.position;
    // An id of 0 means there is no pointer, and only a new press can become one. If fingers 1 and
    // 2 are down and 1 lifts, finger 2 doesn't take over; the next finger pressed does.
    const bool isPointer = pointer.id == 0 ? event.kind == Kind::TouchDown : pointer.id == touch.id;
    bool isTaken = false;
    if (event.kind == Kind::TouchDown)
    {
        // Both start at the press position, so a new touch doesn't begin with a stroke from
        // wherever its record was last used.
        touch.previousPosition = touch.pressPosition = event.position;
        touch.pressMilliseconds = Timing::GetElapsedMilliseconds();
        touch.isDown = true;
        // This is a copy, not a reference, so later events have to update the pointer's position
        // separately. It has to be set before RoutePress, which compares ids to recognise the
        // pointer.
        if (isPointer)
            pointer = touch;
        isTaken = RoutePress(touch);
    }
    else if (event.kind == Kind::TouchMoved)
    {
        if (isPointer)
            pointer.position = event.position;
        isTaken = RouteMove(touch);
    }
    else
    {
        touch.isDown = false;
        if (isPointer)
            pointer.position = event.position;
        isTaken = RouteRelease(touch);
        // Cleared only after RouteRelease, which still needs the id to tell the pointer from other
        // fingers. The owner below is kept until then for the same reason.
        if (isPointer)
            pointer.id = 0;
        touch.owner = nullptr;
    }
    // The focus is checked after routing, so a press that has just given a component the focus
    // counts as taken, while a release that cleared it doesn't count for that reason.
    return isTaken || GetFocus();
}

// Fills the shared target list, lowest component first. An open dialog replaces the root as the
// starting point, so nothing outside it is found.
void UserInterfaceManager::CollectTargets(Vector2 point)
{
    targets.clear();
    if (Component* above = dialog.Get())
        above->CollectTouchTargets(point, targets);
    else
        root->CollectTouchTargets(point, targets);
}

// A component with the focus that wants the key gets it alone, and the key then counts as taken
// whatever the component reports. Otherwise the key goes through the tree from top to bottom.
bool UserInterfaceManager::RouteKey(int key)
{
    bool isHandled = false;
    if (Component* focused = GetFocus(); focused && focused->HandlesKey(key) && focused->CanReceiveInput())
    {
        focused->OnKeyEvent(key, isHandled);
        return true;
    }
    targets.clear();
    (dialog ? *dialog.Get() : *root).CollectKeyTargets(key, targets);
    // A handler can cause another collection, which would overwrite the shared list during the
    // loop, so the loop runs over a copy.
    const std::vector<Component*> asked = targets;
    for (auto target = asked.rbegin(); target != asked.rend(); ++target)
        if (!isHandled || (*target)->receivesHandledKeys)
        {
            // Each component starts with a fresh flag, so one that also receives handled keys
            // can't undo an earlier answer.
            bool handled = false;
            (*target)->OnKeyEvent(key, handled);
            isHandled |= handled;
        }
    return isHandled;
}

// Asks the focused component first, then those under the touch. The first to handle the press
// hides it from those below, except for components that accept obscured touches.
bool UserInterfaceManager::RoutePress(UITouchInfo& touch)
{
    const bool isPointer = touch.id == pointer.id;
    bool isHandled = false;
    Component* focused = GetFocus();
    if (focused && focused->CanReceiveInput())
    {
        // A multi-touch component with the focus gets presses anywhere on the screen. An ordinary
        // one only hears here about the pointer landing outside it, and loses the focus unless it
        // handles that. A press inside it reaches it through the loop below.
        if (focused->IsMultiTouchEnabled())
            focused->OnMultiTouchDown(touch, isHandled);
        else if (isPointer && !focused->IsPointInside(touch.position))
        {
            focused->OnTouchDownOutside(focused->ScreenToLocal(touch.position), isHandled);
            if (!isHandled)
                ClearFocus(focused);
        }
    }

    CollectTargets(touch.position);
    const std::vector<Component*> asked = targets;
    for (auto target = asked.rbegin(); target != asked.rend(); ++target)
    {
        Component& component = **target;
        const bool isMultiTouch = component.IsMultiTouchEnabled();
        // The last condition keeps a multi-touch component with the focus from getting the same
        // press twice, as it was already told above.
        if (component.CanReceiveInput() && (!isHandled || component.receivesObscuredTouches) &&
            !(isMultiTouch && &component == focused))
        {
            const Vector2 point = component.ScreenToLocal(touch.position);
            bool handled = false;
            if (isMultiTouch)
                component.OnMultiTouchDown(touch, handled);
            else if (isPointer)
                isHandled ? component.OnTouchDownObscured(point, handled) : component.OnTouchDown(point, handled);
            // Claiming the touch with CaptureTouch counts as handling it, even if the handler left
            // its flag unset.
            isHandled |= handled || touch.owner == &component;
        }
        // A blocking component ends the search and keeps the press from the game, whether or not
        // it could receive the press itself.
        if (component.BlocksInputFromGame())
            return true;
    }
    return isHandled || root->IsInputBlockedAt(touch.position);
}

// The focused component and the owner follow a touch wherever it goes. Components under it get
// ordinary moves only when there is neither; otherwise they must have receivesOthersMoves set.
bool UserInterfaceManager::RouteMove(UITouchInfo& touch)
{
    const bool isPointer = touch.id == pointer.id;
    bool isHandled = false;
    const auto pass = [&](Component& component)
    {
        if (!component.CanReceiveInput())
            return;
        const Vector2 point = component.ScreenToLocal(touch.position);
        if (component.IsMultiTouchEnabled())
            component.OnMultiTouchMoved(touch, isHandled);
        else if (isPointer)
            component.IsPointInside(touch.position) ? component.OnTouchMoved(point, isHandled)
                                                    : component.OnTouchMovedOutside(point, isHandled);
    };

    Component* focused = GetFocus();
    Component* owner = touch.owner;
    if (focused)
        pass(*focused);
    // With a focus elsewhere, the owner hears of the move only if it accepts moves meant for
    // others. If it is the focused component itself, it has already been told.
    if (owner && owner != focused && (!focused || owner->receivesOthersMoves))
        pass(*owner);

    // Starts afresh for the components under the touch. Without the reset, a move handled by the
    // focused component or the owner would end the loop before it began. The earlier answer still
    // counts in the result.
    const bool wasHandled = std::exchange(isHandled, false);
    CollectTargets(touch.position);
    const std::vector<Component*> asked = targets;
    for (auto target = asked.rbegin(); target != asked.rend() && !isHandled; ++target)
    {
        Component& component = **target;
        const bool isFree = !focused && !owner;
        if (isFree || (&component != focused && &component != owner && component.receivesOthersMoves))
            pass(component);
        if (component.BlocksInputFromGame())
            return true;
    }
    return isHandled || wasHandled;
}

// The focused component gets the release or, without one, the touch's owner. Only if there is
// neither do multi-touch components under the finger get it, so an ordinary component must have
// the focus or own the touch to see a release.
bool UserInterfaceManager::RouteRelease(UITouchInfo& touch)
{
    const bool isPointer = touch.id == pointer.id;
    bool isHandled = false;
    Component* focused = GetFocus();
    Component* owner = touch.owner;
    if (Component* first = focused ? focused : owner)
    {
        // This may be the owner rather than the focused component. ClearFocus then does nothing,
        // since it compares the two.
        if (!first->CanReceiveInput())
            ClearFocus(first);
        else if (first->IsMultiTouchEnabled())
            first->OnMultiTouchUp(touch, isHandled);
        else if (isPointer)
        {
            const Vector2 point = first->ScreenToLocal(touch.position);
            first->IsPointInside(touch.position) ? first->OnTouchUp(point, isHandled)
                                                 : first->OnTouchUpHeldOutside(point, isHandled);
            // To keep the focus after the pointer lifts, for example for typing, a component has
            // to report the release as handled.
            if (!isHandled)
                ClearFocus(first);
        }
    }

    CollectTargets(touch.position);
    const std::vector<Component*> asked = targets;
    for (auto target = asked.rbegin(); target != asked.rend() && !isHandled; ++target)
    {
        Component& component = **target;
        if (!focused && !owner && component.IsMultiTouchEnabled() && component.CanReceiveInput())
            component.OnMultiTouchUp(touch, isHandled);
        if (component.BlocksInputFromGame())
            return true;
    }
    return isHandled;
}

bool UserInterfaceManager::PassToGame(const UIInputEvent& event)
{
    using Kind = UIInputEvent::Kind;
    bool isHandled = false;
    // Null for key and text events without a matching touch, but those cases don't use it. For
    // touch events RouteEvent has already made the record, and a released one stays in the list.
    const UITouchInfo* touch = GetTouch(event.touchId);
    switch (event.kind)
    {
    case Kind::KeyDown: inputDelegates.keyDown(event.key, isHandled); break;
    case Kind::KeyUp: inputDelegates.keyUp(event.key, isHandled); break;
    case Kind::Text: inputDelegates.text(event.text, isHandled); break;
    case Kind::TouchDown: inputDelegates.touchPressed(*touch, isHandled); break;
    case Kind::TouchMoved: inputDelegates.touchMoved(*touch, isHandled); break;
    case Kind::TouchUp:
        // A tap that the game handles replaces the release; otherwise the release follows it.
        if (event.isTap)
            inputDelegates.tap(*touch, isHandled);
        if (!isHandled)
            inputDelegates.touchReleased(*touch, isHandled);
        break;
    }
    return isHandled;
}

// Touches

UITouchInfo& UserInterfaceManager::GetOrAllocTouch(uint32_t touchId)
{
    const auto find = [this](auto isWanted)
    { return std::find_if(touches.begin(), touches.end(), [&](const auto& touch) { return isWanted(*touch); }); };
    auto place = find([=](const UITouchInfo& touch) { return touch.id == touchId; });
    if (place != touches.end())
        return **place;
    // Records of released touches are reused before the list grows. With fingers 1 and 2 down,
    // lifting 1 and pressing 5 gives finger 5 the first record. It is cleared first, so no old
    // owner or position carries over.
    place = find([](const UITouchInfo& touch) { return !touch.isDown; });
    if (place == touches.end())
        place = touches.insert(touches.end(), std::make_unique<UITouchInfo>());
    **place = {};
    (*place)->id = touchId;
    return **place;
}

const UITouchInfo* UserInterfaceManager::GetTouch(uint32_t touchId) const
{
    for (const auto& touch : touches)
        if (touch->id == touchId)
            return touch.get();
    return nullptr;
}

// Finds the topmost button that input could reach at this point. It collects into its own list, so
// a call during event handling leaves the shared one alone.
Component* UserInterfaceManager::FindButtonAt(Vector2 point) const
{
    std::vector<Component*> found;
    (dialog ? *dialog.Get() : *root).CollectTouchTargets(point, found);
    for (auto component = found.rbegin(); component != found.rend(); ++component)
        if ((*component)->IsKindOf<ComponentButton>())
            return *component;
        else if ((*component)->BlocksInputFromGame())
            return nullptr;
    return nullptr;
}

void UserInterfaceManager::MovePointer(Vector2 position)
{
    // While a touch is the pointer, its own events set the position.
    if (pointer.id == 0)
        pointer.position = position;
}

// Most mice can only turn their wheel up and down, so that also scrolls sideways where nothing else can be scrolled.
void UserInterfaceManager::TurnWheel(Vector2 point, int right, int down)
{
    if (!root || pointer.id != 0) // a finger or button is already moving something
        return;
    const ComponentDeletion::Deferral deferral;
    CollectTargets(point);
    const std::vector<Component*> asked = targets;
    // The first round uses the wheel as turned, the second uses the vertical turn sideways.
    // Turning down by 3 tries (0, 3) on each pane, then (3, 0). A blocking component ends only the
    // current round.
    for (const Vector2 notches : {Vector2{float(right), float(down)}, Vector2{float(down), 0}})
        for (auto target = asked.rbegin(); target != asked.rend(); ++target)
        {
            auto* pane = GameCore::Cast<ComponentGenericScrollingPane>(*target);
            if (pane && pane->CanReceiveInput() && pane->TurnWheel(notches))
                return;
            if ((*target)->BlocksInputFromGame())
                break;
        }
}

// Lists what is visible at a point, last drawn first. Components that drew nothing, are clipped
// away there or belong to a render target are left out.
std::vector<Component*> UserInterfaceManager::GetDrawnAt(Vector2 point) const
{
    std::vector<Component*> drawn;
    for (const auto& layer : *layers)
        if (layer->IsInPhase(phase) && !layer->isRenderTarget)
            for (Component* component : layer->GetComponents())
                if (const ComponentDrawing* drawing = component->drawing.get();
                    drawing && !drawing->GetList().IsEmpty() && drawing->GetBounds().Contains(point) &&
                    component->GetClipRegion().Contains(point))
                    drawn.push_back(component);
    std::reverse(drawn.begin(), drawn.end());
    return drawn;
}

// The first claim wins: others get false until the owner releases the touch or the finger lifts.
// Claiming it again is harmless, and an unknown id fails.
bool UserInterfaceManager::CaptureTouch(uint32_t touchId, Component& component)
{
    auto* touch = const_cast<UITouchInfo*>(GetTouch(touchId));
    if (!touch || (touch->owner && touch->owner != &component))
        return false;
    touch->owner = &component;
    return true;
}

void UserInterfaceManager::ReleaseTouch(uint32_t touchId, const Component& component)
{
    if (auto* touch = const_cast<UITouchInfo*>(GetTouch(touchId)); touch && touch->owner == &component)
        touch->owner = nullptr;
}

// Focus

void UserInterfaceManager::SetFocus(Component* component, bool isLocked)
{
    Component* former = GetFocus();
    // A locked focus can't be replaced, only cleared. Setting the component that already has the
    // focus changes nothing, not even the lock.
    if (component == former || (former && isFocusLocked))
        return;
    // The new state is stored before the events, so listeners that ask for the focus already see
    // the new component.
    focus = component;
    isFocusLocked = isLocked;
    if (former)
        former->focusLostEvent(*former);
    if (component)
        component->focusGainedEvent(*component);
}

// Does nothing unless the given component has the focus, so callers needn't check first. It also
// clears a locked focus.
void UserInterfaceManager::ClearFocus(const Component* component)
{
    Component* focused = GetFocus();
    if (!focused || focused != component)
        return;
    focus = {};
    isFocusLocked = false;
    focused->focusLostEvent(*focused);
}

void UserInterfaceManager::SetInputRestriction(Component* component) { inputRestriction = component; }
}
