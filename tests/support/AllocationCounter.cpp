/*
 * Replaces the global operator new and delete with malloc and free, and counts each allocation in
 * a thread_local total, so that other threads don't disturb a measurement.
 */
#include "tests/support/AllocationCounter.h"

#include <cstdlib>
#include <new>

static thread_local uint64_t allocations = 0;

uint64_t CountAllocations() { return allocations; }

#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)

void* operator new(size_t size)
{
    ++allocations;
    if (void* memory = std::malloc(size ? size : 1))
        return memory;
    std::abort();
}

void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

#endif
