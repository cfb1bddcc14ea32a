#include "engine/entity/DataSource.h"
#include "game/screens/base/GameScreenManager.h"
#include "tests/support/GameRun.h"

using namespace Tavrel;

namespace
{
constexpr int MenuIsOpen = 240;
constexpr int FramesForStep = 20;

void Press(ScreenId screen, const char* trigger)
{
    ScreenFlow& flow = ScreenFlow::GetInstance();
    flow.PostEvent({.layout = flow.GetLayout(screen), .name = trigger});
}
}

TEST(Settings, ShowHowToFlyAndLeadBackToTheMenu)
{
    GameRun().Play(MenuIsOpen + 8 * FramesForStep,
                   [](int frame)
                   {
                       GameScreenManager& screens = GameScreenManager::GetInstance();
                       switch (frame - MenuIsOpen)
                       {
                       case 0: screens.Open(PopupSettings); break;
                       case FramesForStep: Press(PopupSettings, "controls_pressed"); break;
                       case 2 * FramesForStep: Press(PopupInfoTutorial, "skip_pressed"); break;
                       case 3 * FramesForStep:
                           EXPECT_TRUE(screens.IsOpenOrPending(PopupInfoTutorial)) << "there is a second page";
                           Press(PopupInfoTutorial, "skip_pressed");
                           break;
                       case 8 * FramesForStep: EXPECT_TRUE(screens.IsIdleAtHome()); break;
                       }
                   });
}

TEST(Settings, NameWhoHasMadeTheGame)
{
    GameRun run;
    run.Write("xml/credits.xml", R"(<credits>
        <block><credit colour="1,2,3,255" localise="false">CREDITS</credit><credit>Ada</credit><other/></block>
        <block/></credits>)");
    run.Play(MenuIsOpen + FramesForStep,
             [](int frame)
             {
                 if (frame == MenuIsOpen)
                     GameScreenManager::GetInstance().Open(PopupCredits);
                 if (frame != MenuIsOpen + FramesForStep)
                     return;
                 const Json::Value& rows = VelloUI::DataSource::GetOrCreate("zv2_credits")->GetRoot()["allRows"];
                 ASSERT_EQ(rows.size(), 2u + 2 + 16) << "lines, a gap after each block, gaps at the end";
                 EXPECT_EQ(rows[0]["colour"].asString(), "1,2,3,255");
                 EXPECT_TRUE(rows[0]["localiseText"].asBool());
                 EXPECT_EQ(rows[1]["name"].asString(), "Ada");
                 EXPECT_EQ(rows[1]["colour"].asString(), "255,255,255,255");
                 EXPECT_FALSE(rows[1]["localiseText"].asBool());
             });
}
