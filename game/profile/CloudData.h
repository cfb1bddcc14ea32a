#pragma once

#include "engine/core/FileSystem.h"

namespace Tavrel
{
// The form of a saved game in the player's cloud: compressed, then encrypted with the key of the setting
// "cloud_save_key".
FileBytes EncodeCloudData(std::string_view text);
std::optional<FileBytes> DecodeCloudData(std::span<const std::byte> bytes); // nothing when it is damaged
}
