#pragma once

#include "engine/entity/IDStringTable.h"

namespace Tavrel::VelloUI::Internal
{
// The six kinds of names. Only the names of component types aren't case-sensitive. The default is for events and kinds
// of entities.
struct IDStringTableDefault
{
    static IDStringTable& GetInstance();
};
struct PropertyNameTable
{
    static IDStringTable& GetInstance();
};
struct ComponentTypeNameTable
{
    static IDStringTable& GetInstance();
};
struct EventCommandNameTable
{
    static IDStringTable& GetInstance();
};
struct ComponentIdTable // individual components
{
    static IDStringTable& GetInstance();
};
struct AnimationNameTable
{
    static IDStringTable& GetInstance();
};

// A name of one of these kinds, as small and as fast to compare as a pointer. The default is an empty name.
template <typename Table>
class IDString
{
public:
    IDString() = default;
    explicit IDString(const AsciiString& text) { *this = text; }
    explicit IDString(const char* text) : IDString(AsciiString(text)) {}

    IDString& operator=(const AsciiString& text)
    {
        if (!Get().Equals(text))
            name = text.IsEmpty() ? nullptr : Table::GetInstance().Intern(text);
        return *this;
    }

    const AsciiString& Get() const { return name ? *name : AsciiString::Empty(); }
    const char* CString() const { return Get().CString(); }
    bool IsEmpty() const { return !name; }

    bool operator==(const IDString&) const = default;
    bool EqualsNoCase(const IDString& other) const { return name == other.name || Get().EqualsNoCase(other.Get()); }
    bool EqualsNoCase(const AsciiString& text) const { return name == &text || Get().EqualsNoCase(text); }

private:
    const AsciiString* name = nullptr;
};
}

namespace Tavrel
{
using DefaultId = VelloUI::Internal::IDString<VelloUI::Internal::IDStringTableDefault>;
using PropertyId = VelloUI::Internal::IDString<VelloUI::Internal::PropertyNameTable>;
using ComponentTypeId = VelloUI::Internal::IDString<VelloUI::Internal::ComponentTypeNameTable>;
using EventCommandId = VelloUI::Internal::IDString<VelloUI::Internal::EventCommandNameTable>;
using ComponentId = VelloUI::Internal::IDString<VelloUI::Internal::ComponentIdTable>;
using AnimationId = VelloUI::Internal::IDString<VelloUI::Internal::AnimationNameTable>;
}

template <typename Table>
struct std::hash<Tavrel::VelloUI::Internal::IDString<Table>>
{
    size_t operator()(const Tavrel::VelloUI::Internal::IDString<Table>& id) const noexcept
    {
        return std::hash<const void*>()(id.IsEmpty() ? nullptr : &id.Get());
    }
};
