#include "engine/core/FileRoots.h"
#include "engine/platform/ios/SignedConfiguration.h"
#include "engine/platform/ios/TavrelAppDelegate.h"
#include "game/defs/DefFactory.h"
#include "game/defs/JsonFiles.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Energy.h"
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/PlayerPrompts.h"
#include "game/profile/parts/Wallet.h"
#include "game/services/AnalyticsEvent.h"
#include "game/services/InstalledContent.h"
#include "game/services/PushNotifications.h"
#include "tests/support/Archive.h"
#include "tests/support/MenuScript.h"
#include "tests/support/TestServer.h"
#include "tools/signing/SignedDocuments.h"

#include <gmock/gmock.h>
#include <json/value.h>
#include <zlib.h>

#include <fstream>

using namespace Tavrel;

namespace
{
constexpr const char* PatchGuid = "22222222-2222-2222-2222-222222222222";

// The makers, with a server for everything, and a player who has entered its address.
class GameServicesTest : public testing::Test
{
protected:
    GameServicesTest()
    {
        MakersKeys::Set(&keys);
        web.SetBody("/game.json", Signing::MakeDocument(key, {}, R"({"ota": {"db": "patches"}})", 1000));
        run.SetDeviceSettings(Format(R"({"Services": {"configuration_name": "game", "configuration_server": "{0}",
                                                      "patch_server": "{0}"}})",
                                     web.GetUrl("/"))
                                  .View());
    }
    ~GameServicesTest() override { MakersKeys::Set(nullptr); }

    // Frames run faster than the servers answer.
    static void WaitForServers() { std::this_thread::sleep_for(std::chrono::milliseconds(2)); }

    std::string GetQuestion() const
    {
        return std::string("/patches/") + InstalledContent::Get().GetBundle().ToString().CString() + ".json";
    }

    void InstallPatch(const std::string& file, const std::string& contents) const
    {
        const std::string bytes = MakeArchive({{"guid", PatchGuid}, {file, contents}});
        FileSystem& files = FileSystem::GetInstance();
        files.UnmountAll(); // the last run's
        files.Mount(MakeFolderRoot(saves.c_str(), false), "save", 2);
        const uLong crc = crc32(0, reinterpret_cast<const Bytef*>(bytes.data()), uInt(bytes.size()));
        ASSERT_TRUE(InstalledContent::Install({Guid::FromString(PatchGuid), {}, uint32_t(bytes.size()), uint32_t(crc)},
                                              std::as_bytes(std::span(bytes))));
        files.Unmount("save");
    }

    const Signing::PrivateKey key = Signing::PrivateKey::Generate();
    const MakersKeys keys{key.GetPublicKey(), {}};
    HttpTestServer web;
    GameRun run;
    const std::filesystem::path saves = run.GetDocuments() / "Quillmere";
};
}

TEST_F(GameServicesTest, ANewVersionIsToldOfAndLeftFor)
{
    const auto bytes = std::as_bytes(std::span("x"));
    int lastFrame = 0;
    run.Play(FrameOfOpenMenu + 400,
             [&](int frame)
             {
                 lastFrame = frame;
                 WaitForServers();
                 if (frame == 1)
                     web.SetBody(GetQuestion(), Signing::MakePatchAnswer(key, bytes, "22222222222222222222222222222222",
                                                                         "33333333333333333333333333333333"));
                 if (ComponentButton* ok = FindVisibleButton(PopupInfo, "button_1"))
                     ok->Click();
             });
    EXPECT_LT(lastFrame, FrameOfOpenMenu + 400);
}

TEST_F(GameServicesTest, APatchIsFetchedWhenThePlayerWantsIt)
{
    const std::string patch = PatchGuid;
    const std::string bytes = MakeArchive({{"guid", patch}});
    bool isAsked = false;
    Guid installed;
    run.Play(FrameOfOpenMenu + 900,
             [&](int frame)
             {
                 WaitForServers();
                 const std::string bundle = InstalledContent::Get().GetBundle().ToString().CString();
                 if (frame == 1)
                 {
                     web.SetBody(GetQuestion(),
                                 Signing::MakePatchAnswer(key, std::as_bytes(std::span(bytes)), patch, bundle));
                     web.SetBody("/Patches/iOS/" + bundle + "_" + patch + ".patch", bytes);
                 }
                 if (ComponentButton* ok = isAsked ? nullptr : FindVisibleButton(PopupInfo, "button_1"))
                 {
                     isAsked = true;
                     EXPECT_FALSE(InstalledContent::Get().GetPatch().IsValid());
                     ok->Click();
                 }
                 installed = InstalledContent::Get().GetPatch();
             });
    EXPECT_TRUE(isAsked);
    EXPECT_EQ(installed, Guid::FromString(patch));

    run.Write("xml/credits.xml", "<credits/>"); // the next version has other content
    run.Play(5, [](int) { EXPECT_FALSE(InstalledContent::Get().GetPatch().IsValid()); });
}

TEST_F(GameServicesTest, APatchThatEndedTheLastStartIsSetAside)
{
    InstallPatch("stringtables/nothing.csv", "");
    run.Play(FrameOfOpenMenu, [](int) { EXPECT_TRUE(InstalledContent::Get().GetPatch().IsValid()); });
    std::ofstream(saves / "patch.trial") << "as if the game had been killed before its menu";
    run.Play(FrameOfOpenMenu, [](int) { EXPECT_FALSE(InstalledContent::Get().GetPatch().IsValid()); });
    EXPECT_TRUE(std::filesystem::exists(saves / "patch.faulty.zip"));
    EXPECT_FALSE(std::filesystem::exists(saves / "patch.trial"));
}

