#pragma once

#include "platform/gpu/Device.h"

namespace Tavrel
{
// A range of a GPU buffer, valid for one frame
struct BufferRange
{
    std::shared_ptr<Gpu::Buffer> buffer;
    size_t offset = 0;

    std::byte* GetContents() const { return buffer->Contents() + offset; } // write only
};

// Allocates the vertices and indices of a frame from large buffers, which later frames reuse.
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
