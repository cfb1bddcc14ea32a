/*
 * Implements the parts of a component that tie it to its tree: attaching and removing, state
 * inherited from ancestors, reactions to property changes, resetting, cloning and events. Changes
 * go through OnPropertyChanged, which marks what has to be calculated again, passes state on to
 * the children, wakes the component and then tells the listeners. Questions about geometry go up
 * to the parent until a derived class answers them. Events find each other and their component
 * through stored distances in memory, so they depend on being members of it.
 */
#include "engine/ui/core/Component.h"

#include "engine/ui/components/ComponentTrigger.h"
#include "engine/ui/core/ComponentLinks.h"
#include "engine/ui/core/ComponentPlayback.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<Component, GameCore::GameCoreEntity>
    registration("Component", {.isDrawn = TakesPart::No, .kinds = {"Component"}, .childKinds = {"Component"}});
}

Component::Component() = default;

Component::~Component()
{
    // The manager may already be gone when the last components are destroyed.
    if (UserInterfaceManager::Exists())
        UserInterfaceManager::GetInstance().OnComponentDestroyed(*this);
}

// The tree

Component* Component::FindChild(const AsciiString& name) const
{
    // The cast isn't checked, so whatever is attached below a component must be a component too.
    return static_cast<Component*>(GameCoreEntity::FindChild(name));
}

Component* Component::FindDescendant(const AsciiString& name) const
{
    return static_cast<Component*>(GameCoreEntity::FindDescendant(name));
}

bool Component::IsDescendantOf(const Component* other) const
{
    // Starts at the parent, so a component isn't its own descendant; a null argument gives false.
    for (const Component* ancestor = uiParent; ancestor && other; ancestor = ancestor->uiParent)
        if (ancestor == other)
            return true;
    return false;
}

ComponentScreen* Component::FindParentScreen() const
{
    for (const Component* component = this; component; component = component->uiParent)
        if (component->IsKindOf<ComponentScreen>())
            return static_cast<ComponentScreen*>(const_cast<Component*>(component));
    return nullptr;
}

bool Component::IsAttachedToRoot() const
{
    const Component* top = this;
    // Stops at a destroyed ancestor, so a branch below one counts as detached even while its
    // parent pointers are still set.
    while (top->uiParent && !top->IsDestroyed())
        top = top->uiParent;
    return !top->IsDestroyed() && top == UserInterfaceManager::GetInstance().GetRoot();
}

bool Component::FireCodeTrigger(const AsciiString& id, Component* invoker)
{
    const Component* triggers = FindComponent("triggers");
    const Component* code = triggers ? triggers->FindComponent("code") : nullptr;
    ComponentTrigger* trigger = code ? code->FindComponent<ComponentTrigger>(id) : nullptr;
    // The result tells whether the trigger exists, not what firing it achieved.
    if (trigger)
        trigger->Fire(invoker);
    return trigger != nullptr;
}

bool Component::CanBeChildOf(const GameCoreEntity& newParent) const { return newParent.IsKindOf<Component>(); }

void Component::OnAddedToParent(GameCoreEntity& newParent, GameCore::AttachReason reason)
{
    GameCoreEntity::OnAddedToParent(newParent, reason);
    // Has to be set before InheritState and the walk over the ancestors, which both start from it.
    // The cast relies on the rule in CanBeChildOf.
    uiParent = static_cast<Component*>(&newParent);
    InheritState();
    MarkDirty(AllDirty);
    MarkDataBindingsDirty();
    uiParent->InvalidateLayout();
    for (Component* ancestor = uiParent; ancestor; ancestor = ancestor->uiParent)
        ancestor->OnDescendantAdded(*this);
    UserInterfaceManager::GetInstance().MarkDrawListsDirty();
}

void Component::OnChildRemoved(GameCoreEntity& child, GameCore::AttachReason reason)
{
    GameCoreEntity::OnChildRemoved(child, reason);
    auto& removed = static_cast<Component&>(child);
    // A component that is being destroyed needs no new layout or drawing, and its ancestors aren't
    // told about the children it loses.
    if (!IsDestroyed())
    {
        InvalidateLayout();
        for (Component* ancestor = this; ancestor; ancestor = ancestor->uiParent)
            ancestor->OnDescendantRemoved(removed);
        MarkDirty(DrawingDirty);
        Wake();
        isAwakeBelow = true; // the current walk over the children may have passed the new one
    }
    // Cleared after the ancestors have been notified, so that they can still see where the
    // component was attached.
    removed.uiParent = nullptr;
    if (UserInterfaceManager::Exists())
        UserInterfaceManager::GetInstance().MarkDrawListsDirty();
}

