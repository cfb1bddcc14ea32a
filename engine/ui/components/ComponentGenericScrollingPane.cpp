/*
 * Scrolls by moving a single child, the scrollable space, which holds the content. The pane finds
 * or creates that child on demand and converts between its position and the scroll position.
 * Whenever the position changes after loading, the space raises the pane's moveCount, so derived
 * classes can notice movement whoever caused it.
 */
#include "engine/ui/components/ComponentGenericScrollingPane.h"

#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentScrollableSpace, ComponentVisual> spaceRegistration("ComponentScrollableSpace");
const RegisterComponentType<ComponentGenericScrollingPane, ComponentVisual>
    registration("ComponentGenericScrollingPane", {.isDrawn = TakesPart::No});
}

void ComponentScrollableSpace::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentVisual::OnPropertyChanged(property);
    auto* pane = GameCore::Cast<ComponentGenericScrollingPane>(GetUIParent());
    // Positions set before the pane has loaded don't count as movement.
    if (&property == &position && pane && pane->IsLoaded())
        ++pane->moveCount;
}

ComponentScrollableSpace& ComponentGenericScrollingPane::GetScrollableSpace()
{
    // The stored pointer only counts while the space is still a child of this pane. Otherwise a
    // child of that name, such as one from a file, is adopted before a new one is made.
    if (space && space->GetParent() == this)
        return *space;
    const AsciiString name = "scrollableSpace";
    space = GameCore::Cast<ComponentScrollableSpace>(FindChild(name));
    if (!space)
    {
        space = GameCore::MakeEntity<ComponentScrollableSpace>();
        space->SetName(name);
        space->inputEnabled = true; // for its children
        space->inputEnabled.SaveLoadedValue();
        space->clipsChildren = false; // the pane does, unless its content may stick out
        space->clipsChildren.SaveLoadedValue();
        AddChild(space, GameCore::AttachReason::Created);
    }
    return *space;
}

Vector2 ComponentGenericScrollingPane::GetScrollPosition()
{
    return GetScrollableSpace().position->XY() + GetOriginOffset();
}

void ComponentGenericScrollingPane::SetScrollPosition(Vector2 scrollPosition)
{
    // Reverses GetScrollPosition. With an origin offset of (100, 50), scrolling to (0, -30) puts
    // the space at (-100, -80), which reads back as (0, -30).
    const Vector2 place = scrollPosition - GetOriginOffset();
    GetScrollableSpace().position = Vector3{place.x, place.y, 0};
}

// If a pane doesn't clip its children, they are also visible outside its bounds.
Rectangle ComponentGenericScrollingPane::GetVisibleContent()
{
    RefreshDerivedState(); // a new pane would still be in the corner of the screen
    const TaggedMatrix* fromScreen = GetInverseWorldTransform();
    const ClipRegion& clip = GetClipRegion();
    if (!fromScreen || clip.IsEmpty())
        return {};
    Rectangle seen = fromScreen->TransformRect(clip.GetBounds());
    if (clipsChildren)
        seen = seen.Intersection(GetLocalRect());
    // From the pane's to the content's coordinates: if the space is at y = -300, the pane's rows 0
    // to 200 show the content's rows 300 to 500.
    return seen.IsEmpty() ? Rectangle() : seen.Moved(-GetScrollableSpace().position->XY());
}

bool ComponentGenericScrollingPane::IsNestedPaneDragging() const
{
    const Component* focus = UserInterfaceManager::GetInstance().GetFocus();
    const auto* pane = GameCore::Cast<ComponentGenericScrollingPane>(focus);
    // Relies on a dragged pane having the focus itself; if one of its children has it, the answer
    // is false.
    return !IsDragging() && pane && pane->IsDescendantOf(this) && pane->IsDragging();
}

void ComponentGenericScrollingPane::OnCreated()
{
    ComponentVisual::OnCreated();
    GetScrollableSpace();
}

void ComponentGenericScrollingPane::OnLoaded()
{
    GetScrollableSpace();
    ComponentVisual::OnLoaded();
}
}
