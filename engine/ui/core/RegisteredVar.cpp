/*
 * Keeps a table from names to the live RegisteredVar objects, which add themselves when
 * constructed and remove themselves when destroyed. Find() looks a name up there, and the
 * conversions call the getter afresh each time, so no value is cached.
 */
#include "engine/ui/core/RegisteredVar.h"

#include "engine/core/Format.h"

#include <map>

namespace Tavrel
{
namespace
{
using Variables = std::map<AsciiString, const RegisteredVar*>;

Variables& GetVariables()
{
    // Allocated and never freed, so that static variables destroyed at program exit still find the
    // table.
    static Variables& variables = *new Variables;
    return variables;
}
}

RegisteredVar::RegisteredVar(const AsciiString& name, Getter getter) : name(name), getter(std::move(getter))
{
    GetVariables()[name] = this;
}

RegisteredVar::~RegisteredVar()
{
    // After a newer variable has taken the name, the entry belongs to that one and must stay.
    if (Find(name) == this)
        GetVariables().erase(name);
}

const RegisteredVar* RegisteredVar::Find(const AsciiString& name)
{
    const auto found = GetVariables().find(name);
    return found == GetVariables().end() ? nullptr : found->second;
}

AsciiString RegisteredVar::ToText() const
{
    return std::visit([](const auto& value) { return Format("{0}", value); }, getter());
}

int RegisteredVar::ToInteger() const
{
    const Value current = getter();
    if (const auto* text = std::get_if<AsciiString>(&current))
        return text->EqualsNoCase(std::string_view("true")) ? 1 : text->ToInt();
    // Numbers are cut towards zero: 2.9 gives 2, and 0.5 gives 0, so ToBool() is false for it.
    return std::visit(
        [](const auto& value)
        {
            if constexpr (std::is_arithmetic_v<std::decay_t<decltype(value)>>)
                return int(value);
            else
                return 0;
        },
        current);
}
}
