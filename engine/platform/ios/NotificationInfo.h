#pragma once

#include "engine/core/AsciiString.h"

#include <map>
#include <string>

namespace Json
{
class Value;
}

namespace Tavrel
{
// A notification that the player saw or tapped.
struct NotificationInfo
{
    bool appNotInactive = false; // false: the player came back through it
    int32_t kind = 0;
    AsciiString alertText;
    AsciiString pValue;
    AsciiString sValue;
    AsciiString tValue;
    std::map<std::string, std::string> extras; // "deep_link" and "campaign", where given
    bool auxFlag = false;
};

// Fills the whole record from what the notification carries; entries that are missing or of another type stay empty.
void ReadNotificationPayload(const Json::Value& payload, bool isInactive, NotificationInfo& info);

bool OpenMailLink(const char* address, const char* subject, const char* body);
}
