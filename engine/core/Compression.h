#pragma once

#include "engine/core/FileSystem.h"

namespace Tavrel
{
// Whole buffers as zlib streams.
FileBytes CompressBuffer(std::span<const std::byte> bytes);
std::optional<FileBytes> DecompressBuffer(std::span<const std::byte> bytes); // nothing when damaged or cut short
}
