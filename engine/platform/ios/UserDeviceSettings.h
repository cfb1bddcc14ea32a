#pragma once

#include "engine/core/FileSystem.h"
#include "engine/core/Singleton.h"

#include <json/value.h>

namespace Tavrel
{
// Settings of this device, for all save slots: named sections in "TavrelUserDeviceSettings.json".
class UserDeviceSettings : public Singleton<UserDeviceSettings>
{
public:
    UserDeviceSettings() = default;                       // empty, and never saved
    explicit UserDeviceSettings(FileSystem::RootId root); // loaded from there; changes are saved there, too

    const Json::Value& GetSection(const char* name) const; // null if there is none
    void SetSection(const char* name, Json::Value section);
    void Refresh(); // takes over what somebody has changed in the file

private:
    Json::Value sections{Json::objectValue};
    const FileSystem::RootId root = FileSystem::AnyRoot;
    std::string knownText; // of the file
};
}
