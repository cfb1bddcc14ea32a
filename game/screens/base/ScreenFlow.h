#pragma once

#include "engine/core/Event.h"
#include "game/screens/base/ScreenEvent.h"
#include "game/screens/base/ScreenId.h"
#include "game/screens/base/ScreenMotion.h"

#include <array>
#include <map>
#include <unordered_map>
#include <vector>

namespace Tavrel
{
class ComponentSwipiePage;
class ComponentTrigger;
class GameSoundManager;

// Stands between the game's screens and their layouts. Screens queue what they want done with named elements, layouts
// queue what the player does; both are carried out once a frame. A screen never touches a component itself, so a layout
// may be loaded later, changed or reloaded without harm. A name that a layout doesn't have is logged once.
class ScreenFlow
{
public:
    using Action = Delegate<void(Component& element)>;

    static ScreenFlow& GetInstance();
    ScreenFlow();
    ~ScreenFlow();
    ScreenFlow(const ScreenFlow&) = delete;
    ScreenFlow& operator=(const ScreenFlow&) = delete;

    // Once a frame, after the screens and the interface were updated and before the screens read their events
    void ProcessFrame();
    void MoveScreens(float seconds); // before the interface is updated

    // Layouts
    void Load(ScreenId screen); // stays hidden
    void Unload(ScreenId screen);
    void Show(ScreenId screen, bool isShown);

    // Elements, by their handle or by handles with dots between them
    void Change(ScreenId screen, const AsciiString& element, Action action);
    void PlaceAt(ScreenId screen, const AsciiString& element, ScreenId otherScreen, const AsciiString& otherElement,
                 Vector2 offset);
    void FireTrigger(ScreenId screen, const AsciiString& trigger); // "element.trigger" or the trigger's name alone
    void FireReset(ScreenId screen);                               // all triggers named "reset"
    void PlayTransition(ScreenId screen, bool isIn, const AsciiString& otherLayout);
    void ChangeBar(ScreenId bar); // it leaves as it is, and comes back with the changes that follow
    void SetInputLock(ScreenId screen, const AsciiString& element, bool isLocked); // only this element takes touches
    void ReleaseInputLock();
    bool IsInputLockFree() const;

    // The events of this frame
    const std::vector<ScreenEvent>& GetEvents(ScreenId screen) const { return slots[size_t(screen)].events; }
    void PostEvent(ScreenEvent event); // to the screen of the event's layout, in the next frame
    Event<const ScreenEvent&> onTouch; // at once: a run answers in the frame in which the finger comes down

    Component* GetLayout(ScreenId screen) const { return slots[size_t(screen)].layout.Get(); }
    Component* FindElement(ScreenId screen, const AsciiString& element);

private:
    struct Transition
    {
        AsciiString otherLayout;
        AsciiString trigger;
    };
    struct Slot
    {
        GameCore::GameCoreEntityWeakPtr<Component> layout;
        std::vector<ScreenEvent> events;
        std::unordered_map<AsciiString, GameCore::GameCoreEntityWeakPtr<Component>> elements;
        std::vector<Transition> transitionsIn;
        std::vector<Transition> transitionsOut;
        bool hasOwnArrival = false;
        ScreenMotion motion;
        std::vector<Delegate<void()>> held; // until the bar has left
    };

    Component* FindByPath(ScreenId screen, std::string_view path); // the layout when it is empty
    void Queue(Delegate<void()> command);
    void QueueFor(ScreenId screen, Delegate<void()> command);
    void PlayUsualTransition(ScreenId screen, Component& layout, bool isIn);
    void LoadNow(ScreenId screen);
    void UnloadNow(ScreenId screen);
    void BindLayout(Slot& slot, Component& root);
    void OnTriggerFired(ComponentTrigger& trigger, Component* source);
    void OnPageLoaded(Component& swipie, ComponentSwipiePage& page);
    void OnPageChanged(Component& swipie, int formerPage, int page);
    ScreenId FindScreenOf(const Component* layout) const;

    std::array<Slot, ScreenCount> slots;
    std::vector<Delegate<void()>> commands;
    std::vector<Delegate<void()>> running;
    std::vector<ScreenEvent> posted;
    std::vector<ScreenEvent> routed;
    AsciiString inputLock; // the element that has it
};
}
