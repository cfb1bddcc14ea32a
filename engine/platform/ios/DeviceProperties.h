#pragma once

#include "engine/core/Event.h"
#include "engine/core/Singleton.h"

#include <json/value.h>

#include <array>
#include <map>
#include <string>
#include <vector>

namespace Tavrel
{
// Facts about the device, by name. Observers are notified when one changes.
class DeviceProperties : public Singleton<DeviceProperties>
{
public:
    enum DevicePropertyName
    {
        EX_DEVICE_ID,
        DEVICE_ID,
        DEVICE_NAME,
        MODEL_NUMBER,
        OS_VERSION,
        ACCOUNT_EMAILS,
        GOOGLE_ACCOUNT,
        TOUCH_SCREEN_CAPS,
        LANGUAGE, // language of the game's texts; the player may change it
        PACKAGE_NAME,
        PACKAGE_VERSION,
        PACKAGE_VERSION_SHORT,
        DEVICE_MODEL,
        DEVICE_MANUFACTURER,
        COUNTRY,
        WIFI_CAPS,
        SOCIAL_PREFERRED_PROVIDER,
        DEVICE_CATEGORY, // "phone" or "tablet"
        LOCALE,
        IDFA,
        ANDROID_ID,
        UUID,
        DEVICE_LANGUAGE, // the first of the languages that the owner prefers
        PHYSICAL_MEMORY, // in mebibytes
        ADVERTISER_ID,
        SCREEN_DPI,
        PropertyCount
    };
    using Observer = Delegate<void(DevicePropertyName, const std::string& /*old*/, const std::string& /*new*/)>;

    DeviceProperties(); // loads the identifier and the player's language from UserDeviceSettings
    static const char* ToString(DevicePropertyName name);

    void Set(DevicePropertyName name, const char* value); // saves the language for the next start
    std::string Get(DevicePropertyName name) const;       // empty if it isn't known
    bool Has(DevicePropertyName name) const { return values.contains(name); }
    void AddObserver(DevicePropertyName name, Observer observer);
    void RemoveObserver(DevicePropertyName name, const Observer& observer);

    Json::Value ToJson() const;

    float GetOutputVolume() const { return 1; } // the desktop has its own volume control
    bool HasHeadphones() const { return false; }
    std::vector<std::string> GetAddresses() const; // IPv4

private:
    std::map<DevicePropertyName, std::string> values;
    std::array<Event<DevicePropertyName, const std::string&, const std::string&>, PropertyCount> observers;
};
}
