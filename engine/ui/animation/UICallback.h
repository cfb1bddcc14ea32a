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
    Continue = 0, // with the next statement
    Skip = 1,     // the condition is false: on to the next "else" or "endif"
    Abort = 2     // the script ends here
};

// A function that scripts in screens call by name. The component that runs the script is the function's self.
class UICallback
{
public:
    using Arguments = std::span<const DefaultId>;
    static constexpr int AnyCount = 0xFFFF;

    virtual ~UICallback() = default;

    const AsciiString& GetName() const { return name; }
    const char* GetDescription() const { return help; } // for editors
    virtual std::span<const char* const> GetParameterTypes() const = 0;
    virtual int GetMinimumCount() const = 0; // of arguments
    virtual int GetMaximumCount() const = 0;
    virtual ScriptResult Execute(Component* self, Arguments arguments) const = 0;

    // The component that a path names, as seen from self: "this", "parent", "parentscreen", "parentRoot", or a path
    // below one of them, below self or below the root. A missing one is logged.
    static Component* ResolveComponent(Component* self, const AsciiString& path);

    // All functions of the program by name; those of a screen come before them.
    static const UICallback* Find(EventCommandId name);
    static void Register(std::unique_ptr<UICallback> callback); // the first of a name keeps it

protected:
    UICallback(const char* name, const char* help) : name(name), help(help) {}

private:
    AsciiString name;
    const char* help;
};

// Logs a script's mistake once, in a line that starts with its screen.
void LogScriptLine(const Component* self, std::string_view line);
template <typename... Arguments>
void LogScript(const Component* self, const char* format, const Arguments&... arguments)
{
    LogScriptLine(self, Format(format, arguments...));
}

// How a statement's texts become the values that a function takes. A missing component is logged and
// passed on as none; a text that is no number ends the call.
namespace ScriptArguments
{
bool Read(Component* self, UICallback::Arguments arguments, size_t index, Component*& out);
bool Read(Component* self, UICallback::Arguments arguments, size_t index, AsciiString& out);
bool Read(Component* self, UICallback::Arguments arguments, size_t index, AnimationId& out);
bool Read(Component* self, UICallback::Arguments arguments, size_t index, int& out); // also 0x10 and 010
bool Read(Component* self, UICallback::Arguments arguments, size_t index, float& out);
bool Read(Component* self, UICallback::Arguments arguments, size_t index, bool& out); // "true" or "1"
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

// A script function over an ordinary one: its parameters tell how many arguments scripts give, and of which kind. Those
// that a script may leave out are std::optional and come last.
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

// Stands beside a script function in its source file and registers it before the program starts:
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
