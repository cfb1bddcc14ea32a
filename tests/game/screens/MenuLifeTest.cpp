/*
 * Plays the menu frame by frame and checks what a player would see: texts, transparency,
 * positions, focus, and which screens are open. Most tests pass Play a script whose frames count
 * from the open menu, while those that call GameRun::Play get the frame of the whole run and
 * compare it with FrameOfOpenMenu. Key presses and changes of the display are lines of text in
 * GameRun::input and also need that offset. An action usually changes the profile or opens a
 * screen, and a later frame checks the result, so the gaps between frames leave time for
 * transitions and flights.
 */
#include "engine/ui/components/ComponentText.h"
#include "engine/ui/input/DpadFocusManager.h"
#include "game/defs/DefEvent.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/DefSkin.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/SaveTrouble.h"
#include "game/profile/parts/Energy.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/PlayStatistics.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/Research.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/screens/base/InfoPopup.h"
#include "game/screens/menu/MainBarScreen.h"
#include "game/screens/shop/ShopRequests.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

namespace
{
// An element that can't be found gives an empty text, so a comparison fails instead of crashing.
// The element must be a ComponentText, because the cast isn't checked.
std::string GetText(ScreenId screen, const char* element)
{
    const Component* value = ScreenFlow::GetInstance().FindElement(screen, element);
    return value ? std::string(static_cast<const ComponentText*>(value)->text->View()) : "";
}

std::string GetCoinsOnBar() { return GetText(BarMain, "user_currency_coins.user_currency_value"); }

// Gives 0 for a layout that is missing or disabled, so a screen that isn't there counts as fully
// transparent. A layout that exists must have a child called "frame", in which the part is looked
// up.
int GetAlpha(ScreenId screen, const char* part)
{
    const Component* layout = ScreenFlow::GetInstance().GetLayout(screen);
    const Component* found = layout ? layout->FindChild("frame")->FindChild(part) : nullptr;
    return found && layout->IsEnabled() ? static_cast<const ComponentVisual*>(found)->colour->Alpha() : 0;
}

// One part stands for the whole screen here: the shelves for the shop, the scene for the menu.
int GetShopAlpha() { return GetAlpha(CanvasShop, "shelves"); }
int GetMenuAlpha() { return GetAlpha(CanvasMain, "scene"); }
}

TEST(MenuLife, CoinsReachTheirPurseOneAfterAnother)
{
    // The bar starts at 100, so it has to end at 900. It must still show the old sum after 10
    // frames, and at 36 the last coins must still be missing.
    Play({{0, [] { GetProfile()->wallet.Add(Currency::Coins, 800, EarnReason::EndRace); }},
          {10, [] { EXPECT_EQ(GetCoinsOnBar(), "100"); }},
          {36, [] { EXPECT_NE(GetCoinsOnBar(), "900"); }},
          {80, [] { EXPECT_EQ(GetCoinsOnBar(), "900"); }}});
}

TEST(MenuLife, OpensOnlyTheFirstOfTwoQuickTaps)
{
    Play({{0,
           []
           {
               // Both presses come in the same frame, before the first one can have finished
               // opening its popup. The canvas must therefore still be the menu at the end, not
               // the shop.
               Press(CanvasMain, "button_jetpack");
               Press(CanvasMain, "button_shop");
           }},
          {60, []
           {
               EXPECT_TRUE(Screens().IsOpenOrPending(PopupJetpack));
               EXPECT_EQ(Screens().GetCanvas()->GetId(), CanvasMain);
           }}});
}

TEST(MenuLife, RewardsCountOnceTheyWereSeen)
{
    Play({{0, [] { Screens().Open(CanvasShop); }},
          {60,
           []
           {
               RewardQueue& queue = *RewardQueue::GetInstance();
               // The 400 wait in the queue while the 50 go straight to the wallet. The bar must
               // show 100 + 50 = 150 until the bundle is removed, and 550 after that.
               queue.AddReward(queue.AddBundle(RewardSource::LevelUp), {RewardType::Gold, {}, 400});
               GetProfile()->wallet.Add(Currency::Coins, 50, EarnReason::EndRace);
           }},
          {130,
           []
           {
               EXPECT_EQ(GetCoinsOnBar(), "150");
               // Removing the bundle stands for the player having seen it.
               RewardQueue::GetInstance()->Remove(RewardQueue::GetInstance()->GetFirst());
           }},
          {200, [] { EXPECT_EQ(GetCoinsOnBar(), "550"); }}});
}

