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

ComponentScrollableSpace& ComponentGenericScrollingPane::GetScrollableSpace()
{
    if (space && space->GetParent() == this)
        return *space;
    const AsciiString name = "scrollableSpace";
    space = GameCore::Cast<ComponentScrollableSpace>(FindChild(name));
    if (!space)
    {
        space = GameCore::MakeEntity<ComponentScrollableSpace>();
        space->SetName(name);
        space->inputEnabled = true; // for what lies in it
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
    const Vector2 place = scrollPosition - GetOriginOffset();
    GetScrollableSpace().position = Vector3{place.x, place.y, 0};
}

void ComponentGenericScrollingPane::OnLoaded()
{
    GetScrollableSpace();
    ComponentVisual::OnLoaded();
}
}