void Component::MoveChild(GameCoreEntity& child, int index)
{
    const GameCoreEntity* formerNext = child.GetNextSibling();
    GameCoreEntity::MoveChild(child, index);
    // With the same next sibling, the child is still in its old place, so layout and draw lists
    // stay valid.
    if (child.GetNextSibling() == formerNext)
        return;
    InvalidateLayout();
    UserInterfaceManager::GetInstance().MarkDrawListsDirty();
}

// State

void Component::InheritState()
{
    // Compares the combined state before and after, so that a change runs down just the branches
    // it affects. If the parent gets hidden, a child whose own "visible" is false was invisible
    // before and still is, and nothing below it is visited for that.
    const bool wasVisible = IsVisible();
    const bool wasUpdating = IsUpdating();
    const bool tookInput = IsInputEnabled();
    isParentVisible = !isHeldHidden && (!uiParent || uiParent->IsVisible());
    isParentUpdating = !isHeldStopped && (!uiParent || uiParent->IsUpdating());
    isParentInputEnabled = !uiParent || uiParent->IsInputEnabled();
    if (IsVisible() != wasVisible)
        OnPropertyChanged(visible);
    if (IsUpdating() != wasUpdating)
        OnPropertyChanged(updating);
    if (IsInputEnabled() != tookInput)
        OnPropertyChanged(inputEnabled);
}

void Component::HoldBack(bool isHidden, bool isStopped)
{
    // These flags work through the inherited state, so the component's own properties keep their
    // values and apply again when it is released.
    isHeldHidden = isHidden;
    isHeldStopped = isStopped;
    InheritState();
    isAwakeBelow = true; // animations may have been waiting for this
    Wake();
}

int Component::GetEffectiveUpdateMask() const
{
    const Component* component = this;
    while (component->updateMask == -1 && component->uiParent)
        component = component->uiParent;
    // Still -1 if no ancestor sets a mask either.
    return component->updateMask;
}

UIPropertyMapEntryGeneric* Component::GetStandardProperty(int kind)
{
    return kind == 2 ? &visible : kind == 3 ? &inputEnabled : GameCoreEntity::GetStandardProperty(kind);
}

void Component::OnLoaded()
{
    GameCoreEntity::OnLoaded();
    // A name from the file wins over a number. Both are in step before they are saved, so that
    // Reset restores a matching pair.
    SyncLayerName(layerName->IsEmpty() ? static_cast<UIPropertyMapEntryGeneric&>(layer) : layerName);
    layer.SaveLoadedValue();
    layerName.SaveLoadedValue();
    finishedLoadingEvent(*this);
}

// Keeps the layer's number and name in sync.
void Component::SyncLayerName(const UIPropertyMapEntryGeneric& changed)
{
    const UserInterfaceLayers& layers = UserInterfaceManager::GetInstance().GetLayers();
    if (&changed == &layer)
        layerName = layers.GetName(layer);
    else
        layer = layers.GetNumber(layerName);
}

void Component::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    GameCoreEntity::OnPropertyChanged(property);

    if (&property == &layer || &property == &layerName || &property == &layerOffset)
    {
        // Before loading has finished, number and name may arrive in either order; OnLoaded then
        // decides which one counts.
        if (IsLoaded() && &property != &layerOffset)
            SyncLayerName(property);
        UserInterfaceManager::GetInstance().MarkDrawListsDirty();
    }
    else if (&property == &enabled || &property == &visible || &property == &updating)
    {
        if (&property == &enabled)
            isEnabledFirstUpdatePending = true;
        MarkDirty(AllDirty);
        MarkDataBindingsDirty();
        UserInterfaceManager::GetInstance().MarkDrawListsDirty();
    }
    // The children keep copies of the inherited state, so they have to be refreshed at once.
    if (&property == &visible || &property == &updating || &property == &inputEnabled)
        for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
            child->InheritState();

    hasAnimatedProperties |= property.HasFrameOverride();
    // A mere change of placement leaves LooksDirty unset, because what the component draws stays
    // the same wherever it is.
    MarkDirty(IsPlacement(property) ? DrawingDirty : DrawingDirty | LooksDirty);
    Wake();
    // Comes last, so that listeners find the children's state and the marks already up to date.
    propertyChangedEvent(*this, property);
}

