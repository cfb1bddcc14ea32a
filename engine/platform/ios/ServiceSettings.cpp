#include "engine/platform/ios/ServiceSettings.h"

#include "engine/platform/ios/UserDeviceSettings.h"

#include <json/reader.h>

#include <memory>

namespace Tavrel
{
namespace
{
const Json::Value& Find(const char* name)
{
    const Json::Value& section = UserDeviceSettings::GetInstance().GetSection("Services");
    return section.isObject() ? section[name] : Json::Value::nullSingleton();
}
}

AsciiString GetServiceSetting(const char* name)
{
    const Json::Value& value = Find(name);
    return value.isString() ? AsciiString(value.asString()) : AsciiString();
}

int GetServiceNumber(const char* name)
{
    const Json::Value& value = Find(name);
    return value.isInt() ? value.asInt() : 0;
}

bool ParseJsonText(std::string_view text, Json::Value& value)
{
    const std::unique_ptr<Json::CharReader> reader(Json::CharReaderBuilder().newCharReader());
    try
    {
        if (reader->parse(text.data(), text.data() + text.size(), &value, nullptr))
            return true;
    }
    catch (...) // thrown for values that are nested too deeply
    {
    }
    value = Json::Value();
    return false;
}
}
