/*
 * Packs the allocations of a frame into the first buffer with enough room, and adds a buffer if
 * there is none. Reset only rewinds the fill marks, so later allocations overwrite earlier ranges.
 */
#include "engine/render/FrameBufferPool.h"

#include <algorithm>

namespace Tavrel
{
BufferRange FrameBufferPool::Allocate(Gpu::Device& device, size_t length)
{
    auto pooled = std::find_if(buffers.begin(), buffers.end(),
                               [length](const PooledBuffer& candidate)
                               {
                                   const size_t size = candidate.buffer->Length();
                                   // Rounding can move `used` past the end, and the unsigned
                                   // subtraction would then wrap: a buffer of 300001 bytes, once
                                   // full, has 300016 used.
                                   return candidate.used <= size && size - candidate.used >= length;
                               });
    if (pooled == buffers.end())
        pooled = buffers.insert(buffers.end(), {device.NewBuffer(std::max(length, SmallestBuffer))});

    const BufferRange range{pooled->buffer, pooled->used};
    // Rounds up to the next multiple of 16: 20 bytes from offset 0 put the next range at 32.
    pooled->used = (pooled->used + length + 15) / 16 * 16;
    return range;
}

void FrameBufferPool::Reset()
{
    for (PooledBuffer& pooled : buffers)
        pooled.used = 0;
}
}
