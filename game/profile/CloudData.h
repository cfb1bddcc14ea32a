#pragma once

#include "engine/core/FileSystem.h"

namespace Tavrel
{
// Saved games in the cloud are compressed, then encrypted with the key from the setting "cloud_save_key".
FileBytes EncodeCloudData(std::string_view text);
std::optional<FileBytes> DecodeCloudData(std::span<const std::byte> bytes); // nothing when it is damaged
}
