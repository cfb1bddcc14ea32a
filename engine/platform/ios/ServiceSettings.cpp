/*
 * Reads typed settings from one section of the device's settings, and parses JSON that may be
 * damaged. The public getters share one lookup, which turns a missing value or one of the wrong
 * type into null, so that callers get an empty text or 0.
 */
#include "engine/platform/ios/ServiceSettings.h"

#include "engine/core/Log.h"
#include "engine/platform/ios/UserDeviceSettings.h"

#include <json/reader.h>

#include <memory>

namespace Tavrel
{
namespace
{
// Null if it isn't set, or has another type.
const Json::Value& Find(const char* name, Json::ValueType type)
{
    const Json::Value& section = UserDeviceSettings::GetInstance().GetSection("Services");
    const Json::Value& value = section.isObject() ? section[name] : section;
    if (value.isNull() || value.type() == type)
        return value;
    LogOnce("TavrelUserDeviceSettings.json: \"{0}\" in \"Services\" is ignored, because it should be {1}", name,
            type == Json::stringValue ? "a text" : "a whole number");
    return Json::Value::nullSingleton();
}
}

AsciiString GetServiceSetting(const char* name)
{
    const Json::Value& value = Find(name, Json::stringValue);
    return value.isNull() ? AsciiString() : AsciiString(value.asString());
}

AsciiString GetServiceUrl(const char* name)
{
    const AsciiString url = GetServiceSetting(name);
    // An empty address stays empty, so it still means that nothing is set.
    return url.IsEmpty() || url.View().ends_with('/') ? url : url + "/";
}

int GetServiceNumber(const char* name)
{
    const Json::Value& value = Find(name, Json::intValue);
    // A whole number can be too large for an int: 3000000000 ends up as 0.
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
    // The parser may have stored members before it met the damage, so they are dropped.
    value = Json::Value();
    return false;
}
}
