/*
 * Plays scripted runs and checks what the run's screen shows and how it pauses, holds, refills or
 * ends a run. Most tests give Play a script that ties actions to frame numbers, so each step
 * relies on the state that the steps at lower frames have left. The others give GameRun a callback
 * that looks at the game frame by frame and keeps its own state in captured locals. All of them
 * reach the run through singletons, so a step may touch the world only once a run has been
 * started.
 */
#include "engine/platform/ios/AppEventHub.h"
#include "game/defs/DefBossRush.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/HeroUpgrades.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/world/GameInput.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Wallet.h"
#include "tests/support/MenuScript.h"

#include <set>

using namespace Tavrel;

namespace
{
// Steps that need the world come at least this many frames after a start at frame 0; ShowRun
// asserts that the run is on by then.
constexpr int FramesOfLoading = 60;

GameplayController& Runs() { return *GameplayController::GetInstance(); }
// Dereferences without a check, so callers must be sure that there is a world. Callbacks that look
// at each frame therefore ask IsRunning() first.
GameplayWorld& World() { return *Runs().GetWorld(); }
void StartStory() { Runs().StartRun({}); }
void PressKey(const char* button) { Press(HudGame, button); }

// Takes the first definition of that kind, or null if there is none. Callers put the result into a
// request without checking it.
const DefGameMode* FindMode(DefGameMode::PlayMode kind)
{
    for (const DefGameMode& mode : GetDefs<DefGameMode>())
        if (mode.playMode == kind)
            return &mode;
    return nullptr;
}

// Fails if a screen uses a name that its layout doesn't have.
void ShowRun(const RunRequest& request)
{
    // The request is copied into the first step. The steps then pile everything onto the screen at
    // frame 260, answer the powerup card at 320, pause with the back key at 370, resume at 390 and
    // die at 400, which leaves 660 frames for the results to open.
    Play({{0, [=] { Runs().StartRun(request); }},
          {FramesOfLoading, [] { ASSERT_TRUE(Runs().IsRunning()); }},
          {FramesOfLoading + 200,
           []
           {
               HudControl& hud = *HudControl::GetInstance();
               hud.ShowMessage("Free the ducks", true, 10);
               hud.AddMessageProgress(3);
               hud.Blink();
               hud.StartRoulette();
               // The choices are drawn before the panel is asked for, so that it has cards to
               // offer. One of them is pressed 40 frames later.
               World().GetPowerups().DrawChoices();
               hud.AskForPowerup();
               hud.ShowEnd();
           }},
          {FramesOfLoading + 300, [] { PressKey("button_swipie_powerup"); }},
          {FramesOfLoading + 310, [] { GameScreenManager::GetInstance().HandleBackKey(); }},
          {FramesOfLoading + 320, [] { EXPECT_TRUE(World().IsPaused()); }},
          {FramesOfLoading + 330, [] { PressKey("button_resume"); }},
          {FramesOfLoading + 340, [] { Runs().End(DefAppCommand::EndReason::Die); }},
          {FramesOfLoading + 1000,
           [] { EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(CanvasResults)); }}});
}
}

TEST(Hud, ShowsAStory) { ShowRun({}); }
TEST(Hud, ShowsAnEndlessRun) { ShowRun({.kind = RunKind::Endless}); }
TEST(Hud, ShowsABossRush) { ShowRun({.kind = RunKind::BossRush}); }

TEST(Hud, ShowsArcadeGamesAndChallenges)
{
    // Two runs share one script. The second starts 600 frames after the end of the first, so it
    // also begins from whatever the first has left open. Only the end of the second is checked,
    // again 600 frames later.
    Play({{0, [] { Runs().StartRun({.gameMode = FindMode(DefGameMode::PlayMode::Arcade)}); }},
          {300, [] { Runs().End(DefAppCommand::EndReason::Win); }},
          {900, [] { Runs().StartRun({.gameMode = FindMode(DefGameMode::PlayMode::Challenge)}); }},
          {1200, [] { Runs().End(DefAppCommand::EndReason::Die); }},
          {1800, [] { EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(CanvasResults)); }}});
}

TEST(Hud, AppearsWhenTheLoadingScreenHasHiddenTheMenu)
{
    // A static can be used by the handler without a capture. It keeps its value if the test is
    // repeated in the same process, hence the reset below.
    static int starts;
    starts = 0;
    const auto expectHidden = []
    {
        // Counting matters as much as the check after it: a handler that is never called would
        // find no fault, and the test would pass without having looked.
        ++starts;
        EXPECT_FALSE(ScreenFlow::GetInstance().GetLayout(BarMain)->IsEnabled());
    };
    Play({{0,
           [=]
           {
               // Added before the first start, so that it hears that one too. It is added only
               // once and stays for the second run, which gives the two starts expected at the
               // end.
               Runs().onStarted.Add(expectHidden);
               StartStory();
           }},
          {200, [] { Runs().End(DefAppCommand::EndReason::Die); }},
          {500, StartStory}, // all is loaded now
          {560, [] { EXPECT_EQ(starts, 2); }}});
}

