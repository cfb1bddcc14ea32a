/*
 * Plays whole runs, from a lobby or a direct start to the saved profile. Steps at fixed frames
 * open a screen, start a run, set its score, end it and then load the save to compare it with
 * RunResults or with amounts noted before. What one step learns, such as the mode or the coins,
 * reaches the next ones through local variables captured by reference. Other tests spend coins,
 * gems and blueprints in popups and check the save in the same way.
 */
#include "engine/core/Format.h"
#include "engine/ui/components/ComponentText.h"
#include "game/defs/DefChallengeSet.h"
#include "game/defs/DefEvent.h"
#include "game/defs/DefFactory.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefMission.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/waves/BossRush.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunResults.h"
#include "game/gameplay/world/RunScore.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/parts/ArcadeRecords.h"
#include "game/profile/parts/BossRushProgress.h"
#include "game/profile/parts/ChallengeProgress.h"
#include "game/profile/parts/EndlessRecords.h"
#include "game/profile/parts/Energy.h"
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "game/profile/parts/WowMoments.h"
#include "game/screens/base/InfoPopup.h"
#include "tests/support/CompiledRecords.h"
#include "tests/support/MenuScript.h"
#include "tests/support/PlayerProgress.h"

using namespace Tavrel;

// From the buttons to what is saved: each mode once, and each way to spend what it brings.
namespace
{
// A step at 3 * Seconds runs 180 frames after the menu opens.
constexpr int Seconds = 60; // in frames
constexpr int FullEnergy = 20;

GameplayController& Runs() { return *GameplayController::GetInstance(); }

// Saving has to be allowed here, or LoadSave would not find what the test did. The energy is set
// to a known amount, so that the price of a game can be subtracted from it.
void OpenLobby(ScreenId lobby)
{
    PlayerProfile& profile = *GetProfile();
    OpenEverything(profile);
    profile.SetSaveAllowed(true);
    profile.energy.Set(FullEnergy);
    Screens().Open(lobby);
}

// Touches the button as a finger would, with a beginning and an end. If it isn't visible, the
// assertion leaves this function only, and the calling step goes on.
void Click(ScreenId screen, const char* button)
{
    ComponentButton* found = FindVisibleButton(screen, button);
    ASSERT_TRUE(found) << button;
    Touch(App::TouchPhase::Began, *found);
    Touch(App::TouchPhase::Ended, *found);
}

// Reads the current slot into a separate profile. Checks on it see what has been written, not what
// the running game merely has in memory.
std::unique_ptr<PlayerProfile> LoadSave()
{
    auto saved = std::make_unique<PlayerProfile>();
    saved->Load(GetProfile()->GetSlot(), false);
    return saved;
}
}

TEST(LobbyToSave, AnArcadeGameKeepsItsRecordAndTakesEnergyEachTime)
{
    const DefGameMode* mode = nullptr;
    int price = 0;
    // The lobby decides which game starts, so mode and price are taken from the running world and
    // kept for the later checks.
    const auto win = [&]
    {
        ASSERT_TRUE(Runs().IsRunning());
        mode = Runs().GetWorld()->GetGameMode();
        price = GetMetaTables()->FindArcadeGameMode(mode)->energyCost;
        EXPECT_GT(price, 0);
        // Gives the full action score, so that the win brings more than 0 points; otherwise
        // comparing the record with the result would prove little.
        Runs().GetWorld()->GetScore().actionScore = mode->score.actionMaxScore;
        Runs().End(DefAppCommand::EndReason::Win);
    };
    const auto checkSave = [&]
    {
        const auto saved = LoadSave();
        EXPECT_GT(RunResults::GetInstance().score, 0);
        EXPECT_EQ(saved->arcade.GetScore(mode), RunResults::GetInstance().score);
        EXPECT_EQ(saved->arcade.GetPlays(mode), 1);
        EXPECT_EQ(saved->energy.Get(), FullEnergy - price);
    };
    const auto checkSecondGame = [&]
    {
        EXPECT_TRUE(Runs().IsRunning());
        // The second game is still running, so this looks at the live profile: the price is taken
        // at the start of each game, not at its end.
        EXPECT_EQ(GetProfile()->energy.Get(), FullEnergy - 2 * price);
    };
    MenuScript script{{0, [] { OpenLobby(CanvasArcade); }},
                      {1 * Seconds, [] { Click(CanvasArcade, "button_claim"); }}, // a new game hides under a cap
                      {3 * Seconds, [] { Click(CanvasArcade, "button_play"); }},
                      {6 * Seconds, win},
                      {7 * Seconds, checkSave},
                      {8 * Seconds, [] { Press(CanvasResults, "button_skip"); }},
                      {20 * Seconds, [] { Click(CanvasResults, "again"); }},
                      {23 * Seconds, checkSecondGame}};
    // Adds steps that take the rewards between skipping the results and pressing `again`. They
    // begin one frame later, because a script holds one step per frame and skipping has its own.
    TakeRewards(script, 8 * Seconds + 1, 20 * Seconds);
    Play(script);
}

