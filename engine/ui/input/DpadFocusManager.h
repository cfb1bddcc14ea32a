#pragma once

#include "engine/core/Event.h"
#include "engine/core/Rectangle.h"
#include "engine/entity/GameCoreEntity.h"
#include "engine/ui/input/DpadReader.h"

#include <memory>
#include <vector>

namespace Tavrel
{
class Component;
class ComponentGenericPage;
class ComponentVisual;

// Lets the player use the interface with a controller or the arrow keys. One component has the focus and is
// highlighted; a direction moves the focus to the nearest component there, and the select button taps it. Only
// components with allowDpadFocus take part.
//
// Active while a controller is connected, or from the first arrow or select key until the next touch.
class DpadFocusManager
{
public:
    DpadFocusManager();
    ~DpadFocusManager();

    void Update(float seconds);

    void SetFocus(ComponentVisual* component); // ignored if it can't have the focus now
    ComponentVisual* GetFocusedComponent() const;
    bool IsFocusedWithin(const Component& component) const;                  // a component below it has the focus
    float GetFocusAnimationProgress(const ComponentVisual& component) const; // 1: focused and fully grown

    // In the next update: gives it the focus, or only taps it.
    void Request(ComponentVisual& component, bool isTapped);

    // What the player has used last: with keys, or, if there's no focus, with a finger. May be null.
    ComponentVisual* GetChosen() const;
    void OnTouched(ComponentVisual* button); // null: something that can't get the focus

    Event<ComponentVisual* /*former*/, ComponentVisual* /*now*/> focusChanged; // either may be null
    Event<> placed; // in every frame, once the focused component is where it will be drawn
    bool isEnabled = true;

private:
    using Pointer = GameCore::GameCoreEntityWeakPtr<ComponentVisual>;
    struct Focusable;

    bool IsActive();
    void Rest(float seconds);
    void Refresh();
    void AddFocusables(Component& component, std::vector<std::unique_ptr<Focusable>>& former);
    float GetSeenPart(const ComponentVisual& component) const; // 0: invisible
    void Animate(Focusable& focusable, float seconds) const;
    Focusable* Find(const ComponentVisual* component) const;
    void KeepOrReplaceFocus(float seconds);
    ComponentVisual* ChooseDefault(bool isDirected) const;

    void Steer(const Focusable& current, DpadInput input); // taps the focused component, or moves the focus
    ComponentVisual* FindNamedTarget(ComponentVisual& from, const DpadInput& input) const;
    ComponentVisual* Search(const Rectangle& from, const DpadInput& input) const;
    ComponentVisual* StayInList(const Focusable& from, const DpadInput& input, ComponentVisual* found);
    ComponentVisual* FindIn(const ComponentGenericPage& page, const Rectangle& place) const;
    static void Tap(const Rectangle& rectangle);

    std::vector<std::unique_ptr<Focusable>> focusables; // in tree order
    Pointer focus;
    Pointer lastFocus; // gets the focus back when it is visible again
    Pointer requested;
    Pointer touched;                                                   // the last button under a finger
    GameCore::GameCoreEntityWeakPtr<ComponentGenericPage> awaitedPage; // a list scrolls to it
    bool isRequestedTap = false;
    bool isDefault = false; // nobody has chosen the focus: it moves when something more important appears
    bool isLastDefault = false;
    bool isSteeredByKeys = false;
    bool isWoken = false; // a key has just activated the focus; it doesn't move yet in this frame

    float cutOffTime = 0;  // seconds for which the focused component has been mostly hidden
    int missingFrames = 0; // for which the focused component has been gone

    DpadReader reader;
    bool hadNothing = false; // there was nothing to focus in the last frame
};
}
