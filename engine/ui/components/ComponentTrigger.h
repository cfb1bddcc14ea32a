#pragma once

#include "engine/ui/core/Component.h"

namespace Tavrel
{
// A named point at which something happens: files, scripts and code fire it, its script and its listeners act. It is
// neither seen nor updated, and takes no input.
class ComponentTrigger : public Component
{
public:
    Property<AsciiString> triggerPacket{this, "triggerPacket"}; // read by name only
    Property<bool> trigger{this, "trigger", false};             // setting it fires the trigger
    Property<AsciiString> triggerIn{this, "triggerIn"};         // the game's event that fires it
    Property<AsciiString> triggerOut{this, "triggerOut"};       // what the game connects to it

    ComponentEvent<> triggerEvent{this, "OnTrigger"};
    Event<ComponentTrigger&, Component*> triggerListeners; // with the component on whose behalf it was fired, if any

    void Fire(Component* invoker = nullptr);

    UIPropertyMapEntryGeneric* GetStandardProperty(int kind) override { return kind == 4 ? &trigger : nullptr; }
    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    virtual void OnTriggered() {} // after all listeners were called
};
}