TEST(MenuLife, GiftsWithoutAPurseOnTheScreenFade)
{
    const auto find = [](ScreenId screen, const char* name)
    { return static_cast<ComponentVisual*>(ScreenFlow::GetInstance().FindElement(screen, name)); };
    Play({{0, [] { Screens().Open(CanvasShop); }},
          {60,
           []
           {
               // Gives the bar a purse for tubes, to which the token can fly. Energy gets none, so
               // the two gifts must behave differently.
               GetProfile()->sections.SetUnlocked(GameSection::Powerups, true);
               Screens().ConfigureMainBar();
           }},
          {70,
           []
           {
               GetProfile()->research.AddTokens(1, EarnReason::LevelRewards);
               GetProfile()->energy.Add(1, EarnReason::LevelRewards);
           }},
          {96,
           [&find]
           {
               constexpr float Near = 150; // pixels, shortly before it lands
               const ComponentVisual* purse = find(BarMain, "user_currency_tubes.purse_icon");
               // Both are looked up 26 frames after the gifts were added, while they are still in
               // flight.
               const ComponentVisual *token = find(BarEffects, "flight_17"), *energy = find(BarEffects, "flight_41");
               ASSERT_TRUE(token->IsShown() && energy->IsShown());
               // The token has to be close to its purse and still opaque, while the energy has
               // already lost more than half of its opacity.
               EXPECT_LT((token->GetScreenRect().Centre() - purse->GetScreenRect().Centre()).Length(), Near);
               EXPECT_EQ(token->colour->Alpha(), 255);
               EXPECT_LT(energy->colour->Alpha(), 128);
           }},
          {120, [] { EXPECT_EQ(GetText(BarMain, "user_currency_tubes.user_currency_value"), "1"); }}});
}

TEST(MenuLife, NobodySeesHalfOfTwoScreens)
{
    // The loop below fills frames 1 to 39, so it replaces neither the action at 0 nor the final
    // check at 60.
    MenuScript script{{0, [] { Screens().Open(CanvasShop); }},
                      {60, []
                       {
                           EXPECT_EQ(GetShopAlpha(), 255);
                           EXPECT_EQ(GetMenuAlpha(), 0);
                       }}};
    int emptyFrames = 0;
    for (int frame = 1; frame < 40; ++frame)
        script[frame] = [&emptyFrames]
        {
            // The fainter of the two screens must stay below half of 255. Values of 200 and 60
            // pass, as the smaller is 60, but 140 and 130 would fail.
            EXPECT_LT(std::min(GetMenuAlpha(), GetShopAlpha()), 128);
            // Counts frames in which neither screen can be seen. Together with the limit above,
            // this demands a change that neither mixes the two screens nor leaves a gap between
            // them.
            emptyFrames += GetMenuAlpha() == 0 && GetShopAlpha() == 0;
        };
    Play(script);
    EXPECT_EQ(emptyFrames, 0);
}

TEST(MenuLife, PopupsComeWhenTheScreenBeforeThemHasNearlyGone)
{
    MenuScript script{{0, [] { Screens().Open(CanvasShop); }},
                      {60, []
                       {
                           EXPECT_EQ(GetShopAlpha(), 255);
                           // The change of the canvas and the question are requested in the same
                           // frame, so the popup has to wait for the shop by itself.
                           Screens().GoTo(CanvasMain);
                           InfoPopup::Ask({.canBeClosed = true});
                       }}};
    // 64 is about a quarter of 255. Until the popup has a layout its alpha counts as 0, so those
    // frames pass however opaque the shop still is.
    for (int frame = 61; frame < 100; ++frame)
        script[frame] = [] { EXPECT_LT(std::min(GetShopAlpha(), GetAlpha(PopupInfo, "panel")), 64); };
    script[100] = [] { EXPECT_EQ(GetAlpha(PopupInfo, "panel"), 255); };
    Play(script);
}

