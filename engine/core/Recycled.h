#pragma once

#include <cstddef>

namespace Tavrel
{
// A base for classes whose objects come and go all the time. Their memory is kept for later ones of about the same
// size, so that a game that runs steadily allocates nothing. Main thread.
class Recycled
{
public:
    static void* operator new(size_t size);
    static void operator delete(void* memory, size_t size);
};
}
