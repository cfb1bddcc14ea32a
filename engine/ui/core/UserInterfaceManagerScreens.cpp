/*
 * Loads, shows and removes screens, and builds their components from descriptions. LoadScreen
 * keeps one entry per name; BeginLoading reads the file at once or on a worker, and FinishLoading
 * instantiates it, attaches it to the root and notifies the listeners. Listeners can load or
 * remove screens at nearly every step, so entries are looked up again by name after calling them.
 * Components are created on the main thread, from a prefab, a definition or a registered type.
 * Removal is queued while deletion is deferred.
 */
#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/core/MainThreadQueue.h"
#include "engine/entity/ComponentDeletion.h"
#include "engine/ui/core/ComponentStyles.h"
#include "engine/ui/core/Prefabs.h"
#include "engine/ui/core/UIDebuggerController.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/ComponentDefinition.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
using Description = ComponentInstantiationDefinition;

// Reads a screen file on a worker. The main thread then creates the components.
class ScreenLoadJob : public PoolTask
{
public:
    using Completion = Delegate<void(const std::shared_ptr<const Description>&)>;

    ScreenLoadJob(const AsciiString& path, Completion onRead) : path(path), onRead(std::move(onRead)) {}
    // Run uses the path and the callback, which are destroyed before the base class's destructor
    // runs. The call therefore has to be here.
    ~ScreenLoadJob() override { Finish(); }

protected:
    void Run() override
    {
        const std::shared_ptr<const Description> description = Description::LoadScreen(path);
        // The callback is copied into the posted function, which may run when this job no longer
        // exists.
        MainThreadQueue::GetInstance().Post([onRead = onRead, description] { onRead(description); });
    }

private:
    AsciiString path;
    Completion onRead;
};
}

AsciiString UserInterfaceManager::GetScreenPath(const AsciiString& name) const
{
    return project->rootPath + "/screens/" + name + ".uiscreen";
}

bool UserInterfaceManager::ScreenFileExists(const AsciiString& name) const
{
    return FileSystem::GetInstance().Exists(GetScreenPath(name));
}

// Names are compared without regard to case. The entry stays at its address when others are added,
// but not when it is removed itself.
ScreenEntry* UserInterfaceManager::FindScreenEntry(const AsciiString& name) const
{
    for (const auto& entry : screens)
        if (entry->name.EqualsNoCase(name))
            return entry.get();
    return nullptr;
}

ScreenEntry& UserInterfaceManager::FindOrAddScreenEntry(const AsciiString& name)
{
    if (ScreenEntry* known = FindScreenEntry(name))
        return *known;
    ScreenEntry& entry = *screens.emplace_back(std::make_unique<ScreenEntry>());
    entry.name = name;
    entry.path = GetScreenPath(name);
    return entry;
}

ComponentScreen* UserInterfaceManager::FindScreen(const AsciiString& name) const
{
    const ScreenEntry* entry = FindScreenEntry(name);
    return entry ? entry->screen.Get() : nullptr;
}

// Returns the screen's entry, or null for a blank name or if a listener removed it. The entry may
// still be loading, or may have failed. A failed screen is tried again on each call.
ScreenEntry* UserInterfaceManager::LoadScreen(const AsciiString& name, bool isShownWhenLoaded, bool inBackground,
                                              ScreenEntry::Listener onLoaded, ScreenEntry::Listener onTransitionIn)
{
    if (name.Trim().IsEmpty())
        return nullptr;
    ScreenEntry& entry = FindOrAddScreenEntry(name);
    std::erase_if(screensToRemove, [&](const AsciiString& other) { return other.EqualsNoCase(name); }); // needed again
    // Once any caller has asked for the screen to be shown, a later call without that wish doesn't
    // withdraw it.
    entry.isShownWhenLoaded |= isShownWhenLoaded;
    // Listeners are added before loading starts, because loading without a worker finishes and
    // notifies them within this call.
    if (onLoaded)
        entry.loadListeners.push_back(std::move(onLoaded));
    if (onTransitionIn)
        entry.transitionInListeners.push_back(std::move(onTransitionIn));

    // A loaded screen notifies at once. One still loading is left alone if the caller can wait;
    // otherwise loading starts over without the worker.
    if (entry.screen)
        NotifyLoaded(entry);
    else if (entry.state != ScreenEntry::State::Loading || !inBackground)
        BeginLoading(entry, inBackground && project->loadScreensInBackground);
    return FindScreenEntry(name); // a listener may have removed the entry
}

