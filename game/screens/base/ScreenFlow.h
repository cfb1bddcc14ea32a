#pragma once

#include "engine/core/Event.h"
#include "engine/core/Singleton.h"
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

// Connects the game's screens with their layouts. Screens queue changes to named elements, layouts queue what the
// player does, and both are carried out once a frame. Since a screen never touches a component itself, its layout can
// be loaded late, changed or reloaded. A name that the layout doesn't have is logged once.
class ScreenFlow : public Singleton<ScreenFlow>
{
public:
    using Action = Delegate<void(Component& element)>;

    ScreenFlow() = default;
    ~ScreenFlow(); // unloads the layouts

    // Once a frame
    void MoveScreens(float seconds);
    void ChangeLayouts(); // before the interface is updated, so that all changes show in the same frame
    void DeliverEvents(); // after that, before the screens read them

    // Layouts
    void Load(ScreenId screen); // hidden until Show
    void Unload(ScreenId screen);
    void Show(ScreenId screen, bool isShown);

    // Elements, by their handles: "title", or "panel.title" for one within another. Screens use Element instead.
    void Change(ScreenId screen, const AsciiString& element, Action action);
    void PlaceAt(ScreenId screen, const AsciiString& element, ScreenId otherScreen, const AsciiString& otherElement,
                 Vector2 offset);
    void FireTrigger(ScreenId screen, const AsciiString& trigger); // "trigger", or "element.trigger"
    void FireReset(ScreenId screen);                               // all triggers named "reset"
    void PlayTransition(ScreenId screen, bool isIn, const AsciiString& otherLayout);
    void ChangeBar(ScreenId bar); // slides it out as it is, and back in with the changes that follow
    void SetInputLock(ScreenId screen, const AsciiString& element, bool isLocked); // only this element takes touches
    void ReleaseInputLock();

    // The events of this frame
    const std::vector<ScreenEvent>& GetEvents(ScreenId screen) { return slots[screen].events; }
    void PostEvent(ScreenEvent event); // reaches the screen in the next frame
    Event<const ScreenEvent&> onTouch; // fires at once: a run reacts in the frame in which the finger comes down

    Component* GetLayout(ScreenId screen) const; // null until it's loaded
    Component* FindElement(ScreenId screen, const AsciiString& element);
    void Remember(ScreenId screen, const AsciiString& handle, Component& element); // saves the search for a new page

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
        std::vector<Delegate<void()>> held; // changes that wait until the bar has slid out
    };

    GameCore::GameCoreEntityWeakPtr<Component>& GetKnownElement(ScreenId screen, const AsciiString& handle);
    Component* FindByPath(ScreenId screen, std::string_view path); // an empty path is the layout itself
    void Queue(Delegate<void()> command);
    void QueueFor(ScreenId screen, Delegate<void()> command);
    void PlayUsualTransition(ScreenId screen, Component& layout, bool isIn);
    float GetSecondsUntilNext() const; // until screens that are leaving have made room
    void LoadNow(ScreenId screen);
    void UnloadNow(ScreenId screen);
    void BindLayout(Slot& slot, Component& root);
    void OnTriggerFired(ComponentTrigger& trigger, Component* source);
    void OnPageLoaded(Component& swipie, ComponentSwipiePage& page);
    void OnPageChanged(Component& swipie, int formerPage, int page);
    ScreenId FindScreenOf(const Component* layout) const;

    std::map<ScreenId, Slot> slots;
    std::vector<Delegate<void()>> commands;
    std::vector<Delegate<void()>> running;
    std::vector<ScreenEvent> posted;
    std::vector<ScreenEvent> routed;
    AsciiString inputLock; // the only element that takes touches
};
}
