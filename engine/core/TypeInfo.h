#pragma once

namespace Tavrel
{
// The identity of a type without the language's run-time type information: one address for each type.
using TypeId = const void*;

template <typename T>
struct TypeInfo
{
    static constexpr char UniqueMemoryLocation = 0;
    static constexpr TypeId Id() { return &UniqueMemoryLocation; }
};
}
