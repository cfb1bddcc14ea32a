#pragma once

namespace Tavrel
{
// Identifies types without the compiler's run-time type information, by one address for each type.
using TypeId = const void*;

template <typename T>
struct TypeInfo
{
    static constexpr char UniqueMemoryLocation = 0;
    static constexpr TypeId Id() { return &UniqueMemoryLocation; }
};
}
