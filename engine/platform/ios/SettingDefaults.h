#pragma once

#include <string_view>

namespace Tavrel
{
// The built-in value of a setting; empty for an unknown name. Use GetRemoteConfigString for everything that the makers'
// configuration may change: all but the keys.
std::string_view GetSettingDefault(std::string_view name);
}