TEST(MenuLife, KeepsTheBarAtTheEdgeOfEveryDisplay)
{
    const auto expectCorner = []
    {
        const bool isMain = Screens().IsOpenOrPending(CanvasMain);
        // The corner holds another button on each screen: the settings in the menu, the way home
        // in the shop.
        const Component* button = ScreenFlow::GetInstance().FindElement(BarMain, isMain ? "settings" : "home");
        ASSERT_TRUE(button);
        const Rectangle place = static_cast<const ComponentVisual*>(button)->GetScreenRect();
        const Vector2 display = UserInterfaceManager::GetInstance().GetScreenSize();
        // The button must be wholly below the top edge but within the first 5% of the height, and
        // must reach into the last 5% of the width. On a screen of 1920 x 1080, its top must be
        // under 54 and its right side beyond 1824.
        EXPECT_GT(place.top, 0) << display.x;
        EXPECT_LT(place.top, 0.05f * display.y) << display.x;
        EXPECT_GT(place.right, 0.95f * display.x) << display.x;
    };
    GameRun run;
    // The first three changes come one frame after a check and nine frames before the next. The
    // fourth comes at 45, 14 frames after the shop was opened.
    run.input = Format("{0} resize 1920 1080\n{1} resize 2560 1080\n{2} resize 1024 768\n{3} resize 1334 617\n",
                       FrameOfOpenMenu + 1, FrameOfOpenMenu + 11, FrameOfOpenMenu + 21, FrameOfOpenMenu + 45)
                    .CString();
    Play({{0, expectCorner},
          {10, expectCorner},
          {20, expectCorner},
          {30, expectCorner},
          {31, [] { Screens().Open(CanvasShop); }}, // the next change comes while the bar is moving
          {90, expectCorner}},
         std::move(run));
}

TEST(MenuLife, KeepsTheBarWhenABoxAboveAPageCloses)
{
    MenuScript script{{0, [] { Screens().Open(PopupSkins); }},
                      {40, [] { InfoPopup::Ask({.canBeClosed = true}); }},
                      {80, [] { Screens().HandleBackKey(); }}};
    // Looks at every frame after the box was closed, since a bar that slid out and came back would
    // look right again at the end.
    for (int frame = 81; frame < 110; ++frame)
        script[frame] = []
        {
            const Component* back = ScreenFlow::GetInstance().FindElement(BarMain, "back");
            ASSERT_TRUE(back && back->IsShown());
            // A negative top would mean that the button has begun to leave the screen.
            EXPECT_GE(static_cast<const ComponentVisual*>(back)->GetScreenRect().top, 0);
        };
    Play(script);
}

TEST(MenuLife, NamesThePlayerAfterHisOutfit)
{
    Play({{0, [] { Screens().Open(PopupSkins); }},
          {40, [] { GetProfile()->wardrobe.SetHeroSkin(GetDefs<DefHeroSkin>().FindById("boo")); }},
          {41, [] { Screens().GoBack(); }},
          {80, [] { EXPECT_EQ(GetText(BarMain, "user_profile_name"), GetGameText("SKIN_BOO").CString()); }}});
}

TEST(MenuLife, BackKeyClosesTheBoxOnTopAlone)
{
    Play({{0, [] { Screens().Open(PopupSettings); }},
          {30, [] { InfoPopup::Ask({.canBeClosed = true}); }},
          {60, [] { Screens().HandleBackKey(); }},
          {90, []
           {
               EXPECT_FALSE(Screens().IsOpenOrPending(PopupInfo));
               EXPECT_TRUE(Screens().IsOpenOrPending(PopupSettings));
           }}});
}

TEST(MenuLife, ShowsAMessageFromTheBoxThatCloses)
{
    Play({{0, [] { Screens().Open(PopupSettings); }},
          {30, [] { InfoPopup::Ask({.canBeClosed = true}, [](auto) { Screens().ShowMessage("Copied"); }); }},
          {60, [] { Screens().HandleBackKey(); }},
          {100, []
           {
               const Component* message = ScreenFlow::GetInstance().FindElement(BarMessage, "message_text");
               ASSERT_TRUE(message && message->IsShown());
               EXPECT_EQ(GetText(BarMessage, "message_text"), "Copied");
           }}});
}

