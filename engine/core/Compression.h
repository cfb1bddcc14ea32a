#pragma once

#include "engine/core/FileSystem.h"

namespace Tavrel
{
// Whole buffers as zlib streams.
FileBytes CompressBuffer(std::span<const std::byte> bytes);
// Nothing when they are damaged or cut short, or hold more than the limit.
std::optional<FileBytes> DecompressBuffer(std::span<const std::byte> bytes, size_t limit = 64 << 20);
}
