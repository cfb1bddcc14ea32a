#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <span>

namespace Tavrel
{
// A list of vertex indices that grows a little at a time, thousands of times per frame. Unlike a vector it doesn't
// clear the room that the caller is about to fill.
class IndexList
{
public:
    uint16_t* Extend(size_t count)
    {
        if (capacity - size < count)
            Grow(count);
        size += count;
        return indices.get() + size - count;
    }
    void Clear() { size = 0; }

    size_t GetSize() const { return size; }
    std::span<const uint16_t> Get() const { return {indices.get(), size}; }

private:
    void Grow(size_t count)
    {
        capacity = std::max({size + count, capacity * 2, size_t(64)});
        auto larger = std::make_unique_for_overwrite<uint16_t[]>(capacity);
        std::copy_n(indices.get(), size, larger.get());
        indices = std::move(larger);
    }

    std::unique_ptr<uint16_t[]> indices;
    size_t size = 0;
    size_t capacity = 0;
};
}
