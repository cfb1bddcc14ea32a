/*
 * Plays scripted input to the app delegate with a game that records what it is told. Play writes
 * the script to a file, starts an offscreen application, launches the delegate and runs until the
 * script quits. The number before a command is the frame in which it happens. The game appends its
 * calls to a shared string, so a test can compare their whole order at the end. The tests after
 * the fixture's own check orientations, notification payloads and version numbers directly.
 */
#include "engine/core/InvokeJob.h"
#include "engine/core/MainThreadQueue.h"
#include "engine/platform/ios/AppEventHub.h"
#include "engine/platform/ios/TavrelAppDelegate.h"
#include "tests/support/TestFolder.h"

#include <gtest/gtest.h>
#include <json/value.h>

#include <fstream>
#include <stdexcept>

using namespace Tavrel;

namespace
{
// Outside the game because it must outlive it: the destructor adds the last word.
std::string heard;

// Play makes the game and hands it to the delegate, and it is gone when the run ends. What a test
// sets beforehand or reads afterwards is therefore static, and SetUp resets it.
class RecordingGame final : public TavrelGame
{
public:
    ~RecordingGame() override { heard += "deleted"; }
    void SetPaths(const AsciiString&, const AsciiString&, const AsciiString&) override { heard += "paths "; }
    bool Init() override
    {
        heard += "init ";
        // Listens from Init on, so that a notification delivered earlier than that would be
        // missing from the record.
        GetAppEventHub().notification.Add([](const NotificationInfo& info)
                                          { heard += std::string(info.alertText.View()) + " "; });
        return canStart;
    }
    bool PostInit() override
    {
        heard += "ready ";
        return true;
    }
    void Update(float step) override
    {
        time += step;
        onUpdate();
    }
    void Render() override { ++frames; }
    void Shutdown() override { heard += "shutdown "; }
    void OnResignActive() override { heard += "pause "; }
    void OnBecameActive() override { heard += "resume "; }

    static inline bool canStart;
    static inline int frames;
    static inline float time;
    static inline std::function<void()> onUpdate;
};

class ShellTest : public testing::Test
{
protected:
    void SetUp() override
    {
        heard.clear();
        RecordingGame::canStart = true;
        RecordingGame::frames = 0;
        RecordingGame::time = 0;
        RecordingGame::onUpdate = [] {};
        options.isOffscreen = true;
        options.documents = folder / "documents";
    }
    void TearDown() override
    {
        // The hub outlives the test, and its listeners may refer to a test's local variables.
        GetAppEventHub().notification.Clear();
        GetAppEventHub().touched.Clear();
        FileSystem::GetInstance().UnmountAll();
    }

    // Returns the program's exit code. It can be called again in the same test, which acts as a
    // restart with the same documents folder. A failure to start throws, which fails the test.
    int Play(const std::string& script)
    {
        options.input = folder / "input.txt";
        std::ofstream(options.input) << script;
        // The delegate refers to the application, so it goes first. The order of the fields below
        // ensures the same at the end of a test.
        delegate.reset();
        application.reset();
        std::string problem;
        application = App::Application::Start(options, problem);
        if (!application)
            throw std::runtime_error(problem);
        delegate = std::make_unique<TavrelAppDelegate>(*application, std::make_unique<RecordingGame>());
        if (!delegate->didFinishLaunching())
            throw std::runtime_error("no graphics");
        // The launch is over, but no frame has run yet.
        beforeRun();
        return application->Run(*delegate);
    }

