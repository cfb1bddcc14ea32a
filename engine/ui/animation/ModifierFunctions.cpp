/*
 * Resolves a path from the calling component and plays or stops the UIModifier found there. A path
 * that leads nowhere is logged by ResolveComponent, while a component of another type is passed
 * over without a message. The script result is Continue in either case.
 */
#include "engine/ui/animation/UICallback.h"
#include "engine/ui/components/UIModifier.h"

// Script functions that start and stop modifiers. They silently ignore paths that don't lead to one.
namespace Tavrel::VelloUI
{
namespace
{
ScriptResult PlayModifier(Component* self, AsciiString path)
{
    if (auto* modifier = GameCore::Cast<UIModifier>(UICallback::ResolveComponent(self, path)))
        modifier->Play();
    return ScriptResult::Continue;
}

ScriptResult StopModifier(Component* self, AsciiString path)
{
    if (auto* modifier = GameCore::Cast<UIModifier>(UICallback::ResolveComponent(self, path)))
        modifier->Stop();
    return ScriptResult::Continue;
}

// Each entry holds the name used in scripts, the function and its help text. Changing a name
// breaks the scripts that call it.
const ScriptFunction functions[] = {
    {"PlayModifier", PlayModifier,
     "@Function: PlayModifier(string modifierPath)@Description:  Trigger the specified UIModifier.\n  If already "
     "active, it will be reset.\n\n@Param 1: modifierPath: The path to the modifier. It must be a sub-class of "
     "UIModifier."},
    {"StopModifier", StopModifier,
     "@Function: StopModifier(string modifierPath)@Description:  Stop the specified UIModifier.\n\n@Param 1: "
     "modifierPath: The path to the modifier. It must be a sub-class of UIModifier."},
};
}
}
