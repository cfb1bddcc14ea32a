/*
 * Fires triggers and passes the event on in a fixed order: the trigger's own event, the listeners,
 * the interface manager and last OnTriggered. Scripts reach Fire through a target component, or
 * leave it to the parent screen to look up an id. Setting the trigger property fires as well and
 * then resets it. Loading and property changes both lead to HideTrigger, which switches off what a
 * file or script has switched on.
 */
#include "engine/ui/components/ComponentTrigger.h"

#include "engine/ui/components/ComponentScreen.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentTrigger, Component> registration("ComponentTrigger",
                                                                      {.isUpdated = TakesPart::No,
                                                                       .isDrawn = TakesPart::No,
                                                                       .kinds = {"Component", "ComponentTrigger"},
                                                                       .childKinds = {""}});

ScriptResult InvokeTrigger(Component* self, Component* target)
{
    if (!target)
        LogScript(self, "InvokeTrigger> Target trigger not found.");
    else if (auto* trigger = GameCore::Cast<ComponentTrigger>(target))
        trigger->Fire(self);
    else
        LogScript(self, "InvokeTrigger> Target component '{0}' is not a ComponentTrigger.", target->GetName());
    return ScriptResult::Continue;
}

ScriptResult InvokeCodeTrigger(Component* self, AsciiString id)
{
    // Without a component or a parent screen, this ends like an unknown id: it logs and returns
    // Abort. InvokeTrigger returns Continue even if its target is missing.
    ComponentScreen* screen = self ? self->FindParentScreen() : nullptr;
    if (screen && screen->FireCodeTrigger(id, self))
        return ScriptResult::Continue;
    LogScript(self, "InvokeCodeTrigger> Trigger not found: triggers.code.{0}", id);
    return ScriptResult::Abort;
}

const ScriptFunction invokeTrigger(
    "InvokeTrigger", InvokeTrigger,
    "@Function: InvokeTrigger(ComponentTrigger target)@Description:  Gets the specified ComponentTrigger, and calls "
    "its' Fire() function.\n@Param 1: target: The target trigger.");

const ScriptFunction invokeCodeTrigger(
    "InvokeCodeTrigger", InvokeCodeTrigger,
    "@Function: InvokeCodeTrigger(string triggerId)@Description:  Invoke a Code Trigger\n\nTypically created by the "
    "game code, but can also be designer-driven.\nThe trigger that is called is found in:\n  "
    "parentScreen.triggers.code.<triggerId>\n@Param 1: triggerId: The name of the Trigger. That is the ID only. Do not "
    "include path as it is auto-included (see above).");
}

void ComponentTrigger::Fire(Component* invoker)
{
    const SmartPtr<ComponentTrigger> self(this); // a listener may remove its screen
    triggerEvent(*this);
    triggerListeners(*this, invoker);
    UserInterfaceManager::GetInstance().triggerFired(*this, invoker);
    OnTriggered();
}

void ComponentTrigger::OnLoaded()
{
    Component::OnLoaded();
    HideTrigger(*this);
}

void ComponentTrigger::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    Component::OnPropertyChanged(property);
    if (!IsLoaded())
        return;
    HideTrigger(*this);
    // The value is tested too, because the reset below comes back here and must not fire again.
    if (&property == &trigger && trigger)
    {
        // A listener may remove its screen, but the property is still being set.
        UserInterfaceManager::GetInstance().QueueCall([self = SmartPtr<ComponentTrigger>(this)] {});
        Fire();
        // The property stays true while the listeners run. The queued call above holds a
        // reference, so this write is still valid if one of them has removed the screen.
        trigger = false;
    }
}

void HideTrigger(Component& component)
{
    // Writing may lead back here through OnPropertyChanged. That ends, because a property that is
    // already false isn't written.
    for (Property<bool>* property : {&component.enabled, &component.visible, &component.inputEnabled})
        if (*property)
            *property = false;
}
}
