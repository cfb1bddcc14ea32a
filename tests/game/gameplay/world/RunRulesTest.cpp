/*
 * Plays runs step by step and checks power-ups, waves, rides, score, loot and revival against the
 * world's state. Most tests call Fly, which starts a new run and waits until the hero is ready for
 * waves, then put one thing into the world and step on until it shows its effect. Records and
 * loadout have to be set before the run that uses them. Calling Fly again replaces the world, so
 * references and points from an earlier run don't carry over.
 */
#include "game/defs/DefGameMode.h"
#include "game/defs/DefLoot.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/DefWowMoment.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/background/ScrollingBackground.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/waves/WowRide.h"
#include "game/gameplay/world/RunLoot.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/RunRevival.h"
#include "game/gameplay/world/RunScore.h"
#include "game/gameplay/world/WorldSprite.h"
#include "tests/support/CompiledRecords.h"
#include "tests/support/WorldFixture.h"

using namespace Tavrel;

// What a run gives and when it ends, with neither display nor profile
namespace
{
class RunRulesTest : public WorldFixture
{
protected:
    void Fly(const RunRequest& request = {})
    {
        StartRun(request);
        // StepUntil gives a negative number when the condition never comes true. The further 180
        // steps are 3 seconds of flight.
        ASSERT_GE(StepUntil([this] { return Hero().AcceptsWaves(); }), 0);
        Step(180);
    }
    void Give(const char* powerup) { world->GetPowerups().Give(GetDefs<DefPowerup>().FindById(powerup), true); }
};
}

TEST_F(RunRulesTest, SpareHeartHealsAtOnce)
{
    Fly();
    Body().SetHealth(Body().GetMaxHealth() / 2);
    Give("spare_heart");
    Step(30);
    EXPECT_GT(Body().GetHealth(), Body().GetMaxHealth() / 2);
}

TEST_F(RunRulesTest, FallingHeroPassesThroughPowerups)
{
    Fly();
    // The heart starts far away so that the hero can't take it before he falls.
    GameEntity& heart = *world->Spawn(GetDefs<DefEntity>().FindById("heart"), EntityKind::Run, {1e4f, 0});
    const int serial = heart.GetSerial();
    Step(2);
    Body().SetHealth(0);
    while (!Hero().IsDead())
    {
        Step();
        // The check comes before the heart is moved, because the reference would be invalid if the
        // hero had taken it. From the second pass on, it follows a step in which the heart lay
        // right on him.
        ASSERT_TRUE(world->Find(serial));
        heart.SetPosition(Body().GetPosition());
    }
    EXPECT_EQ(Body().GetHealth(), 0);
}

TEST_F(RunRulesTest, PowerupMayClearTheWorldButNotABossFight)
{
    AddRecords("entities", R"({"entities": [{"guid": "00000000-0000-0000-0000-0000000000e1", "id": "bucket"}]})");
    AddRecords("powerups", R"({"powerups": [{"id": "broom", "type": "bonus", "clear_world_start": true,
        "spawn_entity": "00000000-0000-0000-0000-0000000000e1"}]})");
    // A new flight for each call keeps what is left of the first wave away from the boss. The
    // power-up is given only when enemies are alive, or there would be nothing to clear.
    const auto queue = [this](const char* wave, bool isBoss)
    {
        Fly();
        WaveDirector& waves = world->GetWaves();
        waves.Queue({.wave = GetDefs<DefWave>().FindById(wave), .kind = WavesType::Shoot, .isBoss = isBoss});
        ASSERT_GE(StepUntil([&] { return waves.HasLivingEnemies(); }), 0);
        Give("broom");
        Step(2);
    };
    queue("gloves_1", false);
    EXPECT_TRUE(world->GetWaves().IsIdle());
    EXPECT_TRUE(std::ranges::any_of(world->GetEntities(), [](const auto& each)
                                    { return each->IsAlive() && each->GetDefinition()->GetId() == "bucket"; }))
        << "the power-up's own things stay";
    // The waves are idle at once, but the last enemies may need some more steps to go.
    EXPECT_GE(StepUntil([this] { return !world->GetWaves().HasLivingEnemies(); }), 0);

    queue("belchior", true);
    // The same power-up must leave the fight running and its boss in place. Otherwise nothing
    // would be left to beat and the fight could never end.
    EXPECT_FALSE(world->GetWaves().IsIdle());
    ASSERT_TRUE(world->GetWaves().GetBoss());
    world->GetWaves().GetBoss()->Kill();
    EXPECT_GE(StepUntil([this] { return world->GetWaves().IsIdle(); }), 0) << "he can still be beaten";
}

TEST_F(RunRulesTest, ChallengeMadeOfCoinsEndsAfterThem)
{
    AddRecords("game_modes", R"({"game_modes": [{"id": "coins", "play_mode": "challenge",
        "waves": {"waves": [{"value": "coin_river"}], "waves_type": "coins"},
        "finish_condition": {"last_wave_finished": true}}]})");
    StartRun({.gameMode = GetDefs<DefGameMode>().FindById("coins")});
    world->GetWaves().HoldFor(0);
    // Coins leave nobody to defeat, so the win has to come from the end of the wave itself.
    EXPECT_GE(StepUntil([this] { return world->GetOutcome() == RunOutcome::Won; }), 0);
}

