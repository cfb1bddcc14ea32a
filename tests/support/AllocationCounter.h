#pragma once

#include <cstdint>

// How often this thread has asked for memory so far; always 0 in builds with sanitizers, which watch it themselves.
uint64_t CountAllocations();