TEST(LobbyToSave, ReturnFliesTheSameArcadeGameAgain)
{
    const DefGameMode* mode = nullptr;
    GameRun run;
    // Return goes down 4 seconds after the run was quit. A run that is going on 3 seconds later
    // can then only come from the key.
    run.input = Format("{0} key down Return\n{1} key up Return\n", FrameOfOpenMenu + 10 * Seconds,
                       FrameOfOpenMenu + 10 * Seconds + 5)
                    .CString();
    Play({{0, [] { OpenLobby(CanvasArcade); }},
          {1 * Seconds, [] { SendEvent(CanvasArcade, "new_mode_pressed", "1"); }},
          {3 * Seconds, [] { SendEvent(CanvasArcade, "mode_pressed", "1"); }},
          {6 * Seconds,
           [&]
           {
               ASSERT_TRUE(Runs().IsRunning());
               mode = Runs().GetWorld()->GetGameMode();
               Runs().End(DefAppCommand::EndReason::Quit);
           }},
          {13 * Seconds,
           [&]
           {
               ASSERT_TRUE(Runs().IsRunning());
               // Modes are definitions that outlive a run, so the same pointer means the same
               // game.
               EXPECT_EQ(Runs().GetWorld()->GetGameMode(), mode);
           }}},
         std::move(run));
}

TEST(LobbyToSave, AWonChallengeIsBeatenAndTheLastOneBringsTheSetsReward)
{
    // Used after both visits to the challenges. The queue isn't emptied in between, so a count of
    // 1 the second time shows that the reward wasn't given again.
    const auto expectOneReward = []
    {
        EXPECT_EQ(RewardQueue::GetInstance()->CountBundles(RewardSource::Event), 1);
        Screens().GoTo(CanvasMain);
    };
    Play({{0,
           []
           {
               // Completes all challenges but number 0, which leaves just the one the run is going
               // to win.
               for (int i = 1; i < int(DefChallengeSet::ChallengesPerSet); ++i)
                   GetProfile()->challenges.Complete(i);
               OpenLobby(CanvasChallenges);
           }},
          {1 * Seconds, [] { Click(CanvasChallenges, "button_play"); }},
          {4 * Seconds,
           []
           {
               ASSERT_TRUE(Runs().IsRunning());
               Runs().End(DefAppCommand::EndReason::Win);
           }},
          {5 * Seconds,
           []
           {
               const auto saved = LoadSave();
               EXPECT_TRUE(saved->challenges.IsCompleted(0));
               // The win adds the missing one, so the saved count equals the size of the set.
               EXPECT_EQ(saved->challenges.CountCompleted(), int(DefChallengeSet::ChallengesPerSet));
               Screens().GoTo(CanvasChallenges);
           }},
          {7 * Seconds, expectOneReward},
          {8 * Seconds, [] { Screens().GoTo(CanvasChallenges); }},
          {9 * Seconds, expectOneReward}});
}