TEST(MenuLife, BackButtonClosesWhatWasOpenedLast)
{
    Play({{0, [] { Screens().Open(PopupSettings); }},
          {30, [] { Screens().Open(PopupSettingsLanguage); }},
          {60, [] { Screens().GoBack(); }},
          {90, []
           {
               EXPECT_FALSE(Screens().IsOpenOrPending(PopupSettingsLanguage));
               EXPECT_TRUE(Screens().IsOpenOrPending(PopupSettings));
           }}});
}

TEST(MenuLife, ProfileFollowsTheExperienceThatIsShown)
{
    // Compares the popup with the experience that is shown, which is what the argument true asks
    // for. A level begins at the threshold of the level before it, so the text is the progress
    // since then, a slash, and the length of the level.
    const auto expect = [](int level)
    {
        const PlayerProfile& profile = *GetProfile();
        const int start = profile.experience.GetThreshold(level - 1);
        const int way = profile.experience.GetThreshold(level) - start;
        EXPECT_EQ(GetText(PopupProfile, "bar_xp_value"), std::to_string(level));
        EXPECT_EQ(GetText(PopupProfile, "xp_value"),
                  std::to_string(profile.experience.Get(true) - start) + "/" + std::to_string(way));
    };
    Play({{0,
           []
           {
               PlayerProfile& profile = *GetProfile();
               // Ends one point above the third threshold, which is the beginning of level 4. Once
               // everything is shown, the progress must therefore read 1 of that level's length.
               const int gained = profile.experience.GetThreshold(3) + 1 - profile.experience.Get();
               profile.wallet.Add(Currency::XP, gained, EarnReason::EndRace);
               // Holds the whole gain back, so that the popup opens with the old level. Frame 31
               // releases it while the popup is open, and the popup has to follow.
               profile.wallet.SetUnshown(Currency::XP, float(gained));
               Screens().Open(PopupProfile);
           }},
          {30, [expect] { expect(GetProfile()->experience.GetLevel(true)); }},
          {31, [] { GetProfile()->wallet.SetUnshown(Currency::XP, 0); }},
          {40, [expect] { expect(4); }}});
}

TEST(MenuLife, ShowsWhatTheNextLevelGivesOnlyBesideTheLevel)
{
    // Returns the check instead of making it, because expect(true) is evaluated while the script
    // is being built. The inner lambda keeps its own copy of isShown, as the argument is gone by
    // the time it runs.
    const auto expect = [](bool isShown) {
        return [isShown] { EXPECT_EQ(ScreenFlow::GetInstance().FindElement(BarMain, "xp_value")->IsShown(), isShown); };
    };
    Play({{0, [] { Screens().Open(CanvasMission); }},
          {30,
           []
           {
               PlayerProfile& profile = *GetProfile();
               profile.wallet.Add(Currency::XP, 20, EarnReason::EndRace);
               // The experience counts as not yet shown, so the bar has something to animate.
               profile.wallet.SetUnshown(Currency::XP, 20);
               Screens().Find<MainBarScreen>()->StartXpAnimation(); // as a claimed mission does
           }},
          {40, expect(true)},
          {41, [] { Screens().Open(PopupDailyLogin); }},
          {80, expect(false)}});
}

