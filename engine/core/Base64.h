#pragma once

#include "engine/core/FileSystem.h"

namespace Tavrel
{
AsciiString Base64Encode(std::span<const std::byte> bytes); // padded, without line breaks
// Skips what is no letter of the alphabet, and ends at the first padding or damaged group.
FileBytes Base64Decode(std::string_view text);
}
