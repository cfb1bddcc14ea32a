/*
 * Lets scripts set properties, enable and disable components, change their state or layout, and
 * send messages. Most functions work on one component, which arrives either resolved or as a path
 * that UICallback::ResolveComponent looks up from the calling component. Each then chooses how a
 * missing target affects the script: Continue where the step can be skipped, Abort where the
 * following statements shouldn't run. Work that concerns more than one component, such as
 * messages, styles and calls put off until later, goes through UserInterfaceManager.
 */
#include "engine/ui/animation/UICallback.h"
#include "engine/ui/core/UserInterfaceManager.h"

// Script functions that change components.
namespace Tavrel
{
namespace
{
ScriptResult SetProperty(Component* self, Component* target, AsciiString property, AsciiString value)
{
    // A null target is skipped without a log, and an unknown property is logged; the script goes
    // on in both cases.
    if (!target)
        return ScriptResult::Continue;
    if (UIPropertyMapEntryGeneric* entry = target->FindProperty(property))
        entry->FromString(value);
    else
        LogScript(self, "UICallback_SetProperty> Property not found. \"{0}\" Component: {1}", property,
                  target->GetFullPath());
    return ScriptResult::Continue;
}

ScriptResult EnableComponent(Component*, Component* target)
{
    // Aborts without a log, while DisableComponent reports the same case.
    if (!target)
        return ScriptResult::Abort;
    target->SetEnabled(true);
    return ScriptResult::Continue;
}

ScriptResult DisableComponent(Component* self, Component* target, std::optional<bool> stopsAnimations)
{
    if (!target)
    {
        LogScript(self, "UICallback_DisableComponent::Call> Target not found.");
        return ScriptResult::Abort;
    }
    target->SetEnabled(false);
    // Animations go on unless the script asks otherwise. If it does, they stop on the descendants
    // too.
    if (stopsAnimations.value_or(false))
        target->StopAllAnimations(true);
    return ScriptResult::Continue;
}

// Hides the first one at the end of the update, so that one of them is visible in every frame.
ScriptResult SwapEnableComponents(Component* self, Component* hidden, Component* shown)
{
    // Both are checked before either changes, so a failed swap leaves the screen as it was. If
    // both are missing, the log names hideComponent.
    if (!hidden || !shown)
    {
        LogScript(self, "{0} not found.", hidden ? "showComponent" : "hideComponent");
        return ScriptResult::Abort;
    }
    shown->SetEnabled(true);
    // The component may be destroyed before the queued call runs, so the call holds a weak pointer
    // and does nothing if it is gone. If a script passes the same component twice, it is enabled
    // now and ends up disabled.
    UserInterfaceManager::GetInstance().QueueCall(
        [weak = GameCore::GameCoreEntityWeakPtr<Component>(hidden)]
        {
            if (Component* component = weak.Get())
                component->SetEnabled(false);
        });
    return ScriptResult::Continue;
}

ScriptResult SetCurrentState(Component* self, AsciiString path, AsciiString state)
{
    Component* target = UICallback::ResolveComponent(self, path);
    if (!target)
        return ScriptResult::Abort;
    // An unknown state is logged and the script goes on, whereas a path that leads nowhere has
    // already aborted it.
    if (!target->SetState(state))
        LogScript(self, "State not found. \"{0}\" Component: {1}", state, target->GetFullPath());
    return ScriptResult::Continue;
}

ScriptResult InvalidateLayout(Component* self, std::optional<AsciiString> path)
{
    // A path that is left out or empty means the calling component. A path that can't be resolved
    // doesn't fall back to it: then no layout is invalidated.
    Component* target = path && !path->IsEmpty() ? UICallback::ResolveComponent(self, *path) : self;
    if (target)
        target->InvalidateLayout();
    return ScriptResult::Continue;
}

ScriptResult ResetComponent(Component*, Component* target)
{
    // Resetting a missing component counts as done, so the script continues.
    if (target)
        target->Reset();
    return ScriptResult::Continue;
}

// The calling component is passed along as the sender, and content that is left out becomes an
// empty text.
ScriptResult SendMessage(Component* self, AsciiString type, std::optional<AsciiString> content)
{
    const UIMessage message{ParseMessageType(type), self, content.value_or(AsciiString()), 0, 0};
    // A type that is None or below isn't broadcast, and the script continues as if it had been.
    // For a real type, the result of the broadcast decides: false aborts the script.
    if (message.type <= UIMessageType::None)
        return ScriptResult::Continue;
    return UserInterfaceManager::GetInstance().BroadcastMessage(message) ? ScriptResult::Continue : ScriptResult::Abort;
}

ScriptResult LoadComponentStyleSet(Component*, AsciiString path)
{
    // This is a request, and no result comes back: Continue doesn't tell the script that the
    // styles are in place.
    UserInterfaceManager::GetInstance().RequestStyleOverrideFile(path);
    return ScriptResult::Continue;
}

// Shared by the nine SetProperty names in the table below, which all call the same function.
constexpr const char* SetPropertyHelp =
    "@Function: SetProperty(Component target, string propertyName, value propertyValue)@Description:  Set the "
    "specified property value on the target component.\n\n@Param 1: target : The target component.@Param 2: "
    "propertyName : The name of the property.@Param 3: propertyValue : The property value.";

const ScriptFunction functions[] = {
    // The property's own type decides how the text is read, whatever the function's name says.
    {"SetProperty", SetProperty, SetPropertyHelp},
    {"SetProperty_bool", SetProperty, SetPropertyHelp},
    {"SetProperty_string", SetProperty, SetPropertyHelp},
    {"SetProperty_vector2", SetProperty, SetPropertyHelp},
    {"SetProperty_vector3", SetProperty, SetPropertyHelp},
    {"SetProperty_float", SetProperty, SetPropertyHelp},
    {"SetProperty_rotation", SetProperty, SetPropertyHelp},
    {"SetProperty_int", SetProperty, SetPropertyHelp},
    {"SetProperty_colour", SetProperty, SetPropertyHelp},
    {"EnableComponent", EnableComponent,
     "@Function: EnableComponent(Component target)@Description:  Enables the specified component.\n\n@Param 1: target: "
     "The target component."},
    {"DisableComponent", DisableComponent,
     "@Function: DisableComponent(Component target, bool stopAllAnimations=false)@Description:  Disables the target "
     "component.\n  Stops all animations, if specified.\n\n@Param 1: target: The target component.@Param 2: "
     "stopAllAnimations: When TRUE, stops all animations on the component as well."},
    {"SwapEnableComponents", SwapEnableComponents,
     "@Function: SwapEnableComponents(Component hideComponent, Component showComponent)@Description:  Disables the "
     "hideComponent, Shows the showComponent.\n  Ensures there is no visible 'gap' between hide and show."},
    {"SetCurrentState", SetCurrentState,
     "@Function: SetCurrentState(string componentPath, string stateName)@Description:  Set the current state on the "
     "specified component.\n  All child components will also have their state set.\n\n@Param 1: componentPath : The "
     "path to the target component.@Param 2: stateName : The desired state name."},
    {"InvalidateLayout", InvalidateLayout,
     "@Function: InvalidateLayout(Component target=this)@Description:  Invalidates the layout of the specified "
     "component.\n  On next update, the component layout will be refreshed.\n\n  If the target is not a "
     "ComponentVisual, the message is sent up the tree.\n\n@Param 1: target: The target component."},
    {"ResetComponent", ResetComponent,
     "ResetComponent - Resets the component properties to their original loaded state.\n Parameters:\n  Component* - "
     "The target ComponentTrigger.\n@Function: ResetComponent(Component target)@Description:  Reset the component.\n  "
     "Restore all its property values to their backups.\n\n@Param 1: target: The Component to reset."},
    {"SendMessage", SendMessage,
     "@Function: SendMessage(string messageType, string messageContent=\"\")@Description:  Send a message to the "
     "UIManager, which then broadcasts to all listeners.\n\n@Param 1: messageType : The type of message.@Param 2: "
     "messageContent : The message content."},
    {"LoadComponentStyleSet", LoadComponentStyleSet,
     "@Function: LoadComponentStyleSet(string vssFilePath)@Description:  Load the specified VelloUI Style Set (vss) "
     "file\n  Overrides any root styles.\n\n@Param 1: vssFilePath: The path to the .vss file."},
};
}
}