TEST(MenuLife, PointsToAMiniEventUntilItIsFinished)
{
    // Makes a check for a later frame, with its own copy of the expected value.
    const auto expectDot = [](bool isShown)
    {
        return [isShown]
        {
            const Component* dot = ScreenFlow::GetInstance().FindElement(CanvasMain, "notification_events");
            ASSERT_TRUE(dot);
            EXPECT_EQ(static_cast<const ComponentVisual*>(dot)->visible, isShown);
        };
    };
    // Follows each change below, so that the wallet changes too before the dot is checked again.
    const auto refresh = [] { GetProfile()->wallet.Add(Currency::Coins, 1, EarnReason::EndRace); };
    Play({{0,
           [refresh]
           {
               PlayerProfile& profile = *GetProfile();
               profile.sections.SetUnlocked(GameSection::Factory, true);
               profile.isOnboardingFinished = true;
               for (const DefEvent& record : GetDefs<DefEvent>())
               {
                   // Changes the shared definitions in place: only mini events stay enabled, and
                   // their time began 60 before now and ends 3600 after it. The current event is
                   // therefore a mini event.
                   auto& event = const_cast<DefEvent&>(record);
                   event.isEnabled = event.type == DefEvent::Type::MiniEvent;
                   event.startTime = profile.Now() - 60;
                   event.endTime = profile.Now() + 3600;
               }
               refresh();
           }},
          {10, expectDot(true)},
          {11,
           [refresh]
           {
               PlayerProfile& profile = *GetProfile();
               const DefEvent* event = profile.seasons.GetCurrent();
               // Claims the missions 0, 1 and 2. The bonus is a separate reward with the index 3,
               // so the dot has to stay until that is claimed as well.
               for (int i = 0; i < 3; ++i)
                   profile.seasons.SetMission(event, i, {.state = SeasonMissionProgress::State::Claimed});
               refresh();
           }},
          {20, expectDot(true)}, // the bonus can be taken
          {21,
           [refresh]
           {
               GetProfile()->seasons.SetRewardClaimed(GetProfile()->seasons.GetCurrent(), 3, true);
               refresh();
           }},
          {30, expectDot(false)}});
}

TEST(MenuLife, BringsNewsOnlyAfterRunsAndOffersToBeginAnewOnce)
{
    GameRun run;
    // Enables the offer to begin anew, which the story's progress, set once the profile is loaded,
    // is meant to bring up.
    run.Write("json/game_properties.json", R"({"prestige": {"enabled": true}})");
    int offers = 0; // other news may come first, after earlier runs
    int visits = 0; // every second one follows a run
    run.Play(FrameOfOpenMenu + 1000,
             [&](int frame)
             {
                 if (frame == FrameOfLoadedProfile)
                     GetProfile()->story.labIndex = GetDefs<DefLab>().GetStoryLabCount();
                 // Each round takes 160 frames: the shop opens at its start and the menu returns
                 // after 80. The 1000 frames hold about six rounds, enough to see whether the
                 // offer comes a second time.
                 if (frame > FrameOfOpenMenu && frame % 160 == 0)
                     Screens().Open(CanvasShop);
                 if (frame > FrameOfOpenMenu && frame % 160 == 80)
                 {
                     // The count goes up before the remainder is taken, so visits 1, 3 and 5 add a
                     // run and visits 2 and 4 add none.
                     GetProfile()->statistics.playedRaces += ++visits % 2;
                     Screens().Open(CanvasMain);
                 }
                 if (ScreenBase* news = Screens().GetPopup(); news && news->IsActive())
                 {
                     // News is allowed before the first visit and on odd visits, which follow a
                     // run.
                     EXPECT_TRUE(visits == 0 || visits % 2 == 1) << news->GetId().GetLayoutName();
                     // Counted in each frame in which the popup is active, so it must be closed at
                     // once to count as one offer.
                     offers += news == Screens().GetScreen(PopupPrestigeUnlock);
                     news->Close();
                 }
             });
    EXPECT_EQ(offers, 1);
}

TEST(MenuLife, TellsOfADamagedGameOnce)
{
    Play({{0,
           []
           {
               // The same trouble is reported twice before any popup can be seen. After the first
               // box is closed, no second one may follow.
               ReportSaveTrouble(SaveTrouble::Kind::GoesOn, "slot.bad1");
               ReportSaveTrouble(SaveTrouble::Kind::GoesOn, "slot.bad1");
           }},
          {20,
           []
           {
               EXPECT_TRUE(Screens().IsOpenOrPending(PopupInfo));
               Screens().Close(PopupInfo);
           }},
          {60, [] { EXPECT_FALSE(Screens().IsOpenOrPending(PopupInfo)); }}});
}