// Keeps only descriptions whose path is already in the map, and RemoveScreen adds it there. So the
// first load isn't kept, the first load after a removal is read and kept, and the next one comes
// from memory.
std::shared_ptr<const Description> UserInterfaceManager::ReadDescription(const AsciiString& path)
{
    const auto known = descriptions.find(path.ToLower());
    if (known == descriptions.end())
        return Description::LoadScreen(path);
    if (!known->second)
        known->second = Description::LoadScreen(path);
    return known->second;
}

void UserInterfaceManager::BeginLoading(ScreenEntry& entry, bool inBackground)
{
    // Loading can be restarted while a worker is still busy with the same screen, so the old job
    // is cancelled first.
    if (entry.job)
        std::exchange(entry.job, nullptr)->Cancel();
    entry.state = ScreenEntry::State::Loading;
    entry.description.reset();
    if (!inBackground)
        return FinishLoading(entry.name, ReadDescription(entry.path).get());

    // The callback holds a name rather than the entry, which may be removed before the file has
    // been read.
    const AsciiString name = entry.name;
    const auto onRead = [name](const std::shared_ptr<const Description>& description)
    {
        ScreenEntry* read = Exists() ? GetInstance().FindScreenEntry(name) : nullptr;
        // The result is dropped if the screen has been removed or has finished loading without the
        // worker in the meantime.
        if (!read || read->state != ScreenEntry::State::Loading)
            return;
        read->description = description;
        // If prepareScreen returns false, the description waits in the entry until
        // FinishPreparedScreens finds it ready. A failed read has nothing to wait for and goes on
        // at once, to be marked as failed.
        if (!description || !GetInstance().prepareScreen || GetInstance().prepareScreen(name))
            GetInstance().FinishLoading(name, description.get());
    };
    if (prepareScreen)
        prepareScreen(name); // prepares its resources at the same time
    entry.job = MakeSmart<ScreenLoadJob>(entry.path, onRead);
    GetWorkerPool().EnsureWorkers(1);
    GetWorkerPool().Submit(entry.job);
}

void UserInterfaceManager::FinishPreparedScreens()
{
    // Names are collected first, because finishing a screen can change the list of entries during
    // the loop.
    std::vector<AsciiString> prepared;
    for (const auto& entry : screens)
        if (entry->description && (!prepareScreen || prepareScreen(entry->name)))
            prepared.push_back(entry->name);
    for (const AsciiString& name : prepared) // any of these may load or remove others
        if (const ScreenEntry* entry = FindScreenEntry(name))
            FinishLoading(name, entry->description.get());
}

// Ends in the state Loaded or Failed. A null description means the file couldn't be read.
void UserInterfaceManager::FinishLoading(const AsciiString& name, const Description* description)
{
    ScreenEntry* entry = FindScreenEntry(name);
    if (!entry || entry->screen) // it has been removed, or loaded in another way
        return;
    entry->job.Reset();
    // The description passed in may belong to the entry. Keeping it here lets the entry forget it
    // while Instantiate still reads it.
    const std::shared_ptr<const Description> kept = std::exchange(entry->description, nullptr);
    SmartPtr<Component> built = description ? Instantiate(*description) : nullptr;
    auto* screen = GameCore::Cast<ComponentScreen>(built.Get());
    if (!screen)
    {
        entry->state = ScreenEntry::State::Failed;
        if (description)
            Log("{0}: a screen's first component has to be a screen", entry->path);
        return;
    }
    screen->SetName(name);
    // A new screen starts disabled. NotifyLoaded shows it if somebody asked for that.
    screen->SetEnabled(false);
    // The entry is completed before the screen is attached, so listeners of screenAdded can
    // already find it by name.
    entry->screen = screen;
    entry->state = ScreenEntry::State::Loaded;
    AttachScreen(screen);
    if (ScreenEntry* living = FindScreenEntry(name); living && living->screen == screen) // a listener may remove it
        NotifyLoaded(*living);
}

// Keeps the root's children sorted by rising priority, with a new screen after those of equal
// priority. Among 10, 20, 20 and 30, another 20 goes to place 3. The cast requires every child of
// the root to be a screen.
void UserInterfaceManager::AttachScreen(SmartPtr<ComponentScreen> screen)
{
    int place = 0;
    for (const auto& other : root->GetChildren())
    {
        if (static_cast<const ComponentScreen&>(*other).screenPriority > screen->screenPriority)
            break;
        ++place;
    }
    root->InsertChild(screen, place);
    screenAdded(*screen);
    screen->Load(true);
}

