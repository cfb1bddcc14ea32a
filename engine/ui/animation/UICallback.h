#pragma once

#include "engine/core/Delegate.h"
#include "engine/core/Format.h"
#include "engine/entity/IDString.h"

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <tuple>

namespace Tavrel
{
class Component;

enum class ScriptResult : uint32_t
{
    Continue = 0, // continue with the next statement
    Skip = 1,     // the condition is false: jump to the next "else" or "endif"
    Abort = 2,    // end the script and log it
    End = 3       // the condition is false: end the script
};

// A function that screen scripts call by name. Its `self` is the component that runs the script.
class UICallback
{
public:
    using Arguments = std::span<const DefaultId>;
    static constexpr int AnyCount = 0xFFFF;

    virtual ~UICallback() = default;

    const AsciiString& GetName() const { return name; }
    const char* GetDescription() const { return help; } // shown in editors
    virtual std::span<const char* const> GetParameterTypes() const = 0;
    virtual int GetMinimumCount() const = 0; // number of required arguments
    virtual int GetMaximumCount() const = 0;
    virtual ScriptResult Execute(Component* self, Arguments arguments) const = 0;

    // Finds a component by its path from self: "this", "parent", "parentscreen", "parentRoot", or a path below one of
    // them, below self or below the root. Logs a missing one.
    static Component* ResolveComponent(Component* self, const AsciiString& path);

    // All functions by name. A screen's own functions take precedence.
    static const UICallback* Find(EventCommandId name);
    static void Register(std::unique_ptr<UICallback> callback); // the first one registered under a name wins

protected:
    UICallback(const char* name, const char* help) : name(name), help(help) {}

private:
    AsciiString name;
    const char* help;
};

// Logs a script's mistake once; the line starts with the name of its screen.
void LogScriptLine(const Component* self, std::string_view line);
template <typename... Arguments>
void LogScript(const Component* self, const char* format, const Arguments&... arguments)
{
    LogScriptLine(self, Format(format, arguments...));
}

// Converts a statement's texts to a function's parameters. A missing component is logged and passed as null; a text
// that isn't a number cancels the call.
namespace ScriptArguments
{
bool Read(Component* self, UICallback::Arguments arguments, size_t index, Component*& out);
bool Read(Component* self, UICallback::Arguments arguments, size_t index, AsciiString& out);
bool Read(Component* self, UICallback::Arguments arguments, size_t index, AnimationId& out);
bool Read(Component* self, UICallback::Arguments arguments, size_t index, int& out); // accepts 0x10 and 010, too
bool Read(Component* self, UICallback::Arguments arguments, size_t index, float& out);
bool Read(Component* self, UICallback::Arguments arguments, size_t index, bool& out); // true for "true" and "1"
template <typename T>
bool Read(Component* self, UICallback::Arguments arguments, size_t index, std::optional<T>& out)
{
    return index >= arguments.size() || Read(self, arguments, index, out.emplace());
}

template <typename T>
inline constexpr const char* TypeName = "Number";
template <>
inline constexpr const char* TypeName<Component*> = "Component";
template <>
inline constexpr const char* TypeName<AsciiString> = "String";
template <>
inline constexpr const char* TypeName<AnimationId> = "Animation";
template <>
inline constexpr const char* TypeName<bool> = "Bool";
template <typename T>
inline constexpr const char* TypeName<std::optional<T>> = TypeName<T>;

template <typename T>
inline constexpr bool IsOptional = false;
template <typename T>
inline constexpr bool IsOptional<std::optional<T>> = true;
}

// Makes an ordinary function callable from scripts. Its parameters determine the number and types of the script's
// arguments. Optional arguments are std::optional and come last.
template <typename... Parameters>
class UICallbackDelegate : public UICallback
{
public:
    using Function = Delegate<ScriptResult(Component* self, Parameters...)>;

    UICallbackDelegate(const char* name, Function function, const char* help)
        : UICallback(name, help), function(std::move(function))
    {
    }

    std::span<const char* const> GetParameterTypes() const override { return Types; }
    int GetMinimumCount() const override { return (0 + ... + int(!ScriptArguments::IsOptional<Parameters>)); }
    int GetMaximumCount() const override { return sizeof...(Parameters); }

    ScriptResult Execute(Component* self, Arguments arguments) const override
    {
        std::tuple<Parameters...> values;
        const auto readAll = [&]<size_t... I>(std::index_sequence<I...>)
        {
            return (ScriptArguments::Read(self, arguments, I, std::get<I>(values)) && ...);
        };
        if (!readAll(std::index_sequence_for<Parameters...>()))
            return ScriptResult::Continue;
        return std::apply([&](auto&... value) { return function(self, std::move(value)...); }, values);
    }

private:
    static constexpr std::array<const char*, sizeof...(Parameters)> Types{ScriptArguments::TypeName<Parameters>...};

    Function function;
};

// Defined next to a script function in its source file, registers it before main() starts:
//     static const ScriptFunction enable("EnableComponent", EnableComponent, "help");
struct ScriptFunction
{
    template <typename... Parameters>
    ScriptFunction(const char* name, ScriptResult (*function)(Component*, Parameters...), const char* help)
    {
        UICallback::Register(std::make_unique<UICallbackDelegate<Parameters...>>(name, function, help));
    }
};
}
