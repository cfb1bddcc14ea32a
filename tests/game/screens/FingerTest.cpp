/*
 * Plays three sessions through the user interface and checks what a player would see: a tour with
 * a purchase, a double click and the hints of a flight. Each test gives Play a script of frames
 * and actions, where frame 0 is the open menu and the loaded profile comes before it at a negative
 * frame. An action usually checks the result of the one before and then presses the next button,
 * so the gaps between frames must leave time for screens to open. Shortcuts through the profile
 * only provide coins and unlocked sections.
 */
#include "engine/audio/SoundBank.h"
#include "engine/core/FileRoots.h"
#include "engine/platform/ios/AppEventHub.h"
#include "engine/ui/components/ComponentText.h"
#include "engine/ui/input/DpadFocusManager.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/Wallet.h"
#include "tests/support/MenuScript.h"

#include <chrono>
#include <fstream>
#include <thread>

using namespace Tavrel;

// These tests go the same way as a player: input comes from fingers, a controller or the window, and results are read
// from the screens.
namespace
{
// A missing element counts as not seen, so a false result doesn't prove that the name exists.
bool IsSeen(ScreenId screen, const char* element)
{
    const Component* found = ScreenFlow::GetInstance().FindElement(screen, element);
    return found && found->IsShown();
}

std::string GetBarText(const char* element)
{
    const auto* text = GameCore::Cast<ComponentText>(ScreenFlow::GetInstance().FindElement(BarMain, element));
    // A missing or different element gives a text that no check expects, so the test fails with a
    // readable message instead of following a null pointer.
    return text ? std::string(text->text->View()) : "no such element";
}

// The title is added to the other two messages, since the same check runs on many screens.
void ExpectBar(const char* title, bool hasBack, bool hasSettings)
{
    EXPECT_EQ(GetBarText("screen_title"), title);
    EXPECT_EQ(IsSeen(BarMain, "back"), hasBack) << title;
    EXPECT_EQ(IsSeen(BarMain, "settings"), hasSettings) << title;
}
}

TEST(Finger, BuysFindsBackAndPlays)
{
    constexpr const char* Coins = "user_currency_coins.user_currency_value";
    Play({
        {FrameOfLoadedProfile - FrameOfOpenMenu,
         []
         {
             GetProfile()->sections.SetUnlocked(GameSection::Missions, true);
             GetProfile()->sections.SetUnlocked(GameSection::Shop, true);
             GetProfile()->wallet.Add(Currency::Coins, 30, EarnReason::EndRace); // in addition to a new player's 100
         }},
        {0, [] { Tap(CanvasMain, "button_jetpack"); }},
        {40,
         []
         {
             // A new player's 100 and the 30 from above. The upgrade costs 60, so 70 remain, and
             // the 500 added afterwards make 570.
             EXPECT_EQ(GetBarText(Coins), "130");
             ExpectBar("SCREEN_TITLE_JETPACK", true, false);
             Tap(PopupJetpack, "stat_health.button_upgrade");
         }},
        {80,
         []
         {
             EXPECT_EQ(GetProfile()->jetpacks.GetHealthLevel(), 1);
             EXPECT_EQ(GetBarText(Coins), "70");
             GetProfile()->wallet.Add(Currency::Coins, 500, EarnReason::EndRace);
         }},
        {200,
         []
         {
             // The coins were added while the popup was open, so the bar must follow the wallet
             // without the screen being opened again.
             EXPECT_EQ(GetBarText(Coins), "570");
             Tap(BarMain, "back");
         }},
        {240,
         []
         {
             EXPECT_TRUE(Screens().IsIdleAtHome());
             EXPECT_FALSE(IsSeen(BarMain, "back"));
             Tap(CanvasMain, "button_missions");
         }},
        {300, [] { Tap(BarMain, "user_currency_coins.button_plus"); }},
        {360,
         []
         {
             // The plus was pressed on the missions screen, so back must lead there and not home.
             ExpectBar("SCREEN_TITLE_SHOP", true, false);
             Tap(BarMain, "back");
         }},
        {420,
         []
         {
             ExpectBar("SCREEN_TITLE_MISSIONS", true, false);
             Screens().Open(PopupSkins);
             // The popup stays on top and keeps the title. Going back therefore uncovers the map
             // first and the missions after it.
             Screens().Open(CanvasMap); // behind it
         }},
        {480,
         []
         {
             ExpectBar("SCREEN_TITLE_SKINS", true, false);
             Tap(BarMain, "back");
         }},
        {540,
         []
         {
             ExpectBar("SCREEN_TITLE_MAP", true, false);
             Tap(BarMain, "back");
         }},
        {600,
         []
         {
             ExpectBar("SCREEN_TITLE_MISSIONS", true, false);
             Tap(BarMain, "back");
         }},
        {660,
         []
         {
             EXPECT_TRUE(Screens().IsIdleAtHome());
             Tap(CanvasMain, "button_play");
         }},
        {780, [] { EXPECT_TRUE(GameplayController::GetInstance()->IsRunning()); }},
    });
}

