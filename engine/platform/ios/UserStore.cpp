#include "engine/platform/ios/UserStore.h"

#include "engine/platform/ios/UserDeviceSettings.h"

#include <json/writer.h>

namespace Tavrel
{
std::optional<std::string> ReadUserStoreValue(const char* key)
{
    UserDeviceSettings& settings = UserDeviceSettings::GetInstance();
    settings.Refresh(); // another program may have changed it
    const Json::Value& section = settings.GetSection("UserStore");
    if (!section.isObject())
        return {};
    const Json::Value& value = section[key];
    if (value.isObject()) // people paste documents as they are, without making a text of them
        return Json::writeString(Json::StreamWriterBuilder(), value);
    return value.isString() && !value.asString().empty() ? std::optional(value.asString()) : std::nullopt;
}
}
