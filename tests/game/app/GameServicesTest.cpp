/*
 * Plays whole games to check how links, cloud saves, notifications and analytics work together
 * with menus and profile. The fixture's folder survives from one Play to the next, so a test can
 * start the game again on what it saved, or read its files after it has closed. Steps happen at
 * chosen frames counted from FrameOfOpenMenu, with pauses between an action and its check in which
 * screens can open and close.
 */
#include "engine/platform/ios/TavrelAppDelegate.h"
#include "game/defs/DefFactory.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/parts/DailyMissions.h"
#include "game/profile/parts/Energy.h"
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/PlayerPrompts.h"
#include "game/profile/parts/Wallet.h"
#include "game/services/AnalyticsEvent.h"
#include "game/services/PushNotifications.h"
#include "tests/support/MenuScript.h"

#include <gmock/gmock.h>
#include <json/value.h>

#include <thread>

using namespace Tavrel;

namespace
{
// A game with a folder that outlives it
class GameServicesTest : public testing::Test
{
protected:
    GameRun run;
};
}

TEST_F(GameServicesTest, LinksLeadWhereTheMenusDo)
{
    // The screen is where the player has to be in the end. A query or fragment after the name
    // changes nothing, as canvas_xp_road shows. The cases that end at CanvasMain are links to be
    // ignored: a screen that links don't open, a popup, another scheme, and text full of format
    // and path signs.
    const struct
    {
        const char* url; // or the link in a notification
        bool isNotification;
        ScreenId screen;
    } links[] = {
        {"quillmere://canvas_map", false, CanvasMap},
        {"canvas_shop", true, CanvasShop},
        {"quillmere://canvas_xp_road?from=a/b#c", false, CanvasXpRoad},
        {"quillmere://canvas_results", false, CanvasMain},
        {"quillmere://popup_save_slots", false, CanvasMain},
        {"https://example.com/canvas_map", false, CanvasMain},
        {"{0}%s../x", true, CanvasMain},
    };
    // Each link gets 60 frames: the main menu at 0, the link at 20, the check at 59. Frame
    // FrameOfOpenMenu + 85, for example, is step 25 of the link with index 1.
    constexpr int Length = 60;
    run.Play(FrameOfOpenMenu + Length * int(std::size(links)),
             [&](int frame)
             {
                 const int index = (frame - FrameOfOpenMenu) / Length;
                 // Dividing a small negative difference gives 0, so the index alone wouldn't keep
                 // out the frames before the menu. The upper bound protects the array if a frame
                 // comes after the last link's share.
                 if (frame < FrameOfOpenMenu || index >= int(std::size(links)))
                     return;
                 const auto& link = links[index];
                 TavrelAppDelegate& program = *TavrelAppDelegate::sharedInstance();
                 switch ((frame - FrameOfOpenMenu) % Length)
                 {
                 case 0:
                     // Starting from the main menu makes an ignored link visible as such;
                     // otherwise the screen of the link before it would still be open.
                     if (!Screens().IsOpenOrPending(CanvasMain))
                         Screens().Open(CanvasMain);
                     break;
                 case 20:
                     if (link.isNotification)
                     {
                         Json::Value payload;
                         payload["deep_link"] = link.url;
                         program.didReceiveNotification(payload);
                     }
                     else
                         program.openURL(link.url);
                     break;
                 case Length - 1: EXPECT_TRUE(Screens().IsOpenOrPending(link.screen)) << link.url; break;
                 default: break;
                 }
             });
}

// Otherwise the menu opens the rewards as often as the link closes them.
TEST_F(GameServicesTest, ALinkOvertakesRewardsThatWaitBehindAMessage)
{
    // The reward is queued while the message is open, so it is still waiting when the link arrives
    // at 60. By 120 the message must have gone, and the reward must not have taken its place over
    // the map.
    Play({{0,
           []
           {
               Screens().Open(PopupInfo);
               RewardQueue& queue = *RewardQueue::GetInstance();
               queue.AddReward(queue.AddBundle(RewardSource::Event), {RewardType::Gold, {}, 400});
           }},
          {60, [] { TavrelAppDelegate::sharedInstance()->openURL("quillmere://canvas_map"); }},
          {120, []
           {
               EXPECT_TRUE(Screens().IsOpenOrPending(CanvasMap));
               EXPECT_FALSE(Screens().HasOpen(ScreenKind::Popup)) << "the rewards wait for the menu";
           }}});
}

