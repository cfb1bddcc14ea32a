/*
 * Runs the application without a visible window, on input from a script file, and checks which
 * calls reach its delegate. A line of the script starts with the number of the frame in which its
 * event happens. Start() writes the file and creates the application, Run() plays it until quit,
 * and the Recorder turns the calls into words that are compared as one string. What happens inside
 * a frame is done in onFrame, which must be set before Run(). The tests at the end deal with links
 * and with the lock that keeps a second program out of a folder.
 */
#include "platform/app/Application.h"

#include "platform/app/Folders.h"
#include "platform/app/LinkPort.h"
#include "tests/support/TestFolder.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>

using namespace App;

namespace
{

// Records all calls, with a few words for each.
class Recorder : public Delegate
{
public:
    std::string heard;
    std::function<void()> onFrame = [] {};

    void BecameActive() override { heard += "active "; }
    void ResignedActive() override { heard += "inactive "; }
    void EnteredBackground() override { heard += "background "; }
    void EnteringForeground() override { heard += "foreground "; }
    void Terminating() override { heard += "end"; }
    void Resized() override { heard += "resized "; }
    void DrawFrame() override { onFrame(); }
    void Touched(TouchPhase phase, const Touch& touch) override
    {
        static constexpr const char* names[] = {"began", "moved", "ended", "cancelled"};
        // Positions arrive as parts of the window's size and are written in whole percent.
        heard += std::string(names[int(phase)]) + std::to_string(touch.id) + "@" + std::to_string(int(touch.x * 100)) +
                 "," + std::to_string(int(touch.y * 100)) + " ";
    }
    void KeyChanged(Key key, bool isDown, bool) override
    {
        heard += "key" + std::to_string(int(key)) + (isDown ? "down " : "up ");
    }
    void TextEntered(std::string_view text) override { heard += "[" + std::string(text) + "] "; }
    void TextComposed(std::string_view text, int start, int) override
    {
        heard += "<" + std::string(text) + std::to_string(start) + "> ";
    }
};

class ApplicationTest : public testing::Test
{
protected:
    void Start(const std::string& script)
    {
        options.input = folder / "input.txt";
        // The stream is a temporary, so the file is closed and complete before the application
        // reads it.
        std::ofstream(options.input) << script;
        options.isOffscreen = true;
        application = Application::Start(options, problem);
    }

    // Returns what the recorder heard, or the problem if the application didn't start, so both can
    // be compared in the same way.
    std::string Play(const std::string& script)
    {
        Start(script);
        if (!application)
            return problem;
        application->Run(recorder);
        return recorder.heard;
    }

