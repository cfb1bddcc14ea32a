/*
 * Fires one trigger of a group, chosen by index or name. Loading and changes to either property
 * lead to FireFromProperties, which copies the choice, clears it if resetOnFire is set, and then
 * fires. The trigger fires at once or through the interface manager's queue.
 */
#include "engine/ui/components/ComponentTriggerGroup.h"

#include "engine/core/Log.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentTriggerGroup, Component>
    registration("ComponentTriggerGroup", {.isDrawn = TakesPart::No, .childKinds = {"ComponentTrigger"}});
}

void ComponentTriggerGroup::OnLoaded()
{
    Component::OnLoaded();
    HideTrigger(*this);
    FireFromProperties();
}

void ComponentTriggerGroup::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    Component::OnPropertyChanged(property);
    if (!IsLoaded())
        return;
    HideTrigger(*this);
    if (&property == &triggerIndex || &property == &triggerName)
        FireFromProperties();
}

void ComponentTriggerGroup::FireFromProperties()
{
    // Without this check, resetting the index would come back here while the name is still set,
    // and fire that trigger too.
    if (isTakingBack)
        return;
    // The copies allow clearing before firing, so a new choice made by a listener isn't wiped out
    // afterwards.
    const int index = triggerIndex;
    const AsciiString name = triggerName;
    if (resetOnFire)
    {
        isTakingBack = true;
        triggerIndex = -1;
        triggerName = AsciiString();
        isTakingBack = false;
    }
    if (index >= 0)
        FireByIndex(index);
    else if (!name.IsEmpty())
        FireByName(name);
}

bool ComponentTriggerGroup::FireByIndex(int index)
{
    int left = index;
    // Children that aren't triggers don't count: among a text, trigger A and trigger B, index 1 is
    // B.
    for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
        if (auto* trigger = GameCore::Cast<ComponentTrigger>(child); trigger && left-- == 0)
        {
            Fire(*trigger);
            return true;
        }
    Log("TriggerGroup::Fire> Index out of range: {0}.", index);
    return false;
}

bool ComponentTriggerGroup::FireByName(const AsciiString& name)
{
    auto* trigger = GameCore::Cast<ComponentTrigger>(FindDescendant(name));
    if (trigger)
        Fire(*trigger);
    else
        Log("TriggerGroup::Fire> Trigger not found: {0}.", name);
    return trigger != nullptr;
}

void ComponentTriggerGroup::Fire(ComponentTrigger& trigger) const
{
    if (!deferTriggerUntilUpdate)
        return trigger.Fire();
    // The trigger may be gone when the queued call runs, so the queue holds a weak pointer.
    // FireByIndex and FireByName have returned true by then.
    UserInterfaceManager::GetInstance().QueueCall(
        [weak = GameCore::GameCoreEntityWeakPtr<ComponentTrigger>(&trigger)]
        {
            if (ComponentTrigger* living = weak.Get())
                living->Fire();
        });
}
}
