#pragma once

#include <cstdint>

// The number of memory allocations by this thread so far. Always 0 in builds with sanitizers, which replace the
// allocator.
uint64_t CountAllocations();