TEST(MenuLife, BringsTheFocusBackToTheButtonThatLedAway)
{
    const auto getFocus = [] { return UserInterfaceManager::GetInstance().GetDpadFocus().GetFocusedComponent(); };
    GameRun run;
    // The key is pressed and released before the script's first frame, so the run has already had
    // input from keys when the focus is requested.
    run.input = Format("{0} key down Left\n{1} key up Left\n", FrameOfOpenMenu - 20, FrameOfOpenMenu - 18).CString();
    MenuScript script;
    int start = 0;
    // Takes the same way through a popup and through a canvas. Each round uses 120 frames, and the
    // next begins 10 frames later, at 130.
    for (const ScreenId screen : {PopupJetpack, CanvasShop})
    {
        script[start] = []
        {
            UserInterfaceManager::GetInstance().GetDpadFocus().Request(*FindVisibleButton(CanvasMain, "button_jetpack"),
                                                                       false);
        };
        script[start + 5] = [screen]
        {
            auto& prepare = UserInterfaceManager::GetInstance().prepareScreen;
            // Makes the new screen wait: the first 10 calls return false, and from the eleventh on
            // the former function decides, or true if there was none. The former function is
            // copied before the assignment, so the wrapper calls that one and not itself. It is
            // mutable because it counts down.
            prepare = [former = prepare, waits = 10](const AsciiString& name) mutable
            { return --waits < 0 && (!former || former(name)); }; // pictures take a moment
            Screens().Open(screen);
        };
        script[start + 60] = [getFocus]
        {
            // While the other screen is open, the focus mustn't stay on the button behind it.
            EXPECT_NE(getFocus(), FindVisibleButton(CanvasMain, "button_jetpack"));
            Screens().GoBack();
        };
        script[start + 120] = [getFocus] { EXPECT_EQ(getFocus(), FindVisibleButton(CanvasMain, "button_jetpack")); };
        start += 130;
    }
    Play(script, std::move(run));
}

TEST(MenuLife, KeysContinueWhereAFingerWas)
{
    const auto getFocus = [] { return UserInterfaceManager::GetInstance().GetDpadFocus().GetFocusedComponent(); };
    GameRun run;
    // Escape closes the popup at 60. The first arrow key comes at 122, after the check that the
    // popup has gone, and is the one that must show the focus, on the button that was tapped.
    run.input = Format("{0} key down Escape\n{1} key up Escape\n{2} key down Down\n{3} key up Down\n",
                       FrameOfOpenMenu + 60, FrameOfOpenMenu + 65, FrameOfOpenMenu + 122, FrameOfOpenMenu + 126)
                    .CString();
    MenuScript script = {{0, [] { Tap(CanvasMain, "button_jetpack"); }},
                         {55, [] { EXPECT_TRUE(Screens().IsOpenOrPending(PopupJetpack)); }},
                         {120, [] { EXPECT_FALSE(Screens().IsOpenOrPending(PopupJetpack)); }},
                         {130, [getFocus] { EXPECT_EQ(getFocus(), FindVisibleButton(CanvasMain, "button_jetpack")); }}};
    // The steps of 3 run from 58 to 118, so they leave the checks at 55, 120 and 130 in place.
    for (int frame = 58; frame < 120; frame += 3) // on the way back, lists would scroll to it
        script[frame] = [getFocus] { EXPECT_FALSE(getFocus()) << "escape shows the focus"; };
    Play(script, std::move(run));
}

