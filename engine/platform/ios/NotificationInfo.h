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
// A notification that the player has seen or tapped.
struct NotificationInfo
{
    bool appNotInactive = false; // false: the player came back through it
    int32_t kind = 0;
    AsciiString alertText;
    AsciiString pValue;
    AsciiString sValue;
    AsciiString tValue;
    std::map<std::string, std::string> extras; // "deep_link" and "campaign", if it has them
    bool auxFlag = false;
};

// Reads a notification's data. Members that are missing or have another type stay empty.
void ReadNotificationPayload(const Json::Value& payload, bool isInactive, NotificationInfo& info);

bool OpenMailLink(const char* address, const char* subject, const char* body);
}
