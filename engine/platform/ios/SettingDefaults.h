#pragma once

#include <string_view>

namespace Tavrel
{
// Tunable settings that a service could change; this program has their defaults only. Empty for an unknown name.
std::string_view GetSettingDefault(std::string_view name);
}