TEST_F(GameServicesTest, ThePlayerKeepsHisGameWhenTheCloudLosesIt)
{
    const TestFolder cloud;
    // The cloud is a folder inside the temporary one, so the test can delete it as a whole and
    // still own its parent.
    run.SetDeviceSettings(Format(R"({"Services": {"cloud_folder": "{0}"}})", (cloud / "x").string()).View());
    int coins = 0;
    // The first game earns 70 coins and ends with 170. Then the cloud folder is deleted, and the
    // second game earns nothing but must still have 170 from the player's own save.
    for (const int earned : {70, 0})
    {
        run.Play(FrameOfOpenMenu,
                 [&](int frame)
                 {
                     std::this_thread::sleep_for(std::chrono::milliseconds(2)); // frames run faster than the cloud
                     // The last ten frames, at least 20 ms with the pause above, are left for the
                     // new sum to be saved.
                     if (frame == FrameOfOpenMenu - 10)
                         GetProfile()->wallet.Add(Currency::Coins, earned, EarnReason::EndRace);
                     GetProfile()->RequestSave();
                     EXPECT_FALSE(GetProfile()->HasCloudUserChanged());
                     coins = GetProfile()->wallet.Get(Currency::Coins);
                 });
        EXPECT_EQ(coins, 170) << earned;
        std::filesystem::remove_all(cloud / "x");
    }
}

TEST_F(GameServicesTest, AFriendsChallengeIsFollowedEachTime)
{
    const auto follow = []
    { TavrelAppDelegate::sharedInstance()->openURL("quillmere://play?a=quillmere.challenge.endless"); };
    const auto expectAnswer = [] { EXPECT_TRUE(Screens().IsOpenOrPending(PopupInfo)); }; // endless mode is locked
    // The second link follows one frame after the first answer was seen. Its own answer has to be
    // there at 180 and still be open at 400.
    Play({{0, [] { Screens().Open(CanvasMap); }},
          {60, follow},
          {120, expectAnswer},
          {121, follow},
          {180, expectAnswer},
          {400, expectAnswer}});
}

TEST_F(GameServicesTest, NotificationsWaitWhileThePlayerIsAway)
{
    // Reads the file that the game leaves in its folder, so it also works when no game is running.
    const auto count = [this]
    { return Services::Notifications("", run.GetDocuments() / "Quillmere/notifications.json").GetPending().size(); };
    run.Play(FrameOfOpenMenu + 10,
             [&](int frame)
             {
                 if (frame < FrameOfOpenMenu)
                     return;
                 TavrelAppDelegate& program = *TavrelAppDelegate::sharedInstance();
                 // The first of these frames forbids notifications and the later ones allow them,
                 // so that both cases pass through the same steps. Leaving plans notifications
                 // only when they are allowed, and coming back always has to clear them.
                 GetProfile()->prompts.allowsNotifications = frame > FrameOfOpenMenu;
                 program.ResignedActive();
                 const size_t planned = PushNotifications::GetInstance().CountPending();
                 EXPECT_EQ(planned > 0, GetProfile()->prompts.allowsNotifications);
                 program.BecameActive();
                 EXPECT_EQ(PushNotifications::GetInstance().CountPending(), 0u);
             });
    EXPECT_GT(count(), 0u); // he has closed the game
}

TEST_F(GameServicesTest, ThePlayerHearsWhenEnergyAndFactoryAreFull)
{
    run.Play(FrameOfOpenMenu,
             [](int frame)
             {
                 if (frame != FrameOfOpenMenu)
                     return;
                 PlayerProfile& profile = *GetProfile();
                 profile.prompts.allowsNotifications = true;
                 // Energy is filled before half of it is spent, so that the amount left doesn't
                 // depend on how the profile started. It is then still filling, and there is a
                 // moment to announce.
                 profile.energy.Set(Energy::GetMax());
                 profile.energy.Spend(Energy::GetMax() / 2);
                 for (const DefFactoryBuilding& building : GetDefs<DefFactoryBuilding>())
                 {
                     // A building that has just been collected starts from empty and has yet to
                     // become full.
                     profile.factory.SetLevel(&building, 1);
                     profile.factory.Collect(&building);
                 }
                 profile.Update(0, profile.Now() + 5 * 60); // he leaves after a run
             });
    // The plan is read after the game has closed. Each word has to occur in some notification, in
    // whatever order they were planned.
    const Services::Notifications planned("", run.GetDocuments() / "Quillmere/notifications.json");
    for (const char* word : {"Full of fizz", "cow", "boil over", "token", "gems"})
        EXPECT_THAT(planned.GetPending(), testing::Contains(testing::Field(&Services::Notifications::Request::text,
                                                                           testing::HasSubstr(word))));
}

