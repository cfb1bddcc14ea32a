/*
 * Holds the sampling settings of a texture and one process-wide sum of memory estimates, which a
 * texture changes by the difference between its new and its old estimate.
 */
#include "engine/render/Texture.h"

#include <atomic>

namespace Tavrel
{
namespace
{
std::atomic<int64_t> totalMemory;
}

Texture::~Texture() { SetGPUMemoryEstimate(0); }

void Texture::SetSampler(TextureFilter newMinFilter, TextureFilter newMagFilter)
{
    minFilter = newMinFilter;
    magFilter = newMagFilter;
}

void Texture::SetWrap(TextureWrap horizontal, TextureWrap vertical)
{
    horizontalWrap = horizontal;
    verticalWrap = vertical;
}

void Texture::SetGPUMemoryEstimate(uint32_t bytes)
{
    // Signed, so that shrinking subtracts: going from 4096 to 1024 adds -3072.
    totalMemory += int64_t(bytes) - int64_t(memoryEstimate);
    memoryEstimate = bytes;
}

int64_t Texture::GetTotalGPUMemory() { return totalMemory; }
}
