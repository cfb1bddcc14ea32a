#pragma once

#include <optional>
#include <string>

namespace Tavrel
{
// Named texts that the makers' programs share on one device: the section "UserStore" of
// "TavrelUserDeviceSettings.json". Nothing for one that is missing or empty.
std::optional<std::string> ReadUserStoreValue(const char* key);
}