TEST_F(GameServicesTest, AQuestionWithoutAnAnswerIsAskedAgain)
{
    bool wasAnswered = false;
    // The first game leaves the question open, so the second asks again; the second answers it, so
    // the third must not ask. Even "no" counts as an answer.
    for (const bool isAnswered : {false, true, true})
    {
        bool isAsked = false;
        run.Play(FrameOfOpenMenu + 120,
                 [&](int frame)
                 {
                     // The day is the same in all three games, so they differ only in the answer.
                     if (frame == FrameOfLoadedProfile)
                         GetProfile()->missions.day = 2;
                     if (frame == FrameOfOpenMenu + 60 && Screens().IsOpenOrPending(PopupNotifications))
                     {
                         isAsked = true;
                         if (isAnswered)
                             Press(PopupNotifications, "button_no");
                     }
                 });
        EXPECT_EQ(isAsked, !wasAnswered);
        wasAnswered = isAnswered;
    }
}

// The consent screen opens because somebody listens.
TEST_F(GameServicesTest, NobodyIsCountedWithoutConsent)
{
    int events = 0;
    // The handler refers to a local counter, while the sink outlives the test. That is why it is
    // removed at the end.
    AnalyticsSink::Get().onEvent = [&](const AsciiString&, std::span<const AnalyticsParam>) { ++events; };
    // "Later" isn't consent. Opening another screen afterwards gives the game something to report,
    // and the count must stay at 0.
    Play({{60, [] { FindVisibleButton(CanvasConsent, "button_later")->Click(); }},
          {120, [] { Screens().Open(CanvasXpRoad); }},
          {180, [&] { EXPECT_EQ(events, 0); }}});
    AnalyticsSink::Get().onEvent = nullptr;
}

TEST_F(GameServicesTest, AnalyticsHearWhatThePlayerDoes)
{
    // Consent is already given in the device's settings, so events flow from the start.
    run.SetDeviceSettings(R"({"expressConsentAgreed": true})");
    std::string heard;
    // Writes one line for each event: its name, then the values of the five listed parameters in
    // the order they arrive. Other parameters are left out, so they can't disturb the comparison.
    AnalyticsSink::Get().onEvent = [&](const AsciiString& event, std::span<const AnalyticsParam> params)
    {
        heard += event.CString();
        for (const AnalyticsParam& param : params)
            if (param.name == "screen" || param.name == "reason" || param.name == "amount" || param.name == "count" ||
                param.name == "storage_full")
                heard += std::string(" ") +
                         std::visit([](const auto& value) { return Format("{0}", value); }, param.value).CString();
        heard += "\n";
    };
    const auto pressBuilding = []
    { SendEvent(CanvasFactory, "building_pressed", GetDefs<DefFactoryBuilding>()[0].GetId().CString()); };
    const MenuScript script{{0,
                             []
                             {
                                 GetProfile()->wallet.Add(Currency::Coins, 70, EarnReason::EndRace);
                                 GetProfile()->factory.events.SetAllUnlocked(true);
                             }},
                            {1, [] { Screens().Open(CanvasMap); }},
                            {60, [] { Screens().GoTo(CanvasFactory); }},
                            {140, [&] { pressBuilding(); }}, // catches the thief
                            {150,
                             [&]
                             {
                                 // A collect time of 0 lies far in the past, so the building has
                                 // something to give at the second press.
                                 GetProfile()->factory.SetCollectTime(&GetDefs<DefFactoryBuilding>()[0], 0);
                                 pressBuilding();
                             }},
                            {160, [] {}}};
    // The script is sorted by frame, so its last key decides how long the game runs. The empty
    // step at 160 does nothing but leave ten frames after the last press.
    run.Play(FrameOfOpenMenu + script.rbegin()->first,
             [&script](int frame)
             {
                 if (const auto step = script.find(frame - FrameOfOpenMenu); step != script.end())
                     step->second();
             });
    AnalyticsSink::Get().onEvent = nullptr;
    // The line break belongs to the comparison: "70" can't match 700, and no further listed
    // parameter may follow. The order of the events isn't checked.
    for (const char* event :
         {"screen_intro_start\n", "screen_intro_exit\n", "transaction_coins end_race 70\n", "discovery map 1\n",
          "factory_event_triggered\n", "factory_event_completed\n", "building_collect 1\n"})
        EXPECT_THAT(heard, testing::HasSubstr(std::string("zv2_") + event));
}