TEST(LobbyToSave, AnEndlessRunKeepsItsRecordAndStickies)
{
    int stickies = 0;
    Play({{0, [] { OpenLobby(CanvasEndless); }},
          {1 * Seconds, [] { Click(CanvasEndless, "button_play"); }},
          {4 * Seconds,
           [&]
           {
               ASSERT_TRUE(Runs().IsRunning());
               // Noted before the run, because the profile may already have some and only the 3
               // found in the run must be added.
               stickies = GetProfile()->materials.GetStickies();
               Runs().GetWorld()->GetScore().AddPoints(RunScore::Points::Kills, 500);
               Runs().GetWorld()->GetScore().AddPickup(RunScore::Pickup::Sticker, 3);
               Runs().End(DefAppCommand::EndReason::Die);
           }},
          {5 * Seconds, [&]
           {
               // The flight itself may add points to the 500, so the saved record is compared with
               // the result and not with a fixed number.
               EXPECT_GE(RunResults::GetInstance().kudos, 500);
               EXPECT_EQ(LoadSave()->endless.GetHighscore(), RunResults::GetInstance().kudos);
               EXPECT_EQ(LoadSave()->materials.GetStickies(), stickies + 3);
           }}});
}

TEST(LobbyToSave, ABossRushPaysAndKeepsItsRecord)
{
    // The hero dies after this many bosses, which makes the saved score known in advance.
    constexpr int Bosses = 2;
    const auto countMaterials = [](const PlayerProfile& profile)
    {
        int count = 0;
        for (int material = 0; material < 6; ++material)
            count += profile.materials.Get(material);
        return count;
    };
    int coins = 0;
    const auto start = [&]
    {
        coins = GetProfile()->wallet.Get(Currency::Coins);
        // Starting from none, any material in the save must come from this run.
        EXPECT_EQ(countMaterials(*GetProfile()), 0);
        Tap(CanvasBossRush, "button_play");
    };
    // Called every ten frames. It kills all but the hero, so that the next boss comes soon, and
    // ends the run once enough are defeated. Before the run starts there is no world, and the loop
    // gets an empty list.
    const auto fight = []
    {
        GameplayWorld* world = Runs().GetWorld();
        if (world && world->GetWaves().GetBossRush().GetDefeated() == Bosses)
            return Runs().End(DefAppCommand::EndReason::Die);
        for (GameEntity* entity : world ? world->GetEntitiesWithTag(nullptr) : std::vector<GameEntity*>())
            if (entity != world->GetHero())
                entity->Kill();
    };
    const auto check = [&]
    {
        const auto saved = LoadSave();
        EXPECT_EQ(saved->bossRush.bestScore, Bosses);
        EXPECT_GT(RunResults::GetInstance().coins, 0);
        EXPECT_EQ(saved->wallet.Get(Currency::Coins), coins + RunResults::GetInstance().coins);
        EXPECT_GT(countMaterials(*saved), 0);
    };
    MenuScript script{{0, [] { OpenLobby(CanvasBossRush); }}, {1 * Seconds, start}, {30 * Seconds, check}};
    // Fills the frames 240, 250 and so on up to 1790. Stopping short of 30 seconds keeps the check
    // at frame 1800 from being overwritten.
    for (int frame = 4 * Seconds; frame < 30 * Seconds; frame += 10)
        script[frame] = fight;
    Play(script);
}

