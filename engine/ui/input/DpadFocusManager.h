#pragma once

#include "engine/core/Event.h"
#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// Lets the player use screens without touching them: one component has the choice, directions move it to a neighbour,
// and the select button touches it. Components take part with their property "allowDpadFocus".
//
// The choice is there while a controller is plugged in, or from the first key of the keyboard until the next touch.
class DpadFocusManager
{
public:
    static DpadFocusManager& GetInstance();

    void Update(float seconds); // the interface does this once a frame
    void Reset();               // forgets all components
    bool isEnabled = true;

    ComponentVisual* GetFocusedComponent() const { return focused.Get(); }
    bool IsFocused(const Component& component) const { return focused.Get() == &component; }
    bool IsFocusedWithin(const Component& component) const; // below it
    // From 0 to 1 while it gains the focus, and back while it loses it.
    float GetFocusAnimationProgress(const Component& component) const;

    void SetFocus(ComponentVisual* component);
    // In the next update, if the component can have the focus then
    void RequestFocus(ComponentVisual& component) { request = {&component, false}; }
    void RequestTouch(ComponentVisual& component) { request = {&component, true}; }

    Event<ComponentVisual* /*old*/, ComponentVisual* /*new*/> focusChanged; // either may be none

private:
    enum class Direction
    {
        None,
        Up,
        Down,
        Left,
        Right
    };

    struct Focusable
    {
        GameCore::GameCoreEntityWeakPtr<ComponentVisual> component;
        Rectangle rectangle; // on the screen, without the growth that the focus brings
        bool isFocused = false;
        bool wasFocused = false; // before the last change
        float secondsSinceChange = 0;
        float growth = 1; // that is shown now

        float GetProgress() const;
    };

    struct Request
    {
        GameCore::GameCoreEntityWeakPtr<ComponentVisual> component;
        bool isTouch = false;
    };

    bool IsInUse();
    void RefreshFocusables();
    void CollectFocusables(Component& parent, std::vector<Focusable>& collected);
    void Animate(Focusable& focusable, float seconds);
    Focusable* Find(const Component* component);
    const Focusable* Find(const Component* component) const;
    ComponentVisual* ChooseFocus();
    ComponentVisual* TakeRequest(bool& isTouched);
    void Touch(const Focusable& focusable);
    static bool IsSelectDown();

    DpadStep ReadStep(float seconds);
    static Direction ReadHeldDirection();
    ComponentVisual* FindTarget(ComponentVisual& from, const DpadStep& step) const;
    ComponentVisual* FindInDirection(const Focusable& from, const DpadStep& step) const;

    std::vector<Focusable> focusables; // all that could have the focus now
    GameCore::GameCoreEntityWeakPtr<ComponentVisual> focused;
    GameCore::GameCoreEntityWeakPtr<ComponentVisual> lastFocused; // it gets the focus back when it reappears
    Request request;

    Direction heldDirection = Direction::None;
    float secondsToRepeat = 0;
    int repeats = 0;
    bool isKeyboardInUse = false;
    bool isFirstKey = false; // it shows the choice, and doesn't move it yet
};
}
