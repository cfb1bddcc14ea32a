#pragma once

#include "platform/gpu/Device.h"

namespace Tavrel
{
// A range of a buffer on the GPU that belongs to whoever asked for it until the frame is over.
struct BufferRange
{
    std::shared_ptr<Gpu::Buffer> buffer;
    size_t offset = 0;

    std::byte* GetContents() const { return buffer->Contents() + offset; } // write only
};

// Cuts the vertices and indices of one frame out of large buffers, which are kept for later frames.
class FrameBufferPool
{
public:
    BufferRange Allocate(Gpu::Device& device, size_t length); // starts at a multiple of 16
    void Reset();

private:
    static constexpr size_t SmallestBuffer = 256 * 1024;

    struct PooledBuffer
    {
        std::shared_ptr<Gpu::Buffer> buffer;
        size_t used = 0;
    };
    std::vector<PooledBuffer> buffers;
};
}