// Tokens found in a run lead to a reward, which can be taken once. A gold medal counts for the event's mission.
TEST(LobbyToSave, AnEventKeepsTokensMedalsAndTakenRewards)
{
    constexpr int Tokens = 15; // all of a day
    constexpr int Coins = 300;
    const DefEvent* party = nullptr;
    const auto start = [&]
    {
        // The records refer to one another by GUID, so the game must exist before the mission that
        // names it, and the mission before the event.
        const int64_t now = GetProfile()->Now();
        // With an action maximum of 1 that makes up 100 percent of the score, a single action
        // point gives the full 3, which is the value of the third medal.
        AddRecords("game_modes", R"({"game_modes": [{"id": "pinata", "medals": {"score": [{"value": 1}, {"value": 2},
            {"value": 3}]}, "score": {"max_score": 3, "action_enabled": true, "action_max_score": 1, "action_perc": 100}
            }]})");
        const DefGameMode* game = GetDefs<DefGameMode>().FindById("pinata");
        AddRecords("season_missions", Format(R"({"season_missions": [{"id": "gold", "game_mode": "{0}",
            "type": "play_runs_arcade_with_medal"}]})",
                                             game->GetGuid().ToString()));
        const AsciiString mission = GetDefs<DefSeasonMission>().FindById("gold")->GetGuid().ToString();
        // The event began an hour ago and ends in a day, so it is the current one whenever the
        // test is run.
        AddRecords("events", Format(R"({"events": [{"id": "party", "start_time": {"h": 0, "l": {0}},
            "end_time": {"h": 0, "l": {1}}, "num_days_currency": 1, "missions": [{"value": {"mission": "{2}"}}],
            "rewards": [{"value": {"coins": {3}}}]}]})",
                                    now - 3600, now + 86400, mission, Coins));
        party = GetDefs<DefEvent>().FindById("party");
        OpenEverything(*GetProfile());
        GetProfile()->SetSaveAllowed(true);
        ASSERT_EQ(GetProfile()->seasons.GetCurrent(), party);
        Runs().StartRun({.gameMode = game});
    };
    const auto win = []
    {
        ASSERT_TRUE(Runs().IsRunning());
        RunScore& score = Runs().GetWorld()->GetScore();
        // Besides the tokens, one action point is set, which is enough for the gold medal the
        // mission asks for.
        score.AddPickup(RunScore::Pickup::EventCurrency, Tokens);
        score.actionScore = 1;
        Runs().End(DefAppCommand::EndReason::Win);
    };
    const auto checkRun = [&]
    {
        const auto saved = LoadSave();
        EXPECT_EQ(saved->seasons.GetCurrency(party), Tokens);
        EXPECT_EQ(saved->seasons.GetMission(party, 0).state, SeasonMissionProgress::State::Completed);
        RewardQueue::GetInstance()->Clear(); // of new levels
        Screens().Open(CanvasEvents);
    };
    int coins = 0;
    const auto takeReward = [&]
    {
        coins = GetProfile()->wallet.Get(Currency::Coins);
        Click(CanvasEvents, "button_event_reward");
    };
    int coinsWithReward = 0;
    const auto pressItAgain = [&]
    {
        // Read five frames after the first claim, when the coins have been paid already. Taking
        // the shown rewards afterwards must not change the amount.
        coinsWithReward = GetProfile()->wallet.Get(Currency::Coins);
        // Sends the button's event directly, which works without a visible button, so the screen
        // itself has to refuse the second claim.
        SendEvent(CanvasEvents, "event_reward_pressed", "0");
    };
    const auto takeItAgain = [&]
    {
        EXPECT_GE(GetProfile()->wallet.Get(Currency::Coins), coins + Coins) << "with those of the next rewards";
        EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), coinsWithReward);
        // Noted anew before the last press, so that the final check sees that press alone.
        coins = GetProfile()->wallet.Get(Currency::Coins);
        Click(CanvasEvents, "button_event_reward");
    };
    const auto checkReward = [&]
    {
        EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), coins);
        EXPECT_TRUE(LoadSave()->seasons.IsRewardClaimed(party, 0));
    };
    MenuScript script{{0, start},
                      {3 * Seconds, win},
                      {4 * Seconds, checkRun},
                      {6 * Seconds, takeReward},
                      {6 * Seconds + 5, pressItAgain},
                      {12 * Seconds, takeItAgain},
                      {18 * Seconds, checkReward}};
    // The rewards are taken in both pauses, each time from the frame after a claim. The step five
    // frames after the first claim has to stay in the script beside them.
    TakeRewards(script, 6 * Seconds + 1, 12 * Seconds);
    TakeRewards(script, 12 * Seconds + 1, 18 * Seconds);
    Play(script);
}

