/*
 * Holds facts about the device and the app as texts under fixed names. The constructor fills them
 * from the system and the stored settings, Set changes one and tells its observers, and ToJson
 * exports those that aren't empty. Two things outlast a restart through UserDeviceSettings: the
 * random identifier and the chosen display language.
 */
#include "engine/platform/ios/DeviceProperties.h"

#include "engine/platform/ios/TavrelAppDelegate.h"
#include "engine/platform/ios/UserDeviceSettings.h"
#include "platform/app/Device.h"

#include <cstdio>
#include <random>

namespace Tavrel
{
namespace
{
constexpr const char* SettingsSection = "Tavrel::DeviceProperties";
constexpr const char* IdentifierSection = "DeviceIdentifier";

// A random name, made once. It says nothing about the owner.
std::string ReadStableIdentifier()
{
    UserDeviceSettings& settings = UserDeviceSettings::GetInstance();
    // The stored text has to win, or the identifier would change with each start.
    if (const Json::Value& stored = settings.GetSection(IdentifierSection); stored.isString())
        return stored.asString();
    std::random_device random;
    // Four numbers of 32 bits give 8 hexadecimal digits each, which makes 32 characters and the
    // NUL. The zeros in the format keep the length fixed: 31 becomes "0000001f".
    char text[33];
    std::snprintf(text, sizeof text, "%08x%08x%08x%08x", random(), random(), random(), random());
    settings.SetSection(IdentifierSection, text);
    return text;
}
}

const char* DeviceProperties::ToString(DevicePropertyName name)
{
    // The order must follow the values of DevicePropertyName, because the name is used as the
    // index. A string too many doesn't compile, but one too few would leave a null pointer at the
    // end.
    static constexpr const char* toStrings[PropertyCount] = {"EX_DEVICE_ID",
                                                             "DEVICE_ID",
                                                             "DEVICE_NAME",
                                                             "MODEL_NUMBER",
                                                             "OS_VERSION",
                                                             "ACCOUNT_EMAILS",
                                                             "GOOGLE_ACCOUNT",
                                                             "TOUCH_SCREEN_CAPS",
                                                             "LANGUAGE",
                                                             "PACKAGE_NAME",
                                                             "PACKAGE_VERSION",
                                                             "PACKAGE_VERSION_SHORT",
                                                             "DEVICE_MODEL",
                                                             "DEVICE_MANUFACTURER",
                                                             "COUNTRY",
                                                             "WIFI_CAPS",
                                                             "SOCIAL_PREFERRED_PROVIDER",
                                                             "DEVICE_CATEGORY",
                                                             "LOCALE",
                                                             "IDFA",
                                                             "ANDROID_ID",
                                                             "UUID",
                                                             "DEVICE_LANGUAGE",
                                                             "PHYSICAL_MEMORY",
                                                             "ADVERTISER_ID",
                                                             "SCREEN_DPI"};
    // A name outside the range gives an empty text instead of reading past the table.
    return name >= 0 && name < PropertyCount ? toStrings[name] : "";
}

DeviceProperties::DeviceProperties()
{
    const App::DeviceFacts facts = App::DeviceFacts::Read();
    const TavrelAppDelegate* delegate = TavrelAppDelegate::sharedInstance();
    // Without a delegate the device counts as a phone.
    const bool isTablet = delegate && delegate->application().GetOptions().isTablet;

    // Properties that aren't listed have no entry, and Get returns an empty text for them. The
    // values are put in directly, so no observer is called for them.
    values = {
        {EX_DEVICE_ID, ReadStableIdentifier()},
        {DEVICE_ID, ""},
        {DEVICE_NAME, facts.name},
        {OS_VERSION, facts.systemVersion},
        {LANGUAGE, facts.preferredLanguage},
        {PACKAGE_NAME, "quillmere"},
        {PACKAGE_VERSION, "1"},
        {PACKAGE_VERSION_SHORT, "1.0.0"},
        {DEVICE_MODEL, facts.machine},
        {DEVICE_MANUFACTURER, facts.manufacturer},
        {COUNTRY, facts.country},
        {DEVICE_CATEGORY, isTablet ? "tablet" : "phone"},
        {LOCALE, facts.locale},
        {DEVICE_LANGUAGE, facts.preferredLanguage},
        {PHYSICAL_MEMORY, std::to_string(facts.memoryMebibytes)},
    };
    // A language stored by Set replaces the system's preferred one. DEVICE_LANGUAGE isn't touched,
    // so it still tells what the system prefers.
    if (const Json::Value& section = UserDeviceSettings::GetInstance().GetSection(SettingsSection);
        section.isObject() && section["DisplayLanguage"].isString())
        values[LANGUAGE] = section["DisplayLanguage"].asString();
}

void DeviceProperties::Set(DevicePropertyName name, const char* value)
{
    // A null pointer is stored as an empty text.
    const std::string now = value ? value : "";
    // The new value is in place before the observers run, so one that calls Get already sees it.
    // They are also called when old and new are equal.
    const std::string old = std::exchange(values[name], now);
    observers[name](name, old, now);
    if (name != LANGUAGE)
        return;
    // Only LANGUAGE is written to the settings; changes to other properties last until the app
    // ends. The section is replaced as a whole, so another key added to it would be lost here.
    Json::Value section(Json::objectValue);
    section["DisplayLanguage"] = now;
    UserDeviceSettings::GetInstance().SetSection(SettingsSection, std::move(section));
}

std::string DeviceProperties::Get(DevicePropertyName name) const
{
    // Looking up with find adds no entry for a property that was never set, which the index
    // operator would do.
    const auto found = values.find(name);
    return found == values.end() ? std::string() : found->second;
}

void DeviceProperties::AddObserver(DevicePropertyName name, Observer observer)
{
    observers[name].Add(std::move(observer));
}

void DeviceProperties::RemoveObserver(DevicePropertyName name, const Observer& observer)
{
    observers[name].Remove(observer);
}

Json::Value DeviceProperties::ToJson() const
{
    Json::Value json(Json::objectValue);
    for (const auto& [name, value] : values)
        if (!value.empty())
            json[ToString(name)] = value;
    return json;
}

// Asked anew at each call and not kept among the values, so ToJson doesn't contain the addresses.
std::vector<std::string> DeviceProperties::GetAddresses() const { return App::LocalAddresses(); }
}
