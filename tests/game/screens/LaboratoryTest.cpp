/*
 * Plays the real menu and checks when the laboratory on the main canvas moves its scene and when
 * its robot greets. The tests give Play a script of actions keyed by frame. These actions share
 * local variables by reference, so a check depends on what an earlier frame noted or touched.
 */
#include "game/gameplay/world/RunControl.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/menu/laboratory/ComponentLaboratory.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

namespace
{
// Gives 0 when there is no laboratory element, so callers can compare counts without a null check.
uint64_t CountSteps()
{
    const auto* window =
        GameCore::Cast<ComponentLaboratory>(ScreenFlow::GetInstance().FindElement(CanvasMain, "laboratory"));
    return window ? window->GetSceneSteps() : 0;
}
}

TEST(Laboratory, MovesOnlyWhileItIsSeenAndWanted)
{
    uint64_t steps = 0;
    // Each note is the base for the checks after it: the one at frame 40 serves frames 50, 120 and
    // 130, the one at 430 serves 450.
    const auto note = [&] { steps = CountSteps(); };
    const auto expectRest = [&] { EXPECT_EQ(CountSteps(), steps); };
    Play({{0, note},
          {10,
           [&]
           {
               // One step for each of the ten frames since the note.
               EXPECT_EQ(CountSteps(), steps + 10);
               GameScreenManager::GetInstance().Open(PopupSettings);
           }},
          {40, note},
          {50, expectRest}, // the settings cover the laboratory
          {51, [] { Press(PopupSettings, "view_3d"); }},
          {52, [] { EXPECT_FALSE(GetProfile()->has3DLayers); }},
          {53, [] { GameScreenManager::GetInstance().Close(PopupSettings); }},
          {120, expectRest},
          {121, [] { GetProfile()->has3DLayers = true; }},
          {130, [&] { EXPECT_GT(CountSteps(), steps); }},
          {131, [] { RunControl::GetInstance()->StartRun({}); }},
          {430, note},
          {450, expectRest}});
}

TEST(Laboratory, LetsTheRobotGreetWhenAFingerStopsHim)
{
    const auto findWindow = []
    { return GameCore::Cast<ComponentLaboratory>(ScreenFlow::GetInstance().FindElement(CanvasMain, "laboratory")); };
    const auto findGreeting = [&] { return findWindow()->FindComponent<ComponentTexture>("robot.greeting"); };
    int touchedAt = 0;
    const auto touchWhenHeComes = [&](int frame)
    {
        const Rectangle window = findWindow()->GetScreenRect();
        const Vector3 aboveHim = findGreeting()->GetAbsolutePosition();
        // Waits until he is 8% of the window's width inside its left edge, and touches only once.
        if (touchedAt > 0 || aboveHim.x < window.left + window.Width() * 0.08f)
            return;
        touchedAt = frame;
        const Vector2 size = UserInterfaceManager::GetInstance().GetScreenSize();
        // The point is below the greeting, by 27% of the window's height. Touches take shares of
        // the screen: x = 480 of 1920 becomes 0.25.
        const Vector2 point = {aboveHim.x, aboveHim.y + window.Height() * 0.27f};
        for (const App::TouchPhase phase : {App::TouchPhase::Began, App::TouchPhase::Ended})
            TavrelAppDelegate::sharedInstance()->Touched(phase,
                                                         {.id = 3, .x = point.x / size.x, .y = point.y / size.y});
    };
    MenuScript script;
    for (int frame = 0; frame < 300; ++frame)
        script[frame] = [&, frame]
        {
            touchWhenHeComes(frame);
            if (touchedAt > 0 && frame == touchedAt + 90)
                EXPECT_EQ(findGreeting()->scale->x, 1);
        };
    Play(script);
    EXPECT_GT(touchedAt, 0);
    // Leaves room for the check 90 frames later: 199 + 90 = 289 is still in the script of 300
    // frames.
    EXPECT_LT(touchedAt, 200);
}

// He also rests where the window doesn't show him.
TEST(Laboratory, LetsTheRobotGreetOnlyInsideTheWindow)
{
    constexpr float StepOfScene = 0.1f; // so that he soon gets around
    int greetings = 0;
    MenuScript script;
    for (int frame = 0; frame < 220; ++frame)
        script[frame] = [&]
        {
            auto* window =
                GameCore::Cast<ComponentLaboratory>(ScreenFlow::GetInstance().FindElement(CanvasMain, "laboratory"));
            auto* greeting = window->FindComponent<ComponentTexture>("robot.greeting");
            const bool isInside = window->GetScreenRect().Contains(greeting->GetAbsolutePosition().XY());
            // Stopped first, so that a greeting that plays after the update must have been started
            // by it.
            greeting->StopAnimation("rest", false);
            window->Update(StepOfScene);
            const bool greets = greeting->IsAnimationPlaying("rest", false);
            greetings += greets;
            EXPECT_TRUE(isInside || !greets);
        };
    Play(script);
    // Without a single greeting, the check in the loop would pass and prove nothing.
    EXPECT_GT(greetings, 0);
}