// The best flight counts, both on the way to the boss and for the next jetpack.
TEST(LobbyToSave, AWorseFlightTakesNothingBack)
{
    constexpr int Gems = 500;
    const auto prepare = []
    {
        PlayerProfile& profile = *GetProfile();
        profile.SetSaveAllowed(true);
        profile.isOnboardingFinished = true;
        profile.energy.Set(FullEnergy);
        profile.jetpacks.SetNumUnlocked(2);
        // Sets the balance to exactly Gems, whatever the new profile had, so that a lower amount
        // in the save means that something was bought.
        profile.wallet.Add(Currency::HC, Gems - profile.wallet.Get(Currency::HC), EarnReason::LevelRewards);
        InfoPopup::Ask({.canBeClosed = true});
    };
    // The taps at frames 40, 60 and 80 follow each other too quickly to start a flight. The one at
    // 3 seconds, after a pause, does start it.
    const auto tapPlay = [] { Tap(CanvasMain, "button_play"); };
    // Returns a step with its own copy of `points`, since the parameter is gone by the time the
    // step runs.
    const auto loseWith = [](int points)
    {
        return [points]
        {
            ASSERT_TRUE(Runs().IsRunning());
            Runs().GetWorld()->GetScore().AddPoints(RunScore::Points::Kills, float(points));
            Runs().End(DefAppCommand::EndReason::Die);
        };
    };
    const auto checkFlights = []
    {
        const auto saved = LoadSave();
        EXPECT_GE(saved->story.bestPoints, 700);
        // The flights bring at least 700 and 100 points. Equal values show that the jetpack counts
        // the best flight too and not their sum, which would be 800 or more.
        EXPECT_EQ(saved->jetpacks.GetKudos(), saved->story.bestPoints);
        RewardQueue::GetInstance()->Clear();
        Screens().GoTo(CanvasMain);
        Screens().Open(PopupJetpack);
    };
    const auto checkJetpack = [&]
    {
        const auto saved = LoadSave();
        // The 700 points are enough for the second jetpack, and the worse flight hasn't lowered
        // them.
        EXPECT_EQ(saved->jetpacks.GetNumPurchased(), 2);
        EXPECT_LT(saved->wallet.Get(Currency::HC), Gems);
    };
    Play({{0, prepare},
          {40, tapPlay}, // closes the popup
          {60, tapPlay},
          {80, tapPlay},
          {82, [] { EXPECT_FALSE(Runs().IsStarting()) << "who taps on and on doesn't mean to fly"; }},
          {3 * Seconds, tapPlay},
          {6 * Seconds, loseWith(700)},
          {8 * Seconds, [] { Runs().StartRun({}); }},
          {11 * Seconds, loseWith(100)},
          {12 * Seconds, checkFlights},
          {14 * Seconds, [] { Tap(PopupJetpack, "button_jetpack_2.button_jetpack"); }},
          {15 * Seconds, [] { Click(PopupJetpackPurchase, "buy"); }},
          {17 * Seconds, checkJetpack}});
}

TEST(LobbyToSave, AFlightGoesOnAfterARefillUntilThePlayerLeaves)
{
    int coins = 0;
    int gems = 0;
    const auto start = [&]
    {
        OpenLobby(CanvasMain);
        GetProfile()->wallet.Add(Currency::HC, 500, EarnReason::LevelRewards);
        // Both amounts are noted after the gems were added and before the run, so the final check
        // can tell what the run itself took or gave.
        coins = GetProfile()->wallet.Get(Currency::Coins);
        gems = GetProfile()->wallet.Get(Currency::HC);
        Runs().StartRun({});
    };
    const auto fall = []
    {
        ASSERT_TRUE(Runs().IsRunning());
        // These coins are collected but never paid out: the player quits in the end, and the save
        // must show the coins from before the run.
        Runs().GetWorld()->GetScore().AddCoins(100);
        Runs().GetWorld()->GetHero()->SetHealth(0);
    };
    // Compares the warning with the game's text and answers with the first button, which keeps the
    // flight going. The same popup's second button ends it later.
    const auto checkWarning = []
    {
        const Component* message = ScreenFlow::GetInstance().FindElement(PopupInfo, "popup_message");
        ASSERT_TRUE(message);
        EXPECT_EQ(*static_cast<const ComponentText*>(message)->text, GetGameText("PAUSE_LEAVE_WORDS"));
        Click(PopupInfo, "button_1");
    };
    const auto check = [&]
    {
        EXPECT_FALSE(Runs().IsRunning());
        const auto saved = LoadSave();
        EXPECT_EQ(saved->wallet.Get(Currency::Coins), coins);
        // The only expense is the first refill, bought with gems after the fall.
        EXPECT_EQ(saved->wallet.Get(Currency::HC), gems - GetMetaTables()->GetReviveCost(0));
    };
    Play({{0, start},
          {3 * Seconds, fall},
          {9 * Seconds, [] { Click(HudGame, "button_revive_gems"); }},
          {14 * Seconds, [] { Click(HudGame, "button_pause"); }},
          {15 * Seconds, [] { Click(HudGame, "settings"); }},
          {16 * Seconds, [] { Click(PopupSettings, "quit"); }},
          {17 * Seconds, checkWarning},
          {18 * Seconds, [] { Screens().HandleBackKey(); }},
          {19 * Seconds, [] { Click(HudGame, "menu"); }},
          {20 * Seconds, [] { Click(PopupInfo, "button_2"); }},
          {22 * Seconds, check}});
}

