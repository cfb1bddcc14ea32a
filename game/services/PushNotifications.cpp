/*
 * Turns the state of the player's profile into timed messages on the device. Schedule clears the
 * earlier list, loads the texts and then runs the helpers for promotions, energy, factory and
 * events. Most of them work out a delay and hand it to AddAfter, while promotions have absolute
 * times and go straight to Add, which gives the message an identifier and passes it to the
 * service. The helpers read the text table and the profile, so they only make sense after Schedule
 * has prepared both.
 */
#include "game/services/PushNotifications.h"

#include "engine/core/Duration.h"
#include "engine/core/Format.h"
#include "engine/core/Hash.h"
#include "engine/core/Log.h"
#include "game/defs/DefEvent.h"
#include "game/defs/GameProperties.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Energy.h"
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/FactoryQuests.h"
#include "game/profile/parts/PlayerPrompts.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/ShopState.h"
#include "game/services/StorePurchases.h"

namespace Tavrel
{
namespace
{
constexpr const char* TextsFile = "stringtables/vqz_header.str";
}

PushNotifications::PushNotifications(const std::filesystem::path& folder)
    : service("Quillmere", folder / "notifications.json")
{
    Cancel();
}

void PushNotifications::Cancel()
{
    // Counting from 0 again gives the same texts, added in the same order, the same identifiers as
    // before.
    count = 0;
    service.RemoveAll();
}

void PushNotifications::Schedule()
{
    PlayerProfile* profile = GetProfile();
    if (!profile || !profile->prompts.allowsNotifications)
        return;
    // Without this, a second call would add the messages again beside the earlier ones.
    Cancel();
    const AsciiString language(DeviceProperties::GetInstance().Get(DeviceProperties::DEVICE_LANGUAGE));
    // Has to happen before the first Add function, because GetText looks its keys up in this
    // table.
    texts.Load(TextsFile, language, "en");
    AddPromotions();
    profile->energy.Refill(); // only the menu does that
    if (profile->IsCloudFinished())
        AddForGame(*profile);
    // An offer with a full day or more left gets no message, nor does one that the player couldn't
    // pay for. Zero or less passes this test but is dropped by AddAfter.
    if (const int64_t seconds = profile->shop.SecondsUntilOfferEnds();
        seconds < SecondsPerDay && StorePurchases::IsOpen())
        AddAfter(seconds, "PN_OFFER_EXPIRES");
    if (profile->IsCloudFinished())
        AddForFactory(*profile);
    AddForEvents(*profile);
}

void PushNotifications::AddForGame(const PlayerProfile& profile)
{
    if (Factory::IsDisabled())
    {
        AddAfter(8 * SecondsPerHour, "PN_RESURRECT_1");
        AddAfter(24 * SecondsPerHour, "PN_RESURRECT_2");
        AddAfter(48 * SecondsPerHour, "PN_RESURRECT_3");
    }
    AddAfter(profile.energy.SecondsUntilFull(), "PN_ENERGY_FULL");
}

void PushNotifications::AddForFactory(const PlayerProfile& profile)
{
    constexpr struct
    {
        const char* building;
        const char* text;
    } Buildings[] = {{"cash_cow", "PN_FACTORY_GOLD"},
                     {"power_plant", "PN_FACTORY_ENERGY"},
                     {"think_tank", "PN_FACTORY_TOKEN"},
                     {"nest_egg", "PN_FACTORY_GEMS"}};
    // AddAfter takes the payload by value, so each message gets its own copy, into which Add
    // writes the identifier.
    const Payload link{{"deep_link", "canvas_factory"}};
    for (const auto& [building, text] : Buildings)
        AddAfter(profile.factory.SecondsUntilFullByName(building), text, {}, link);
    if (const FactoryQuestSlot* quest = profile.factory.quests.GetRunning())
        AddAfter(profile.factory.quests.SecondsUntilDone(*quest), "PN_FACTORY_QUEST", {}, link);
    AddAfter(profile.factory.events.SecondsUntilNext(), "PN_FACTORY_EVENT", {}, link);
}

void PushNotifications::AddForEvents(const PlayerProfile& profile)
{
    constexpr int64_t LastDays = 2 * SecondsPerDay;
    int64_t seconds = 0;
    if (const DefEvent* event = profile.seasons.GetUpcoming(&seconds))
        AddAfter(seconds, "PN_EVENT_START", GetText(event->name));
    if (const DefEvent* event = profile.seasons.GetCurrent())
    {
        // For an event from day 0 to day 10, seen on day 3, the reminder is due in 5 - 3 = 2 days
        // and the end message in 10 - 2 - 3 = 5 days. On day 6 the reminder would be at -1 day, so
        // AddAfter drops it.
        const auto [start, end] = event->GetPeriod(profile.Now());
        AddAfter(start + (end - start) / 2 - profile.Now(), "PN_EVENT_REMINDER", GetText(event->name));
        AddAfter(end - LastDays - profile.Now(), "PN_EVENT_END", GetText(event->name));
    }
}

void PushNotifications::AddPromotions()
{
    // One day after a promotion's start, only its message for the week after is still ahead and
    // gets added.
    for (const Promotion& promotion : GameProperties::Get().promotions)
        for (const auto& [delay, text] : {std::pair(-2 * SecondsPerDay, promotion.upcoming),
                                          {0 * SecondsPerDay, promotion.started},
                                          {7 * SecondsPerDay, promotion.oneWeekLater}})
            if (const int64_t time = promotion.startTime + delay; time > GetProfile()->Now())
                Add(time, GetText(text), {{"deep_link", "plumvex"}, {"campaign", "campaign"}});
}

void PushNotifications::AddAfter(int64_t seconds, const char* text, const AsciiString& argument, Payload payload)
{
    if (seconds > 0)
        Add(GetProfile()->Now() + seconds, Format(GetText(text).CString(), argument), std::move(payload));
}

void PushNotifications::Add(int64_t time, const AsciiString& text, Payload payload)
{
    // The running number keeps equal texts apart: "Hi" is hashed as "Hi0" the first time and as
    // "Hi1" the next.
    const std::string id = "message_" + std::to_string(HashName(Format("{0}{1}", text, count++)));
    payload["identifier"] = id;
    service.Schedule({id, std::string(text.View()), time, std::move(payload)});
}

AsciiString PushNotifications::GetText(const AsciiString& key) const
{
    // A missing text is logged, and the key itself is shown in its place.
    const AsciiString* text = texts.Find(key.View());
    if (!text)
        LogOnce("The game's texts have no \"{0}\"", key);
    return text ? *text : key;
}
}
