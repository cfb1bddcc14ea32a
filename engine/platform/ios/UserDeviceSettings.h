#pragma once

#include "engine/core/FileSystem.h"

#include <json/value.h>

namespace Tavrel
{
// What this one device remembers, whatever the player's save slots hold: named sections in
// "TavrelUserDeviceSettings.json".
class UserDeviceSettings
{
public:
    static UserDeviceSettings& GetInstance();

    void Load(FileSystem::RootId from); // later changes are written there too

    const Json::Value& GetSection(const char* name) const; // null when there is none
    void SetSection(const char* name, Json::Value section);

private:
    Json::Value sections{Json::objectValue};
    FileSystem::RootId root = FileSystem::AnyRoot;
};
}
