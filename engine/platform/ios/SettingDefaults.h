#pragma once

#include <string_view>

namespace Tavrel
{
// The defaults of settings that the makers' configuration can change. Empty for an unknown name.
std::string_view GetSettingDefault(std::string_view name);
}
