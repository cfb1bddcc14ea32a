/*
 * Keeps two things in one section of the device's settings: until when each refused patch is held
 * back, and the date of the last accepted answer. Both writers load the whole section, change
 * their own entry and save it all, so the other entry survives.
 */
#include "game/services/PatchMemory.h"

#include "engine/core/Duration.h"
#include "engine/core/Timing.h"
#include "engine/platform/ios/UserDeviceSettings.h"

namespace Tavrel
{
namespace
{
constexpr const char* Section = "Patches";
constexpr const char* Refused = "refused"; // by patch: the time until which it isn't offered; 0: for ever
constexpr const char* LastAnswer = "last_answer";

Json::Value Load()
{
    const Json::Value& section = UserDeviceSettings::GetInstance().GetSection(Section);
    return section.isObject() ? section : Json::Value(Json::objectValue);
}

void Refuse(const Guid& patch, int64_t until)
{
    Json::Value section = Load();
    if (!section[Refused].isObject())
        section[Refused] = Json::Value(Json::objectValue);
    section[Refused][patch.ToString().CString()] = Json::Int64(until);
    UserDeviceSettings::GetInstance().SetSection(Section, section);
}
}

void RefusePatch(const Guid& patch) { Refuse(patch, 0); }

void PostponePatch(const Guid& patch) { Refuse(patch, Timing::GetWallClockSeconds() + SecondsPerDay); }

bool IsPatchRefused(const Guid& patch)
{
    const Json::Value refused = Load()[Refused];
    const Json::Value until = refused.isObject() ? refused[patch.ToString().CString()] : Json::Value();
    // No entry, or one that isn't an integer, means not refused; 0 means refused for ever.
    if (!until.isInt64() || until.asInt64() == 0)
        return until.isInt64();
    const int64_t wait = until.asInt64() - Timing::GetWallClockSeconds();
    return wait > 0 && wait <= SecondsPerDay; // a longer one was saved while the clock was wrong
}

// Also records the answer if it is accepted. An equal date passes, so the same answer can be
// fetched again: after 200, 199 is refused, but 200 and 201 are accepted. Only one content is
// remembered, and for another one the dates aren't compared.
bool IsCurrentAnswer(const Guid& content, int64_t date)
{
    const std::string name = content.ToString().CString();
    Json::Value section = Load();
    const Json::Value& last = section[LastAnswer];
    if (last.isObject() && last["content"] == name && last["date"].isInt64() && date < last["date"].asInt64())
        return false;
    Json::Value answer(Json::objectValue);
    answer["content"] = name;
    answer["date"] = Json::Int64(date);
    section[LastAnswer] = answer;
    UserDeviceSettings::GetInstance().SetSection(Section, section);
    return true;
}
}