TEST(Hud, ShowsNothingOfTheRunsBefore)
{
    // Frames from one start to the next. Each run is looked at and quit 260 frames after its
    // start, which leaves 140 frames until the next one. Run 7, for example, starts at 2800 and is
    // quit at 3060.
    constexpr int Length = 400;
    const auto listShown = []
    {
        // A multiset, because parts may share a parent's name and their own. A part that is shown
        // twice instead of once then makes a difference as well.
        std::multiset<std::string> names;
        const Component* layout = ScreenFlow::GetInstance().GetLayout(HudGame);
        // Walks the whole tree below the layout; passing the layout as the root keeps the walk
        // from leaving it. Without a layout the result is empty.
        for (const Component* part = layout; part; part = part->GetNextInTree(layout))
            if (part->IsShown())
                names.insert(part->GetUIParent()->GetName().CString() + ("/" + std::string(part->GetName().View())));
        return names;
    };
    MenuScript script;
    std::map<int, std::multiset<std::string>> shown; // by kind
    for (int run = 0; run < 10; ++run)               // all kinds, twice
    {
        // The run's number is copied, since the loop variable has moved on by the time the step is
        // played.
        script[run * Length] = [=]
        {
            const RunRequest kinds[] = {{},
                                        {.kind = RunKind::Endless},
                                        {.kind = RunKind::BossRush},
                                        {.gameMode = FindMode(DefGameMode::PlayMode::Arcade)},
                                        {.gameMode = FindMode(DefGameMode::PlayMode::Challenge)}};
            Runs().StartRun(kinds[run % 5]);
        };
        script[run * Length + FramesOfLoading + 200] = [=, &shown]
        {
            // Inserts only if the kind has no entry yet. Runs 0 to 4 thus store what they show,
            // and runs 5 to 9 are compared with them: run 7 has kind 2 and must show the same as
            // run 2, although other kinds were played in between.
            if (const auto& [former, isFirst] = shown.emplace(run % 5, listShown()); !isFirst)
                EXPECT_EQ(listShown(), former->second) << "kind " << run % 5;
            Runs().End(DefAppCommand::EndReason::Quit);
        };
    }
    Play(script);
}

TEST(Hud, PausesWhenThePlayerLooksAway)
{
    // Two events in successive frames tell of the same look away, and the second must not undo the
    // pause of the first. The resume button is then pressed twice: under the open settings it must
    // do nothing, and after they have closed it must let the run go on.
    Play({{0, StartStory},
          {FramesOfLoading, [] { GetAppEventHub().resignedActive(); }},
          {FramesOfLoading + 1, [] { GetAppEventHub().enteredBackground(); }},
          {FramesOfLoading + 10,
           []
           {
               EXPECT_TRUE(World().IsPaused()) << "however often it is told";
               GameScreenManager::GetInstance().Open(PopupSettings);
           }},
          {FramesOfLoading + 40, [] { PressKey("button_resume"); }},
          {FramesOfLoading + 50,
           []
           {
               EXPECT_TRUE(World().IsPaused()) << "the settings lie over it";
               GameScreenManager::GetInstance().Close(PopupSettings);
           }},
          {FramesOfLoading + 100, [] { PressKey("button_resume"); }},
          {FramesOfLoading + 110, [] { EXPECT_FALSE(World().IsPaused()); }}});
}

TEST(Hud, ShowsThePauseAgainAfterALookAtTheControls)
{
    const auto goBack = [] { GameScreenManager::GetInstance().HandleBackKey(); };
    // Posts the trigger to the layout itself instead of pressing a button, so it doesn't depend on
    // which component sends it.
    const auto fire = [](ScreenId screen, const char* trigger)
    {
        ScreenFlow& flow = ScreenFlow::GetInstance();
        flow.PostEvent({.layout = flow.GetLayout(screen), .name = trigger});
    };
    // The way down is pause, settings, controls, and each back key must undo one step of it. The
    // first one, at frame 60, opens the pause; the one at 150 leaves the controls for the
    // settings, and the one at 180 leaves the settings for the pause.
    Play({{0, StartStory},
          {FramesOfLoading, goBack},
          {FramesOfLoading + 30, [=] { fire(HudGame, "settings_pressed"); }},
          {FramesOfLoading + 60, [=] { fire(PopupSettings, "controls_pressed"); }},
          {FramesOfLoading + 90, goBack},
          {FramesOfLoading + 120,
           [=]
           {
               EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(PopupSettings));
               goBack();
           }},
          {FramesOfLoading + 150,
           []
           {
               EXPECT_TRUE(World().IsPaused());
               PressKey("button_resume");
           }},
          {FramesOfLoading + 160, [] { EXPECT_FALSE(World().IsPaused()); }}});
}

