/*
 * Checks the text of the analytics events that the game sends. The fixture hooks into
 * AnalyticsSink and writes what arrives into heard, where the tests look for pieces of lines.
 * AnalyticsRecorder turns what happens in the game into events with the player's figures, and
 * AnalyticsEventQueue builds events of the engine from an XML file in the bundle. Time passes only
 * when a test gives the profile a new one.
 */
#include "engine/core/FileRoots.h"
#include "engine/core/Format.h"
#include "game/defs/DefLab.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/profile/parts/PlayStatistics.h"
#include "game/profile/parts/Wallet.h"
#include "game/services/AnalyticsEventQueue.h"
#include "game/services/AnalyticsRecorder.h"
#include "game/services/InstalledContent.h"
#include "tests/support/TestFolder.h"
#include "tests/support/TestGame.h"

#include <gmock/gmock.h>

#include <fstream>

using namespace Tavrel;
using testing::HasSubstr;

namespace
{
// The division drops the part of the day that has passed: 1'700'000'000 / 86400 is 19675, which
// gives midnight at 1'699'920'000, and 43200 seconds more are noon. The tests move on by a few
// minutes at most, so they stay within one day.
constexpr int64_t Noon = 1'700'000'000 / 86400 * 86400 + 43200;

// Records all events, one per line: "event name=value name=value".
class AnalyticsTest : public testing::Test
{
protected:
    static void SetUpTestSuite() { content = LoadProjectContent(); }
    static void TearDownTestSuite() { content.reset(); }
    AnalyticsTest()
    {
        // The definitions have been in memory since SetUpTestSuite(), so the project's files can
        // go. The tests then see an empty bundle and a save folder of their own.
        FileSystem::GetInstance().UnmountAll();
        std::filesystem::create_directory(folder / "bundle");
        FileSystem::GetInstance().Mount(MakeFolderRoot((folder / "bundle").c_str(), true), "base", 1);
        FileSystem::GetInstance().Mount(MakeFolderRoot((folder / "save").c_str(), false), "save", 2);
        GetProfile()->Update(0, Noon);
        GetProfile()->Load(0, false);
        SetExpressConsent();
        AnalyticsSink::Get().onEvent = [this](const AsciiString& event, std::span<const AnalyticsParam> params)
        {
            heard += event.CString();
            for (const AnalyticsParam& param : params)
                heard += std::string(" ") + param.name.CString() + "=" +
                         std::visit([](const auto& value) { return Format("{0}", value); }, param.value).CString();
            heard += "\n";
            // This is the count for the latest event only, while heard keeps growing.
            lastCount = params.size();
        };
    }
    ~AnalyticsTest() override
    {
        // The sink outlives the fixture, and the function in it holds this. It must go before the
        // members do: heard is destroyed before recorder, so an event sent while the recorder ends
        // would be written into a string that is gone.
        AnalyticsSink::Get().onEvent = nullptr;
        FileSystem::GetInstance().UnmountAll();
    }

    // The content is loaded once and shared by the tests of the suite, while the other members are
    // made anew for each test.
    static inline std::unique_ptr<GameContent> content;
    const TestFolder folder;
    TestDevice device;
    InstalledContent installed;
    PlayersCloud cloud;
    PlayedGame game;
    std::optional<AnalyticsRecorder> recorder = std::make_optional<AnalyticsRecorder>();
    std::string heard;
    size_t lastCount = 0;
};
}

TEST_F(AnalyticsTest, EventsTellHowThePlayerStands)
{
    GetProfile()->wallet.Add(Currency::HC, 20, EarnReason::DebugReason);
    const int gems = GetProfile()->wallet.Get(Currency::HC);
    // SendTransaction() only reports and takes nothing from the wallet, so current_hc is still the
    // amount read before.
    recorder->SendTransaction({"hc", true, 5, "revive"});
    EXPECT_THAT(heard, HasSubstr("zv2_transaction_hc transaction_type=spend reason=revive amount=5 current_coins="));
    EXPECT_THAT(heard, HasSubstr(Format(" current_hc={0} ", gems).CString()));
    // The first 3 are the event's own: transaction_type, reason and amount. The others follow them
    // and tell how the player stands, which makes 19.
    EXPECT_EQ(lastCount, 3u + 6 + 10);
    // "hc" became part of the event's name, but B is reported under the common name for materials,
    // with material_type=B to tell which one.
    recorder->SendTransaction({"B", false, 2, "end_arcade"});
    EXPECT_THAT(heard,
                HasSubstr("zv2_transaction_material transaction_type=add reason=end_arcade material_type=B amo"));

    // A single call sends two events here, one for the decision and one for the ad that was
    // accepted. An ad has no price, which is written as -1.
    recorder->SendRevive(ReviveDecision::Ad);
    EXPECT_THAT(heard, HasSubstr("zv2_revive decision=ad revive_cost=-1 "));
    EXPECT_THAT(heard, HasSubstr("zv2_rewarded_ad accepted=1 coins=0 xp=0 hc=0 tokens=0 energy=0 placement=Revive "));

    // A name is cut to 35 characters after the prefix, so 60 become 39 with "zv2_". The line break
    // right behind it shows that this event has no parameters.
    const std::string longName(60, 'x');
    recorder->SendNamedEvent(longName.c_str());
    EXPECT_THAT(heard, HasSubstr("\nzv2_" + longName.substr(0, 35) + "\n"));
}

