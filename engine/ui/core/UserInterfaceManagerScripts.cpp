#include "engine/entity/ComponentDeletion.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
namespace
{
// Scripts can cause others to run. If they do so in a circle, all of them end.
struct RunningScript
{
    RunningScript() { isEndless |= ++count > MaxNested; }
    ~RunningScript() { isEndless &= --count > 0; }
    RunningScript(const RunningScript&) = delete;
    RunningScript& operator=(const RunningScript&) = delete;

    static constexpr int MaxNested = 100;
    static inline int count = 0;
    static inline bool isEndless = false;
};
}

ScriptResult UserInterfaceManager::ExecuteCallback(Component& self, EventCommandId name,
                                                   UICallback::Arguments arguments)
{
    const ComponentScreen* screen = self.FindParentScreen();
    const UICallback* callback = screen ? screen->FindScreenCallback(name) : nullptr;
    if (!callback)
        callback = UICallback::Find(name);
    if (!callback)
    {
        LogScript(&self, "UICallback \"{0}\" not found. Aborting Execution.", name.Get());
        return ScriptResult::Abort;
    }

    const int count = int(arguments.size());
    const int minimum = callback->GetMinimumCount();
    const int maximum = callback->GetMaximumCount();
    if ((minimum != UICallback::AnyCount && count < minimum) || (maximum != UICallback::AnyCount && count > maximum))
    {
        AsciiString line = Format("Incorrect number of parameters for UICallback \"{0}\". Aborting Execution. "
                                  "param count: {1}, expected {2}",
                                  name.Get(), count, minimum);
        if (minimum != maximum)
            FormatPlaceholders(line, " to {0}", maximum);
        LogScriptLine(&self, line);
        return ScriptResult::Abort;
    }
    const ScriptResult result = callback->Execute(&self, arguments);
    if (result == ScriptResult::Abort)
        LogScript(&self, "Callback resulted in Abort signal. \"{0}\". Script execution stopped.", name.Get());
    return result;
}

// If the script removes screens, they are kept until it has ended.
bool VelloUI::UICallbackList::Execute(Component& self) const
{
    static const EventCommandId elseWord("else");
    static const EventCommandId endifWord("endif");
    static const EventCommandId exitWord("exit");

    const SmartPtr<Component> keptSelf(&self);
    const ComponentDeletion::Deferral deferral;
    const RunningScript running;
    bool isSkipping = false;
    for (const EventCommand& statement : statements)
    {
        if (RunningScript::isEndless)
        {
            LogScript(&self, "The script of {0} runs itself again and again", self.GetFullPath());
            return false;
        }
        if (statement.name == elseWord)
            isSkipping = !isSkipping;
        else if (statement.name == endifWord)
            isSkipping = false;
        else if (isSkipping || statement.name.IsEmpty())
            continue;
        else if (statement.name == exitWord)
            return false;
        else
        {
            const ScriptResult result =
                UserInterfaceManager::GetInstance().ExecuteCallback(self, statement.name, statement.parameters);
            if (result == ScriptResult::Abort || result == ScriptResult::End)
                return false;
            isSkipping = result == ScriptResult::Skip;
        }
    }
    return true;
}

bool UserInterfaceManager::BroadcastMessage(const UIMessage& message) { return messageListeners.Broadcast(message); }

// Paths

Component* UserInterfaceManager::ResolvePath(Component& from, const AsciiString& path) const
{
    constexpr std::string_view Separators = ".:@^";
    const auto findParentRoot = [&from]() -> Component*
    {
        static const ComponentTypeId lazyLoader("ComponentLazyLoader");
        for (Component* component = from.GetUIParent(); component; component = component->GetUIParent())
            if (component->GetTypeDescriptor().GetId() == lazyLoader)
                return component;
        return from.FindParentScreen();
    };
    struct Keyword
    {
        std::string_view word;
        Component* (*find)(Component& from);
    };
    constexpr Keyword Keywords[] = {
        {"this", [](Component& self) { return &self; }},
        {"parent", [](Component& self) { return self.GetUIParent(); }},
        {"parentscreen", [](Component& self) -> Component* { return self.FindParentScreen(); }},
        {"parentRoot", nullptr},
    };

    const std::string_view text = path;
    const size_t length = std::min(text.find_first_of(Separators), text.size());
    for (const Keyword& keyword : Keywords)
        if (EqualsNoCase(text.substr(0, length), keyword.word))
        {
            Component* base = keyword.find ? keyword.find(from) : findParentRoot();
            if (!base || length == text.size())
                return base;
            const size_t rest = text.find_first_not_of('.', length);
            return rest == text.npos ? nullptr : base->FindComponent(text.substr(rest));
        }

    Component* found = from.FindComponent(path);
    return found || path.IsEmpty() ? found : root->FindComponent(path);
}

Component* UserInterfaceManager::FindComponentByPath(const AsciiString& path) const
{
    return root ? root->FindComponent(path) : nullptr;
}
}