TEST(Hud, ShowsNothingOfTheCountdownBefore)
{
    // The ring's colour is compared only while more than half a second is missing until this
    // point, and the first offer is accepted only half a second after it. The first countdown has
    // thus surely changed its colour before the second one starts.
    constexpr float Half = RunRevival::Time / 2; // when the ring changes its colour
    int falls = 0;
    bool wasDown = false;
    std::optional<Colour> full;
    const auto look = [&](int frame)
    {
        if (frame == FrameOfOpenMenu)
            StartStory();
        if (frame < FrameOfOpenMenu + 300 || !Runs().IsRunning())
            return;
        RunRevival& revival = Runs().GetRevival();
        // Lets the hero fall whenever he flies without an offer, so the second fall follows by
        // itself once the first refill has put him back into the air.
        if (!revival.IsOffered() && World().GetHeroController()->GetState() == JetpackHero::State::Flying)
            World().GetHero()->SetHealth(0);
        // Counts an offer only in the frame in which it appears. This needs the value of the frame
        // before, so wasDown must be updated after it.
        falls += revival.IsOffered() && !wasDown;
        wasDown = revival.IsOffered();
        // Only the first offer is accepted. The second runs out and ends the run, which is why
        // exactly two falls are expected.
        if (falls == 1 && revival.GetTimeLeft() < Half - 0.5f)
            revival.Accept(World());

        const Component* ring = ScreenFlow::GetInstance().FindElement(HudGame, "revive_ring")->GetFirstChild();
        const Colour colour = static_cast<const ComponentVisual*>(ring)->colour;
        // The first look stores the colour and compares it with itself. Each later look, also
        // during the second fall, is compared with that stored colour, so a ring that starts in
        // the colour of the last countdown's second half fails.
        if (wasDown && ring->IsShown() && revival.GetTimeLeft() > Half + 0.5f)
            EXPECT_EQ(colour, *(full = full.value_or(colour))) << "fall " << falls;
    };
    GameRun().Play(FrameOfOpenMenu + 1200, look);
    EXPECT_EQ(falls, 2);
}

TEST(Hud, RefillsForGemsOnceAndOnlyWhoHasThem)
{
    constexpr int Gems = 1000;
    // The callback acts on the step it is in and moves on when the game has followed. A step that
    // never happens leaves the test short of Over.
    enum
    {
        Start,
        FirstDeath,
        Refilled,
        SecondDeath,
        Over
    } step = Start;
    int since = 0; // frame of the last step
    const auto goTo = [&](auto next, int frame)
    {
        step = next;
        since = frame;
    };
    const auto look = [&](int frame)
    {
        if (frame == FrameOfOpenMenu)
            StartStory();
        if (frame < FrameOfOpenMenu + FramesOfLoading)
            return;
        PlayerProfile& profile = *GetProfile();
        // Null outside a run, so that the branches which need a hero are passed over instead of
        // reaching for a world that may be gone.
        const JetpackHero* hero = Runs().IsRunning() ? World().GetHeroController() : nullptr;
        if (step == Start && frame > FrameOfOpenMenu + 300)
        {
            // Adds the difference, so that the balance is exactly Gems whatever the profile had:
            // with 300 gems it adds 700.
            profile.wallet.Add(Currency::HC, Gems - profile.wallet.Get(Currency::HC), EarnReason());
            World().GetHero()->SetHealth(0);
            goTo(FirstDeath, frame);
        }
        else if (step == FirstDeath && hero && hero->IsDead())
        {
            EXPECT_FALSE(World().isHeroHidden) << "he lies there while the player decides";
            // Both presses come before the game can react to the first. If each of them paid, the
            // balance checked after the refill would be too low by one price.
            PressKey("button_revive_gems");
            PressKey("button_revive_gems");
        }
        else if (step == FirstDeath && profile.wallet.Get(Currency::HC) < Gems)
            goTo(Refilled, frame);
        else if (step == Refilled && hero && hero->GetState() == JetpackHero::State::Flying && frame > since + 120)
        {
            EXPECT_EQ(profile.wallet.Get(Currency::HC), Gems - GetMetaTables()->GetReviveCost(0))
                << "two presses in a frame pay once";
            profile.wallet.Spend(Currency::HC, Gems, SpendReason::Revive);
            World().GetHero()->SetHealth(0);
            goTo(SecondDeath, frame);
        }
        else if (step == SecondDeath && hero && hero->IsDead())
            PressKey("button_revive_gems"); // pressing it again has no effect
        else if (step == SecondDeath && !Runs().IsRunning())
            goTo(Over, frame);
    };
    // The callback refers to locals of this test, which is fine as they live until Play returns.
    GameRun().Play(FrameOfOpenMenu + 3000, look);
    EXPECT_EQ(step, Over) << "without gems the countdown ends the run";
}

