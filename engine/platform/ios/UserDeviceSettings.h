#pragma once

#include "engine/core/FileSystem.h"

#include <json/value.h>

namespace Tavrel
{
// Settings of this device, for all save slots: named sections in "TavrelUserDeviceSettings.json".
class UserDeviceSettings
{
public:
    static UserDeviceSettings& GetInstance();

    void Load(FileSystem::RootId from); // changes are saved there, too

    const Json::Value& GetSection(const char* name) const; // null if there is none
    void SetSection(const char* name, Json::Value section);

private:
    Json::Value sections{Json::objectValue};
    FileSystem::RootId root = FileSystem::AnyRoot;
};
}
