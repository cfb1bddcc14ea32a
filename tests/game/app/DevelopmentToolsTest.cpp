/*
 * Plays the game up to frame 124 with the development tools attached and checks that files edited
 * in its bundle take effect while it runs. At frame 120 a style, the guid file and a json table
 * are written in turn, with an Update after each stage: a style is applied in place, a table asks
 * for a restart. Two keys then open the tools' screens, which are checked at frame 123.
 */
#include "game/app/DevelopmentTools.h"

#include "engine/platform/ios/AppEventHub.h"
#include "engine/platform/ios/TavrelAppDelegate.h"
#include "engine/ui/components/ComponentText.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "game/profile/GameRestart.h"
#include "tests/support/GameRun.h"

#include <fstream>

using namespace Tavrel;

TEST(DevelopmentTools, ShowAChangedStyleAndTheirOwnScreensInTheRunningGame)
{
#ifndef NDEBUG
    GTEST_SKIP() << "the game has its own tools in this build, and keys would reach both";
#endif
    std::unique_ptr<DevelopmentTools> tools;
    GameCore::GameCoreEntityWeakPtr<ComponentText> title;
    GameRun run;
    run.Play(124,
             [&](int frame)
             {
                 const std::filesystem::path bundle =
                     TavrelAppDelegate::sharedInstance()->application().GetOptions().bundle;
                 Component* root = UserInterfaceManager::GetInstance().GetRoot();
                 if (frame == 120)
                 {
                     // Looks for a text that takes its strokeSize from the style "title". One that
                     // sets the value in its own description wouldn't show the change.
                     for (Component* each = root; each; each = each->GetNextInTree(root))
                         if (auto* text = GameCore::Cast<ComponentText>(each);
                             text && text->GetStyleName().Get() == "title" && !text->strokeSize.IsSetFromDescription())
                             title = text;
                     ASSERT_TRUE(title);
                     EXPECT_EQ(title->strokeSize, 1.75f);

                     tools = std::make_unique<DevelopmentTools>(bundle.c_str());
                     std::ofstream(bundle / "ui/styles/title.uistyle")
                         << "<component type='ComponentText'><property name='strokeSize' value='3'/></component>";
                     tools->Update();
                     EXPECT_EQ(title->strokeSize, 1.75f) << "the compiler may still write what belongs to it";
                     // Changes are taken up when guid changes, so it has to be written after the
                     // files it announces.
                     std::ofstream(bundle / "guid") << "new";
                     tools->Update();
                     EXPECT_EQ(title->strokeSize, 3);
                     EXPECT_FALSE(GameRestart::GetInstance().TakeRequest());

                     // A trailing blank changes the file but not its records, so the change alone
                     // has to cause the request.
                     std::ofstream(bundle / "json/healths.json", std::ios::app) << ' ';
                     std::ofstream(bundle / "guid") << "newer";
                     tools->Update();
                     EXPECT_TRUE(GameRestart::GetInstance().TakeRequest()) << "the next run needs the new records";

                     GetAppEventHub().keyChanged(App::Key::F1, true);
                     GetAppEventHub().keyChanged(App::Key::F3, true);
                 }
                 if (frame == 123)
                 {
                     EXPECT_TRUE(UserInterfaceManager::GetInstance().IsDebuggerShown());
                     const auto* updated = root->FindComponent<ComponentText>("@updated components");
                     ASSERT_TRUE(updated);
                     EXPECT_FALSE(updated->text->StartsWith("updated components: 0 ")) << updated->text->CString();
                     // The tools are declared outside Play and would otherwise outlive the running
                     // game.
                     tools.reset();
                 }
             });
}