TEST_F(RunRulesTest, NoFightEndsBetweenTheWavesOfAChallenge)
{
    // A wave without elements is over as soon as it begins, so the second of pause after it is the
    // time in which the fight could wrongly end.
    AddRecords("waves", R"({"waves": [{"id": "nobody"}]})");
    AddRecords("game_modes", R"({"game_modes": [{"id": "fights", "play_mode": "challenge", "waves": {
        "waves": [{"value": "nobody"}, {"value": "nobody"}], "waves_type": "shoot", "time_after_condition": 1}}]})");
    StartRun({.gameMode = GetDefs<DefGameMode>().FindById("fights")});
    world->GetWaves().HoldFor(0);
    const WaveDirector& waves = world->GetWaves();
    ASSERT_GE(StepUntil([&] { return waves.IsFight(); }), 0);
    // Waiting stops at whichever comes first, the end of the fight or of the waves, and the next
    // line tells which it was.
    ASSERT_GE(StepUntil([&] { return !waves.IsFight() || waves.HasPlayedAll(); }), 0);
    EXPECT_TRUE(waves.HasPlayedAll()) << "the hero puts his weapon away, and draws it again";
}

TEST_F(RunRulesTest, RidePaysAsMuchAfterAPowerup)
{
    const auto ride = [this](const char* powerup)
    {
        Fly();
        if (powerup)
            Give(powerup);
        // The power-up gets a few steps to take effect before the points are read, so the
        // difference holds only what the ride and its 300 steps pay.
        Step(10);
        const int before = world->GetScore().GetPoints();
        world->GetWaves().GetRide().Start(*GetDefs<DefWowMoment>().FindById("cooler"));
        Step(300);
        return world->GetScore().GetPoints() - before;
    };
    const int points = ride(nullptr);
    EXPECT_GT(points, 10);
    EXPECT_NEAR(ride("magnet"), points, 1);
}

TEST_F(RunRulesTest, EnemyThatPaysOnlyWhenPoppedPaysForAllHits)
{
    AddRecords("entities", R"({"entities": [
        {"id": "jelly", "health": "small", "behavior": "glover", "collision": {"own": [{"group": "enemy"}]}},
        {"id": "pin", "damage": {"emits": [{"against": [{"group": "enemy"}]}]}}]})");
    AddRecords("waves", R"({"waves": [{"id": "jelly", "finish_condition": "all_died",
        "elements_custom_visual": [{"entity": "jelly", "y": 160}]}]})");
    // Takes away part of the enemy's health directly, without a hit, then strikes until it pops.
    // With a fifth of the health fewer hits are needed, yet the points have to be the same.
    const auto pop = [this](float shareOfHealth)
    {
        Fly();
        world->GetWaves().QueueWave(*GetDefs<DefWave>().FindById("jelly"), WavesType::Shoot, true);
        EXPECT_GE(StepUntil([this] { return world->GetWaves().HasLivingEnemies(); }), 0);
        // The wave has a single element and has only just brought it in, so it's the last entity
        // in the list.
        GameEntity& jelly = *world->GetEntities().back();
        jelly.SetHealth(jelly.GetMaxHealth() * shareOfHealth);
        // A new pin is spawned for each hit, and the limit of 100 ends the loop should the hits do
        // no harm.
        Step(2);
        for (int i = 0; i < 100 && jelly.GetHealth() > 0; ++i)
            jelly.TakeHit(*world->Spawn(GetDefs<DefEntity>().FindById("pin"), EntityKind::Hero), nullptr);
        Step(2);
        return world->GetScore().GetPoints(RunScore::Points::Kills);
    };
    const float points = pop(1);
    EXPECT_GT(points, 0);
    EXPECT_FLOAT_EQ(pop(0.2f), points);
}

TEST_F(RunRulesTest, EnemiesAreSeenToGoWhenARideBeginsAndEnds)
{
    Fly();
    const auto spawn = [this](const char* name) -> GameEntity&
    { return *world->Spawn(GetDefs<DefEntity>().FindById(name), EntityKind::Run, world->GetView().GetMiddle()); };
    const auto isEnemySeen = [this] // it's the only figure with a picture
    {
        DrawFrame([this] { world->Render(); });
        bool isAnything = false;
        // Every third pixel is enough because the enemy is enlarged twentyfold, and any colour but
        // black counts.
        for (int i = 0; i < Width * Height; i += 3)
            isAnything = isAnything || (Pixel(i % Width, i / Width) & 0xFFFFFF) != 0;
        return isAnything;
    };
    WowRide& ride = world->GetWaves().GetRide();
    // The second pass stops the ride that the first one began, so the order of the two values
    // matters.
    for (const bool begins : {true, false})
    {
        const int coin = spawn("coin").GetSerial();
        GameEntity& enemy = spawn("glover");
        // The world drops the enemy during the test, so it's looked up by its number and the
        // reference isn't used after that.
        const int serial = enemy.GetSerial();
        enemy.SetScale(20);
        enemy.GetSprite()->figure.GetData()->textures.front()->texture = MakeTexture(1, 1, {~0u});
        Step(2);
        if (begins)
            ride.Start(*GetDefs<DefWowMoment>().FindById("wheel"));
        else
            ride.Stop();
        Step(2);
        // The enemy is already gone from the world while its picture can still be seen, and within
        // another 45 steps, three quarters of a second, the picture has gone as well.
        EXPECT_FALSE(world->Find(serial));
        EXPECT_TRUE(world->Find(coin)) << "the hero can still take it";
        EXPECT_TRUE(isEnemySeen());
        Step(45);
        EXPECT_FALSE(isEnemySeen());
    }
}

