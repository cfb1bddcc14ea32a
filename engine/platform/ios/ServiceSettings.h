#pragma once

#include "engine/core/AsciiString.h"

#include <json/value.h>

#include <string_view>

namespace Tavrel
{
// Addresses and switches of the services that the game can talk to. Nobody has filled them in by default, and then the
// game talks to nobody. They stand in the section "Services" of "TavrelUserDeviceSettings.json"; the README lists them.
AsciiString GetServiceSetting(const char* name); // empty when there is none
int GetServiceNumber(const char* name);          // 0 likewise

// JSON that may come from outside: false when it is damaged, and then the value is null.
bool ParseJsonText(std::string_view text, Json::Value& value);
}