void UserInterfaceManager::NotifyLoaded(ScreenEntry& entry)
{
    const AsciiString name = entry.name;
    // Holds the screen while listeners run, as one of them may remove it. If the name then has no
    // entry or another screen, the rest is skipped.
    const SmartPtr<ComponentScreen> screen = entry.screen;
    entry.NotifyOnce(&ScreenEntry::loadListeners);
    ScreenEntry* living = FindScreenEntry(name);
    if (!living || living->screen != screen)
        return;
    if (living->isShownWhenLoaded)
        screen->Show();
    // While the screen is still moving in, these listeners stay in the entry.
    if (!screen->IsTransitioningIn())
        living->NotifyOnce(&ScreenEntry::transitionInListeners);
}

// Reads the file within this call, even if a worker is already loading it. Returns null if that
// fails.
ComponentScreen* UserInterfaceManager::LoadScreenNow(const AsciiString& name)
{
    const ScreenEntry* entry = LoadScreen(name, false, false);
    return entry ? entry->screen.Get() : nullptr;
}

ComponentScreen* UserInterfaceManager::LoadAndShowScreen(const AsciiString& name)
{
    ComponentScreen* screen = LoadScreenNow(name);
    if (screen)
        screen->Show();
    return screen;
}

// Also works for screens without a file: it creates an empty one in the size of the layout and
// registers it like a loaded one. If a file exists but can't be loaded, the result is null.
ComponentScreen* UserInterfaceManager::ShowScreen(const AsciiString& name)
{
    if (FindScreen(name) || ScreenFileExists(name))
        return LoadAndShowScreen(name);

    const SmartPtr<Component> built = CreateComponent(ComponentTypeId("ComponentScreen"));
    auto* screen = static_cast<ComponentScreen*>(built.Get());
    screen->SetDesignSize(GetLayoutSize());
    screen->SetName(name);
    ScreenEntry& entry = FindOrAddScreenEntry(name); // an earlier attempt to load its file may have failed
    entry.state = ScreenEntry::State::Loaded;
    entry.screen = screen;
    AttachScreen(screen);
    return screen;
}

void UserInterfaceManager::SetDebuggerShown(bool isShown)
{
    // Hiding only queues the removal, so the debugger's components still exist when this returns.
    if (!isShown)
        QueueRemoveScreen(UIDebuggerController::ScreenName);
    else if (ComponentScreen* screen = ShowScreen(UIDebuggerController::ScreenName))
        screen->SetEnabled(true);
}

bool UserInterfaceManager::IsDebuggerShown() const { return debugger && debugger->IsScreenEnabled(); }

// Removing

void UserInterfaceManager::QueueRemoveScreen(const AsciiString& name)
{
    // A name is queued once. LoadScreen takes it off again if the screen is needed before it has
    // been removed.
    if (std::find(screensToRemove.begin(), screensToRemove.end(), name) == screensToRemove.end())
        screensToRemove.push_back(name);
}

// The result says whether a screen was removed. While deletion is deferred it is true for any
// name, as the request is only queued.
bool UserInterfaceManager::RemoveScreenByName(const AsciiString& name)
{
    if (ComponentDeletion::IsDeferred())
    {
        QueueRemoveScreen(name);
        return true;
    }
    // An entry without a screen is still loading or has failed. Dropping it also makes a late
    // result from the worker go unused.
    if (ScreenEntry* entry = FindScreenEntry(name); entry && !entry->screen)
        std::erase_if(screens, [&](const auto& other) { return other.get() == entry; });
    auto* screen = GameCore::Cast<ComponentScreen>(root ? root->FindChild(name) : nullptr);
    if (screen)
        RemoveScreen(*screen);
    return screen != nullptr;
}

// The entry goes before the events, so listeners no longer find the screen by name. The deletion
// comes last, as listeners still receive the screen.
void UserInterfaceManager::RemoveScreen(ComponentScreen& screen)
{
    const SmartPtr<ComponentScreen> kept(&screen);
    // An empty slot under this path tells ReadDescription to keep the description when the screen
    // is loaded again.
    descriptions.try_emplace(GetScreenPath(screen.GetName()).ToLower());
    std::erase_if(screens, [&](const auto& entry) { return entry->screen == &screen; });
    screenRemoved(screen);
    screen.screenRemovedEvent(screen);
    ComponentDeletion::DeleteNow(&screen);
}

void UserInterfaceManager::RemoveComponent(Component* component)
{
    // Screens take the way through their name, so that their entry is removed and their events are
    // sent too.
    if (auto* screen = GameCore::Cast<ComponentScreen>(component))
        RemoveScreenByName(screen->GetName());
    else if (component)
    {
        // The parent has to be fetched before the deletion, and held so that it can still be laid
        // out afterwards.
        const SmartPtr<Component> parent = component->GetUIParent();
        ComponentDeletion::DeleteNow(component);
        if (parent)
            parent->InvalidateLayout(); // it may stay until the end of the frame, but shouldn't leave a gap
    }
}

