#include "engine/platform/ios/UserStore.h"

#include "engine/platform/ios/UserDeviceSettings.h"

namespace Tavrel
{
std::optional<std::string> ReadUserStoreValue(const char* key)
{
    const Json::Value& section = UserDeviceSettings::GetInstance().GetSection("UserStore");
    if (!section.isObject() || !section[key].isString() || section[key].asString().empty())
        return {};
    return section[key].asString();
}
}