TEST(MenuLife, ReturnAloneLeadsThroughUpgradesAndRewards)
{
    GameRun run;
    // The presses at 80 and 110 belong to the upgrade, those at 250, 290 and 330 to the rewards.
    // Each is held for 5 frames.
    for (const int frame : {80, 110, 250, 290, 330})
        run.input +=
            Format("{0} key down Return\n{1} key up Return\n", FrameOfOpenMenu + frame, FrameOfOpenMenu + frame + 5)
                .CString();
    Play({{0,
           []
           {
               GetProfile()->wallet.Add(Currency::Coins, 5000, EarnReason::LevelRewards);
               // An upgrade needs both: the cards are given here, the coins just above.
               GetProfile()->powerups.AddCards(GetDefs<DefPowerup>().FindById("magnet"), 50);
               Screens().Open(CanvasPowerup);
           }},
          {40, [] { Press(CanvasPowerup, "button_magnet"); }},
          {170,
           []
           {
               // The first press must have bought something, and the second must have left the
               // popup open.
               EXPECT_GT(GetProfile()->wallet.GetSpent(Currency::Coins), 0);
               EXPECT_TRUE(Screens().IsOpenOrPending(PopupPowerupUpgrade)) << "the second press chose something else";
               Screens().Close(PopupPowerupUpgrade);
           }},
          {200,
           []
           {
               RewardQueue& queue = *RewardQueue::GetInstance();
               // Both rewards are in one bundle, so a single popup has to lead through them. The
               // three presses must be enough to close it by frame 360.
               RewardBundle& bundle = queue.AddBundle(RewardSource::LevelUp);
               queue.AddReward(bundle, {RewardType::Gold, {}, 400});
               queue.AddReward(bundle, {RewardType::HC, {}, 10});
               Screens().Open(PopupReward);
           }},
          {360, [] { EXPECT_FALSE(Screens().IsOpenOrPending(PopupReward)); }},
          {380,
           [] {
               Screens().Open(CanvasShop, ShopRequest{ShopRequest::Source::MainMenu, ShopCategory::Gold});
           }},
          {450,
           []
           {
               const ComponentVisual* chosen = UserInterfaceManager::GetInstance().GetDpadFocus().GetFocusedComponent();
               ASSERT_TRUE(chosen);
               // The request names a category, so the focus must begin on its first offer. The
               // offer is recognised by the id in its userData.
               EXPECT_EQ(*chosen->userData, GetMetaTables()->GetShopCategory(ShopCategory::Gold).front().id);
           }}},
         std::move(run));
}

// Several doors have opened at once.
TEST(MenuLife, PointsAtOneNewDoorAfterEachRunAndAtNoneAfterAPopup)
{
    const auto isPointing = [] { return ScreenFlow::GetInstance().FindElement(BarEffects, "hand")->IsVisible(); };
    // Leaves for the shop, with or without a new run. The number of runs is the only difference
    // between the visits that may bring the hand and the one that may not.
    const auto leave = [](int newRuns)
    {
        GetProfile()->statistics.playedRaces += newRuns;
        Screens().GoTo(CanvasShop);
    };
    const auto comeBack = [] { Screens().GoTo(CanvasMain); };
    Play({{0,
           [&]
           {
               GetProfile()->AddAchievedCheckpoint(GetDefs<DefSeqTrigger>().FindById("on_his_own"));
               // Together with the checkpoint, the experience opens the doors. One hand must not
               // use them all up, as the last visit needs another.
               GetProfile()->wallet.Add(Currency::XP, 170, EarnReason::LevelRewards);
               leave(1);
           }},
          {60, comeBack},
          {160,
           [&]
           {
               EXPECT_TRUE(isPointing());
               leave(0);
           }},
          {220, comeBack},
          {320,
           [&]
           {
               EXPECT_FALSE(isPointing()) << "once after each run";
               leave(1);
           }},
          {380, comeBack},
          {400, [] { InfoPopup::Ask({.canBeClosed = true}); }},
          {430, [] { Screens().HandleBackKey(); }},
          {530,
           [&]
           {
               EXPECT_FALSE(isPointing()) << "not after a popup";
               leave(1);
           }},
          {590, comeBack},
          {690, [&] { EXPECT_TRUE(isPointing()); }}});
}