// Building components

namespace
{
// A copy of a prefab already has parts. A description with the same name changes the existing part.
void AddParts(Component& component, const Description& description, bool isCopy)
{
    // If a prefab has "label" and "icon" and the description lists "label" and "badge", the label
    // is changed, the badge is added and the icon stays as it is.
    for (const auto& child : description.children)
        if (Component* part = isCopy ? component.FindChild(child->id.Get()) : nullptr)
        {
            // Inner parts come before the part's own description, the same order as in
            // Instantiate.
            AddParts(*part, *child, true);
            part->ApplyDescription(*child);
        }
        else
            component.AddChild(UserInterfaceManager::GetInstance().Instantiate(*child));
}

// For parts of the engine that don't depend on the interface
const bool isMakerSet = []
{
    ComponentTypeRegistry::GetInstance().SetComponentMaker(
        ComponentTypeDescriptor::Of<Component>(),
        [](const ComponentTypeDescriptor& type) -> SmartPtr<GameCore::GameCoreEntity>
        { return UserInterfaceManager::GetInstance().CreateComponent(type.GetId()); });
    return true;
}();
}

// Never returns null: an unknown, abstract or unsuitable type is logged and replaced by a plain
// component. The asker only serves to name the source in that message.
SmartPtr<Component> UserInterfaceManager::CreateComponent(ComponentTypeId typeName, const Description* asker)
{
    const ComponentTypeRegistry& registry = ComponentTypeRegistry::GetInstance();
    const ComponentDefinition* definition = ComponentDefinitions::GetInstance().Find(typeName);
    const ComponentTypeDescriptor* type = registry.Find(typeName);
    // A definition may have a name that isn't a registered type. The search then climbs its
    // parents until one is, while the definition applied below remains the one asked for.
    for (const ComponentDefinition* base = definition; base && !type; base = base->GetParent())
        type = registry.Find(base->GetType());
    if (!type || type->IsAbstract() || !type->IsKindOf(ComponentTypeDescriptor::Of<Component>()))
    {
        LogOnce("{0}: there is no component type \"{1}\"", asker ? asker->GetPath() : "The program", typeName.Get());
        type = &ComponentTypeDescriptor::Of<Component>();
    }
    const SmartPtr<Component> component = StaticCast<Component>(type->CreateInstance());
    if (definition)
        component->ApplyDefinition(*definition);
    return component;
}

// Builds a component with all its parts, from a prefab if there is one for the description. The
// name and a screen's design size are set first, then the parts are added, and the component's own
// description is applied last.
SmartPtr<Component> UserInterfaceManager::Instantiate(const Description& description)
{
    SmartPtr<Component> component = prefabs->Instantiate(description);
    const bool isCopy = bool(component);
    if (!isCopy)
        component = CreateComponent(description.typeName, &description);
    component->SetName(description.id.Get());
    // Both sides must be positive to count. A description with 1280 by 0 gets the layout's size
    // instead.
    if (auto* screen = GameCore::Cast<ComponentScreen>(component.Get()))
        screen->SetDesignSize(description.workspaceWidth > 0 && description.workspaceHeight > 0
                                  ? Vector2{float(description.workspaceWidth), float(description.workspaceHeight)}
                                  : GetLayoutSize());
    AddParts(*component, description, isCopy);
    component->ApplyDescription(description);
    // A copy of a prefab doesn't get this call here; only components built from scratch do.
    if (!isCopy)
        component->OnCreated();
    return component;
}

// The result belongs to the parent, so callers get a plain pointer. It is null without a parent or
// if the parent didn't accept the component.
Component* UserInterfaceManager::CreateComponentOfType(Component* parent, const AsciiString& typeName,
                                                       const AsciiString& name)
{
    const SmartPtr<Component> component = CreateComponent(ComponentTypeId(typeName));
    component->SetName(name);
    component->OnCreated();
    if (!parent)
        return nullptr;
    parent->AddChild(component);
    if (component->GetUIParent() != parent)
        return nullptr;
    // A component that joins a parent already loaded has to be loaded here, as the parent's own
    // loading is over.
    if (parent->IsLoaded())
        component->Load(true);
    return component.Get();
}

const ComponentInstantiationDefinition* UserInterfaceManager::GetStyle(const AsciiString& name)
{
    return styles ? styles->Find(name) : nullptr;
}
}
