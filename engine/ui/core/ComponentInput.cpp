/*
 * Finds the components that a touch or key may go to, and tells whether the interface keeps a
 * point from the game. The searches walk down the tree, leave out branches that can't take part,
 * and sort what they find by layer. They rely on touchBounds and blocksInputBelow as RefreshTree
 * last computed them, so they see the tree as of that walk.
 */
#include "engine/ui/core/Component.h"
#include "engine/ui/core/UserInterfaceManager.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
bool Holds(const Rectangle& r, Vector2 p) // including all edges
{
    return p.x >= r.left && p.x <= r.right && p.y >= r.top && p.y <= r.bottom;
}
}

bool Component::CanReceiveInput() const
{
    return IsEnabled() && IsVisible() && IsInputEnabled() &&
           (GetEffectiveUpdateMask() & UserInterfaceManager::GetInstance().GetUpdateMask());
}

bool Component::IsPointInside(Vector2 point) const
{
    // The cheap test comes first. touchBounds also encloses the children, so the point is finally
    // converted to local coordinates and compared with the component's own rectangle.
    return !touchBounds.IsEmpty() && Holds(touchBounds, point) && GetClipRegion().Contains(point) &&
           Holds(GetLocalRect(), ScreenToLocal(point));
}

bool Component::HasFocus() const { return UserInterfaceManager::GetInstance().GetFocus() == this; }

bool Component::IsFocusInSubtree() const
{
    const Component* focus = UserInterfaceManager::GetInstance().GetFocus();
    return focus && (focus == this || focus->IsDescendantOf(this));
}

void Component::RequestFocus() { UserInterfaceManager::GetInstance().SetFocus(this); }

void Component::ReleaseFocus() { UserInterfaceManager::GetInstance().ClearFocus(this); }

// Targets are in drawing order, so the last one is on top.
void Component::CollectTouchTargets(Vector2 point, std::vector<Component*>& targets)
{
    // Leaves out the whole branch: the children of a component that can't receive input get no
    // touches either.
    if (!CanReceiveInput() || touchBounds.IsEmpty() || !Holds(touchBounds, point))
        return;
    const UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    // Under a restriction the other components are passed over, but their children are still
    // searched, since the permitted one may be among them.
    if (const Component* only = manager.GetInputRestriction(); !only || only == this || ignoreSingleInput)
        if (IsPointInside(point))
            InsertByLayer(targets);
    // Directly below the root, only active screens are searched.
    for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
        if (this != manager.GetRoot() || manager.IsScreenActive(*child))
            child->CollectTouchTargets(point, targets);
}

void Component::CollectKeyTargets(int key, std::vector<Component*>& targets)
{
    const UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    // Visibility isn't asked for here, unlike with touches, so a hidden component can still
    // receive keys.
    if (!IsEnabled() || !IsInputEnabled() || !(GetEffectiveUpdateMask() & manager.GetUpdateMask()))
        return;
    if (const Component* only = manager.GetInputRestriction(); !only || only == this || ignoreSingleInput)
        if (HandlesKey(key))
            InsertByLayer(targets);
    for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
        if (this != manager.GetRoot() || manager.IsScreenActive(*child))
            child->CollectKeyTargets(key, targets);
}

void Component::InsertByLayer(std::vector<Component*>& targets)
{
    // Equal layers keep the order in which they were found: with layers 0, 1, 1 in the list, a new
    // 1 goes to the end and a new 0 to the second place. This needs a list that is already sorted,
    // so add targets only through this method.
    const auto above = std::find_if(targets.begin(), targets.end(),
                                    [this](const Component* other) { return other->drawLayer > drawLayer; });
    targets.insert(above, this);
}

bool Component::IsInputBlockedAt(Vector2 point) const
{
    // Nothing in this branch blocks input, so the walk can end early.
    if (!blocksInputBelow)
        return false;
    // A screen blocks its whole area, even if it shows nothing and takes no touches itself.
    if (IsKindOf<ComponentScreen>() && BlocksInputFromGame())
        return IsEnabled() && (GetEffectiveUpdateMask() & UserInterfaceManager::GetInstance().GetUpdateMask());
    if (!CanReceiveInput())
        return false;
    if (BlocksInputFromGame() && IsPointInside(point))
        return true;
    for (const Component* child = GetFirstChild(); child; child = child->GetNextSibling())
        if (child->IsInputBlockedAt(point))
            return true;
    return false;
}

// Walks the tree in drawing order and empties the rectangle if a single component above the target
// covers it completely; partial cover leaves it unchanged. isPassed must start as false and turns
// true at the target. From then on components on the same layer count as above it, while higher
// layers count at any time.
bool Component::ClipToUnoccluded(Rectangle& rectangle, const Component& target, bool& isPassed) const
{
    const UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    // Branches that aren't shown cover nothing, so the search goes on with the rectangle as it is.
    if (!IsEnabled() || !IsVisible() || !(GetEffectiveUpdateMask() & manager.GetUpdateMask()) ||
        (uiParent == manager.GetRoot() && !manager.IsScreenActive(*this)))
        return true;
    // The target's own children aren't visited, so they never count as covering it.
    if (this == &target)
        return isPassed = true;
    const bool isAbove = drawLayer > target.drawLayer || (drawLayer == target.drawLayer && isPassed);
    if (isAbove && BlocksInputFromGame())
        if (const Rectangle own = GetScreenRect(); own.left <= rectangle.left && own.right >= rectangle.right &&
                                                   own.top <= rectangle.top && own.bottom >= rectangle.bottom)
            rectangle = {};
    for (const Component* child = GetFirstChild(); child && !rectangle.IsEmpty(); child = child->GetNextSibling())
        child->ClipToUnoccluded(rectangle, target, isPassed);
    return !rectangle.IsEmpty();
}
}
