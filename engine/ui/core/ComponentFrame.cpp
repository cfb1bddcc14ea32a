/*
 * Takes the component tree through a frame. UpdateTree looks for awake components, and RunFrame
 * loads, animates and updates them. RefreshTree recomputes derived state on the way down, handing
 * each parent's changes to its children as bits of dirt, and gathers touch areas on the way back
 * up. RefreshDerivedState does the first part for one component and its ancestors only, outside
 * the walk.
 */
#include "engine/ui/core/Component.h"
#include "engine/ui/core/UIFrameStatistics.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
// Two kinds of marks run through the tree: for components that need an update, and for those whose appearance has
// changed. A marked component also marks its ancestors, and the walks only visit marked branches. A walk clears the
// marks before it calls any code, so marks set in the meantime count for the next frame. Disabled components keep their
// marks until they are enabled.

void Component::Wake()
{
    isAwake = true;
    // Stops at the first marked ancestor, because whoever marked it has already gone on to those
    // above.
    for (Component* ancestor = uiParent; ancestor && !ancestor->isAwakeBelow; ancestor = ancestor->uiParent)
        ancestor->isAwakeBelow = true;
}

void Component::MarkDirty(int changes)
{
    dirt = uint8_t(dirt | changes);
    for (Component* ancestor = uiParent; ancestor && !ancestor->hasDirtBelow; ancestor = ancestor->uiParent)
        ancestor->hasDirtBelow = true;
}

void Component::UpdateTree(float seconds)
{
    if (IsDestroyed() || !IsEnabled() || isHeldStopped)
        return;
    if (std::exchange(isAwake, false))
        RunFrame(seconds);
    if (!std::exchange(isAwakeBelow, false))
        return;
    // The size is read again in each round, as code that a child runs may add or remove children.
    for (size_t i = 0; i < GetChildren().size(); ++i)
    {
        auto& child = static_cast<Component&>(*GetChildren()[i]);
        if (child.isAwake || child.isAwakeBelow)
            child.UpdateTree(seconds);
    }
}

void Component::RunFrame(float seconds)
{
    const int mask = UserInterfaceManager::GetInstance().GetUpdateMask();
    // Waking again makes the component try once more in the next frame, so it continues by itself
    // as soon as the masks match.
    if (!(mask & GetEffectiveUpdateMask()))
        return Wake();

    // Comes before the check of the type, so that components whose type wants no updates are
    // loaded too.
    if (IsUpdating() && !IsLoaded())
        Load(false);
    if (!GetTypeDescriptor().WantsUpdate())
        return;
    if (IsUpdating())
        BeginUpdates();
    // The component stays awake even if the mask holds its animation still; otherwise nothing here
    // would resume it.
    if (IsAnimationPlaying({}, false)) // animations run even if updates are switched off
    {
        if (mask & GetEffectiveAnimationMask())
            AdvanceAnimations(seconds * GetTimeScale());
        Wake();
    }
    // Asked again, since the event handlers and animations above may have switched updates off.
    if (IsUpdating())
        Update(seconds);
    if (hasAnimatedProperties)
    {
        hasAnimatedProperties = PruneAnimatedProperties();
        Wake();
    }
}

void Component::BeginUpdates()
{
    ++UIFrameStatistics::current.updatedComponents;
    // The flags are cleared before the calls, so a handler that leads back here can't trigger the
    // same event twice. If the first handler disables the component, the second event stays
    // pending.
    if (std::exchange(isFirstUpdatePending, false))
    {
        OnFirstUpdate();
        firstUpdateEvent(*this);
    }
    if (IsEnabled() && std::exchange(isEnabledFirstUpdatePending, false))
    {
        InvalidateLayout();
        OnEnabledFirstUpdate();
        enabledFirstUpdateEvent(*this);
    }
}

void Component::Update(float)
{
    if (areBindingsDirty)
        RefreshDataBindings();
}

int Component::GetEffectiveAnimationMask() const
{
    const Component* component = this;
    // -1 means that the parent decides. If even the topmost component has -1, the result has all
    // bits set and matches every mask but 0.
    while (component->animationUpdateMask == -1 && component->uiParent)
        component = component->uiParent;
    return component->animationUpdateMask;
}

float Component::GetTimeScale() const
{
    // Speeds multiply along the branch: 0.5 below a parent with 2 gives 1, and an ancestor with 0
    // stops everything beneath it.
    float scale = animationSpeed;
    for (const Component* ancestor = uiParent; ancestor; ancestor = ancestor->uiParent)
        scale *= ancestor->animationSpeed;
    return scale;
}

// Which changes also affect the components below
int Component::GetDirtForChildren() const
{
    // DrawingDirty and LooksDirty alone stay with the component. Any other change is passed on,
    // with DrawingDirty added because the children must then be drawn anew.
    const int passed = dirt & ~(DrawingDirty | LooksDirty);
    return passed ? passed | DrawingDirty : 0;
}

void Component::RefreshTree(int inheritedDirt)
{
    // Added before the check, so that a disabled component remembers what it has missed. Its touch
    // area is emptied to keep it out of its parent's.
    dirt = uint8_t(dirt | inheritedDirt);
    if (IsDestroyed() || !IsEnabled())
    {
        touchBounds = {};
        blocksInputBelow = false;
        return;
    }
    if (!dirt && !hasDirtBelow)
        return;

    int passed = 0;
    if (dirt)
    {
        UpdateDerivedState();
        // Must be read before dirt is cleared in the next step.
        passed = GetDirtForChildren();
        const bool looksDifferent = std::exchange(dirt, 0) & (ColourDirty | LooksDirty);
        if (isListed)
            UserInterfaceManager::GetInstance().OnDrawingChanged(*this, looksDifferent);
    }
    hasDirtBelow = false;
    for (size_t i = 0; i < GetChildren().size(); ++i)
        static_cast<Component&>(*GetChildren()[i]).RefreshTree(passed);
    MergeTouchBounds();
}

void Component::MergeTouchBounds()
{
    // The result encloses the whole branch, so a search for a point can skip it with one test. An
    // invisible component adds no area of its own. An empty rectangle is replaced instead of
    // united, so that its position doesn't count.
    touchBounds = IsVisible() ? GetTouchBounds() : Rectangle();
    blocksInputBelow = BlocksInputFromGame();
    for (const Component* child = GetFirstChild(); child; child = child->GetNextSibling())
    {
        blocksInputBelow |= child->blocksInputBelow;
        if (!child->touchBounds.IsEmpty())
            touchBounds = touchBounds.IsEmpty() ? child->touchBounds : touchBounds.Union(child->touchBounds);
    }
}

void Component::RefreshDerivedState()
{
    // Ancestors go first, as their changes arrive here as dirt through MarkDirty.
    if (uiParent)
        uiParent->RefreshDerivedState();
    const int passed = GetDirtForChildren();
    if (!passed)
        return;
    UpdateDerivedState();
    // DrawingDirty remains so that the next RefreshTree still reports the new drawing; the other
    // changes now wait in the children.
    dirt = DrawingDirty;
    for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
        child->MarkDirty(passed);
}
}