TEST_F(RunRulesTest, RideShowsItsOwnBackground)
{
    AddRecords("wow_skins", R"({"wow_skins": [{"id": "stroll", "vehicle": "ride_cooler", "background": "glass_garden",
        "wave_families": [{"id": "cooler_road"}]}]})");
    AddRecords("wow_moments", R"({"wow_moments": [{"id": "stroll", "duration": 20}]})");
    const DefWowMoment& stroll = *GetDefs<DefWowMoment>().FindById("stroll");
    // The background belongs to the skin, not to the ride, so the loadout has to link the two
    // before the run starts.
    loadout.rideSkins[&stroll] = GetDefs<DefWowSkin>().FindById("stroll");
    Fly();
    const auto shows = [this](const char* background)
    { return world->GetBackground().GetFront()->GetId() == background; };
    EXPECT_TRUE(shows("bottling_hall"));
    world->GetWaves().GetRide().Start(stroll);
    // The new background doesn't show at once, and the old one returns only some time after the
    // ride is over, so all three changes are waited for.
    EXPECT_GE(StepUntil([&] { return shows("glass_garden"); }), 0);
    EXPECT_GE(StepUntil([&] { return !world->GetWaves().GetWowMoment(); }), 0);
    EXPECT_GE(StepUntil([&] { return shows("bottling_hall"); }), 0);
}

TEST_F(RunRulesTest, GemsDropOnlyWhenItIsTheirTurn)
{
    for (const bool isTheirTurn : {true, false})
    {
        loadout.dropsGems = isTheirTurn;
        StartRun();
        const DefLoot& treasure = *GetDefs<DefLoot>().FindById("treasure");
        // A hundred drops leave little to chance: at least one gem has to appear when it's their
        // turn, and not a single one otherwise. No step runs before the count, so nothing can be
        // collected first.
        for (int i = 0; i < 100; ++i)
            world->GetLoot().Drop({}, treasure);
        const DefEntity* gem = GetDefs<DefEntity>().FindById("gem");
        EXPECT_EQ(isTheirTurn, std::any_of(world->GetEntities().begin(), world->GetEntities().end(),
                                           [gem](const auto& each) { return each->GetDefinition() == gem; }));
    }
}

TEST_F(RunRulesTest, FallenHeroGetsUpForGemsAFewTimes)
{
    const MetaTables& tables = *GetMetaTables();
    RunRevival revival;
    const auto fall = [&]
    {
        Body().SetHealth(0);
        ASSERT_GE(StepUntil([this] { return Hero().IsDead(); }), 0);
        // The revival learns of the fall only through its own update, which either opens the offer
        // or ends the run.
        revival.Update(*world, RunClock::Step);
    };
    Fly();
    for (int times = 0; times < tables.maxRevives; ++times)
    {
        fall();
        ASSERT_TRUE(revival.IsOffered());
        // The price depends on how often the hero has already got up in this run, starting with 0.
        EXPECT_EQ(revival.GetPrice(), tables.GetReviveCost(times));
        revival.Accept(*world);
        ASSERT_GE(StepUntil([this] { return Hero().AcceptsWaves(); }), 0);
        revival.Update(*world, RunClock::Step);
        EXPECT_FALSE(revival.IsOffered());
    }
    // With all revives used, one more fall ends the run in the same update, without an offer.
    fall();
    EXPECT_FALSE(revival.IsOffered());
    EXPECT_EQ(world->GetOutcome(), RunOutcome::GameOver);

    Fly({.kind = RunKind::Endless});
    fall();
    EXPECT_EQ(revival.GetPrice(), tables.endlessReviveCost);
    revival.isHeld = true; // another question is open
    // Twice the whole countdown passes here, yet while it's held none of it is taken off.
    revival.Update(*world, 2 * RunRevival::Time);
    EXPECT_EQ(revival.GetTimeLeft(), RunRevival::Time);
    revival.isHeld = false;
    // Exactly the whole countdown uses up the time but leaves the run going. The next update ends
    // it, however short it is.
    revival.Update(*world, RunRevival::Time);
    EXPECT_EQ(world->GetOutcome(), RunOutcome::Running) << "the end of the countdown can be seen";
    revival.Update(*world, RunClock::Step);
    EXPECT_EQ(world->GetOutcome(), RunOutcome::GameOver);
}
