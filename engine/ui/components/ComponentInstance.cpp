/*
 * Copies a component found by its path and shows the copy as a child. Changes of the path or of
 * the enabling properties only set isOutdated, and the next Update replaces the copy, so several
 * changes in between cost one copy. Removing a copy that is no longer wanted happens at once. The
 * source's screen is loaded for the purpose if necessary and can be unloaded afterwards.
 */
#include "engine/ui/components/ComponentInstance.h"

#include "engine/core/Log.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentInstance, ComponentVisual> registration("ComponentInstance",
                                                                             {.isDrawn = TakesPart::No});
}

void ComponentInstance::OnLoaded()
{
    ComponentVisual::OnLoaded();
    // With onlyInstanceWhenEnabled, loading alone makes no copy; that waits for a property to
    // change.
    isOutdated = !onlyInstanceWhenEnabled;
}

void ComponentInstance::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentVisual::OnPropertyChanged(property);
    if (!IsLoaded())
        return;
    if (&property == &rootComponentPath)
        isOutdated = true;
    else if (&property == &enabled || &property == &onlyInstanceWhenEnabled)
    {
        isOutdated = !onlyInstanceWhenEnabled || IsEnabled();
        if (!isOutdated)
            RemoveInstance();
    }
}

void ComponentInstance::Update(float seconds)
{
    ComponentVisual::Update(seconds);
    // The flag is cleared before the copy is made, so a change during that work isn't lost but
    // handled in the next update.
    if (std::exchange(isOutdated, false))
        CreateInstance();
}

void ComponentInstance::RemoveInstance()
{
    UserInterfaceManager::GetInstance().RemoveComponent(instance.Get());
    instance = {};
}

// Parts that contain each other would be copied without end.
bool ComponentInstance::IsInOwnCopy() const
{
    // The search starts at the parent, as this component would match itself. If A's copy contains
    // an instance of B and B's copy one of A, the inner A finds the outer one and stops there.
    for (const Component* outer = GetUIParent(); outer; outer = outer->GetUIParent())
        if (const auto* copier = GameCore::Cast<ComponentInstance>(outer))
            if (copier->rootComponentPath == rootComponentPath)
                return true;
    return false;
}

Component* ComponentInstance::FindSource() const
{
    const UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    Component* source = manager.FindComponentByPath(rootComponentPath);
    // A path that isn't found from the top is tried relative to this component.
    return source ? source : manager.ResolvePath(const_cast<ComponentInstance&>(*this), rootComponentPath);
}

void ComponentInstance::CreateInstance()
{
    RemoveInstance();
    std::string_view screenName = rootComponentPath->View();
    // Both "menu.panel.header" and "@menu.panel.header" give "menu"; without a dot, the whole text
    // is the screen's name.
    screenName = screenName.substr(0, screenName.find('.'));
    if (screenName.starts_with('@'))
        screenName.remove_prefix(1);
    // The former copy is already gone here, so clearing the path removes what was shown.
    if (screenName.empty())
        return;
    UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    // Has to be asked before loading, after which the screen would be found in any case.
    const bool isLoadedByOthers = manager.FindScreen(AsciiString(screenName));
    manager.LoadScreenNow(AsciiString(screenName));

    const Component* source = FindSource();
    const bool isUsable = source && !source->IsKindOf<ComponentScreen>() && !IsInOwnCopy();
    if (!isUsable)
        LogOnce("{0}: there is no component \"{1}\" that can be copied here", GetFullPath(), rootComponentPath);
    if (const SmartPtr<GameCoreEntity> copy = isUsable ? source->Clone() : nullptr)
    {
        instance = static_cast<Component*>(copy.Get());
        instance->SetCloneable(false); // copies of this component create their own
        // The source may be hidden where it comes from, but its copy should show.
        instance->visible = true;
        instance->visible.SaveLoadedValue();
        instance->SetState("~default");
        // Index 0 puts the copy before the component's other children. It is loaded only after
        // that, when it has its parent.
        InsertChild(copy, 0);
        copy->Load(true);
        PlayAnimation(playAnimationOnInstance);
    }
    // A screen that was there before stays, because others may be using it. One loaded just for
    // this goes even if no copy could be made.
    if (unloadSourceAfterClone && !isLoadedByOthers)
        manager.QueueRemoveScreen(AsciiString(screenName));
}
}