TEST(Hud, TakesGemsOnlyFromAHandThatHasChosenToPay)
{
    constexpr int Gems = 100;
    constexpr int Down = FramesOfLoading + 200;
    // The taps of a hand that doesn't choose go on for 480 frames after the fall, and the gems are
    // counted 20 frames later.
    constexpr int End = Down + 480;
    const struct
    {
        // The slowest hand taps every 100 frames, so even a long pause between taps must not count
        // as a choice. Only the last case goes on to pick the button on purpose.
        int pause; // frames between two taps of the hand that still flies
        bool chooses;
    } cases[] = {{20, false}, {42, false}, {100, false}, {20, true}};
    for (const auto& [pause, chooses] : cases)
    {
        MenuScript script = {{0, StartStory},
                             {Down, []
                              {
                                  PlayerProfile& profile = *GetProfile();
                                  profile.isOnboardingFinished = true;
                                  profile.wallet.Add(Currency::HC, Gems - profile.wallet.Get(Currency::HC), {});
                                  World().GetHero()->SetHealth(0);
                              }}};
        // Holds the key for six frames. The pauses between taps must be longer than that, or a
        // release would come after the next press.
        const auto press = [&](int frame, App::Key key)
        {
            script[frame] = [key] { TavrelAppDelegate::sharedInstance()->KeyChanged(key, true, false); };
            script[frame + 6] = [key] { TavrelAppDelegate::sharedInstance()->KeyChanged(key, false, false); };
        };
        // A hand that chooses stops tapping early, at most 100 frames after the fall. It then
        // rests before it moves to the left at Down + 170 and presses at Down + 220.
        const int lastTap = chooses ? Down + 100 : End;
        for (int frame = Down + 1; frame < lastTap; frame += pause)
            press(frame, App::Key::Space);
        // Assigning a step replaces one at the same frame, so this must not fall on a tap. Taps
        // come at Down + 1 + n * pause and their releases six frames later: around 300 that is 287
        // and 301 for a pause of 20, 295 and 301 for 42, and 301 and 307 for 100.
        if (!chooses)
            script[Down + 300] = [] { EXPECT_TRUE(Runs().IsRunning()) << "nor has he given up"; };
        else
        {
            press(lastTap + 70, App::Key::Left);
            press(lastTap + 120, App::Key::Space);
        }
        // Fewer gems than at the start mean that a refill was paid. That must be so exactly in the
        // case that chose it.
        script[End + 20] = [chooses = chooses, pause = pause]
        { EXPECT_EQ(GetProfile()->wallet.Get(Currency::HC) < Gems, chooses) << "taps every " << pause << " frames"; };
        Play(script);
    }
}

TEST(Hud, OffersARefillUntilThePlayerIsBack)
{
    // The countdown's time is in seconds, and the game is played at 60 frames each.
    constexpr int FramesToDecide = int(RunRevival::Time * 60);
    int offered = 0; // frame in which the offer appeared
    const auto look = [&](int frame)
    {
        if (frame == FrameOfOpenMenu)
            StartStory();
        if (frame == FrameOfOpenMenu + 300)
            World().GetHero()->SetHealth(0);
        // Zero stands for an offer not seen yet, so the app is left only once, in the very frame
        // in which the first offer shows up.
        if (!offered && Runs().IsRunning() && Runs().GetRevival().IsOffered())
        {
            offered = frame;
            TavrelAppDelegate::sharedInstance()->ResignedActive();
        }
        // Twice the time to decide has passed, so a countdown that went on without the player
        // would have ended the run by now. After the return it gets one more full time and ten
        // frames of grace.
        if (offered && frame == offered + 2 * FramesToDecide)
        {
            EXPECT_TRUE(Runs().IsRunning()) << "the player isn't there to answer";
            TavrelAppDelegate::sharedInstance()->BecameActive();
        }
        if (offered && frame == offered + 3 * FramesToDecide + 10)
            EXPECT_FALSE(Runs().IsRunning());
    };
    GameRun().Play(FrameOfOpenMenu + 1900, look);
    EXPECT_GT(offered, 0);
}

