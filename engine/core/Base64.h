#pragma once

#include "engine/core/FileSystem.h"

namespace Tavrel
{
AsciiString Base64Encode(std::span<const std::byte> bytes); // padded, without line breaks
// Skips characters that Base64 doesn't use, and stops at the first padding or damaged group.
FileBytes Base64Decode(std::string_view text);
}
