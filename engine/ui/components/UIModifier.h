#pragma once

#include "engine/core/Event.h"
#include "engine/ui/core/Component.h"

namespace Tavrel::VelloUI
{
// Base of what changes a property of its parent for as long as it is enabled: turns it, shakes it, lets it swing. It
// hides the property's own value and never changes it, so that the parent is as before once the modifier has stopped.
//
// A modifier overrides ApplyToTarget, and Update when time matters to it: first its own, then the base class's.
class UIModifier : public Component
{
public:
    Property<bool> toggle{this, "toggle", false}; // true starts or stops it, and is false again

    Event<UIModifier&> startedEvent;
    Event<UIModifier&> stoppedEvent;

    virtual void Play(); // from the start, also when it is active already
    void Stop();
    bool IsActive() const { return isActive; } // from the first update after its start

    Component* GetTarget() const; // the parent; for those in a group the group's
    virtual float GetTimeStep(float seconds) const;

    UIPropertyMapEntryGeneric* GetStandardProperty(int kind) override; // 4 toggle
    void Update(float seconds) override;
    void OnEnabledFirstUpdate() override;
    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    virtual void ApplyToTarget(Component&) {} // in each frame
    virtual void OnModifierStarted() { startedEvent(*this); }
    virtual void OnModifierStopped() { stoppedEvent(*this); }

    // Shows a property with one of its numbers (x, y, z, w or red, green, blue, alpha) that much greater than it is.
    // The other numbers keep what other modifiers do to them. Does nothing if the property doesn't have that number.
    void ShowWithOffset(UIPropertyMapEntryGeneric& property, int axis, float offset);

private:
    Vector4 shownNumbers; // by ShowWithOffset, the last time
    bool isActive = false;
};
}
