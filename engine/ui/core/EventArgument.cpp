/*
 * Reads the arguments of an event from XML, merges lists of them and turns each into text when the
 * event is sent. ReadList builds a tree, in which Json arguments hold further arguments; Merge
 * lets one list override another; IsComplete and GetValue then walk the tree, with values taken
 * from the event or from registered variables at that moment.
 */
#include "engine/ui/core/EventArgument.h"

#include "engine/core/Format.h"
#include "engine/core/XmlFile.h"
#include "engine/ui/core/RegisteredVar.h"

#include <json/writer.h>

#include <algorithm>

namespace Tavrel
{
namespace
{
// Ties the type attribute in a file to a kind and to the attribute that fills the source.
constexpr struct
{
    std::string_view name;
    EventArgument::Kind kind;
    const char* sourceAttribute;
} Kinds[] = {
    {"Basic", EventArgument::Kind::Basic, "value"},
    {"EventArg", EventArgument::Kind::EventArg, "arg"},
    {"RegisteredVar", EventArgument::Kind::RegisteredVar, "value"},
    {"Json", EventArgument::Kind::Json, ""},
};

AsciiString GetVariable(const AsciiString& name, int modulus)
{
    const RegisteredVar* variable = RegisteredVar::Find(name);
    if (!variable)
        return {};
    if (modulus == 0)
        return variable->ToText();
    // -1 is handled apart: the remainder would be 0 anyway, but dividing the lowest integer by -1
    // overflows. Otherwise the remainder keeps the variable's sign: with a modulus of 10, 27 gives
    // 7 and -27 gives -7.
    return Format("{0}", modulus == -1 ? 0 : variable->ToInteger() % modulus);
}

AsciiString GetObject(const EventArgument::List& members, const EventValues& event)
{
    Json::Value object(Json::objectValue);
    // Members that are incomplete or have an empty value are left out of the object. The others
    // are written as strings, numbers too.
    for (const EventArgument& member : members)
        if (member.IsComplete())
            if (const AsciiString value = member.GetValue(event); !value.IsEmpty())
                object[member.key.CString()] = value.CString();
    Json::StreamWriterBuilder compact;
    compact["indentation"] = "";
    return AsciiString(Json::writeString(compact, object));
}
}

bool EventArgument::IsComplete() const
{
    if (key.IsEmpty())
        return false;
    switch (kind)
    {
    case Kind::RegisteredVar: return RegisteredVar::Find(source) != nullptr;
    case Kind::Json:
        // True for a Json argument without members, whose value is then an empty object.
        return std::all_of(members.begin(), members.end(), [](const auto& member) { return member.IsComplete(); });
    // For an EventArg this only checks that a name is given. Whether the event carries that value
    // shows in GetValue, which returns an empty text if it doesn't.
    default: return !source.IsEmpty();
    }
}

AsciiString EventArgument::GetValue(const EventValues& event) const
{
    switch (kind)
    {
    case Kind::EventArg:
    {
        const auto found = event.find(source);
        return found == event.end() ? AsciiString()
                                    : std::visit([](const auto& value) { return Format("{0}", value); }, found->second);
    }
    case Kind::RegisteredVar: return GetVariable(source, modulus);
    case Kind::Json: return GetObject(members, event);
    default: return source;
    }
}

EventArgument::List EventArgument::ReadList(const TiXmlElement& parent)
{
    List list;
    for (const TiXmlElement& element : XmlFile::Children(parent))
        for (const auto& known : Kinds)
            if (XmlFile::IsNamed(element, "param") && XmlFile::GetAttribute(element, "type").View() == known.name)
                list.push_back({.kind = known.kind,
                                .key = XmlFile::GetAttribute(element, "key"),
                                .source = XmlFile::GetAttribute(element, known.sourceAttribute),
                                .modulus = XmlFile::GetAttribute(element, "mod").ToInt(),
                                .members = known.kind == Kind::Json ? ReadList(element) : List()});
    return list;
}

// Arguments with new keys are appended. Two Json arguments with the same key are merged member by
// member, so members that only the first one has survive; in other cases the whole argument is
// replaced.
void EventArgument::Merge(List& list, const List& other)
{
    for (const EventArgument& argument : other)
    {
        const auto known =
            std::find_if(list.begin(), list.end(), [&](const auto& own) { return own.key == argument.key; });
        if (known == list.end())
            list.push_back(argument);
        else if (known->kind == Kind::Json && argument.kind == Kind::Json)
            Merge(known->members, argument.members);
        else
            *known = argument;
    }
}
}