void Component::Reset()
{
    StopAllAnimations(false); // doesn't jump to their ends, where other animations might start
    beforeResetEvent(*this);
    GetPropertyMap().RestoreLoadedValues();
    RefreshDataBindings(); // the data hasn't changed
    Wake();                // adjusts its parts
    // The children are reset between the two events: beforeResetEvent still sees the old values,
    // while resetEvent sees the whole branch restored.
    for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
        child->Reset();
    resetEvent(*this);
}

SmartPtr<GameCore::GameCoreEntity> Component::Clone() const
{
    SmartPtr<GameCoreEntity> entity = GameCoreEntity::Clone();
    if (!entity)
        return nullptr;
    auto& copy = static_cast<Component&>(*entity);
    copy.definition = definition;
    copy.CopyBehaviourFrom(*this);
    copy.ApplyDefinitionLinks();
    return entity;
}

void Component::CopyBehaviourFrom(const Component& source)
{
    styleName = source.styleName;
    animationSpeed = source.animationSpeed;
    // Copies shared pointers, so both components use the same state data, and the plain pointer to
    // the current state can be copied with them.
    states = source.states;
    currentState = source.currentState;
    CopyAnimationsFrom(source);
    // Visits the source's events but looks for scripts first, so that no handler entries are
    // created here for events without one. Events that the copy lacks are skipped.
    for (const ComponentEventBase* event = source.lastEvent; event; event = event->GetFormer())
        if (ComponentEventBase* same = event->HasScript() ? FindEvent(event->GetName()) : nullptr)
            same->CopyScriptFrom(*event);
    if (source.dataLinks && !source.dataLinks->bindings.empty())
        GetDataLinks().bindings = source.dataLinks->bindings;
}

ComponentEventBase* Component::FindEvent(const AsciiString& name) const
{
    // Runs from the event declared last to the first, so of two with the same name the later one
    // is found. Events without a name can't be found at all.
    for (ComponentEventBase* event = lastEvent; event; event = event->GetFormer())
        if (!name.IsEmpty() && name.EqualsNoCase(std::string_view(event->GetName())))
            return event;
    return nullptr;
}

// Geometry: the parent's answers

static const TaggedMatrix Identity;

const TaggedMatrix& Component::GetWorldTransform() const { return uiParent ? uiParent->GetWorldTransform() : Identity; }

const TaggedMatrix* Component::GetInverseWorldTransform() const
{
    return uiParent ? uiParent->GetInverseWorldTransform() : &Identity;
}

Rectangle Component::GetContentRect() const { return uiParent ? uiParent->GetContentRect() : Rectangle(); }

Rectangle Component::GetLayoutMargins() const { return uiParent ? uiParent->GetLayoutMargins() : Rectangle(); }

const ClipRegion& Component::GetClipRegion() const
{
    return uiParent ? uiParent->GetClipRegion() : UserInterfaceManager::GetInstance().GetScreenRegion();
}

Colour Component::GetDerivedColour() const { return uiParent ? uiParent->GetDerivedColour() : ColourWhite; }

bool Component::IsStrictSortChildren() const { return !uiParent || uiParent->IsStrictSortChildren(); }

Vector2 Component::ScreenToLocal(Vector2 point) const
{
    // Used when the transform can't be inverted: the point lands far outside any ordinary
    // rectangle, so tests against one fail instead of hitting by chance.
    constexpr float FarAway = 4294967296.0f;
    const TaggedMatrix* inverse = GetInverseWorldTransform();
    return inverse ? inverse->TransformPoint(point) : Vector2{FarAway, FarAway};
}

void Component::InvalidateLayout()
{
    if (uiParent)
        uiParent->InvalidateLayout();
}

