#pragma once

#include "engine/ui/core/Component.h"

namespace Tavrel
{
// A named event: files, scripts and code fire it, which runs its script and calls its listeners. It is invisible, isn't
// updated and takes no input.
class ComponentTrigger : public Component
{
public:
    Property<AsciiString> triggerPacket{this, "triggerPacket"}; // only read by name
    Property<bool> trigger{this, "trigger", false};             // setting it fires the trigger
    Property<AsciiString> triggerIn{this, "triggerIn"};         // the game event that fires this trigger
    Property<AsciiString> triggerOut{this, "triggerOut"}; // name of the screen event that the trigger sends to the game

    ComponentEvent<> triggerEvent{this, "OnTrigger"};
    Event<ComponentTrigger&, Component*> triggerListeners; // with the component that caused it, if any

    void Fire(Component* invoker = nullptr);

    UIPropertyMapEntryGeneric* GetStandardProperty(int kind) override { return kind == 4 ? &trigger : nullptr; }
    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    virtual void OnTriggered() {} // called after all listeners
};

// Triggers work behind the scenes. This disables and hides one again if a file or a script has enabled or shown it.
void HideTrigger(Component& component);
}