TEST(LobbyToSave, TheFactoryPaysForBetterBuildingsAndRides)
{
    const DefFactoryBuilding* building = nullptr;
    const DefWowMoment* ride = nullptr;
    int coins = 0;
    // Prepares one building and one ride. The building is last emptied at time 0, so its stock is
    // full, and the coins are noted last, after all gifts.
    const auto open = [&]
    {
        OpenLobby(CanvasFactory);
        GetProfile()->wallet.Add(Currency::XP, 1'000'000, EarnReason::LevelRewards);
        building = &GetDefs<DefFactoryBuilding>()[0];
        ride = &GetDefs<DefWowMoment>()[0];
        GetProfile()->factory.SetLevel(building, 0);
        GetProfile()->factory.SetCollectTime(building, 0);
        coins = GetProfile()->wallet.Get(Currency::Coins);
    };
    const auto checkStock = [&]
    {
        // `coins` is the expected balance and is carried from step to step. It grows by the
        // capacity at level 0 here and shrinks by the price of level 1 after the upgrade.
        coins += GetMetaTables()->FindFactoryBuilding(building)->GetLevel(0)->capacity;
        EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), coins);
        EXPECT_EQ(GetProfile()->factory.GetStock(building), 0);
        Click(CanvasFactory, "plate");
    };
    const auto checkBuilding = [&]
    {
        coins -= GetMetaTables()->FindFactoryBuilding(building)->GetLevel(1)->price;
        // Reads the save and not the live profile, so the purchase has to be written within the
        // second that has passed.
        EXPECT_EQ(LoadSave()->wallet.Get(Currency::Coins), coins);
        EXPECT_EQ(LoadSave()->factory.GetLevel(building), 1);
        Screens().GoTo(CanvasGarage);
    };
    const auto checkRide = [&]
    {
        const WowMomentMeta& row = *GetMetaTables()->FindWowMoment(ride);
        EXPECT_EQ(LoadSave()->wallet.Get(Currency::Coins), coins - row.GetCost(0));
        // The profile has 500 blueprints at this point. The ride's first upgrade takes its part of
        // them as well as coins.
        EXPECT_EQ(LoadSave()->materials.GetBlueprints(), 500 - row.GetXpNeeded(0));
        EXPECT_EQ(LoadSave()->wowMoments.GetLevel(ride), 1);
    };
    Play({{0, open},
          {2 * Seconds, [] { Click(CanvasFactory, "building"); }},
          {3 * Seconds, checkStock},
          {4 * Seconds, [] { Click(PopupFactoryUpgrade, "button_buy"); }},
          {5 * Seconds, checkBuilding},
          {7 * Seconds, [&] { Tap(CanvasGarage, Format("button_{0}", ride->GetId()).CString()); }},
          {8 * Seconds, [] { Click(PopupGarageUpgrade, "buy"); }},
          {9 * Seconds, checkRide}});
}

TEST(LobbyToSave, TheStoryBeginsAnewAfterItsEnd)
{
    const auto open = []
    {
        OpenLobby(CanvasMain);
        // With three jetpacks the fall back to one can be seen. It has to come after OpenLobby,
        // which changes the player's progress too.
        GetProfile()->jetpacks.SetNumPurchased(3);
        Screens().Open(PopupPrestigeUnlock);
    };
    const auto check = []
    {
        const auto saved = LoadSave();
        EXPECT_EQ(saved->story.GetPrestige(), 1);
        // The new story starts at its own first lab. The prestige and the lab are saved together
        // with the loss of the jetpacks.
        EXPECT_EQ(saved->story.labIndex, StoryProgress::FirstLabOfPrestige);
        EXPECT_EQ(saved->jetpacks.GetNumPurchased(), 1);
    };
    // The button of the prestige popup only asks; nothing begins anew until the second button of
    // the info popup confirms it.
    Play({{0, open},
          {1 * Seconds, [] { Click(PopupPrestigeUnlock, "button_prestige"); }},
          {2 * Seconds, [] { Click(PopupInfo, "button_2"); }},
          {4 * Seconds, check}});
}
