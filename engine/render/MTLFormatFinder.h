#pragma once

#include "engine/render/PixelFormat.h"
#include "platform/gpu/Types.h"

#include <vector>

namespace Tavrel::iPhone
{
// Finds the GPU's format for a picture.
class MTLFormatFinder
{
public:
    struct Entry
    {
        Gpu::PixelFormat gpuFormat;
        PixelFormat pixelFormat;
    };

    static const MTLFormatFinder& GetInstance();

    // The same format, or the uncompressed one that loses least.
    const Entry* Find(const PixelFormat& format) const;

private:
    MTLFormatFinder();

    std::vector<Entry> entries; // sorted by pixel format
};
}
