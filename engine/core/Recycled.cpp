/*
 * Keeps freed blocks in a linked list for each size class and hands out the last freed one first.
 * Both operators work out the class from the size alone, so delete must get the same size as new.
 */
#include "engine/core/Recycled.h"

#include <array>
#include <new>

namespace Tavrel
{
namespace
{
constexpr size_t Grain = 64; // bytes
constexpr size_t MaxGrains = 64;

struct Spare
{
    Spare* next;
};

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
constexpr bool IsOn = false; // otherwise the sanitizers would miss objects that are used after their end
#else
constexpr bool IsOn = true;
#endif

// Rounds up: 65 bytes take 2 grains. The largest size kept is 64 * 64 = 4096 bytes.
constexpr size_t CountGrains(size_t size) { return (size + Grain - 1) / Grain; }
constexpr bool IsKept(size_t size) { return IsOn && size > 0 && CountGrains(size) <= MaxGrains; }

constinit std::array<Spare*, MaxGrains + 1> spares{}; // by the number of grains
}

void* Recycled::operator new(size_t size)
{
    if (!IsKept(size))
        return ::operator new(size);
    Spare*& spare = spares[CountGrains(size)];
    // Allocates whole grains, as the block may later serve a larger object of the same class.
    if (!spare)
        return ::operator new(CountGrains(size) * Grain);
    void* const memory = spare;
    spare = spare->next;
    return memory;
}

void Recycled::operator delete(void* memory, size_t size)
{
    if (!IsKept(size))
        return ::operator delete(memory);
    if (memory)
        spares[CountGrains(size)] = new (memory) Spare{spares[CountGrains(size)]};
}
}
