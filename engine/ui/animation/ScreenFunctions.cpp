/*
 * Translates script calls into requests to the UserInterfaceManager and to single screens. Showing
 * a screen and loading one in the background both go through RequestScreen, which checks the
 * arguments first and hands over a trigger as a listener made by Fire. HideScreen and
 * TransitionToScreen instead start from a screen that exists and call its TransitionOut. A screen
 * that can't be found is logged and the script goes on, whereas a trigger that was asked for and
 * can't be found aborts it.
 */
#include "engine/ui/animation/UICallback.h"
#include "engine/ui/components/ComponentTrigger.h"
#include "engine/ui/core/UserInterfaceManager.h"

// Script functions that load, show, hide and remove screens.
namespace Tavrel
{
namespace
{
using OptionalText = std::optional<AsciiString>;

// Gives null both for a path that leads nowhere and for a component that isn't a trigger. Callers
// treat the two alike.
ComponentTrigger* FindTrigger(Component* self, const AsciiString& path)
{
    return GameCore::Cast<ComponentTrigger>(UICallback::ResolveComponent(self, path));
}

// A null trigger gives an empty listener, which lets RequestScreen fill both listener parameters
// without a case distinction.
ScreenEntry::Listener Fire(ComponentTrigger* trigger)
{
    if (!trigger)
        return {};
    // Holds the trigger weakly, because it may be gone by the time the screen is ready. Then
    // nothing is fired.
    return [weak = GameCore::GameCoreEntityWeakPtr<ComponentTrigger>(trigger)](ScreenEntry&)
    {
        if (ComponentTrigger* living = weak.Get())
            living->Fire();
    };
}

// Whether the screen is loaded or has a file. If not, logs which screen asked for it.
bool HasScreen(const Component& self, const AsciiString& name)
{
    const UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    const bool isThere = manager.FindScreen(name) || manager.ScreenFileExists(name);
    if (!isThere)
        LogScript(&self, "Screen not found: {0}", name);
    return isThere;
}

// Selects which of the two listeners of UserInterfaceManager::LoadScreen receives the trigger; the
// other one stays empty.
enum class Moment
{
    Loaded,
    TransitionIn
};

ScriptResult RequestScreen(Component* self, const AsciiString& name, const OptionalText& triggerPath, bool isShown,
                           bool inBackground, Moment moment)
{
    // The trigger is resolved now, relative to the caller, and not when the screen is ready. A
    // path that was passed must lead to a trigger even if it is empty; only a path left out means
    // that none is wanted.
    ComponentTrigger* trigger = triggerPath ? FindTrigger(self, *triggerPath) : nullptr;
    if (name.IsEmpty() || (triggerPath && !trigger))
        return ScriptResult::Abort;
    // A missing screen is no reason to abort: HasScreen logs it, nothing is loaded, and the
    // trigger doesn't fire.
    if (HasScreen(*self, name))
        UserInterfaceManager::GetInstance().LoadScreen(name, isShown, inBackground,
                                                       Fire(moment == Moment::Loaded ? trigger : nullptr),
                                                       Fire(moment == Moment::TransitionIn ? trigger : nullptr));
    return ScriptResult::Continue;
}

// Shows the screen without loading it in the background. The trigger waits for the transition in,
// not for the loading.
ScriptResult DisplayScreen(Component* self, AsciiString name, OptionalText onTransitionIn)
{
    return RequestScreen(self, name, onTransitionIn, true, false, Moment::TransitionIn);
}

// Differs from DisplayScreen only in that the loading takes place in the background.
ScriptResult BeginDisplayScreen(Component* self, AsciiString name, OptionalText onTransitionIn)
{
    return RequestScreen(self, name, onTransitionIn, true, true, Moment::TransitionIn);
}

// Loads in the background without showing the screen, so the trigger is tied to the end of
// loading; there is no transition in to wait for.
ScriptResult BeginLoadScreen(Component* self, AsciiString name, OptionalText onLoaded)
{
    return RequestScreen(self, name, onLoaded, false, true, Moment::Loaded);
}

// Loads within this call and therefore takes no trigger: the next statement can already use the
// screen.
ScriptResult LoadScreen(Component* self, AsciiString name)
{
    if (HasScreen(*self, name))
        UserInterfaceManager::GetInstance().LoadScreenNow(name);
    return ScriptResult::Continue;
}

ScriptResult RemoveScreen(Component* self, AsciiString name)
{
    // "this" stands for the screen that contains the caller. If there is none, the name becomes
    // empty and nothing is removed.
    if (name == "this")
    {
        const ComponentScreen* screen = self ? self->FindParentScreen() : nullptr;
        name = screen ? screen->GetName() : AsciiString();
    }
    // Queued and not carried out here, since the caller may belong to the very screen that goes
    // away.
    if (!name.IsEmpty())
        UserInterfaceManager::GetInstance().QueueRemoveScreen(name);
    return ScriptResult::Continue;
}

ScriptResult HideScreen(Component* self, OptionalText path, std::optional<bool> isRemoved, OptionalText onFinished)
{
    UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    const AsciiString target = path.value_or(AsciiString());
    // A path left out, an empty one, "this" and "parentscreen" in upper or lower case all mean the
    // caller's own screen. Other texts are looked up as paths and must lead to a ComponentScreen.
    const bool isOwn = target.IsEmpty() || target.EqualsNoCase(std::string_view("this")) ||
                       target.EqualsNoCase(std::string_view("parentscreen"));
    ComponentScreen* screen =
        isOwn ? self->FindParentScreen() : GameCore::Cast<ComponentScreen>(manager.FindComponentByPath(target));
    if (!screen)
    {
        LogScript(self, "UICallback_HideScreen> Failed to find parent screen of component {0}.", self->GetName());
        return ScriptResult::Continue;
    }
    // The listeners for the end of the transition are kept in the manager's entry, not in the
    // screen. Without an entry the script aborts, even if no trigger was passed.
    ScreenEntry* entry = manager.FindScreenEntry(screen->GetName());
    if (!entry)
        return ScriptResult::Abort;
    // Here an empty trigger path counts as none, unlike in RequestScreen.
    if (onFinished && !onFinished->IsEmpty())
    {
        ComponentTrigger* trigger = FindTrigger(self, *onFinished);
        if (!trigger)
            return ScriptResult::Abort;
        // Added before TransitionOut starts, so that the trigger isn't missed if the transition
        // ends at once.
        entry->transitionOutListeners.push_back(Fire(trigger));
    }
    // Unless the script asks for removal, the screen stays loaded and can be shown again.
    screen->TransitionOut(isRemoved.value_or(false));
    return ScriptResult::Continue;
}

ScriptResult TransitionToScreen(Component* self, AsciiString source, AsciiString target)
{
    UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    ComponentScreen* screen = source.EqualsNoCase(std::string_view("this"))
                                  ? self->FindParentScreen()
                                  : GameCore::Cast<ComponentScreen>(manager.FindComponentByPath(source));
    if (!screen)
    {
        LogScript(self, "TransitionToScreen> There is no screen \"{0}\" to leave.", source);
        return ScriptResult::Continue;
    }
    // The lambda can run after this function has returned, so it copies the target's name and
    // looks up the manager and the screen only then. The target may have been loaded or removed in
    // the meantime.
    screen->TransitionOut(
        [target](const ComponentScreen& left)
        {
            UserInterfaceManager& living = UserInterfaceManager::GetInstance();
            auto* next = GameCore::Cast<ComponentScreen>(living.FindComponentByPath(target));
            // A target that is already there is used as it is. Otherwise it is loaded on the spot,
            // and if it has no file either, HasScreen logs that on behalf of the screen being left
            // and nothing is shown.
            if (!next && HasScreen(left, target))
                next = living.LoadScreenNow(target);
            if (next)
                next->Show();
        });
    return ScriptResult::Continue;
}

ScriptResult ActivateConsole(Component*)
{
    UserInterfaceManager::GetInstance().SetDebuggerShown(true);
    return ScriptResult::Continue;
}

// The first text of an entry is the name scripts use, so it can't be changed without changing
// them. A parameter that scripts may leave out is a std::optional in the function's signature;
// keep the help text in step with it.
const ScriptFunction functions[] = {
    {"DisplayScreen", DisplayScreen,
     "@Function: DisplayScreen(string screenName, string onTransitionInComplete)@Description:  Load and Display the "
     "specified screen.\n\n@Param 1: screenName: The screen name. No path, no extension.@Param 2: "
     "onTransitionInComplete: The trigger to invoke once TransitionIn has finished."},
    {"BeginDisplayScreen", BeginDisplayScreen,
     "@Function: BeginDisplayScreen(string screenName, string onTransitionInComplete)@Description:  Asynchronously "
     "Load and Display the specified screen.\n\n@Param 1: screenName: The screen name. No path, no extension.@Param 2: "
     "onTransitionInComplete: The trigger to invoke once TransitionIn has finished."},
    {"BeginLoadScreen", BeginLoadScreen,
     "@Function: BeginLoadScreen(string screenName, string onLoad)@Description:  Asynchronously Load the specified "
     "screen.\n\n@Param 1: screenName: The screen name. No path, no extension.@Param 2: onLoad: The trigger to invoke "
     "once load has finished."},
    {"LoadScreen", LoadScreen,
     "@Function: LoadScreen(string screenName)@Description:  Load the specified screen and hide it.\n\n@Param 1: "
     "screenName: The screen name. No path, no extension."},
    {"RemoveScreen", RemoveScreen,
     "@Function: RemoveScreen(string screenName)@Description:  Unload the specified screen. No transition.\n\n@Param "
     "1: screenName: The screen name."},
    {"HideScreen", HideScreen,
     "@Function: HideScreen(ComponentScreen targetScreen=this, bool removeWhenFinished=false)@Description:  Hides the "
     "specified screen. Transitions it out.\n  If removeWhenFinished==true, Unloads the screen as well.\n\n@Param 1: "
     "screenName: The screen to hide.  use this, or parentscreen, or empty, to hide the current screen.@Param 2: "
     "removeWhenFinished : When TRUE, the screen is Unloaded upon TransitionOut finished.@Param 3: onFinished : Call "
     "this Trigger when TransitionOut finishes."},
    {"TransitionToScreen", TransitionToScreen,
     "@Function: TransitionToScreen(string sourceScreen, string targetScreen)@Description:  Transition to the "
     "specified "
     "screen.\n\n@Param 1: sourceScreen : The source screen will transition Out.@Param 2: targetScreen : The target "
     "screen will load and transition In."},
    {"ActivateConsole", ActivateConsole, "@Function: ActivateConsole()@Description:  Activate the UIDebugger screen"},
};
}
}
