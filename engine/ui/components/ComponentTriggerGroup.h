#pragma once

#include "engine/ui/core/Component.h"

namespace Tavrel
{
class ComponentTrigger;

// Several triggers of which one is fired by its number or its name: a file, a script or a binding writes it into a
// property. The group is neither seen nor takes input.
class ComponentTriggerGroup : public Component
{
public:
    Property<int32_t> triggerIndex{this, "triggerIndex", -1}; // among the triggers that are its children
    Property<AsciiString> triggerName{this, "triggerName"};   // anywhere below; while there is no index
    Property<bool> deferTriggerUntilUpdate{this, "deferTriggerUntilUpdate", false};
    Property<bool> resetOnFire{this, "resetOnFire", true}; // so that the same value can be written again

    bool FireByIndex(int index); // false when there is none
    bool FireByName(const AsciiString& name);
    bool FireFromProperties();

    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

private:
    void Fire(ComponentTrigger& trigger);
    void StayOff();
};
}
