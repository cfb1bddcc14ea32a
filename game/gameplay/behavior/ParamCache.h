/*
 * Turns a setting into a value, either its own constant or that of a variable the caller has
 * looked up, and adds a random offset where a spread is given. Rolls are remembered by address, so
 * a setting reads the same for as long as the cache's owner, a task or a controller, exists.
 */
#pragma once

#include "engine/core/Random.h"
#include "game/defs/TaskParam.h"

#include <unordered_map>

namespace Tavrel
{
// Picks the field of a variable's value for each type.
template <typename T>
const T& GetVariable(const VariableValue& value)
{
    // Types not named here fall through to the powerup, so a new type needs its own branch above
    // the last one.
    if constexpr (std::is_same_v<T, bool>)
        return value.boolean;
    else if constexpr (std::is_same_v<T, int>)
        return value.integer;
    else if constexpr (std::is_same_v<T, float>)
        return value.number;
    else if constexpr (std::is_same_v<T, Vector2>)
        return value.vector;
    else if constexpr (std::is_same_v<T, AsciiString>)
        return value.text;
    else if constexpr (std::is_same_v<T, DefRef<DefEntity>>)
        return value.entity;
    else if constexpr (std::is_same_v<T, DefRef<DefEffect>>)
        return value.effect;
    else if constexpr (std::is_same_v<T, DefRef<DefSoundCue>>)
        return value.soundCue;
    else if constexpr (std::is_same_v<T, DefRef<DefGFFX>>)
        return value.gffx;
    else if constexpr (std::is_same_v<T, DefRef<DefDialogue>>)
        return value.dialogue;
    else
        return value.powerup;
}

// Reads settings that may be random: the first roll is kept while the cache exists.
class ParamCache
{
public:
    // `variable`: the value of the variable that the setting names, or null.
    template <typename T>
    T Read(const TaskParam<T>& param, const VariableValue* variable)
    {
        if (param.source != ParamSource::Constant)
        {
            // A variable that wasn't found gives zero, false or an empty value. The setting's own
            // constant isn't used instead.
            if (!variable)
                return T{};
            // The key is the variable's field, so two settings that name the same variable share
            // one roll. Constants below use the setting itself as the key and roll separately.
            if constexpr (std::is_same_v<T, float>)
                return variable->hasNumberSpread ? Roll(&variable->number, variable->number, variable->numberSpread)
                                                 : variable->number;
            else if constexpr (std::is_same_v<T, Vector2>)
                return variable->hasVectorSpread ? Roll(&variable->vector, variable->vector, variable->vectorSpread)
                                                 : variable->vector;
            else
                return GetVariable<T>(*variable);
        }
        // Checked at compile time, because the spread fields are used only for types that have
        // them.
        if constexpr (TaskParam<T>::HasSpread)
            if (param.hasSpread)
                return Roll(&param, param.value, param.spread);
        return param.value;
    }

private:
    float Roll(const void* key, float value, float spread) { return Roll(key, Vector2{value, 0}, {spread, 0}).x; }
    Vector2 Roll(const void* key, Vector2 value, Vector2 spread)
    {
        // Only the first read rolls: 100 with a spread of 20 may become 93, and later reads return
        // 93 again.
        const auto [entry, isNew] = rolled.try_emplace(key);
        if (isNew)
            entry->second = {value.x + Random::GetGlobal().NextBetween(-spread.x, spread.x),
                             value.y + Random::GetGlobal().NextBetween(-spread.y, spread.y)};
        return entry->second;
    }

    // The keys are only compared, never followed, but settings and variables must keep their
    // addresses while the cache lives.
    std::unordered_map<const void*, Vector2> rolled;
};
}
