#pragma once

#include "engine/core/Event.h"
#include "engine/ui/core/Component.h"

namespace Tavrel::VelloUI
{
// Base of effects that change a property of their parent while they are enabled: rotation, shaking, swinging. They only
// change the value that is shown, so the parent looks as before when the effect stops.
//
// Derived classes override ApplyToTarget. If they need the time, they also override Update and call the base class at
// the end.
class UIModifier : public Component
{
public:
    Property<bool> toggle{this, "toggle", false}; // set it to start or stop the modifier; resets itself to false

    Event<UIModifier&> startedEvent;
    Event<UIModifier&> stoppedEvent;

    virtual void Play(); // restarts it if it is active
    void Stop();
    bool IsActive() const { return isActive; } // true from the first update after it was started

    Component* GetTarget() const; // the parent, or the group's parent
    virtual float GetTimeStep(float seconds) const;

    UIPropertyMapEntryGeneric* GetStandardProperty(int kind) override; // 4: toggle
    void Update(float seconds) override;
    void OnEnabledFirstUpdate() override;
    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    virtual void ApplyToTarget(Component&) {} // called every frame
    virtual void OnModifierStarted() { startedEvent(*this); }
    virtual void OnModifierStopped() { stoppedEvent(*this); }

    // Shows the property with the offset added to one of its numbers (x, y, z, w or red, green, blue, alpha). What
    // other modifiers do to the other numbers is kept. Does nothing if the property has no such number.
    void ShowWithOffset(UIPropertyMapEntryGeneric& property, int axis, float offset);

private:
    bool isActive = false;
};
}
