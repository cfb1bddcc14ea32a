/*
 * Lets scripts move the focus to a component, or tap one, by way of the focus manager. Each
 * function finds its starting component, checks that it takes input and is updating, may search
 * below it, and then leaves a request that the manager serves in its next update. A target that is
 * missing ends the script in two of them; other obstacles are logged and the script goes on.
 */
#include "engine/ui/animation/UICallback.h"
#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/DpadFocusManager.h"

// Script functions for the focus of controllers and arrow keys.
namespace Tavrel
{
namespace
{
bool IsReady(const Component& component) { return component.CanReceiveInput() && component.IsUpdating(); }

// Finds the first component below the root that passes the test. Skips everything below components that can't take
// input.
template <typename Test>
ComponentVisual* FindReady(const Component& root, Test test)
{
    // The root itself is not tested. A component comes before what is below it, and everything
    // below one child comes before the next child, so the first match in tree order wins.
    for (Component* child = root.GetFirstChild(); child; child = child->GetNextSibling())
    {
        if (!IsReady(*child))
            continue;
        if (auto* visual = GameCore::Cast<ComponentVisual>(child); visual && test(*visual))
            return visual;
        if (ComponentVisual* below = FindReady(*child, test))
            return below;
    }
    return nullptr;
}

DpadFocusManager& Focus() { return UserInterfaceManager::GetInstance().GetDpadFocus(); }

ScriptResult Ignore(const Component* self, const char* function, const char* reason,
                    const Component* component = nullptr)
{
    LogScript(self, "{0}> {1} {2}", function, reason, component ? component->GetFullPath() : AsciiString());
    return ScriptResult::Continue;
}

constexpr const char* NotReady = "Component not in state to handle input. Ignored.";
constexpr const char* NothingFound = "Nothing found. Ignored.";

// No target means the caller. A target that can't be found ends the script.
Component* TargetOf(const char* function, Component* self, std::optional<Component*> target)
{
    // Only an omitted target falls back to the caller. One that was given but is null stays null,
    // and is reported below.
    Component* component = target.value_or(self);
    if (!component)
        LogScript(self, "{0}> Target component not found. Aborting execution.", function);
    return component;
}

ScriptResult DpadNavigateToFirstDescendant(Component* self, std::optional<Component*> target)
{
    constexpr const char* Name = "NavigateToFirstDescendant";
    const Component* root = TargetOf(Name, self, target);
    if (!root)
        return ScriptResult::Abort;
    if (!IsReady(*root))
        return Ignore(self, Name, NotReady, root);
    ComponentVisual* found = FindReady(*root, [](const ComponentVisual& visual) { return *visual.allowDpadFocus; });
    if (!found)
        return Ignore(self, Name, NothingFound);
    Focus().Request(*found, false);
    return ScriptResult::Continue;
}

ScriptResult DpadRequestFocus(Component* self, std::optional<Component*> target)
{
    constexpr const char* Name = "RequestFocus";
    Component* component = TargetOf(Name, self, target);
    if (!component)
        return ScriptResult::Abort;
    if (!IsReady(*component))
        return Ignore(self, Name, NotReady, component);
    auto* visual = GameCore::Cast<ComponentVisual>(component);
    if (!visual)
        return Ignore(self, Name, NothingFound);
    // There is no check of allowDpadFocus here: the manager's next update drops a request for a
    // component without it.
    Focus().Request(*visual, false);
    return ScriptResult::Continue;
}

ScriptResult DpadSpoofTouchInFirst(Component* self, AsciiString path)
{
    constexpr const char* Name = "SpoofTouchInFirst";
    // A path that leads nowhere doesn't end the script, unlike a missing target in the functions
    // above. It is logged with the caller's own path and ignored.
    const Component* root = self ? UserInterfaceManager::GetInstance().ResolvePath(*self, path) : nullptr;
    if (!root || !IsReady(*root))
        return Ignore(self, Name, NotReady, root ? root : self);
    ComponentVisual* found = FindReady(*root, [](const ComponentVisual&) { return true; });
    if (!found)
        return Ignore(self, Name, NothingFound);
    Focus().Request(*found, true);
    return ScriptResult::Continue;
}

const ScriptFunction functions[] = {
    {"DpadNavigateToFirstDescendant", DpadNavigateToFirstDescendant,
     "Navigate to first descendant that has Dpad support, and focus it. If none found, ignore."},
    {"DpadRequestFocus", DpadRequestFocus,
     "Navigate to this component. If this component does not support Dpad, or it is disabled or occluded, the request "
     "is ignored."},
    {"DpadSpoofTouchInFirst", DpadSpoofTouchInFirst,
     "Navigate to target, then first descendant that has Dpad support, and Spoof a touch event on it."},
};
}
}