TEST(Finger, DoubleClicksAreMeantForTheFirstButtonAlone)
{
    // Shared by the steps, so later clicks hit the same spot even when another screen is there.
    Vector2 place;
    const auto click = [&place]
    {
        // Both phases come in the same frame. The position is a fraction of the screen size, which
        // is why clickShop divides the button's centre by it.
        for (const App::TouchPhase phase : {App::TouchPhase::Began, App::TouchPhase::Ended})
            TavrelAppDelegate::sharedInstance()->Touched(phase, {.id = 3, .x = place.x, .y = place.y});
    };
    const auto clickShop = [&]
    {
        const Rectangle button = FindVisibleButton(CanvasMain, "button_shop")->GetScreenRect();
        const Vector2 size = UserInterfaceManager::GetInstance().GetScreenSize();
        place = {button.Centre().x / size.x, button.Centre().y / size.y};
        click();
    };
    // Returns the check as an action for the script, so it runs on its frame and not while the
    // script is built.
    const auto expectPurchase = [](bool isOpen)
    { return [isOpen] { EXPECT_EQ(Screens().IsOpenOrPending(PopupShopPurchase), isOpen); }; };
    // The spot of the shop button lies over something for sale in the shop. The click at 15 must
    // not buy, while the same click at 51 must open the purchase.
    Play({{FrameOfLoadedProfile - FrameOfOpenMenu,
           []
           {
               GetProfile()->sections.SetUnlocked(GameSection::Shop, true);
               GetProfile()->wallet.Add(Currency::HC, 1000, EarnReason::EndRace);
           }},
          {0, clickShop},
          {15, click},
          {50, expectPurchase(false)},
          {51, click},
          {60, expectPurchase(true)}});
}

TEST(Finger, FindsNoHintsOverABreakAndNoneAfterTheRun)
{
    const auto isHintSeen = [] { return IsSeen(BarEffects, "text_string"); };
    const auto click = [](const char* name)
    {
        ComponentButton* button = FindVisibleButton(HudGame, name);
        // Leaves just this lambda, before the null pointer would be used; the script goes on.
        ASSERT_TRUE(button) << name;
        button->Click();
    };
    GameRun run;
    run.link = "quillmere://play"; // the first flight has hints
    // Hints must vanish during the break, return after resuming and stay away once the flight has
    // been left from a second break.
    Play({{180, [] { Press(PopupDialogue, "button_skip"); }},
          {420,
           [&]
           {
               EXPECT_TRUE(isHintSeen());
               click("button_pause");
           }},
          {450,
           [&]
           {
               EXPECT_FALSE(isHintSeen());
               click("resume");
           }},
          {510,
           [&]
           {
               EXPECT_TRUE(isHintSeen());
               click("button_pause");
           }},
          {540, [&] { click("menu"); }},
          {600, [] { Press(PopupInfo, "button_2"); }},
          {760, [&] { EXPECT_FALSE(isHintSeen()); }}},
         std::move(run));
}