TEST(Hud, TakesNoAnswerFromTheHandThatStillFlies)
{
    const auto tapCard = []
    {
        const ComponentButton* card = FindVisibleButton(HudGame, "button_swipie_powerup");
        // A press and its release in one step make a whole tap. The card is looked up only once
        // before both, and is null when the panel has gone, in which case the tap is left out.
        for (const App::TouchPhase phase : {App::TouchPhase::Began, App::TouchPhase::Ended})
            if (card)
                Touch(phase, *card);
    };
    constexpr int Asked = FramesOfLoading + 200;
    MenuScript script = {{0, StartStory},
                         {Asked, []
                          {
                              World().GetPowerups().DrawChoices();
                              HudControl::GetInstance()->AskForPowerup();
                          }}};
    // Taps every 15 frames never leave a pause to wait for. Four of them must have no effect, as
    // the panel is still there at 57, yet the fifth, at 70, must be taken: the hand can't be
    // ignored for ever.
    for (const int frame : {10, 25, 40, 55, 70}) // without a pause
        script[Asked + frame] = tapCard;
    script[Asked + 57] = [] { EXPECT_TRUE(HudControl::GetInstance()->HasPanel()); };
    script[Asked + 77] = [] { EXPECT_FALSE(HudControl::GetInstance()->HasPanel()) << "players are impatient"; };
    Play(script);
}

TEST(Hud, HoldsTheRunWhileThePlayerChoosesAnUpgrade)
{
    constexpr int Asked = FramesOfLoading + 200;
    Play({{0, StartStory},
          {Asked,
           []
           {
               HudControl& hud = *HudControl::GetInstance();
               // Asked before any choices are drawn, this must leave no panel, otherwise the run
               // would be held with nothing to press. The second call below has choices and opens
               // it.
               hud.AskForUpgrade();
               EXPECT_FALSE(hud.HasPanel()) << "there is nothing to choose from";
               World().GetHeroController()->GetUpgrades().DrawChoices();
               hud.AskForUpgrade();
           }},
          {Asked + 140,
           []
           {
               EXPECT_TRUE(World().IsFrozen());
               FindVisibleButton(HudGame, "button_swipie_upgrade")->Click();
           }},
          {Asked + 150, [] { EXPECT_FALSE(World().IsFrozen()); }}});
}

TEST(Hud, FliesOnWithAFingerThatStaysDown)
{
    constexpr int Asked = FramesOfLoading + 200;
    const auto isFlying = [] { return GameInput::GetInstance()->IsDown(GameInputButton::Jump); };
    // The finger goes down 20 frames before the panel appears and is lifted only at the end, so a
    // single touch spans the flight, the choice and the flight after it.
    Play({{0, StartStory},
          {Asked - 20, [] { Touch(App::TouchPhase::Began, HudGame, "touch_bg"); }},
          {Asked,
           [&]
           {
               EXPECT_TRUE(isFlying());
               World().GetPowerups().DrawChoices();
               HudControl::GetInstance()->AskForPowerup();
           }},
          {Asked + 100, [] { Touch(App::TouchPhase::Moved, HudGame, "touch_bg", 2); }},
          {Asked + 130,
           [&]
           {
               UserInterfaceManager& ui = UserInterfaceManager::GetInstance();
               // Looks up what lies under the resting finger by now. The move 30 frames earlier
               // makes sure that the card has had a chance to take the touch for its own.
               const auto* below = GameCore::Cast<ComponentVisual>(ui.FindButtonAt(ui.GetPointerPosition()));
               ASSERT_TRUE(below);
               EXPECT_EQ(below->scale->x, 1) << "the finger hasn't pressed the card that appeared under it";
               // The jump is let go while the panel is open, although the finger is still down.
               EXPECT_FALSE(isFlying());
               FindVisibleButton(HudGame, "button_swipie_powerup")->Click();
           }},
          {Asked + 140,
           [&]
           {
               EXPECT_FALSE(HudControl::GetInstance()->HasPanel());
               // No new touch has begun since, so the jump must have been taken up again from the
               // finger that was down all the time.
               EXPECT_TRUE(isFlying());
               EXPECT_TRUE(World().GetHero()->IsImmune()) << "for a second";
               Touch(App::TouchPhase::Ended, HudGame, "touch_bg");
           }},
          {Asked + 143, [&] { EXPECT_FALSE(isFlying()); }}});
}
