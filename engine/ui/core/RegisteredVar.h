#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Delegate.h"

#include <variant>

namespace Tavrel
{
// A value that content can read by name while this object exists:
//
//     const RegisteredVar coins("coins", [this] { return RegisteredVar::Value(profile.GetCoins()); });
class RegisteredVar
{
public:
    using Value = std::variant<int32_t, uint32_t, float, AsciiString, bool>;
    using Getter = Delegate<Value()>;

    RegisteredVar(const AsciiString& name, Getter getter); // replaces an older one of that name
    ~RegisteredVar();
    RegisteredVar(const RegisteredVar&) = delete;
    RegisteredVar& operator=(const RegisteredVar&) = delete;

    static const RegisteredVar* Find(const AsciiString& name);

    AsciiString ToText() const;
    int ToInteger() const; // 0 if the text isn't a number
    bool ToBool() const { return ToInteger() != 0; }

private:
    AsciiString name;
    Getter getter;
};
}