void Component::ApplyPercentageLayout()
{
    for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
        child->ApplyPercentageLayout();
}

void Component::ApplyAnchors()
{
    for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
        child->ApplyAnchors();
}

// Events

namespace
{
// Its address is the reference point for event names, which are stored as 32-bit distances from
// it.
const char NameOrigin[] = "";
}

ComponentEventBase::ComponentEventBase(Component* owner, const char* name)
    : name(int32_t(reinterpret_cast<intptr_t>(name) - reinterpret_cast<intptr_t>(NameOrigin)))
{
    // Runs while the component's members are being constructed. lastEvent must therefore stay
    // declared before the events, or its initializer would wipe out the list.
    const ComponentEventBase* former = std::exchange(owner->lastEvent, this);
    isFirst = !former;
    const auto before = former ? reinterpret_cast<intptr_t>(former) : reinterpret_cast<intptr_t>(owner);
    // Holds the distance to the former event, or to the component for the first one. With the
    // component at 1000 and events at 1200 and 1232, they store 200 and 32. Members are laid out
    // in order of declaration, so the distance is positive.
    toFormer = uint32_t(reinterpret_cast<intptr_t>(this) - before);
}

const char* ComponentEventBase::GetName() const
{
    return reinterpret_cast<const char*>(reinterpret_cast<intptr_t>(NameOrigin) + name);
}

ComponentEventBase* ComponentEventBase::GetFormer() const
{
    // Works from the event's own address, so an event must not be copied or moved out of its
    // component.
    return isFirst ? nullptr : reinterpret_cast<ComponentEventBase*>(reinterpret_cast<intptr_t>(this) - toFormer);
}

Component& ComponentEventBase::GetComponent() const
{
    // Goes back to the first event, whose distance leads to the component: 1232 - 32 = 1200, then
    // 1200 - 200 = 1000. The way gets longer the later an event is declared.
    const ComponentEventBase* first = this;
    while (const ComponentEventBase* former = first->GetFormer())
        first = former;
    return *reinterpret_cast<Component*>(reinterpret_cast<intptr_t>(first) - first->toFormer);
}

ComponentEventBase::Handlers& ComponentEventBase::FindInComponent() const
{
    Handlers* found = GetComponent().eventHandlers.get();
    // There is no check for the end of the list, so the event must already have an entry, as
    // hasHandlers tells.
    while (found->event != this)
        found = found->next.get();
    return *found;
}

ComponentEventBase::Handlers& ComponentEventBase::GetHandlers()
{
    if (!hasHandlers)
    {
        std::unique_ptr<Handlers>& first = GetComponent().eventHandlers;
        // The new entry takes over the existing list as its successor before it becomes the head.
        // Existing entries stay at their addresses, so references to them remain valid.
        first.reset(new Handlers{this, std::move(first), {}, {}});
        hasHandlers = true;
    }
    return FindInComponent();
}

bool ComponentEventBase::HasScript() const
{
    const Handlers* handlers = FindHandlers();
    return handlers && handlers->script && !handlers->script->IsEmpty();
}

void ComponentEventBase::AddScript(const std::vector<VelloUI::EventCommand>& statements)
{
    SmartPtr<VelloUI::UICallbackList>& script = GetHandlers().script;
    const SmartPtr<VelloUI::UICallbackList> former = script; // keeps the script alive; clones share it
    // Builds a new list, the old statements first, instead of extending the shared one. Otherwise
    // clones would get the statements too, and a script that is just running would change under
    // RunScript.
    script = MakeSmart<VelloUI::UICallbackList>();
    if (former)
        script->Add(former->GetStatements());
    script->Add(statements);
}

void ComponentEventBase::CopyScriptFrom(const ComponentEventBase& other)
{
    const Handlers* handlers = other.FindHandlers();
    // If the other event has no handlers, this clears the script here. The list itself is shared,
    // not duplicated.
    GetHandlers().script = handlers ? handlers->script : nullptr;
}

bool ComponentEventBase::RunScript(const Handlers& handlers, Component& owner)
{
    const SmartPtr<VelloUI::UICallbackList> running = handlers.script; // a statement may replace the script
    // An event without a script counts as successful.
    return !running || running->Execute(owner);
}
}
