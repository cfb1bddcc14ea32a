#include "engine/platform/ios/NotificationInfo.h"

#include "engine/core/UrlEncode.h"
#include "engine/platform/ios/OpenUrl.h"

#include <json/value.h>

namespace Tavrel
{
namespace
{
std::string TextOf(const Json::Value& value)
{
    return value.isConvertibleTo(Json::stringValue) ? value.asString() : "";
}

const Json::Value& Find(const Json::Value& object, const char* key)
{
    return object.isObject() ? object[key] : Json::Value::nullSingleton();
}
}

void ReadNotificationPayload(const Json::Value& payload, bool isInactive, NotificationInfo& info)
{
    info = {};
    info.appNotInactive = !isInactive;
    info.kind = 2;
    info.alertText = TextOf(Find(Find(payload, "aps"), "alert"));
    info.pValue = TextOf(Find(payload, "p"));
    info.sValue = TextOf(Find(payload, "s"));
    info.tValue = TextOf(Find(payload, "t"));
    for (const char* key : {"deep_link", "campaign"})
        if (const Json::Value& value = Find(payload, key); !value.isNull())
            info.extras[key] = TextOf(value);
}

bool OpenMailLink(const char* address, const char* subject, const char* body)
{
    return OpenURL("mailto:" + std::string(address) + "?subject=" + UrlEncode(subject) + "&body=" + UrlEncode(body));
}
}
