#pragma once

#include "engine/core/AsciiString.h"

#include <json/value.h>

#include <string_view>

namespace Tavrel
{
// Addresses and switches of the services that the game can talk to, from the section "Services" of
// "TavrelUserDeviceSettings.json". By default there are none, and the game talks to nobody. The README lists them.
AsciiString GetServiceSetting(const char* name); // empty if it isn't set
AsciiString GetServiceUrl(const char* name);     // the same, with a slash at the end
int GetServiceNumber(const char* name);          // 0 if it isn't set

// For JSON from outside. If it is damaged, returns false and a null value.
bool ParseJsonText(std::string_view text, Json::Value& value);
}
