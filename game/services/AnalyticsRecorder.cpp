/*
 * Keeps the counts behind the analytics events, stores them as JSON, and gives outgoing events
 * their final form. BindState describes the stored fields once for both reading and writing. Send
 * first refreshes the user properties, then shortens names and texts and passes the event to the
 * sink's listener. Until the player agrees, GetAllowed returns a sink without listeners, so the
 * counts go on while nothing is forwarded.
 */
#include "game/services/AnalyticsRecorder.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/platform/ios/DeviceProperties.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefLab.h"
#include "game/defs/JsonFiles.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/PlayStatistics.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/services/InstalledContent.h"

#include <algorithm>
#include <ctime>

// The recorder's state, and the processing that all events have in common

namespace Tavrel
{
namespace
{
constexpr const char* StateFile = "analytics.json";
constexpr std::string_view EventPrefix = "zv2_";
constexpr size_t MaxParams = 25;
constexpr size_t LongestName = 39;
constexpr size_t LongestText = 99;
constexpr size_t LongestProperty = 36;

AsciiString Cut(const AsciiString& text, size_t length) { return AsciiString(text.View().substr(0, length)); }

struct NamedCount
{
    void Bind(JsonSerializer& json)
    {
        json.Field("id", id);
        json.Field("num", count);
    }

    AsciiString id;
    int count = 0;
};

// Stores the map as a list of id and num pairs. When reading, the list starts empty and its
// entries overwrite those of the map, so the last of two equal ids wins. When writing, the final
// loop only puts back the values just taken from the map.
void BindCounts(JsonSerializer& json, const char* key, std::map<AsciiString, int>& counts)
{
    std::vector<NamedCount> list;
    if (!json.IsReading())
        for (const auto& [id, count] : counts)
            list.push_back({id, count});
    json.List(key, list);
    for (const NamedCount& entry : list)
        counts[entry.id] = entry.count;
}
}

AnalyticsSink& AnalyticsSink::Get()
{
    static AnalyticsSink sink;
    return sink;
}

// Asks for consent at each call, so a change takes effect with the next event. Both sinks are
// static, which keeps references to their listeners valid.
const AnalyticsSink& AnalyticsSink::GetAllowed()
{
    static const AnalyticsSink nobody;
    return HasExpressConsent() ? Get() : nobody;
}

AnalyticsRecorder::AnalyticsRecorder()
{
    if (const auto& forward = AnalyticsSink::GetAllowed().onUserProperty)
        forward("version_number", AsciiString(DeviceProperties::GetInstance().Get(DeviceProperties::PACKAGE_VERSION)));
    const JsonPtr file = LoadSaveJson(StateFile);
    if (file && !json_is_object(file.get()))
        Log("{0}: this should be a JSON object; counting begins anew", StateFile);
    JsonSerializer json(file.get(), JsonSerializer::Mode::Read);
    BindState(json);
}

void AnalyticsRecorder::SaveState()
{
    const std::shared_ptr<json_t> file(json_object(), json_decref);
    JsonSerializer json(file.get(), JsonSerializer::Mode::Write);
    BindState(json);
    // The lambda shares ownership of the JSON tree, which keeps it alive until the writer is done.
    // The tree is a snapshot, so later changes to the counts don't touch what is being written.
    writer.Post([file] { SaveJson(StateFile, file.get()); });
}

void AnalyticsRecorder::BindState(JsonSerializer& json)
{
    BindCounts(json, "played_runs", playedRuns);
    json.Field("last_energy", lastEnergy);
    json.Field("last_run_ts", lastRunTime);
    json.Field("day_auto_increment", dayCount);
    json.Field("current_day", day);
    BindCounts(json, "discoveries", discoveries);
}

void AnalyticsRecorder::SetDayClock(int newDay, int newDayCount)
{
    day = newDay;
    dayCount = newDayCount;
    SaveState();
}

// Only counts days on which the player plays.
void AnalyticsRecorder::UpdateDayClock()
{
    const std::time_t now = GetProfile()->Now();
    std::tm date{};
    localtime_r(&now, &date);
    // Compares the local day of the year: two sessions on day 40 count once, and playing on day 40
    // and then on day 45 adds one, not five.
    if (date.tm_yday == day)
        return;
    day = date.tm_yday;
    ++dayCount;
    GetProfile()->statistics.SetDays(day, dayCount);
    SaveState();
}

void AnalyticsRecorder::SetCurrentScreen(const AsciiString& screen)
{
    if (const auto& forward = AnalyticsSink::GetAllowed().onScreen)
        forward(screen);
}

void AnalyticsRecorder::SetUserProperty(const char* name, const AsciiString& value)
{
    // Without a listener nothing is remembered either, so the first refresh after consent forwards
    // all values.
    const auto& forward = AnalyticsSink::GetAllowed().onUserProperty;
    if (!forward)
        return;
    const AsciiString shortened = Cut(value, LongestProperty);
    const auto [known, isNew] = userProperties.try_emplace(name);
    // Compares the shortened text, so a change after the 36th character is not sent again. A new
    // name is forwarded even if its value is empty.
    if (!isNew && known->second == shortened)
        return;
    known->second = shortened;
    forward(name, shortened);
}

void AnalyticsRecorder::SetUserProperty(const char* name, int value) { SetUserProperty(name, Format("{0}", value)); }

void AnalyticsRecorder::RefreshUserProperties()
{
    const PlayerProfile* profile = GetProfile();
    // The day clock and the profile's numbers wait for the cloud to finish. Before that, only the
    // stored day count and the two content ids go out.
    const bool isProfileWhole = profile && profile->IsCloudFinished();
    if (isProfileWhole)
        UpdateDayClock();
    SetUserProperty("day_auto_increment", dayCount);
    SetUserProperty("guid_app_data", InstalledContent::Get().GetBundle().ToString(""));
    SetUserProperty("guid_patch_data", InstalledContent::Get().GetPatch().ToString(""));
    if (!isProfileWhole)
        return;
    if (!profile->statistics.installVersion.IsEmpty())
        SetUserProperty("install_version", profile->statistics.installVersion);
    SetUserProperty("xp_level", profile->experience.GetLevel());
    SetUserProperty("story_lab_num", profile->story.labIndex);
    SetUserProperty("lifetime_played_races", profile->statistics.playedRaces);
    SetUserProperty("jetpack_num_unlocked", profile->jetpacks.GetNumUnlocked());
    SetUserProperty("jetpack_num_purchased", profile->jetpacks.GetNumPurchased());
    SetUserProperty("total_purchases", profile->statistics.totalPurchases);
}

void AnalyticsRecorder::Send(const AnalyticsEvent& event)
{
    // Comes before the check for a listener, so the day clock also advances without consent.
    RefreshUserProperties();
    const auto& listener = AnalyticsSink::GetAllowed().onEvent;
    if (!listener)
        return;
    // Keeps the first 25 parameters, so the order of the Add calls decides what is lost: of 28,
    // the last three are dropped.
    std::vector<AnalyticsParam> params(event.params.begin(),
                                       event.params.begin() + std::ptrdiff_t(std::min(event.params.size(), MaxParams)));
    for (AnalyticsParam& param : params)
    {
        param.name = Cut(param.name, LongestName);
        if (AsciiString* text = std::get_if<AsciiString>(&param.value))
            *text = Cut(*text, LongestText);
    }
    // The prefix counts towards the limit of 39, which leaves 35 characters for the event's own
    // name.
    listener(Cut(AsciiString(EventPrefix) + event.name, LongestName), params);
}
}
