#pragma once

#include "engine/core/Event.h"
#include "engine/core/Rectangle.h"
#include "engine/entity/GameCoreEntity.h"

#include <memory>
#include <vector>

namespace Tavrel
{
class Component;
class ComponentGenericPage;
class ComponentVisual;

// What the player asks of the component with the focus in this frame.
struct DpadInput
{
    bool up = false;
    bool down = false;
    bool left = false;
    bool right = false;
    bool select = false; // as long as the button is held
};

// Steers the interface with a controller or the arrow keys: one component has the focus and stands out, a direction
// moves it to the nearest one there, and the select button taps it. Components take part that allow it.
//
// It works while a controller is connected, or from the first arrow or select key until the next touch.
class DpadFocusManager
{
public:
    DpadFocusManager();
    ~DpadFocusManager();

    void Update(float seconds);

    void SetFocus(ComponentVisual* component); // ignored for one that doesn't take part now
    ComponentVisual* GetFocusedComponent() const;
    bool IsFocusedWithin(const Component& component) const;                  // strictly below it
    float GetFocusAnimationProgress(const ComponentVisual& component) const; // 1: it has the focus, and grown

    // In the next update: gives it the focus, or taps it without that.
    void Request(ComponentVisual& component, bool isTapped);

    void OnTouched() { isSteeredByKeys = false; }

    Event<ComponentVisual* /*former*/, ComponentVisual* /*now*/> focusChanged; // either may be none
    bool isEnabled = true;

private:
    using Pointer = GameCore::GameCoreEntityWeakPtr<ComponentVisual>;
    enum Direction
    {
        None,
        Up,
        Down,
        Left,
        Right
    };
    struct Focusable;

    bool IsActive();
    void Refresh();
    void AddFocusables(Component& component, std::vector<std::unique_ptr<Focusable>>& former);
    float GetSeenPart(const ComponentVisual& component) const; // 0: it can't be seen
    void Animate(Focusable& focusable, float seconds) const;
    Focusable* Find(const ComponentVisual* component) const;
    ComponentVisual* ChooseDefault() const;

    DpadInput ReadInput(float seconds);
    Direction ReadHeldDirection() const;
    ComponentVisual* FindNamedTarget(ComponentVisual& from, const DpadInput& input) const;
    ComponentVisual* Search(const Rectangle& from, const DpadInput& input) const;
    ComponentVisual* StayInList(const Focusable& from, const DpadInput& input, ComponentVisual* found);
    ComponentVisual* FindIn(const ComponentGenericPage& page, const Rectangle& place) const;
    static void Tap(const Rectangle& rectangle);

    std::vector<std::unique_ptr<Focusable>> focusables; // in the order of the tree
    Pointer focus;
    Pointer lastFocus; // gets it back when it can be seen again
    Pointer requested;
    GameCore::GameCoreEntityWeakPtr<ComponentGenericPage> awaitedPage; // a list scrolls to it
    bool isRequestedTap = false;
    bool isSteeredByKeys = false;
    bool isWoken = false; // by a key in this frame: it shows the focus, and doesn't move it yet

    // A player who presses the select button to fly doesn't mean a panel that suddenly opens.
    bool hadNothing = false; // to focus, in the last frame
    bool isSelectHeldOver = false;
    float untilSelect = 0;

    Direction heldDirection = None;
    float untilRepeat = 0;
    float cutOffTime = 0; // for which most of what has the focus can't be seen
    int repeats = 0;
};
}