TEST_F(AnalyticsTest, RunsAndVisitsAreCountedFromStartToStart)
{
    const DefLab* lab = GetDefs<DefLab>().GetStoryLab(0);
    recorder->getRun = [lab] { return RunFigures{.lab = lab, .kudos = lab->bossKudos / 2}; };
    // A run starts at the moment the one before it ends, so the time from start to start is 90
    // seconds, like the length of a run. Kudos at half of bossKudos give the 50 percent.
    for (const RunEndReason reason : {RunEndReason::Quit, RunEndReason::Died, RunEndReason::Completed})
    {
        recorder->SendStartRun();
        GetProfile()->Update(0, GetProfile()->Now() + 90);
        recorder->SendEndRun(reason, 0);
    }
    EXPECT_THAT(heard, HasSubstr("zv2_end_run reason=quit revive_times=0 "));
    EXPECT_THAT(heard, HasSubstr(" time=90 "));
    EXPECT_THAT(heard, HasSubstr(" time_runs_diff=90 "));
    EXPECT_THAT(heard, HasSubstr(" kudos_ongoing_perc=50 "));
    recorder->SendDiscovery("map");

    recorder.reset(); // saves the counts first
    recorder.emplace();
    // What is found from here on must come from the new recorder, which knows the earlier visit
    // and runs only from what was saved.
    heard.clear();
    recorder->SendDiscovery("map");
    recorder->SendPurchase("gems80", "source_canvas_main");
    recorder->SendStartRun();
    EXPECT_THAT(heard, HasSubstr("zv2_discovery screen=map count=2 "));
    EXPECT_THAT(heard, HasSubstr(" lab_played_races=2 ")); // one run was aborted
    EXPECT_EQ(GetProfile()->statistics.totalPurchases, 1);
}

TEST_F(AnalyticsTest, EventsOfTheEngineWaitForTheirFile)
{
    std::optional<AnalyticsEventQueue> queue(std::in_place);
    FileSystem::GetInstance().UnmountAll();
    queue->OnControllersChanged({"Pad"}); // the bundle isn't there yet
    std::filesystem::create_directories(folder / "bundle/xml/services");
    std::ofstream(folder / "bundle/xml/services/provider_kontagent_tavrel.xml") << R"(
        <provider><events><event trigger="NewControllerEvent">
            <builder type="pads" parent="common"><param type="EventArg" key="name" arg="device_name"/>
                <param type="EventArg" key="count" arg="controller_count"/><param type="Basic" key="x" value="y"/></builder>
            <builder type="second"/>
        </event></events>
        <params name="common"><param type="Basic" key="x" value="z"/><param type="Basic" key="app" value="q"/></params>
        </provider>)";
    FileSystem::GetInstance().Mount(MakeFolderRoot((folder / "bundle").c_str(), true), "base", 1);
    queue->Flush();
    // The builder's own x=y wins over x=z from its parent, and app=q is inherited. The values of
    // the event come after those. The builder named second adds no line.
    EXPECT_EQ(heard, "pads x=y app=q name=Pad count=1\n");
    // Pad was reported before, so neither its absence nor its return adds a line. In the next call
    // only the nameless controller is new, and it is sent as unknown_controller with the count of
    // both.
    queue->OnControllersChanged({});
    queue->OnControllersChanged({"Pad"}); // it is connected again
    queue->OnControllersChanged({"Pad", ""});
    EXPECT_EQ(heard, "pads x=y app=q name=Pad count=1\npads x=y app=q name=unknown_controller count=2\n");

    std::filesystem::remove_all(folder / "bundle/xml");
    // A new queue has to read the file again and finds none, so Pad isn't reported although this
    // queue has never seen it. The text still ends with the line for two controllers.
    queue.emplace().OnControllersChanged({"Pad"});
    EXPECT_THAT(heard, testing::EndsWith("count=2\n"));
}