// A talk, two rewards and two popups
TEST(MenuLife, AppearsOnceAfterAllThatCoversIt)
{
    GameRun run;
    std::set<ScreenId> covers;
    int appearances = 0;
    bool wasBare = false;
    // The script continues for 540 frames after the return to the menu, which gives the five
    // covers time to come one after another.
    run.Play(FrameOfOpenMenu + 600,
             [&](int frame)
             {
                 GameScreenManager& screens = Screens();
                 if (frame == FrameOfOpenMenu)
                 {
                     screens.GoTo(CanvasShop);
                     GetProfile()->story.labIndex = 1; // opens endless flights and the stickers
                     RewardQueue& queue = *RewardQueue::GetInstance();
                     // Two separate bundles mean two rewards to show. Both use the same popup, so
                     // they make only one entry in covers.
                     for (int i = 0; i < 2; ++i)
                         queue.AddReward(queue.AddBundle(RewardSource::Script), {RewardType::Gold, {}, 100});
                     GameCommandRunner::GetInstance()->Start(*GetDefs<DefAppCommandSeq>().FindById("first_return"),
                                                             nullptr);
                 }
                 if (frame == FrameOfOpenMenu + 60)
                     screens.GoTo(CanvasMain);
                 // Starts counting after the frame of the return, so the time in the shop isn't
                 // looked at.
                 if (frame <= FrameOfOpenMenu + 60)
                     return;
                 ScreenBase* popup = screens.GetTopPopup();
                 if (popup)
                     covers.insert(popup->GetId());
                 // Answers whatever is on top every 40 frames, so each popup can open before it is
                 // sent away.
                 if (popup && frame % 40 == 0)
                     popup->OnBack();
                 const bool isBare = !popup && screens.GetCanvas()->GetId() == CanvasMain;
                 // Counts the changes from covered to bare, not the frames. If the menu showed for
                 // a moment between two popups, that would already be a second appearance.
                 appearances += isBare && !wasBare;
                 wasBare = isBare;
             });
    // The sets must be equal, so a missing cover fails the test, and so does an unexpected one.
    EXPECT_EQ(covers, (std::set{PopupDialogue, PopupReward, PopupEndlessUnlock, PopupStickersUnlock}));
    EXPECT_EQ(appearances, 1);
}

TEST(MenuLife, APressTooManyForItsPopupsStartsNoRun)
{
    GameRun run;
    // The presses at 60 and 100 close the two popups, and the one at 140 is the press too many.
    // The one at 240 comes long after them and has to start a run.
    for (const int frame : {60, 100, 140, 240})
        run.input +=
            Format("{0} key down Return\n{1} key up Return\n", FrameOfOpenMenu + frame, FrameOfOpenMenu + frame + 5)
                .CString();
    const auto hasStarted = []
    {
        // A run that is still starting counts as well, so the check doesn't depend on how long the
        // start takes.
        const GameplayController& gameplay = *GameplayController::GetInstance();
        return gameplay.IsStarting() || gameplay.IsRunning();
    };
    run.Play(FrameOfOpenMenu + 300,
             [&](int frame)
             {
                 if (frame == FrameOfLoadedProfile)
                     GetProfile()->story.labIndex = 1; // opens endless flights and the stickers
                 if (frame == FrameOfOpenMenu + 50)
                     EXPECT_TRUE(Screens().IsOpenOrPending(PopupEndlessUnlock));
                 if (frame == FrameOfOpenMenu + 90)
                     EXPECT_TRUE(Screens().IsOpenOrPending(PopupStickersUnlock));
                 // 90 frames after the extra press, neither a run nor another popup may have come
                 // of it.
                 if (frame == FrameOfOpenMenu + 230)
                     EXPECT_FALSE(hasStarted() || Screens().HasOpen(ScreenKind::Popup));
                 if (frame == FrameOfOpenMenu + 300)
                     EXPECT_TRUE(hasStarted());
             });
}

TEST(MenuLife, KeepsTheFrameAroundTheChosenCardWhileItsListScrolls)
{
    GameRun run;
    MenuScript script{{0, [] { Screens().Open(CanvasXpRoad); }}};
    // Ten presses, 10 frames apart, keep the list scrolling from one check to the next.
    for (int frame = 60; frame < 160; frame += 10)
    {
        run.input +=
            Format("{0} key down Right\n{1} key up Right\n", FrameOfOpenMenu + frame, FrameOfOpenMenu + frame + 5)
                .CString();
        script[frame + 9] = [] // it has slid to the next card, while the list is still moving
        {
            const ComponentVisual* chosen = UserInterfaceManager::GetInstance().GetDpadFocus().GetFocusedComponent();
            const Component* frame = ScreenFlow::GetInstance().FindElement(BarEffects, "focus_frame");
            ASSERT_TRUE(chosen && frame);
            const Vector2 centre = chosen->GetScreenRect().Centre();
            // Both rectangles are read in the same frame, because the card moves with its list.
            // The frame's centre may be less than 1 away from it, so a frame that trails behind
            // the scrolling card fails.
            const Vector2 way = static_cast<const ComponentVisual*>(frame)->GetScreenRect().Centre() - centre;
            EXPECT_LT(way.Length(), 1);
        };
    }
    Play(script, std::move(run));
}