    TestFolder folder;
    App::Options options;
    std::unique_ptr<App::Application> application;
    std::unique_ptr<TavrelAppDelegate> delegate;
    std::function<void()> beforeRun = [] {};
};

TEST_F(ShellTest, MinimisingPausesTheGameOnce)
{
    std::string script, expected;
    for (int i = 0; i < 10; ++i)
    {
        // Minimises in the even frames 2 to 20 and restores in the odd frames 3 to 21.
        script += std::to_string(2 * i + 2) + " minimise\n" + std::to_string(2 * i + 3) + " restore\n";
        expected += "pause resume ";
    }
    EXPECT_EQ(Play(script + "30 quit"), 0);
    EXPECT_EQ(heard, "paths init ready " + expected + "shutdown deleted");
    // Quitting in frame 30 leaves 29 frames, and the ten spent minimised are neither drawn nor
    // counted as time: 29 - 10 = 19, at 1/60 of a second each.
    EXPECT_EQ(RecordingGame::frames, 19);
    EXPECT_NEAR(RecordingGame::time, 19 / 60.0, 1e-4);
}

TEST_F(ShellTest, TheGameIsToldWhenMemoryRunsLow)
{
    int warnings = 0;
    GetAppEventHub().memoryWarning.Add([&](int) { ++warnings; });
    Play("1 lowmemory\n3 lowmemory\n4 quit"); // at first there is no game yet
    // TearDown doesn't clear this event, and the listener refers to a local variable.
    GetAppEventHub().memoryWarning.Clear();
    EXPECT_EQ(warnings, 1);
}

TEST_F(ShellTest, AGameThatCannotStartEndsTheProgramWithAnError)
{
    RecordingGame::canStart = false;
    // The exit code is 1 although the script would quit normally in frame 9; the run ends before a
    // single frame is drawn.
    EXPECT_EQ(Play("9 quit"), 1);
    EXPECT_EQ(RecordingGame::frames, 0);
}

TEST_F(ShellTest, NotificationsAndLinksWaitForTheGame)
{
    options.openedUrl = "quillmere://first";
    // Sends both before the first frame, when the game isn't ready. They must come after "ready"
    // and in the order of their arrival.
    beforeRun = [&]
    {
        for (const char* text : {"one", "two"})
        {
            Json::Value payload;
            payload["aps"]["alert"] = text;
            delegate->didReceiveNotification(payload);
        }
    };
    Play("3 quit");
    EXPECT_EQ(heard, "paths init ready one two shutdown deleted");

    OpenedUrl& opened = OpenedUrl::GetInstance();
    // Assigns instead of appending, so only the link delivered last is left to compare.
    opened.AddListener([](const AsciiString& url) { heard = url.View(); });
    opened.SetOpenedUrl("quillmere://second");
    opened.Deliver();
    EXPECT_EQ(heard, "quillmere://second");
}

TEST_F(ShellTest, HeldTouchesAreReportedOnceAFrame)
{
    std::string touches;
    GetAppEventHub().touched.Add([&](uint32_t, bool isDown, float x, float)
                                 { touches += (isDown ? "down" : "up") + std::to_string(int(x * 100)) + " "; });
    // Positions arrive as fractions of the width: 667 of 1334 gives 50. Of the two moves in frame
    // 3 only the last counts, so 100 never appears. Frame 4 has no input, yet the held touch is
    // reported again.
    Play("2 touch down 667 0\n3 touch move 1334 0\n3 touch move 0 0\n5 touch up 0 0\n6 quit");
    EXPECT_EQ(touches, "down50 down50 down0 down0 up0 ");
}

TEST_F(ShellTest, KeepsBothSidesClearAroundAClosedHinge)
{
    options.insets = {.left = 20, .top = 3, .right = 44, .bottom = 0};
    std::string areas;
    // Notes the area first and closes the hinge afterwards, so the first update shows the insets
    // from the options and the second the equal sides. The top stays 3.
    RecordingGame::onUpdate = [&]
    {
        const TavrelGame::Insets& area = GetGameInstance()->GetSafeArea();
        areas += std::to_string(area.left) + "," + std::to_string(area.right) + "," + std::to_string(area.top) + " ";
        TavrelViewController::mainInstance()->setHingeClosed(true);
    };
    Play("3 quit");
    EXPECT_EQ(areas, "20,44,3 33,33,3 ");
}

// Quitting in frame 3 leaves two updates. The job of each, and its callback, must be done before
// the next update begins, or a played run could differ from one time to the next.
TEST_F(ShellTest, PlayedRunsHaveTheirJobsDoneWithinTheFrame)
{
    using VelloUI::Async::InvokeJob;
    std::string order;
    RecordingGame::onUpdate = [&]
    {
        order += "frame ";
        GetWorkerPool().EnsureWorkers(1);
        GetWorkerPool().Submit(MakeSmart<InvokeJob>(
            [&] { order += "work "; }, [&](VelloUI::Async::InvokeJobEventParameters&) { order += "done "; }));
    };
    Play("3 quit");
    EXPECT_EQ(order, "frame work done frame work done ");
}

TEST_F(ShellTest, PendingCallsEndWithTheirGame)
{
    int runs = 0;
    // Posts itself again each time it runs, so one call is still waiting whenever the game ends.
    const std::function<void()> runEveryFrame = [&]
    {
        ++runs;
        MainThreadQueue::GetInstance().Post([&] { runEveryFrame(); });
    };
    beforeRun = runEveryFrame;
    Play("4 quit");
    const int runsOfTheFirst = runs;
    EXPECT_GT(runsOfTheFirst, 1);

    // The second run posts nothing itself, so only a call left over from the first could raise the
    // count.
    beforeRun = [] {};
    Play("4 quit");
    EXPECT_EQ(runs, runsOfTheFirst);
}

TEST_F(ShellTest, TheChosenLanguageIsSaved)
{
    Play("2 quit");
    // Set between two runs, and must still hold after the second start.
    DeviceProperties::GetInstance().Set(DeviceProperties::LANGUAGE, "fr");
    Play("2 quit");
    EXPECT_EQ(DeviceProperties::GetInstance().Get(DeviceProperties::LANGUAGE), "fr");
}

TEST_F(ShellTest, DamagedSettingsAreSetAside)
{
    // The program hasn't run yet, so its folder has to be made first.
    std::filesystem::create_directories(options.documents);
    std::ofstream(options.documents / "TavrelUserDeviceSettings.json") << "{\"a\": ";
    Play("2 quit");
    std::string kept;
    std::getline(std::ifstream(options.documents / "TavrelUserDeviceSettings.json.damaged"), kept);
    // The text breaks off within an object and can't be parsed. It must be kept unchanged under
    // the new name and not be lost.
    EXPECT_EQ(kept, "{\"a\": ");
}

TEST(AppEventHub, ListenersRefuseOrientations)
{
    EXPECT_EQ(GetSupportedOrientationMask(), 30);
    // Uses &= so that a listener can refuse an orientation but never allow one that another has
    // refused.
    const auto refusePortrait = [](Orientation orientation, bool& isAllowed)
    { isAllowed &= orientation != Orientation::Portrait && orientation != Orientation::PortraitUpsideDown; };
    GetAppEventHub().orientationQuery.Add(refusePortrait);
    // 30 is 2 + 4 + 8 + 16; without the two portrait bits, 2 and 4, it is 24.
    EXPECT_EQ(GetSupportedOrientationMask(), 24);
    GetAppEventHub().orientationQuery.Clear();
}

// Values of the wrong type must not stop the reading: without a dictionary in "aps" the old alert
// text is cleared, an array in "p" gives an empty text, and the number 5 becomes "5". Only members
// without a field of their own go to the extras.
TEST(NotificationInfo, ReadsAPayload)
{
    Json::Value payload;
    payload["aps"] = "no dictionary";
    payload["s"] = 5;
    payload["p"] = Json::Value(Json::arrayValue);
    payload["deep_link"] = "shop";
    NotificationInfo info;
    info.alertText = "old";
    ReadNotificationPayload(payload, true, info);
    EXPECT_FALSE(info.appNotInactive);
    EXPECT_EQ(info.kind, 2);
    EXPECT_EQ(info.alertText, "");
    EXPECT_EQ(info.pValue, "");
    EXPECT_EQ(info.sValue, "5");
    EXPECT_EQ(info.extras, (std::map<std::string, std::string>{{"deep_link", "shop"}}));
}

// The second and third parts are filled up on the right to two digits, and missing ones are zero.
// So "2.5.1" has the parts 2, 50 and 10, which gives 2 * 10000 + 50 * 100 + 10 = 25010, and "3.12"
// gives 31200.
TEST(TavrelGame, VersionsBecomeNumbers)
{
    struct Versioned : TavrelGame
    {
        const char* version;
        const char* GetVersion() const override { return version; }
        bool Init() override { return true; }
    } game;
    for (const auto& [version, text, number] :
         {std::tuple{"1.0.0", "0001.00.00", 10000}, {"2.5.1", "0002.50.10", 25010}, {"3.12", "0003.12.00", 31200}})
    {
        game.version = version;
        EXPECT_EQ(game.GetVersionText(), text);
        EXPECT_EQ(game.GetVersionNumber(), number);
    }
}
}
