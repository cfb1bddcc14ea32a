#include "game/gameplay/world/RunControl.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/menu/laboratory/ComponentLaboratory.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

namespace
{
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
    const auto note = [&] { steps = CountSteps(); };
    const auto expectRest = [&] { EXPECT_EQ(CountSteps(), steps); };
    Play({{0, note},
          {10,
           [&]
           {
               EXPECT_EQ(CountSteps(), steps + 10);
               GameScreenManager::GetInstance().Open(PopupSettings);
           }},
          {40, note},
          {50, expectRest}, // the settings have a wall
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

TEST(Laboratory, MindsBeingTouched)
{
    Play({{0, []
           {
               auto* window =
                   GameCore::Cast<ComponentLaboratory>(ScreenFlow::GetInstance().FindElement(CanvasMain, "laboratory"));
               ASSERT_TRUE(window);
               const Rectangle place = window->GetScreenRect();
               bool isHandled = false;
               window->OnTouchDown({place.left + place.Width() / 2, place.top + 5}, isHandled);
               EXPECT_FALSE(isHandled) << "above all tanks";
               window->OnTouchDown({place.right - 20, place.top + place.Height() * 0.65f}, isHandled);
               EXPECT_TRUE(isHandled) << "a tank";
           }}});
}

TEST(Laboratory, ShowsTheRobotsGreetingAboveHim)
{
    Vector3 former;
    const auto find = []
    {
        const auto* laboratory = ScreenFlow::GetInstance().FindElement(CanvasMain, "laboratory");
        return laboratory->FindComponent<ComponentTexture>("robot.greeting");
    };
    Play({{0, [&] { former = find()->GetAbsolutePosition(); }},
          {60,
           [&]
           {
               EXPECT_GT(find()->GetAbsolutePosition().x, former.x + 5) << "he comes from the left";
               EXPECT_EQ(find()->scale->x, 0);
           }},
          {700, [&] { EXPECT_EQ(find()->scale->x, 1) << "he has stopped"; }}});
}
