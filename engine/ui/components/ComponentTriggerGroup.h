#pragma once

#include "engine/ui/components/ComponentTrigger.h"

namespace Tavrel
{
// Fires one of its triggers. Files, scripts or code choose it by setting the index or the name.
class ComponentTriggerGroup : public Component
{
public:
    Property<int32_t> triggerIndex{this, "triggerIndex", -1}; // the trigger to fire; overrides the name
    Property<AsciiString> triggerName{this, "triggerName"};
    Property<bool> deferTriggerUntilUpdate{this, "deferTriggerUntilUpdate", false};
    Property<bool> resetOnFire{this, "resetOnFire", true}; // clears the choice after firing

    bool FireByIndex(int index);
    bool FireByName(const AsciiString& name);

    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

private:
    void FireFromProperties();
    void Fire(ComponentTrigger& trigger) const;

    bool isTakingBack = false;
};
}
