/*
 * Runs a small state machine that fills this component with copies of another screen's children.
 * While the loader is visible, Update moves it from Empty through Loading and TransitionIn to
 * Shown. Hiding it or naming another screen leads from Shown through TransitionOut and Clearing,
 * then back to Loading or Empty. loadedName is the screen that was last requested, whereas
 * screenName is the one that is wanted; a difference between the two makes shown content outdated.
 * The script function at the top reaches the same machine through SetContent.
 */
#include "engine/ui/components/ComponentLazyLoader.h"

#include "engine/core/Log.h"
#include "engine/ui/components/ComponentDataSource.h"
#include "engine/ui/components/ComponentTrigger.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentLazyLoader, ComponentVisual> registration("ComponentLazyLoader",
                                                                               {.isDrawn = TakesPart::No});

ScriptResult SetLazyLoaderContent(Component* self, AsciiString path, AsciiString screenName,
                                  std::optional<AsciiString> triggerPath)
{
    Component* target = UserInterfaceManager::GetInstance().ResolvePath(*self, path);
    auto* loader = GameCore::Cast<ComponentLazyLoader>(target);
    if (!loader)
    {
        LogScript(self, target ? "Component is not a LazyLoader: \"{0}\"" : "Could not find lazyLoader: \"{0}\"", path);
        return ScriptResult::Abort;
    }
    // The component that runs the script becomes the invoker, so the trigger path is resolved from
    // there and not from the loader. Without a third argument the path is empty and no trigger
    // fires.
    loader->SetContent(screenName, self, triggerPath.value_or(AsciiString()));
    return ScriptResult::Continue;
}

const ScriptFunction setLazyLoaderContent(
    "SetLazyLoaderContent", SetLazyLoaderContent,
    "@Function: SetLazyLoaderContent(string lazyLoader, string screenName, string triggerPathTo)@Description:  Set the "
    "LazyLoader's content screen name\n  If Enabled and Visible, the LazyLoader will begin streaming in this "
    "content.\n  Will call specified trigger once done.\n\n@Param 1: lazyLoader    : The target lazy loader.@Param 2: "
    "screenName    : Screen's name.@Param 3: triggerPathTo : The trigger to call when finished.");
}

// Replaces a trigger that hasn't fired yet. If the wanted screen is already in place, the trigger
// fires at once, since no further loading would do it; otherwise TakeContent fires it later.
// Without an invoker there is nothing to resolve the path from, so it is dropped.
void ComponentLazyLoader::SetContent(const AsciiString& screen, Component* invoker, const AsciiString& triggerPath)
{
    triggerInvoker = invoker;
    loadedTrigger = invoker ? triggerPath : AsciiString();
    if ((state == State::TransitionIn || state == State::Shown) && screen == loadedName)
        FireLoadedTrigger();
    screenName = screen;
}

void ComponentLazyLoader::Update(float seconds)
{
    ComponentVisual::Update(seconds);
    const State formerState = state;
    // Must be determined before the switch: BeginLoading overwrites loadedName, and the Shown case
    // still needs the answer afterwards to start the transition out.
    const bool isOutdated = loadedName != *screenName;
    secondsLeft -= seconds;
    switch (state)
    {
    case State::Empty:
        if (IsVisible())
            BeginLoading();
        break;
    case State::Loading: CheckLoading(); break;
    case State::TransitionIn:
        if (secondsLeft < 0)
            state = State::Shown;
        break;
    case State::Shown:
        if (IsVisible() && isOutdated)
            BeginLoading(); // while the old content fades out
        // Replaces the state that BeginLoading has just set, because the old children have to
        // leave first. Clearing then goes on to Loading, where the new screen may be ready
        // already.
        if (!IsVisible() || isOutdated)
            BeginTransition(State::TransitionOut, transitionOutAnimation);
        break;
    case State::TransitionOut:
        if (secondsLeft < 0)
            state = State::Clearing;
        break;
    case State::Clearing:
        ClearContent();
        state = IsVisible() ? State::Loading : State::Empty;
        break;
    }
    // Empty and Shown can rest until something else wakes the component. The other states depend
    // on time or on the screen manager, and a change of state needs one more update to act on it.
    const bool isWaitingForChanges = state == formerState && (state == State::Empty || state == State::Shown);
    if (!isWaitingForChanges)
        Wake();
}

