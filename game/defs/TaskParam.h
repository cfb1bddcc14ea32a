#pragma once

#include "game/defs/DefVariable.h"

#include <variant>

namespace Tavrel
{
enum class ParamSource
{
    Constant = -1, // any number but the two below means this, too
    Entity,        // a variable of the behaviour; entities can override it
    Task           // a parameter of the task; the action that starts the task can override it
};

// A setting of a task: a constant, or a variable that is looked up when the task runs.
template <typename T>
struct TaskParam
{
    static constexpr bool HasSpread = std::is_same_v<T, float> || std::is_same_v<T, Vector2>;

    TaskParam() = default;
    TaskParam(T value) : value(std::move(value)) {}

    void Bind(JsonSerializer& json)
    {
        int number = int(source);
        json.Field("use_var_context", number);
        source = number == 0 || number == 1 ? ParamSource(number) : ParamSource::Constant;
        if (source != ParamSource::Constant)
            json.Field("var", variable, source == ParamSource::Task ? KindOf<DefParameter> : KindOf<DefVariable>);
        json.Field("value", value);
        if constexpr (HasSpread)
        {
            json.Field("value_spread", spread);
            json.Field("value_spread_enabled", hasSpread);
        }
    }

    ParamSource source = ParamSource::Constant;
    DefRef<DefVariable> variable;
    T value{};
    [[no_unique_address]] std::conditional_t<HasSpread, T, std::monostate> spread{};
    bool hasSpread = false;
};
}
