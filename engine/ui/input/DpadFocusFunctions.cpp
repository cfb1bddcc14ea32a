#include "engine/core/Log.h"
#include "engine/ui/animation/UICallback.h"
#include "engine/ui/input/DpadFocusManager.h"

namespace Tavrel
{
namespace
{
constexpr const char* NotReady = "Component not in state to handle input. Ignored.";
constexpr const char* NothingFound = "Nothing found. Ignored.";

bool IsReady(const Component& component)
{
    return component.IsVisible() && component.IsUpdating() && component.IsInputEnabled() && !component.IsDestroyed();
}

template <typename Condition>
ComponentVisual* FindFirst(Component& parent, const Condition& isWanted)
{
    for (Component* child = parent.GetFirstChild(); child; child = child->GetNextSibling())
    {
        if (!IsReady(*child))
            continue;
        if (auto* visual = GameCore::Cast<ComponentVisual>(child); visual && isWanted(*visual))
            return visual;
        if (ComponentVisual* below = FindFirst(*child, isWanted))
            return below;
    }
    return nullptr;
}

ScriptResult NavigateToFirstDescendant(Component* self, std::optional<Component*> target)
{
    Component* root = target.value_or(self);
    if (!root)
    {
        Log("NavigateToFirstDescendant> {0}", "Target component not found. Aborting execution.");
        return ScriptResult::Abort;
    }
    if (!IsReady(*root))
        Log("NavigateToFirstDescendant> {0} {1}", NotReady, root->GetFullPath());
    else if (ComponentVisual* first =
                 FindFirst(*root, [](const ComponentVisual& visual) { return bool(visual.allowDpadFocus); }))
        DpadFocusManager::GetInstance().RequestFocus(*first);
    else
        Log("NavigateToFirstDescendant> {0}", NothingFound);
    return ScriptResult::Continue;
}

ScriptResult RequestFocus(Component* self, std::optional<Component*> target)
{
    Component* component = target.value_or(self);
    if (!component)
    {
        Log("RequestFocus> {0}", "Target component not found. Aborting execution.");
        return ScriptResult::Abort;
    }
    if (!IsReady(*component))
        Log("RequestFocus> {0} {1}", NotReady, component->GetFullPath());
    else if (auto* visual = GameCore::Cast<ComponentVisual>(component))
        DpadFocusManager::GetInstance().RequestFocus(*visual);
    else
        Log("RequestFocus> {0}", NothingFound);
    return ScriptResult::Continue;
}

ScriptResult SpoofTouchInFirst(Component* self, AsciiString path)
{
    Component* root = UICallback::ResolveComponent(self, path);
    if (!root || !IsReady(*root))
        Log("SpoofTouchInFirst> {0} {1}", NotReady, root ? root->GetFullPath() : self ? self->GetFullPath() : path);
    else if (ComponentVisual* first = FindFirst(*root, [](const ComponentVisual&) { return true; }))
        DpadFocusManager::GetInstance().RequestTouch(*first);
    else
        Log("SpoofTouchInFirst> {0}", NothingFound);
    return ScriptResult::Continue;
}

const ScriptFunction
    navigate("DpadNavigateToFirstDescendant", NavigateToFirstDescendant,
             "Navigate to first descendant that has Dpad support, and focus it. If none found, ignore.");

const ScriptFunction requestFocus("DpadRequestFocus", RequestFocus,
                                  "Navigate to this component. If this component does not support Dpad, or it is "
                                  "disabled or occluded, the request is ignored.");

const ScriptFunction
    spoofTouch("DpadSpoofTouchInFirst", SpoofTouchInFirst,
               "Navigate to target, then first descendant that has Dpad support, and Spoof a touch event on it.");
}
}
