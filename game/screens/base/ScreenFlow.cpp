/*
 * Holds changes to layouts and events from layouts in queues, and empties each queue once a frame.
 * A command looks up its layout and element when it runs, so a load queued earlier in the same
 * frame already counts. Each screen has a slot in a map with its layout, its events, the elements
 * found so far and its motion. Loading binds listeners throughout the layout; what they report is
 * posted and later sorted into the slots by layout. Changes to a bar that is sliding out stay in
 * its slot until MoveScreens sees that it has left.
 */
#include "game/screens/base/ScreenFlow.h"

#include "engine/core/Log.h"
#include "engine/ui/components/ComponentSwipie.h"
#include "engine/ui/components/ComponentTrigger.h"
#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/components/Handles.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "game/screens/base/ScreenTable.h"

#include <algorithm>
#include <utility>

namespace Tavrel
{
namespace
{
// Indexed by isIn in PlayTransition: false gives 0, the way out, and true gives 1, the way in, so
// the order matters.
const AsciiString DefaultTransitions[] = {"transition_out_default", "transition_in_default"};

// The first component below the root, searched in the tree's order, that the question is true for
template <typename T, typename Question>
T* FindBelow(Component& root, const Question& question)
{
    // Starts with the root's successor, so the root itself is never tested, even if it is a T.
    for (Component* component = root.GetNextInTree(&root); component; component = component->GetNextInTree(&root))
        if (T* found = GameCore::Cast<T>(component); found && question(*found))
            return found;
    return nullptr;
}

// Ignores case. Of two triggers with the same triggerIn, only the earlier one in the tree is
// found.
ComponentTrigger* FindTrigger(Component& root, std::string_view name)
{
    return FindBelow<ComponentTrigger>(root, [name](const ComponentTrigger& trigger)
                                       { return trigger.triggerIn->EqualsNoCase(name); });
}

AsciiString GetText(Component& component, const char* property)
{
    // A missing property and an empty one look the same to BindLayout, which skips both.
    const auto* entry = component.GetPropertyMap().Find<AsciiString>(property);
    return entry ? entry->GetValue() : AsciiString();
}
}

ScreenFlow::~ScreenFlow()
{
    // Unloads at once, because a queued command would never run any more. UnloadNow resets the
    // slot but erases nothing from the map, so the loop stays valid.
    for (const auto& [screen, slot] : slots)
        UnloadNow(screen);
}

void ScreenFlow::ChangeLayouts()
{
    // The last call left running empty, so the swap empties commands. With a single vector, a
    // command that queues another could invalidate the loop's iterators.
    std::swap(commands, running); // commands that are queued from now on run in the next frame
    for (const Delegate<void()>& command : running)
        command();
    running.clear();
}

void ScreenFlow::DeliverEvents()
{
    // Events last from one call to the next; what a screen hasn't read by now is lost.
    for (auto& [id, slot] : slots)
        slot.events.clear();
    std::swap(posted, routed);
    // An event is dropped if no slot holds its layout any more, for example because it was
    // unloaded after the event was posted. The pointer is only compared here, never followed.
    for (ScreenEvent& event : routed)
        if (const ScreenId screen = FindScreenOf(event.layout); screen != NoScreen)
            slots[screen].events.push_back(std::move(event));
    routed.clear();
}

void ScreenFlow::Queue(Delegate<void()> command) { commands.push_back(std::move(command)); }

// Changes to a bar wait until it has slid out.
void ScreenFlow::QueueFor(ScreenId screen, Delegate<void()> command)
{
    Queue(
        [this, screen, command = std::move(command)]
        {
            // The bar is checked when the command runs, not when it was queued, so a ChangeBar
            // queued just before it already makes it wait.
            Slot& slot = slots[screen];
            if (GetScreenKind(screen) == ScreenKind::Bar && slot.motion.IsLeaving())
                slot.held.push_back(command);
            else
                command();
        });
}

void ScreenFlow::PostEvent(ScreenEvent event)
{
    // The screen still gets the touch with its other events later, so code that uses both onTouch
    // and GetEvents sees it twice.
    if (event.kind == ScreenEvent::Kind::Touch)
        onTouch(event);
    posted.push_back(std::move(event));
}

void ScreenFlow::Load(ScreenId screen)
{
    Queue([this, screen] { LoadNow(screen); });
}

void ScreenFlow::Unload(ScreenId screen)
{
    Queue([this, screen] { UnloadNow(screen); });
}

void ScreenFlow::LoadNow(ScreenId screen)
{
    // Clears what belonged to a former layout, such as its transitions and known elements, which
    // BindLayout would otherwise add to. If loading then fails, the slot stays empty.
    UnloadNow(screen);
    ComponentScreen* layout = UserInterfaceManager::GetInstance().LoadScreenNow(screen.GetLayoutName());
    if (!layout)
        return; // the manager has logged why
    Slot& slot = slots[screen];
    // Set before BindLayout, because OnPageLoaded finds its screen by this pointer.
    slot.layout = layout;
    BindLayout(slot, *layout);
    layout->SetEnabled(false);
}

void ScreenFlow::UnloadNow(ScreenId screen)
{
    Slot& slot = slots[screen];
    if (slot.layout.Get())
        UserInterfaceManager::GetInstance().RemoveScreenByName(screen.GetLayoutName());
    // Unread events, the motion and held changes go too, so changes that wait for a bar are lost
    // if it is unloaded meanwhile.
    slot = {};
}

void ScreenFlow::BindLayout(Slot& slot, Component& root)
{
    // Begins with the root itself, unlike FindBelow. Triggers with an empty triggerOut get no
    // listener, as their events would have no name.
    for (Component* component = &root; component; component = component->GetNextInTree(&root))
    {
        if (auto* trigger = GameCore::Cast<ComponentTrigger>(component); trigger && !trigger->triggerOut->IsEmpty())
        {
            const Delegate<void(ComponentTrigger&, Component*)> listener(this, &ScreenFlow::OnTriggerFired);
            trigger->triggerListeners.Remove(listener); // pages may be bound twice
            trigger->triggerListeners.Add(listener);
        }
        if (auto* swipie = GameCore::Cast<ComponentSwipie>(component))
        {
            const Delegate<void(Component&, ComponentSwipiePage&)> pageLoaded(this, &ScreenFlow::OnPageLoaded);
            const Delegate<void(Component&, int, int)> pageChanged(this, &ScreenFlow::OnPageChanged);
            // Removed first as well, or a swipie bound twice would post two events for one change
            // of page.
            swipie->pageLoadedEvent.Remove(pageLoaded);
            swipie->pageLoadedEvent.Add(pageLoaded);
            swipie->currentPageChangedEventEx.Remove(pageChanged);
            swipie->currentPageChangedEventEx.Add(pageChanged);
        }
        // One such animation anywhere in the layout, or in a page that loads later, is enough.
        // PlayUsualTransition then skips the usual way in.
        slot.hasOwnArrival |= component->FindAnimation("TransitionIn") != nullptr;
        // With fromGameScreen "canvas_map", the trigger is for coming in after that layout; with
        // toGameScreen "canvas_map", for leaving to it. One component can have both.
        if (component->GetTypeName() == "ComponentTransition")
        {
            const AsciiString trigger = GetText(*component, "triggerIn");
            if (const AsciiString from = GetText(*component, "fromGameScreen"); !from.IsEmpty())
                slot.transitionsIn.push_back({from, trigger});
            if (const AsciiString to = GetText(*component, "toGameScreen"); !to.IsEmpty())
                slot.transitionsOut.push_back({to, trigger});
        }
    }
}

void ScreenFlow::Show(ScreenId screen, bool isShown)
{
    Queue(
        [this, screen, isShown]
        {
            if (Component* layout = GetLayout(screen))
                layout->SetEnabled(isShown);
        });
}

namespace
{
// A soft limit: with 201 entries, a new handle first clears those whose element is gone, but
// living ones stay, so the map can still grow.
constexpr size_t MaxKnownElements = 200;
}

// A new handle gets an empty pointer for the caller to fill. The reference survives the adding of
// other handles, but not a sweep that erases its entry.
GameCore::GameCoreEntityWeakPtr<Component>& ScreenFlow::GetKnownElement(ScreenId screen, const AsciiString& handle)
{
    auto& elements = slots[screen].elements;
    if (elements.size() > MaxKnownElements && !elements.contains(handle)) // pages come and go, and each has a new name
        std::erase_if(elements, [](const auto& each) { return !each.second.Get(); });
    return elements[handle];
}

void ScreenFlow::Remember(ScreenId screen, const AsciiString& handle, Component& element)
{
    // The handle must be the element's own, since FindByPath searches anew if the two differ.
    GetKnownElement(screen, handle) = &element;
}

// Caches the first element of each path, since the elements of a list share the path of their page.
Component* ScreenFlow::FindByPath(ScreenId screen, std::string_view path)
{
    Component* layout = GetLayout(screen);
    if (!layout || path.empty())
        return layout;
    // For "panel.title", first is "panel", and removing 5 + 1 characters leaves "title". For
    // "title" there is no dot, so first is the whole path, and min limits the removal to its 5
    // characters.
    const AsciiString first = path.substr(0, path.find('.'));
    auto& known = GetKnownElement(screen, first);
    auto* visual = GameCore::Cast<ComponentVisual>(known.Get());
    if (!visual || *visual->handle != first) // gone or renamed
        known = FindByHandles(*layout, first);
    path.remove_prefix(std::min(first.GetLength() + 1, path.size()));
    return known.Get() ? FindByHandles(*known.Get(), path) : nullptr;
}

Component* ScreenFlow::GetLayout(ScreenId screen) const
{
    const auto slot = slots.find(screen);
    return slot == slots.end() ? nullptr : slot->second.layout.Get();
}

Component* ScreenFlow::FindElement(ScreenId screen, const AsciiString& element)
{
    Component* found = FindByPath(screen, element);
    // Silent while the layout isn't loaded. Changes that run then are dropped and not repeated
    // after loading.
    if (!found && GetLayout(screen))
        LogOnce("{0}: the game looks for an element \"{1}\", which this layout doesn't have", screen.GetLayoutName(),
                element);
    return found;
}

void ScreenFlow::Change(ScreenId screen, const AsciiString& element, Action action)
{
    QueueFor(screen,
             [this, screen, element, action = std::move(action)]
             {
                 if (Component* found = FindElement(screen, element))
                     action(*found);
             });
}

void ScreenFlow::PlaceAt(ScreenId screen, const AsciiString& element, ScreenId otherScreen,
                         const AsciiString& otherElement, Vector2 offset)
{
    Change(screen, element,
           [this, otherScreen, otherElement, offset](Component& moved)
           {
               auto* visual = GameCore::Cast<ComponentVisual>(&moved);
               const Component* other = FindElement(otherScreen, otherElement);
               if (!visual || !other || !visual->GetUIParent())
                   return;
               // The offset is added in screen space, and the sum is converted to the space of the
               // moved element's parent. This happens once: the element doesn't follow if the
               // other one moves later.
               const Vector2 place = visual->GetUIParent()->ScreenToLocal(other->LocalToScreen({}) + offset);
               visual->position = Vector3{place.x, place.y, visual->position->z};
           });
}

void ScreenFlow::FireTrigger(ScreenId screen, const AsciiString& trigger)
{
    QueueFor(screen,
             [this, screen, trigger]
             {
                 if (!GetLayout(screen))
                     return;
                 std::string_view path = trigger;
                 // For "panel.open", name is "open" and path loses 4 + 1 characters, leaving
                 // "panel". For "open", rfind gives npos, and npos + 1 wraps to 0: name is the
                 // whole text and path becomes empty, which stands for the layout itself.
                 const std::string_view name = path.substr(path.rfind('.') + 1);
                 path.remove_suffix(std::min(name.size() + 1, path.size()));
                 Component* element = FindByPath(screen, path);
                 if (ComponentTrigger* found = element ? FindTrigger(*element, name) : nullptr)
                     found->Fire();
                 else
                     LogOnce("{0}: the game fires a trigger \"{1}\", which this layout doesn't have",
                             screen.GetLayoutName(), trigger);
             });
}

void ScreenFlow::FireReset(ScreenId screen)
{
    // Uses Queue and not QueueFor, so a bar's reset isn't held back while it slides out.
    Queue(
        [this, screen]
        {
            Component* layout = GetLayout(screen);
            std::vector<SmartPtr<ComponentTrigger>> resets; // a copy, since triggers may change the layout
            for (Component* component = layout; component; component = component->GetNextInTree(layout))
                if (auto* trigger = GameCore::Cast<ComponentTrigger>(component);
                    trigger && trigger->triggerIn == AsciiString("reset"))
                    resets.emplace_back(trigger);
            for (const SmartPtr<ComponentTrigger>& reset : resets)
                reset->Fire();
        });
}

void ScreenFlow::PlayTransition(ScreenId screen, bool isIn, const AsciiString& otherLayout)
{
    Queue(
        [this, screen, isIn, otherLayout]
        {
            Component* layout = GetLayout(screen);
            if (!layout)
                return;
            if (isIn && GetScreenKind(screen) == ScreenKind::Popup)
            {
                const bool hasOnlyShade = layout->FindChild("shade") && !layout->FindChild("scene");
                // Only a popup with an arrival of its own is delayed by GetSecondsUntilNext in
                // PlayUsualTransition, so for others the canvases get 0.
                const float delay = slots[screen].hasOwnArrival ? GetSecondsUntilNext() : 0;
                for (auto& [id, slot] : slots)
                    if (GetScreenKind(id) == ScreenKind::Canvas)
                        slot.motion.WaitForCover(delay, hasOnlyShade);
            }
            const Slot& slot = slots[screen];
            const auto& transitions = isIn ? slot.transitionsIn : slot.transitionsOut;
            // A transition for this other layout wins over the default. If the layout has no
            // trigger of the chosen name, the usual transition plays instead, without a log.
            const auto own =
                std::find_if(transitions.begin(), transitions.end(),
                             [&](const Transition& transition) { return transition.otherLayout == otherLayout; });
            const AsciiString& name = own == transitions.end() ? DefaultTransitions[isIn] : own->trigger;
            if (ComponentTrigger* trigger = FindTrigger(*layout, name))
            {
                trigger->Fire();
                // PlayUsualTransition isn't reached after the trigger, so the popup's motion has
                // to be started here.
                if (!isIn && GetScreenKind(screen) == ScreenKind::Popup)
                    slots[screen].motion.GoOut(*layout, ScreenMotion::Subject::Paper);
            }
            else
                PlayUsualTransition(screen, *layout, isIn);
        });
}

void ScreenFlow::PlayUsualTransition(ScreenId screen, Component& layout, bool isIn)
{
    using Subject = ScreenMotion::Subject;
    ScreenMotion& motion = slots[screen].motion;
    const bool isOnTop = screen == PopupInfoTutorial; // the player still sees the menu behind it
    const bool isCanvas = GetScreenKind(screen) == ScreenKind::Canvas && !isOnTop;
    const bool isAfterRun = isIn && isCanvas && slots[HudGame].motion.IsLeaving();
    // A canvas that comes in while hud_game is leaving counts as Run, like hud_game itself. Other
    // canvases are Canvas; popups, bars and PopupInfoTutorial are Popup.
    const Subject subject = screen == HudGame || isAfterRun ? Subject::Run
                            : isCanvas                      ? Subject::Canvas
                                                            : Subject::Popup;
    const auto former = std::find_if(slots.begin(), slots.end(),
                                     [screen](const auto& entry) // the player may return before this one has left
                                     {
                                         return entry.first != screen && entry.second.motion.IsLeaving() &&
                                                GetScreenKind(entry.first) == ScreenKind::Canvas;
                                     });
    const bool hasFormer = subject == Subject::Canvas && former != slots.end();
    const ScreenRow* row = FindScreenRow(screen);
    // Both cases start a motion and still go on to the next condition, which posts
    // transition_finished at once: for BarMain as a bar, for the other because of its own arrival.
    if (screen == BarMain && isIn)
        motion.ComeIn(layout, Subject::Bar, GetSecondsUntilNext());
    else if (isIn && subject == Subject::Popup && slots[screen].hasOwnArrival)
        motion.ComeIn(layout, Subject::Paper, GetSecondsUntilNext());
    if (!row || row->kind == ScreenKind::Bar || (isIn && (row->isSudden || slots[screen].hasOwnArrival)))
        PostEvent({.layout = &layout, .name = "transition_finished"}); // someone may be waiting for the end
    else if (!isIn)
        motion.GoOut(layout, subject);
    else
    {
        // The two branches exclude each other, since isAfterRun makes the subject Run. A popup's
        // arrival affects only popups, an arrival after a run every slot.
        for (auto& [id, slot] : slots)
            if (GetScreenKind(id) == ScreenKind::Popup && subject == Subject::Popup)
                slot.motion.StayUntilCovered(layout);
            else if (isAfterRun)
                slot.motion.StayDark();
        // Behind a former canvas, the new one starts after a third of SecondsUntilEmpty, so the
        // two overlap. Without one it starts at once.
        motion.ComeIn(layout, subject, hasFormer ? ScreenMotion::SecondsUntilEmpty / 3 : 0,
                      hasFormer ? &former->second.motion : nullptr);
    }
}

float ScreenFlow::GetSecondsUntilNext() const
{
    // The slowest screen decides: waits of 0.2 and 0.5 give 0.5, and no screens give 0. Bars don't
    // count, so a bar that slides out delays nobody.
    float longest = 0;
    for (const auto& [id, slot] : slots)
        if (GetScreenKind(id) != ScreenKind::Bar)
            longest = std::max(longest, slot.motion.GetSecondsUntilNext());
    return longest;
}

void ScreenFlow::ChangeBar(ScreenId bar)
{
    Queue(
        [this, bar]
        {
            ScreenMotion& motion = slots[bar].motion;
            // Several calls in a row give one slide, since a bar that is leaving or about to come
            // in isn't sent out again.
            const bool isMoving = motion.IsLeaving() || motion.IsAboutToComeIn();
            if (Component* layout = GetLayout(bar); layout && layout->IsEnabled() && !isMoving)
                motion.GoOut(*layout, ScreenMotion::Subject::Bar);
        });
}

void ScreenFlow::MoveScreens(float seconds)
{
    for (auto& [id, slot] : slots)
    {
        const bool hasEnded = slot.motion.Update(seconds);
        // Runs before ComeIn below, so that the bar returns with the changes already made, in the
        // order in which they were held.
        if (!slot.held.empty() && !slot.motion.IsLeaving())
            for (const Delegate<void()>& command : std::exchange(slot.held, {}))
                command();
        Component* layout = slot.layout.Get();
        if (!hasEnded || !layout)
            continue;
        // The end of a bar's motion isn't posted, as PlayUsualTransition reports it for bars right
        // away.
        if (GetScreenKind(id) != ScreenKind::Bar)
            PostEvent({.layout = layout, .name = "transition_finished"});
        else if (slot.motion.IsOver())
            slot.motion.ComeIn(*layout, ScreenMotion::Subject::Bar);
    }
}

void ScreenFlow::SetInputLock(ScreenId screen, const AsciiString& element, bool isLocked)
{
    // Takes effect at once, while the restriction waits for its command. If A and then B are
    // locked before that, A's command finds B here and does nothing.
    inputLock = isLocked ? element : AsciiString();
    Change(screen, element,
           [this, element, isLocked](Component& found)
           {
               if (!isLocked || inputLock == element) // otherwise it was released while this waited
                   UserInterfaceManager::GetInstance().SetInputRestriction(isLocked ? &found : nullptr);
           });
}

// Queued like SetInputLock, so that setting and releasing the lock in one frame leaves it free. But at once, a press
// with another finger can't lock it again.
void ScreenFlow::ReleaseInputLock()
{
    // A lock that still waits, perhaps held for a bar, finds this empty and is skipped.
    inputLock.Clear();
    Queue([] { UserInterfaceManager::GetInstance().SetInputRestriction(nullptr); });
}

void ScreenFlow::OnTriggerFired(ComponentTrigger& trigger, Component* source)
{
    ScreenEvent event;
    event.layout = trigger.FindParentScreen();
    event.name = trigger.triggerOut;
    // If a button has no user data but the row around it has "3", userData stays empty and
    // inheritedUserData becomes "3".
    Component* speaker = source ? source : trigger.GetUIParent();
    if (speaker)
        event.userData = speaker->userData;
    for (; speaker && event.inheritedUserData.IsEmpty(); speaker = speaker->GetUIParent())
        event.inheritedUserData = speaker->userData;

    // The only element that takes touches was pressed. Until the game reacts, nothing else may be pressed.
    if (!inputLock.IsEmpty() && source && source == UserInterfaceManager::GetInstance().GetInputRestriction() &&
        trigger.GetName() != "focus")
        SetInputLock(BarEffects, "button_dummy", true);
    PostEvent(std::move(event));
}

void ScreenFlow::OnPageLoaded(Component& swipie, ComponentSwipiePage& page)
{
    // A page may load after the walk through its layout, so its own triggers and swipies are bound
    // here.
    if (const ScreenId screen = FindScreenOf(swipie.FindParentScreen()); screen != NoScreen)
        BindLayout(slots[screen], page);
}

void ScreenFlow::OnPageChanged(Component& component, int formerPage, int page)
{
    // The cast holds because BindLayout adds this listener to swipies only. A number without a
    // page gives an empty handle.
    auto& swipie = static_cast<ComponentSwipie&>(component);
    const auto getHandle = [&swipie](int number)
    {
        const ComponentSwipiePage* found = swipie.GetPage(number);
        return found ? *found->handle : AsciiString();
    };
    PostEvent({.kind = ScreenEvent::Kind::PageChanged,
               .layout = swipie.FindParentScreen(),
               .name = swipie.handle,
               .page = getHandle(page),
               .formerPage = getHandle(formerPage)});
}

ScreenId ScreenFlow::FindScreenOf(const Component* layout) const
{
    // Slots without a layout hold null, so a null argument could match one of them; the test of
    // layout below turns that into NoScreen.
    const auto found = std::find_if(slots.begin(), slots.end(),
                                    [layout](const auto& entry) { return entry.second.layout.Get() == layout; });
    return layout && found != slots.end() ? found->first : NoScreen;
}
}