    TestFolder folder;
    Options options;
    std::string problem;
    std::unique_ptr<Application> application;
    Recorder recorder;
};

TEST_F(ApplicationTest, MinimisingReportsEachStepOnce)
{
    std::string script, expected;
    for (int i = 0; i < 10; ++i)
    {
        // The first round gives "1 minimise" and "2 restore", the last one 19 and 20, and quit
        // follows at 21. The numbers must go on counting while the window is hidden, or no restore
        // would ever come.
        script += std::to_string(2 * i + 1) + " minimise\n" + std::to_string(2 * i + 2) + " restore\n";
        expected += "inactive background foreground active ";
    }
    int frames = 0;
    recorder.onFrame = [&] { ++frames; };
    EXPECT_EQ(Play(script + "21 quit"), expected + "end");
    EXPECT_EQ(frames, 10); // no frames while the window is hidden
}

TEST_F(ApplicationTest, ALockedScreenCountsAsLeaving)
{
    LifeCycle lifeCycle;
    // To be active, the window needs both the focus and an unlocked screen. The first loss is
    // reported and the following ones change nothing; unlocking isn't enough until the focus is
    // back. An interruption while active gives both words at once.
    lifeCycle.SetLocked(true, recorder);
    lifeCycle.Interrupt(recorder); // suspended while it is locked
    lifeCycle.SetFocused(false, recorder);
    lifeCycle.SetLocked(false, recorder);
    EXPECT_EQ(recorder.heard, "inactive ");
    lifeCycle.SetFocused(true, recorder);
    lifeCycle.Interrupt(recorder);
    EXPECT_EQ(recorder.heard, "inactive active inactive active ");
}

TEST_F(ApplicationTest, TouchesAndKeysArriveInOrder)
{
    // The window is 1334 by 617, so 667 and 308.5 are 50 percent each, and 1000.5 is 75.
    // Minimising cancels the second touch before the window becomes inactive, and its later
    // release is no longer reported.
    EXPECT_EQ(Play("# a finger slides, another is still down when the window loses the focus\n"
                   "1 touch down 667 308.5\n"
                   "1 touch down 0 617 2\n"
                   "2 touch move 1000.5 308.5\n"
                   "3 touch up 1000.5 308.5\n"
                   "3 key down Left Shift\n"
                   "3 key up Left Shift\n"
                   "4 minimise\n"
                   "5 touch up 0 617 2\n"
                   "6 quit\n"),
              "began1@50,50 began2@0,100 moved1@75,50 ended1@75,50 key225down key225up cancelled2@0,100 "
              "inactive background end");
}

TEST_F(ApplicationTest, TextArrivesOnlyWhileItIsEntered)
{
    Start("2 text too early\n"
          "3 compose n\xC3\xAD\n"
          "4 text a text of more than thirty-one b\xC3\xBCtes\n"
          "5 quit");
    int frame = 0;
    recorder.onFrame = [&]
    {
        // Text entry begins while frame 2 is drawn, after the events of that frame, so the text of
        // frame 2 is dropped and that of frame 3 arrives.
        if (++frame == 2)
            application->GetWindow().BeginTextEntry(0, 0, 100, 20);
    };
    application->Run(recorder);
    // The position 2 counts characters, not the 3 bytes. The long text comes in pieces of up to 31
    // bytes, and the first piece here has exactly 31. The literal is split because the 2 would
    // otherwise belong to the hexadecimal escape before it.
    EXPECT_EQ(recorder.heard, "<n\xC3\xAD"
                              "2> [a text of more than thirty-one ] [b\xC3\xBCtes] end");
}

TEST_F(ApplicationTest, ControllersShowTheirState)
{
    Start("1 pad a down\n"
          "2 pad lefty 1\n"
          "2 pad lefttrigger 0.5\n"
          "3 pad a up\n"
          "4 quit");
    std::string states;
    recorder.onFrame = [&]
    {
        ASSERT_EQ(application->GetControllers().size(), 1u);
        const Controller& pad = application->GetControllers()[0];
        // Writes the button, the stick and the trigger in tenths, so "1-105" is 1, -10 and 5: the
        // script's lefty 1 arrives as -1. The values hold in later frames until the script changes
        // them.
        states += std::to_string(pad.IsDown(ControllerButton::A)) + std::to_string(int(pad.leftY * 10)) +
                  std::to_string(int(pad.leftTrigger * 10 + 0.5f)) + " ";
    };
    application->Run(recorder);
    EXPECT_EQ(states, "100 1-105 0-105 ");
}

TEST_F(ApplicationTest, ResizingChangesThePicture)
{
    Start("2 resize 800 600\n3 quit");
    application->Run(recorder);
    EXPECT_EQ(application->GetWindow().PixelSize(), (Gpu::Size{800, 600}));
    EXPECT_EQ(recorder.heard, "resized end");
}

TEST_F(ApplicationTest, InputFilesReportWrongLines)
{
    for (const char* line : {"1 touch sideways 1 1", "0 quit", "1 key down Any", "1 pad a", "x quit", "1 resize 0 3"})
        EXPECT_EQ(Play(std::string("\n") + line), (folder / "input.txt").string() + ":2: no event: " + line);
}

TEST_F(ApplicationTest, MissingGraphicsAreExplained)
{
    setenv("SDL_VIDEODRIVER", "dummy", 1); // a display without OpenGL
    EXPECT_EQ(Application::Start(options, problem), nullptr);
    // The variable belongs to the whole process and would stop later tests from starting. The
    // check above is an EXPECT, which doesn't leave the test, so this line is reached even if it
    // fails.
    unsetenv("SDL_VIDEODRIVER");
    EXPECT_TRUE(problem.starts_with("This computer offers no OpenGL ES 3")) << problem;
}

TEST_F(ApplicationTest, OpensOnlyWebAndMailLinks)
{
    Start("1 quit");
    for (auto [link, isOpened] : {std::pair{"https://example.org/a?b=c", true},
                                  {"mailto:help@example.org?subject=a%20b", true},
                                  {"file:///etc/passwd", false},
                                  {"--help", false},
                                  {"https://example.org/\nx", false}})
        EXPECT_EQ(application->OpenUrl(link), isOpened) << link;
}

}

TEST(LinkPort, PassesLinksToTheProgramThatRuns)
{
    const TestFolder folder;
    const std::filesystem::path deep = folder / "" / std::string(150, 'x'); // too long for a socket's address
    std::filesystem::create_directory(deep);
    EXPECT_FALSE(LinkPort::Send(deep, "quillmere://canvas_map"));
    // The port is closed at the end of each round, and the second round shows that the same folder
    // can be used again.
    for (int start = 0; start < 2; ++start)
    {
        LinkPort port;
        port.Open(deep);
        EXPECT_EQ(port.Take(), std::nullopt);
        EXPECT_TRUE(LinkPort::Send(deep, "quillmere://canvas_map"));
        EXPECT_EQ(port.Take(), "quillmere://canvas_map");
        EXPECT_TRUE(LinkPort::Send(deep, "")); // only to come to the front
        // An empty link is something that was received, unlike the nullopt above, which means that
        // nothing came.
        EXPECT_EQ(port.Take(), "");
    }
    EXPECT_FALSE(LinkPort::Send(deep, "quillmere://canvas_map"));
    // Once the port is closed nobody answers, and it leaves no file behind.
    EXPECT_TRUE(std::filesystem::is_empty(deep));
}

TEST(FolderLock, AllowsOneProgramAtATime)
{
    const TestFolder folder;
    auto first = std::make_unique<FolderLock>();
    EXPECT_TRUE(first->Take(folder / ""));
    // The lock counts for each object, so a second one is refused even within the same program. It
    // is free again as soon as the first is destroyed.
    EXPECT_FALSE(FolderLock().Take(folder / ""));
    first.reset();
    EXPECT_TRUE(FolderLock().Take(folder / ""));
}
