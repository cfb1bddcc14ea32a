#include "engine/core/Log.h"
#include "game/screens/GameScreenManager.h"
#include "tests/support/GameRun.h"

using namespace Tavrel;

namespace
{
std::vector<std::string> missingNames; // that screens have asked their layouts for

void NoteMissingName(std::string_view line)
{
    if (line.find("this layout doesn't have") != line.npos)
        missingNames.emplace_back(line);
}
}

TEST(Menu, OpensAndItsPopupsCloseAndHaveEveryNameThatTheGameUses)
{
    constexpr int MenuIsOpen = 240;
    constexpr int FramesForPopup = 8;
    constexpr int End = MenuIsOpen + FramesForPopup * ScreenCount + 30;

    const LogSink former = SetLogSink(NoteMissingName);
    GameRun().Play(End,
                   [](int frame)
                   {
                       if (frame < MenuIsOpen)
                           return;
                       GameScreenManager& screens = GameScreenManager::GetInstance();
                       if (frame == MenuIsOpen || frame == End)
                           EXPECT_TRUE(screens.IsIdleAtHome());
                       const auto id = ScreenId((frame - MenuIsOpen) / FramesForPopup);
                       const int moment = (frame - MenuIsOpen) % FramesForPopup;
                       if (!screens.HasScreen(id) || GetScreenKind(id) != ScreenKind::Popup)
                           return;
                       if (moment == 0)
                           screens.Open(id);
                       else if (moment == FramesForPopup / 2)
                           screens.Close(id);
                   });
    SetLogSink(former);
    EXPECT_EQ(missingNames, std::vector<std::string>());
}

TEST(Menu, ComesFromTheContentsStartSequenceAlone)
{
    GameRun run;
    run.Write("json/command_seqs.json", R"({"command_seqs": [{"id": "open_game", "commands": []}]})");
    run.Play(300,
             [](int)
             {
                 EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(CanvasIntro));
                 EXPECT_FALSE(GameScreenManager::GetInstance().IsOpenOrPending(CanvasMain));
             });
}
