/*
 * Reads and seeks within a byte buffer that it owns; position never exceeds the size, so Read's
 * subtraction can't wrap.
 */
#include "engine/core/MemoryStream.h"

#include <algorithm>

namespace Tavrel
{
bool MemoryStream::Close()
{
    bytes = {};
    position = 0;
    return true;
}

size_t MemoryStream::Read(std::span<std::byte> to)
{
    const size_t count = std::min(to.size(), bytes.size() - position);
    std::copy_n(bytes.begin() + std::ptrdiff_t(position), count, to.begin());
    position += count;
    return count;
}

bool MemoryStream::Seek(SeekOrigin origin, int64_t offset)
{
    const int64_t size = GetSize();
    // From the end, offsets count backwards: with size 100, offset 1 is byte 99.
    const int64_t target = origin == SeekOrigin::Start     ? offset
                           : origin == SeekOrigin::Current ? int64_t(position) + offset
                                                           : size - offset;
    // The inner maximum keeps the upper bound at 0 for an empty file, as std::clamp needs low <=
    // high.
    position = size_t(std::clamp<int64_t>(target, 0, std::max<int64_t>(size - 1, 0)));
    return target >= 0 && target < size;
}
}
