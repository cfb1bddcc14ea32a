/*
 * Plays scripted stretches of the game and checks what the map does with a newly entered
 * laboratory and with a finished story. Each test first writes the story state into the profile,
 * then opens the map with a request or lets the menu bring it up, and reads the result a fixed
 * number of frames later. The frame order matters, because presses made before the dialogue has
 * begun must change nothing and the steps after it depend on its being skipped.
 */
#include "game/screens/modes/MapScreen.h"

#include "engine/ui/components/ComponentSwipie.h"
#include "game/defs/DefLab.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/StoryProgress.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

namespace
{
// Gives -1 when the swipie isn't there, which is no valid page, so a check for 0 or 1 fails
// instead of crashing. The static_cast isn't checked, so the id has to belong to a swipie.
int GetShownLab()
{
    Component* swipie = ScreenFlow::GetInstance().FindElement(CanvasMap, "swipie_laboratory");
    return swipie ? static_cast<ComponentSwipie*>(swipie)->currentPage : -1;
}

// A missing hand counts as hidden, so an EXPECT_FALSE alone doesn't prove that the element exists;
// the EXPECT_TRUE at frame 420 does.
bool IsHandShown()
{
    const Component* hand = ScreenFlow::GetInstance().FindElement(CanvasMap, "hand");
    return hand && hand->enabled;
}
}

TEST(Map, GoesFromTheBeatenLaboratoryToTheNewOneAndInvitesToLookAround)
{
    Play({{0,
           []
           {
               GetProfile()->story.labIndex = 1;
               GetProfile()->isOnboardingFinished = true;
               GameScreenManager::GetInstance().Open(CanvasMap, MapRequest{.showsUnlock = true});
           }},
          {15, [] { EXPECT_EQ(GetShownLab(), 0); }},
          {60, [] { Tap(BarMain, "home"); }}, // too early: the dialogue hasn't begun
          {90, [] { EXPECT_EQ(GetShownLab(), 1); }},
          {200, [] { EXPECT_FALSE(IsHandShown()); }},
          {210, [] { Press(PopupDialogue, "button_skip"); }}, // the beaten boss speaks first
          {420,
           []
           {
               EXPECT_TRUE(IsHandShown());
               // Leaves the map, so that the plain Open at 480 begins a new visit. That one passes
               // no MapRequest and must go straight to page 1, without the hand.
               GameScreenManager::GetInstance().GoTo(CanvasMain);
           }},
          {480, [] { GameScreenManager::GetInstance().Open(CanvasMap); }},
          {510, []
           {
               EXPECT_EQ(GetShownLab(), 1) << "it is unlocked once";
               EXPECT_FALSE(IsHandShown());
           }}});
}

TEST(Map, ShowsTheNewLaboratoryOnceToThoseWhoLeaveAfterTheVictory)
{
    GameRun run;
    Play({{0,
           []
           {
               GetProfile()->SetSaveAllowed(true);
               GetProfile()->story.EnterNextLab();
           }}},
         std::move(run));
    // The first visit ends at frame 150 with its dialogue unskipped, so the second must still show
    // the map. Only the second lasts beyond 350, where the dialogue is skipped, and after that the
    // third must find no map.
    for (const auto& [isShown, frames] : {std::pair(true, 150), {true, 500}, {false, 150}}) // at first, he leaves again
        run.Play(FrameOfOpenMenu + frames,
                 [isShown = isShown](int frame)
                 {
                     GameScreenManager& screens = GameScreenManager::GetInstance();
                     // Counts from the opening of the menu; earlier frames give negative numbers
                     // and match no case. The check at 150 falls on the last frame of the short
                     // visits, so it needs Play to include its end frame.
                     switch (frame - FrameOfOpenMenu)
                     {
                     case 30: // the menu has other news, too
                     case 70: return screens.HandleBackKey();
                     case 150: EXPECT_EQ(screens.IsOpenOrPending(CanvasMap), isShown); return;
                     case 350: return Press(PopupDialogue, "button_skip");
                     }
                 });
}

TEST(Map, EndsTheStoryAfterTheLastLaboratory)
{
    Play({{0,
           []
           {
               // Laboratories count from 0, so an index equal to their count is one past the last:
               // with 5 of them, 0 to 4 are valid and 5 means that all are beaten.
               GetProfile()->story.labIndex = GetDefs<DefLab>().GetStoryLabCount();
               GameScreenManager::GetInstance().Open(CanvasMap, MapRequest{.isStoryCompleted = true});
           }},
          {60,
           []
           {
               // Neither way out may work before the dialogue has been skipped at 170. The check
               // at 210 finds the map still there, with the endgame popup now open or pending.
               GameScreenManager::GetInstance().HandleBackKey();
               Tap(BarMain, "home");
               EXPECT_FALSE(GameScreenManager::GetInstance().IsOpenOrPending(PopupEndgame));
           }},
          {170, [] { Press(PopupDialogue, "button_skip"); }},
          {210, []
           {
               EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(CanvasMap)) << "nobody leaves before";
               EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(PopupEndgame));
           }}});
}
