#pragma once

#include <optional>
#include <string>

namespace Tavrel
{
// Named texts that all programs of the makers share on this device, in the section "UserStore" of
// "TavrelUserDeviceSettings.json". Nothing for one that is missing or empty.
std::optional<std::string> ReadUserStoreValue(const char* key);
}
