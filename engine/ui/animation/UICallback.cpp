/*
 * Keeps the script functions by name and converts the text arguments of a script statement into
 * the types these functions take. Register fills the registry and Find looks functions up in it.
 * The Read overloads each convert one argument and tell whether that worked; they don't check the
 * index, which must lie within the arguments.
 */
#include "engine/ui/animation/UICallback.h"

#include "engine/core/Log.h"
#include "engine/ui/core/UserInterfaceManager.h"

#include <cstdlib>
#include <unordered_map>

namespace Tavrel
{
namespace
{
using Registry = std::unordered_map<EventCommandId, std::unique_ptr<UICallback>>;
Registry& GetRegistry()
{
    // Created on first use, so functions can be registered during static initialization in
    // whatever order files are initialized. It is never deleted and thus remains usable while the
    // program shuts down.
    static Registry& registry = *new Registry;
    return registry;
}
}

// Without a calling component there is nothing to start from, so this counts as not found. Callers
// get null and the log entry is already made.
Component* UICallback::ResolveComponent(Component* self, const AsciiString& path)
{
    Component* found = self ? UserInterfaceManager::GetInstance().ResolvePath(*self, path) : nullptr;
    if (!found)
        LogScript(self, "Component not found: {0}", path);
    return found;
}

void LogScriptLine(const Component* self, std::string_view line)
{
    const ComponentScreen* screen = self ? self->FindParentScreen() : nullptr;
    // Goes through LogOnce, since a script may repeat the same mistake in every frame.
    LogOnce("{0}: {1}", screen ? screen->GetName() : "No screen", line);
}

const UICallback* UICallback::Find(EventCommandId name)
{
    const auto found = GetRegistry().find(name);
    return found == GetRegistry().end() ? nullptr : found->second.get();
}

void UICallback::Register(std::unique_ptr<UICallback> callback)
{
    const EventCommandId name(callback->GetName());
    // emplace keeps an existing entry, so a second function with the same name is discarded.
    GetRegistry().emplace(name, std::move(callback));
}

// A missing component is logged but still counts as read, with null as the result. Functions that
// take a component must expect that.
bool ScriptArguments::Read(Component* self, UICallback::Arguments arguments, size_t index, Component*& out)
{
    const AsciiString& path = arguments[index].Get();
    out = self ? UserInterfaceManager::GetInstance().ResolvePath(*self, path) : nullptr;
    if (!out)
        LogScript(self, "UICallback::GetVarOfTypeAt({0})> Component not found: {1}", index, path);
    return true;
}

bool ScriptArguments::Read(Component*, UICallback::Arguments arguments, size_t index, AsciiString& out)
{
    out = arguments[index].Get();
    return true;
}

bool ScriptArguments::Read(Component*, UICallback::Arguments arguments, size_t index, AnimationId& out)
{
    out = arguments[index].Get();
    return true;
}

bool ScriptArguments::Read(Component* self, UICallback::Arguments arguments, size_t index, int& out)
{
    const char* text = arguments[index].CString();
    char* end = nullptr;
    // Base 0 recognizes prefixes: "0x10" gives 16 and "010" gives 8. Text after the number is
    // ignored, so "12px" gives 12; only a text that doesn't start with a number fails.
    out = int(std::strtol(text, &end, 0));
    if (end == text)
        LogScript(self, "UICallback::GetVarOfTypeAt<{0}>({1})> Failed to parse \"{2}\"", "int", index, text);
    return end != text;
}

bool ScriptArguments::Read(Component*, UICallback::Arguments arguments, size_t index, float& out)
{
    out = arguments[index].Get().ToFloat();
    return true;
}

bool ScriptArguments::Read(Component*, UICallback::Arguments arguments, size_t index, bool& out)
{
    const AsciiString& text = arguments[index].Get();
    // Anything but "1" and "true" is false and not an error, even "yes".
    out = text == "1" || text.EqualsNoCase(std::string_view("true"));
    return true;
}
}