// A record that can't be referred to makes a patch useless; a single wrong value doesn't.
TEST_F(GameServicesTest, AFaultyPatchNeverKeepsTheGameFromStarting)
{
    for (auto [file, records, isPlayed] :
         {std::tuple{"json/control_schemes.json",
                     R"({"control_schemes": [{"id": "a", "guid": "44444444444444444444444444444444",
                                              "control_type": "tilt", "no_key": {}}]})",
                     true},
          {"json/profiles.json", R"({"profiles": [{"id": "new_player", "guid": "nobody"}]})", false}})
    {
        std::string scrambled = records;
        ScrambleData(std::as_writable_bytes(std::span(scrambled)));
        InstallPatch(file, scrambled);

        run.Play(FrameOfOpenMenu,
                 [isPlayed = isPlayed](int) { EXPECT_EQ(InstalledContent::Get().GetPatch().IsValid(), isPlayed); });
        EXPECT_EQ(std::filesystem::exists(saves / "patch.faulty.zip"), !isPlayed);
        EXPECT_EQ(std::filesystem::file_size(saves / "patch.zip") > 0, isPlayed);
    }
}

TEST_F(GameServicesTest, LinksLeadWhereTheMenusDo)
{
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
    constexpr int Length = 60;
    run.Play(FrameOfOpenMenu + Length * int(std::size(links)),
             [&](int frame)
             {
                 const int index = (frame - FrameOfOpenMenu) / Length;
                 if (frame < FrameOfOpenMenu || index >= int(std::size(links)))
                     return;
                 const auto& link = links[index];
                 TavrelAppDelegate& program = *TavrelAppDelegate::sharedInstance();
                 switch ((frame - FrameOfOpenMenu) % Length)
                 {
                 case 0:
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

TEST_F(GameServicesTest, ThePlayerKeepsHisGameWhenTheCloudLosesIt)
{
    const TestFolder cloud;
    run.SetDeviceSettings(Format(R"({"Services": {"cloud_folder": "{0}"}})", (cloud / "x").string()).View());
    int coins = 0;
    for (const int earned : {70, 0})
    {
        run.Play(FrameOfOpenMenu,
                 [&](int frame)
                 {
                     WaitForServers();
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
    Play({{0, [] { Screens().Open(CanvasMap); }},
          {60, follow},
          {120, expectAnswer},
          {121, follow},
          {180, expectAnswer},
          {400, expectAnswer}});
}

TEST_F(GameServicesTest, NotificationsWaitWhileThePlayerIsAway)
{
    const auto count = [this]
    { return Services::Notifications("", run.GetDocuments() / "Quillmere/notifications.json").GetPending().size(); };
    run.Play(FrameOfOpenMenu + 10,
             [&](int frame)
             {
                 if (frame < FrameOfOpenMenu)
                     return;
                 TavrelAppDelegate& program = *TavrelAppDelegate::sharedInstance();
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
                 profile.energy.Set(Energy::GetMax());
                 profile.energy.Spend(Energy::GetMax() / 2);
                 for (const DefFactoryBuilding& building : GetDefs<DefFactoryBuilding>())
                 {
                     profile.factory.SetLevel(&building, 1);
                     profile.factory.Collect(&building);
                 }
                 profile.Update(0, profile.Now() + 5 * 60); // he leaves after a run
             });
    const Services::Notifications planned("", run.GetDocuments() / "Quillmere/notifications.json");
    for (const char* word : {"Full of fizz", "cow", "boil over", "token", "gems"})
        EXPECT_THAT(planned.GetPending(), testing::Contains(testing::Field(&Services::Notifications::Request::text,
                                                                           testing::HasSubstr(word))));
}

TEST_F(GameServicesTest, AQuestionWithoutAnAnswerIsAskedAgain)
{
    bool wasAnswered = false;
    for (const bool isAnswered : {false, true, true})
    {
        bool isAsked = false;
        run.Play(FrameOfOpenMenu + 120,
                 [&](int frame)
                 {
                     if (frame == FrameOfLoadedProfile)
                         GetProfile()->statistics.playedRaces = 2;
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

TEST_F(GameServicesTest, AnalyticsHearWhatThePlayerDoes)
{
    std::string heard;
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
    {
        ScreenFlow& flow = ScreenFlow::GetInstance();
        flow.PostEvent({.layout = flow.GetLayout(CanvasFactory),
                        .name = "building_pressed",
                        .inheritedUserData = GetDefs<DefFactoryBuilding>()[0].GetId()});
    };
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
                                 GetProfile()->factory.SetCollectTime(&GetDefs<DefFactoryBuilding>()[0], 0);
                                 pressBuilding();
                             }},
                            {160, [] {}}};
    run.Play(FrameOfOpenMenu + script.rbegin()->first,
             [&script](int frame)
             {
                 if (const auto step = script.find(frame - FrameOfOpenMenu); step != script.end())
                     step->second();
             });
    AnalyticsSink::Get().onEvent = nullptr;
    for (const char* event :
         {"screen_intro_start\n", "screen_intro_exit\n", "transaction_coins end_race 70\n", "discovery map 1\n",
          "factory_event_triggered\n", "factory_event_completed\n", "building_collect 1\n"})
        EXPECT_THAT(heard, testing::HasSubstr(std::string("zv2_") + event));
}
