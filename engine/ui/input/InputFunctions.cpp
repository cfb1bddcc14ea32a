/*
 * Lets scripts steer input by passing an update mask to the interface manager, simulating a touch
 * on a component, or restricting input to one component. Paths are resolved from the calling
 * component, so without a caller no target is found. The simulated touch goes through InputManager
 * and arrives as if a finger had made it.
 */
#include "engine/ui/animation/UICallback.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/InputManager.h"

// Script functions that control which components are updated and touched.
namespace Tavrel
{
namespace
{
ScriptResult SetUpdateMask(Component*, int mask)
{
    UserInterfaceManager::GetInstance().SetUpdateMask(mask);
    return ScriptResult::Continue;
}

Component* Resolve(Component* self, const AsciiString& path)
{
    return self ? UserInterfaceManager::GetInstance().ResolvePath(*self, path) : nullptr;
}

ScriptResult SpoofTouchAt(Component* self, AsciiString path)
{
    const Component* target = Resolve(self, path);
    if (!target)
    {
        LogScript(self, "Could not find target component. {0}", path);
        return ScriptResult::Abort;
    }
    // SpoofTouch wants fractions of the screen, so a centre at 512 pixels on a screen 1024 wide
    // becomes 0.5.
    const Vector2 screen = UserInterfaceManager::GetInstance().GetScreenSize();
    const Vector2 centre = target->GetScreenRect().Centre();
    InputManager::GetInstance().SpoofTouch({centre.x / screen.x, centre.y / screen.y});
    return ScriptResult::Continue;
}

ScriptResult SetOnlyTouch(Component* self, AsciiString path)
{
    // A path that can't be resolved passes null on, and the script still continues, unlike in
    // SpoofTouchAt.
    UserInterfaceManager::GetInstance().SetInputRestriction(Resolve(self, path));
    return ScriptResult::Continue;
}

const ScriptFunction functions[] = {
    {"SetUpdateMask", SetUpdateMask, "Set the UI UpdateMask value."},
    {"SpoofTouchAt", SpoofTouchAt, "SpoofTouch at component."},
    {"SetOnlyTouch", SetOnlyTouch, "Single component touch."},
};
}
}
