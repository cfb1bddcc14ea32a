#pragma once

#include "engine/entity/IDString.h"
#include "engine/entity/UIPropertyType.h"

#include <tuple>
#include <vector>

// Shared by the reader and the writer of compiled screens. The file consists of 32-bit words in either byte order: a
// header, lists of all names, and a record for each component, which refers to its parent by number.
namespace Tavrel::ScreenFileFormat
{
constexpr uint32_t Tag(const char (&text)[5])
{
    return uint32_t(text[0]) << 24 | uint32_t(text[1]) << 16 | uint32_t(text[2]) << 8 | uint32_t(text[3]);
}

inline constexpr uint32_t FileTag = Tag("UISF"); // reversed if the file has the other byte order
inline constexpr uint32_t FileTagSwapped = Tag("FSIU");

// Features by the version that introduced them
inline constexpr uint32_t OldestVersion = 0x01010801; // has words that later versions dropped
inline constexpr uint32_t NameTableVersion = 0x01010B01;
inline constexpr uint32_t DigestAfterVersion = 0x01010C00;
inline constexpr uint32_t StyleAfterVersion = 0x01010F00;
inline constexpr uint32_t WorkspaceAfterVersion = 0x01011100;
inline constexpr uint32_t NewestVersion = 0x01011101;
inline constexpr size_t DigestSize = 32;

inline constexpr uint32_t ComponentHead = Tag("UICH");
inline constexpr uint32_t ComponentFoot = 0xCF980001;
inline constexpr uint32_t BodyStart = 0xCB980001;
inline constexpr uint32_t BodyValues = 0xCB980B91;

inline constexpr uint32_t AllTypes = Tag("SPMF");
inline constexpr uint32_t AllTypesButUint = Tag("SPMC");
inline constexpr uint32_t NoProperties = Tag("SPME");
inline constexpr uint32_t SectionMark = 0x0007AAA1;
inline constexpr uint32_t EmptyList = 0x0007BBBE;
inline constexpr uint32_t FilledList = 0x0007BBB1;

inline constexpr uint32_t AnimationTag = Tag("UISB");
inline constexpr uint32_t AnimationTagWithoutUint = Tag("UISA");
inline constexpr uint32_t KeyTag = Tag("UIKG");
inline constexpr uint32_t KeyTagWithoutGhost = Tag("UIKF");

// A text is stored as its length and characters, or as this word and an index in the list of names.
inline constexpr uint32_t Reference = Tag("TAB\0");
enum ReferenceKind : uint32_t
{
    WithoutTable = 1,
    WithTable = 2
};

// The order in which typed values are stored.
using Types = std::tuple<bool, AsciiString, Vector3, Vector2, float, Rotation, int32_t, uint32_t, Colour, Vector4>;

template <typename Function>
void ForEachType(Function&& function)
{
    const auto callAll = [&]<typename... T>(std::tuple<T...>*) { (function.template operator()<T>(), ...); };
    callAll(static_cast<Types*>(nullptr));
}

// The names in a file, by the number of their table
struct Names
{
    std::tuple<std::vector<DefaultId>, std::vector<PropertyId>, std::vector<ComponentTypeId>,
               std::vector<EventCommandId>, std::vector<ComponentId>, std::vector<AnimationId>>
        tables;

    template <typename Id>
    std::vector<Id>& Of()
    {
        return std::get<std::vector<Id>>(tables);
    }
    template <typename Id>
    static constexpr uint32_t CodeOf()
    {
        return std::is_same_v<Id, DefaultId>         ? 1
               : std::is_same_v<Id, PropertyId>      ? 2
               : std::is_same_v<Id, ComponentTypeId> ? 3
               : std::is_same_v<Id, EventCommandId>  ? 4
               : std::is_same_v<Id, ComponentId>     ? 5
                                                     : 6;
    }
};
}
