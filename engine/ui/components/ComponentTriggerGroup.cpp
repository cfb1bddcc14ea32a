#include "engine/ui/components/ComponentTriggerGroup.h"

#include "engine/core/Log.h"
#include "engine/ui/components/ComponentTrigger.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentTriggerGroup, Component> registration(
    "ComponentTriggerGroup",
    {.isUpdated = TakesPart::No, .isDrawn = TakesPart::No, .kinds = {"Component"}, .childKinds = {"ComponentTrigger"}});
}

bool ComponentTriggerGroup::FireByIndex(int index)
{
    int skipped = 0;
    for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
        if (auto* trigger = GameCore::Cast<ComponentTrigger>(child); trigger && skipped++ == index)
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

bool ComponentTriggerGroup::FireFromProperties()
{
    const int index = triggerIndex;
    const AsciiString name = triggerName;
    if (resetOnFire)
    {
        triggerIndex = -1;
        triggerName = AsciiString();
    }
    if (index >= 0)
        return FireByIndex(index);
    return !name.IsEmpty() && FireByName(name);
}

void ComponentTriggerGroup::Fire(ComponentTrigger& trigger)
{
    if (!deferTriggerUntilUpdate)
        return trigger.Fire();
    UserInterfaceManager::GetInstance().QueueCall(
        [waiting = GameCore::GameCoreEntityWeakPtr<ComponentTrigger>(&trigger)]
        {
            if (ComponentTrigger* alive = waiting.Get())
                alive->Fire();
        });
}

void ComponentTriggerGroup::OnLoaded()
{
    Component::OnLoaded();
    StayOff();
    FireFromProperties();
}

void ComponentTriggerGroup::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    Component::OnPropertyChanged(property);
    if (!IsLoaded())
        return;
    if (&property == &enabled || &property == &visible || &property == &inputEnabled)
        StayOff();
    else if (&property == &triggerIndex || &property == &triggerName)
        FireFromProperties();
}

void ComponentTriggerGroup::StayOff()
{
    enabled = false;
    visible = false;
    inputEnabled = false;
}
}
