#include "game/screens/base/FocusFrame.h"

#include "engine/ui/components/ComponentSlideBar.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/DpadFocusManager.h"
#include "game/screens/base/ScreenFlow.h"

namespace Tavrel
{
void ShowFocusFrame()
{
    ScreenFlow& flow = ScreenFlow::GetInstance();
    if (!flow.GetLayout(BarEffects))
        return;
    auto* frame = GameCore::Cast<ComponentVisual>(flow.FindElement(BarEffects, "focus_frame"));
    if (!frame || !frame->GetUIParent())
        return;
    const ComponentVisual* chosen = UserInterfaceManager::GetInstance().GetDpadFocus().GetFocusedComponent();
    frame->visible = chosen != nullptr;
    if (!chosen)
        return;
    constexpr float KnobPart = 14; // that sticks out at both ends of a slider
    const Vector2 margin = {chosen->IsKindOf<ComponentSlideBar>() ? 5 + KnobPart : 5, 5};
    const Rectangle place = chosen->GetScreenRect();
    const Vector2 topLeft = frame->GetUIParent()->ScreenToLocal({place.left, place.top}) - margin;
    const Vector2 size = frame->GetUIParent()->ScreenToLocal({place.right, place.bottom}) + margin - topLeft;
    frame->position = Vector3{topLeft.x, topLeft.y, 0};
    frame->width = size.x;
    frame->height = size.y;
}
}
