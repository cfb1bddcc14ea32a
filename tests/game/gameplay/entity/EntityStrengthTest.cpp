/*
 * Checks how health depends on the kind of run, the player's loadout and the progress of the
 * waves, and that upgrades make a run last longer. The loadout belongs to the fixture and counts
 * from the next StartRun, so a test changes it first, starts a run and then measures.
 */
#include "game/gameplay/entity/EntityStrength.h"

#include "game/defs/DefAmount.h"
#include "game/defs/DefBadge.h"
#include "game/defs/DefDatabase.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefLab.h"
#include "game/defs/MaxUpgradeLevel.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/BossRush.h"
#include "game/gameplay/waves/WaveDifficulty.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/RunScore.h"
#include "tests/support/CompiledRecords.h"
#include "tests/support/WorldFixture.h"

using namespace Tavrel;

namespace
{
class EntityStrengthTest : public WorldFixture
{
protected:
    // Starts a new run for each measurement, with the loadout as it is at the moment of the call.
    float GetHealthIn(const RunRequest& request)
    {
        StartRun(request);
        return GetHeroHealth(*world);
    }
};
}

TEST_F(EntityStrengthTest, BadgesCountInLaboratoriesAndUpgradesInTheStory)
{
    const float bare = GetHealthIn({});
    loadout.levels = {{GetDefs<DefBadge>().FindById("patched_up"), MaxUpgradeLevel}};
    // At its highest level the badge adds 40 percent, so 100 would become 140.
    EXPECT_FLOAT_EQ(GetHealthIn({}), bare * 1.4f);
    EXPECT_FLOAT_EQ(GetHealthIn({.kind = RunKind::Endless}), bare * 1.4f);
    EXPECT_FLOAT_EQ(GetHealthIn({.kind = RunKind::BossRush}), bare);

    // The badge has to go first, so that a difference can come only from the upgrade.
    loadout.levels.clear();
    loadout.healthLevel = 5;
    EXPECT_GT(GetHealthIn({}), bare);
    EXPECT_FLOAT_EQ(GetHealthIn({.kind = RunKind::Endless}), bare);
}

TEST_F(EntityStrengthTest, EnemiesAreWeakerAfterARevival)
{
    StartRun();
    const DefHealth& health = *GetDefs<DefHealth>().FindById("boss");
    const float before = GetEnemyHealth(*world, health);
    world->GetWaves().GetDifficulty().OnHeroRevived();
    EXPECT_LT(GetEnemyHealth(*world, health), before);
}

TEST_F(EntityStrengthTest, EnemiesGetStrongerForPlayersWhoPutOffTheBoss)
{
    AddRecords("waves", R"({"waves": [{"id": "brief"}]})");
    StartRun();
    ASSERT_GE(StepUntil([this] { return Hero().AcceptsWaves(); }), 0);
    const auto getHealthAfterAWave = [this]
    {
        const int waves = world->GetWaves().GetCompletedWaves();
        world->GetWaves().Queue({.wave = GetDefs<DefWave>().FindById("brief"), .kind = WavesType::Dodge});
        // An EXPECT, because an ASSERT returns without a value and can't stand in a lambda that
        // returns one.
        EXPECT_GE(StepUntil([&] { return world->GetWaves().GetCompletedWaves() > waves; }), 0);
        return GetEnemyHealth(*world, *GetDefs<DefHealth>().FindById("boss"));
    };
    // Puts the score at the boss's threshold before the first measurement, so both waves are ones
    // that the player completes with the boss already due.
    world->GetScore().AddPoints(RunScore::Points::Time, float(world->GetLab()->bossKudos));
    const float first = getHealthAfterAWave();
    EXPECT_GT(getHealthAfterAWave(), first);
}

TEST_F(EntityStrengthTest, EnemiesGetStrongerWithEachRoundOfTheRush)
{
    StartRun({.kind = RunKind::BossRush});
    const BossRush& rush = world->GetWaves().GetBossRush();
    const DefHealth& health = *GetDefs<DefHealth>().FindById("boss");
    const float first = GetEnemyHealth(*world, health);
    EXPECT_FLOAT_EQ(first, float(health.amount));
    // Serves as the condition for StepUntil and kills everybody but the hero each time it is
    // asked, so bosses that come later die too, until one counts as defeated.
    const auto popEverybody = [&]
    {
        for (GameEntity* entity : world->GetEntitiesWithTag(nullptr))
            if (entity != &Body())
                entity->Kill();
        return rush.GetDefeated() == 1;
    };
    ASSERT_GE(StepUntil(popEverybody), 0);
    EXPECT_GT(GetEnemyHealth(*world, health), first);
}

TEST_F(EntityStrengthTest, BetterJetpackLastsLonger)
{
    const auto play = [this](int upgrades)
    {
        loadout.healthLevel = loadout.cannonLevel = upgrades;
        // The same seed gives the runs the same chances, so a difference in time comes from the
        // upgrades. The third run confirms this by matching the first.
        Random::GetGlobal().Seed(1);
        world->StartRun({.lab = GetDefs<DefLab>().GetStoryLab(0)}, loadout);
        StepUntil([this] { return Hero().IsDead(); });
        return world->GetRunTime();
    };
    const float bare = play(0);
    EXPECT_GT(bare, 5);
    EXPECT_GT(play(10), bare);
    EXPECT_FLOAT_EQ(play(0), bare) << "the same again";
}
