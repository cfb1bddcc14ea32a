#include "engine/core/Format.h"
#include "game/defs/DefEvent.h"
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
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/Wallet.h"
#include "tests/support/CompiledRecords.h"
#include "tests/support/MenuScript.h"
#include "tests/support/PlayerProgress.h"

using namespace Tavrel;

// From the buttons to what is saved: each mode once, and each way to spend what it brings.
namespace
{
constexpr int Seconds = 60; // in frames
constexpr int FullEnergy = 20;

GameplayController& Runs() { return *GameplayController::GetInstance(); }

void OpenLobby(ScreenId lobby)
{
    PlayerProfile& profile = *GetProfile();
    OpenEverything(profile);
    profile.SetSaveAllowed(true);
    profile.energy.Set(FullEnergy);
    Screens().Open(lobby);
}

void Click(ScreenId screen, const char* button)
{
    ComponentButton* found = FindVisibleButton(screen, button);
    ASSERT_TRUE(found) << button;
    found->Click();
}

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
    const auto win = [&]
    {
        ASSERT_TRUE(Runs().IsRunning());
        mode = Runs().GetWorld()->GetGameMode();
        price = GetMetaTables()->FindArcadeGameMode(mode)->energyCost;
        EXPECT_GT(price, 0);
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
    TakeRewards(script, 8 * Seconds + 1, 20 * Seconds);
    Play(script);
}

TEST(LobbyToSave, AWonChallengeIsBeaten)
{
    Play({{0, [] { OpenLobby(CanvasChallenges); }},
          {1 * Seconds, [] { Click(CanvasChallenges, "button_play"); }},
          {4 * Seconds,
           []
           {
               ASSERT_TRUE(Runs().IsRunning());
               Runs().End(DefAppCommand::EndReason::Win);
           }},
          {5 * Seconds, []
           {
               const auto saved = LoadSave();
               EXPECT_TRUE(saved->challenges.IsCompleted(0));
               EXPECT_EQ(saved->challenges.CountCompleted(), 1);
           }}});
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
               stickies = GetProfile()->materials.GetStickies();
               Runs().GetWorld()->GetScore().AddPoints(RunScore::Points::Kills, 500);
               Runs().GetWorld()->GetScore().AddPickup(RunScore::Pickup::Sticker, 3);
               Runs().End(DefAppCommand::EndReason::Die);
           }},
          {5 * Seconds, [&]
           {
               EXPECT_GE(RunResults::GetInstance().kudos, 500);
               EXPECT_EQ(LoadSave()->endless.GetHighscore(), RunResults::GetInstance().kudos);
               EXPECT_EQ(LoadSave()->materials.GetStickies(), stickies + 3);
           }}});
}

TEST(LobbyToSave, ABossRushPaysAndKeepsItsRecord)
{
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
        EXPECT_EQ(countMaterials(*GetProfile()), 0);
        Tap(CanvasBossRush, "button_play");
    };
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
        const int64_t now = GetProfile()->Now();
        AddRecords("game_modes", R"({"game_modes": [{"id": "pinata", "medals": {"score": [{"value": 1}, {"value": 2},
            {"value": 3}]}, "score": {"max_score": 3, "action_enabled": true, "action_max_score": 1, "action_perc": 100}
            }]})");
        const DefGameMode* game = GetDefs<DefGameMode>().FindById("pinata");
        AddRecords("season_missions", Format(R"({"season_missions": [{"id": "gold", "game_mode": "{0}",
            "type": "play_runs_arcade_with_medal"}]})",
                                             game->GetGuid().ToString()));
        const AsciiString mission = GetDefs<DefSeasonMission>().FindById("gold")->GetGuid().ToString();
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
    const auto takeItAgain = [&]
    {
        EXPECT_GE(GetProfile()->wallet.Get(Currency::Coins), coins + Coins) << "with those of the next rewards";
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
                      {12 * Seconds, takeItAgain},
                      {18 * Seconds, checkReward}};
    TakeRewards(script, 6 * Seconds + 1, 12 * Seconds);
    TakeRewards(script, 12 * Seconds + 1, 18 * Seconds);
    Play(script);
}
