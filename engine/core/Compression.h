#pragma once

#include "engine/core/FileSystem.h"

namespace Tavrel
{
// Whole buffers as zlib streams.
FileBytes CompressBuffer(std::span<const std::byte> bytes);
// Nothing if they are damaged, cut short, or larger than the limit when unpacked.
std::optional<FileBytes> DecompressBuffer(std::span<const std::byte> bytes, size_t limit = 64 << 20);
}