// Otherwise it would load itself again and again.
bool ComponentLazyLoader::IsWithin(const AsciiString& screen) const
{
    // Copied content hangs below a loader and not below its own screen, so a loader among the
    // ancestors counts as the screen it has loaded. For example, a loader inside content copied
    // from "Shop" finds "shop" here, because case is ignored.
    for (const Component* ancestor = GetUIParent(); ancestor; ancestor = ancestor->GetUIParent())
    {
        const auto* loader = GameCore::Cast<ComponentLazyLoader>(ancestor);
        if (loader ? loader->loadedName.EqualsNoCase(screen)
                   : ancestor->IsKindOf<ComponentScreen>() && ancestor->GetName().EqualsNoCase(screen))
            return true;
    }
    return false;
}

void ComponentLazyLoader::BeginLoading()
{
    loadedName = screenName;
    if (IsWithin(loadedName))
    {
        LogOnce("{0}: this loader is part of the screen \"{1}\", which it should load", GetFullPath(), loadedName);
        return Fail();
    }
    UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    // A screen that the manager knows already is used as it is. If the request is turned down, the
    // state stays unchanged and OnLoadingStarted isn't raised.
    if (!manager.FindScreen(loadedName) && !manager.LoadScreen(loadedName, false, true))
        return;
    state = State::Loading;
    loadingStarted(*this);
}

void ComponentLazyLoader::CheckLoading()
{
    const ScreenEntry* entry = UserInterfaceManager::GetInstance().FindScreenEntry(loadedName);
    // The entry can disappear while this loader waits or fades out its old content. Going back to
    // Empty requests the screen again if the loader is visible. An entry that has neither failed
    // nor got its screen leaves the state at Loading, and the next update asks again.
    if (!entry)
        state = State::Empty;
    else if (entry->state == ScreenEntry::State::Failed)
        Fail();
    else if (entry->screen)
        TakeContent(*entry);
}

// Hides it, so that it doesn't try again in every frame. Listeners may name another screen instead.
void ComponentLazyLoader::Fail()
{
    state = State::Empty;
    loadingFailed(*this);
    if (loadedName == *screenName)
        visible = false;
}

// Copies the content, because the screen itself may be shown and other loaders may need it.
void ComponentLazyLoader::TakeContent(const ScreenEntry& entry)
{
    // Shares ownership of the screen until the method returns, so the walk over its children
    // doesn't depend on the entry keeping it.
    const SmartPtr<ComponentScreen> screen = entry.screen;
    if (GetFirstChild())
    {
        Log("LazyLoader has content already. {0} Clearing...", GetName());
        ClearContent();
    }
    for (const Component* child = screen->GetFirstChild(); child; child = child->GetNextSibling())
        if (!child->IsKindOf<VelloUI::ComponentDataSource>())
            if (const SmartPtr<GameCoreEntity> copy = child->Clone())
            {
                AddChild(copy);
                copy->Load(true);
            }
    // The source screen is given up after copying, unless it is meant to be shown itself or is
    // enabled now.
    if (!entry.isShownWhenLoaded && !screen->enabled)
        UserInterfaceManager::GetInstance().QueueRemoveScreen(entry.name);

    // Comes before the event, so that a listener which calls SetContent with this same screen
    // finds it in place and its trigger fires at once.
    BeginTransition(State::TransitionIn, transitionInAnimation);
    loadingFinished(*this);
    FireLoadedTrigger();
}

void ComponentLazyLoader::BeginTransition(State newState, const AsciiString& animation)
{
    state = newState;
    secondsLeft = PlayAnimation(animation);
}

void ComponentLazyLoader::ClearContent()
{
    // Starts from the first child each time, as removal changes the list. This relies on
    // RemoveComponent detaching the child immediately; otherwise the loop wouldn't end.
    while (Component* child = GetFirstChild())
    {
        child->SetDeletable(true);
        UserInterfaceManager::GetInstance().RemoveComponent(child);
    }
}

void ComponentLazyLoader::FireLoadedTrigger()
{
    // The path is taken out before firing, so that it fires once, and a new path that the
    // trigger's own actions set through SetContent isn't erased afterwards.
    const AsciiString path = std::exchange(loadedTrigger, {});
    Component* invoker = triggerInvoker.Get();
    if (!invoker || path.IsEmpty())
        return;
    if (auto* trigger = GameCore::Cast<ComponentTrigger>(UICallback::ResolveComponent(invoker, path)))
        trigger->Fire(invoker);
}
}
