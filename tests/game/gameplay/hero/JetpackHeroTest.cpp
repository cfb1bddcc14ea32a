/*
 * Plays short runs with the hero and checks how he starts, flies, takes damage, gets up again,
 * freezes, steers and shoots. The fixture begins a run before each test, and Fly steps it until
 * the hero reaches the Flying state. From there the tests press the button with Hold, advance the
 * world with Step or StepUntil, and read the hero, his body and the entities around him. Sixty
 * steps make one second. The loadout has to be set before StartRun, so tests that change it begin
 * another run.
 */
#include "game/gameplay/hero/JetpackHero.h"

#include "engine/core/Format.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefTag.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/HeroUpgrades.h"
#include "game/gameplay/hero/HeroWeapon.h"
#include "game/gameplay/world/WorldSprite.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Wardrobe.h"
#include "tests/support/CompiledRecords.h"
#include "tests/support/WorldFixture.h"

#include <algorithm>

using namespace Tavrel;
using State = JetpackHero::State;

namespace
{
class JetpackHeroTest : public WorldFixture
{
protected:
    void SetUp() override
    {
        WorldFixture::SetUp();
        StartRun();
    }
    void Fly()
    {
        // StepUntil gives the number of steps it took, and a negative number counts here as never
        // reached. The ASSERT macros return from the function they stand in, so a helper that uses
        // them must return void.
        ASSERT_GE(StepUntil([this] { return Hero().GetState() == State::Flying; }), 0);
    }
    // y grows downwards, so the height is the floor's y minus the body's: a floor at 152 and a
    // body at 132 give 20.
    float Height() const { return world->GetView().GetFloorAt(Body().GetPosition()) - Body().GetPosition().y; }

    void Hit(float percent, DamageElement element = DamageElement::Basic)
    {
        // The percentage is taken from full health, not from what is left, so Hit(30) followed by
        // Hit(50) leaves 20 percent.
        Body().DrainHealth(element, Body().GetMaxHealth() * percent / 100);
    }
    void Die()
    {
        // A hero with enough health survives a lethal hit, so the damage comes in halves. The
        // first leaves 50 percent, which is too little to be saved from the second.
        Hit(50);
        Hit(50);
        ASSERT_GE(StepUntil([this] { return Hero().GetState() == State::Dead; }), 0);
    }
    int CountEntities(const char* id) const
    {
        // Counts what is in the world at this moment, so shots that have gone are not included.
        // Entities without a definition are skipped before the id is read.
        return int(std::count_if(world->GetEntities().begin(), world->GetEntities().end(),
                                 [id](const auto& entity)
                                 { return entity->GetDefinition() && entity->GetDefinition()->GetId() == id; }));
    }
};
}

TEST_F(JetpackHeroTest, ComesAndGetsTheJetpackAMomentLater)
{
    // The button is down from the very beginning, so only the missing jetpack can keep him on the
    // ground in the checks below.
    Hold(true);
    const float stand = Height();
    EXPECT_NEAR(float(StepUntil([this] { return Hero().HasStarted(); })), 120, 2);
    // Still on the floor 58 steps after the start and above it at 58 + 12 = 70, so the jetpack
    // arrives about a second after he does.
    Step(58);
    EXPECT_FLOAT_EQ(Height(), stand);
    Step(12);
    EXPECT_GT(Height(), stand);
    Fly();
}

TEST_F(JetpackHeroTest, FliesWhileHeldAndFallsWhenLetGo)
{
    Fly();
    const float stand = Height();
    Hold(true);
    Step();
    EXPECT_GT(Height(), stand) << "he answers at once";
    // Floor and ceiling are 304 apart and his middle keeps the same distance from both, so the
    // highest point is 304 - stand. One unit is allowed for rounding.
    const int climb = StepUntil([&] { return Height() > 304 - stand - 1; });
    EXPECT_GT(climb, 30);
    EXPECT_LT(climb, 75);
    Step(30);
    EXPECT_NEAR(Height(), 304 - stand, 1) << "the ceiling holds him";

    Hold(false);
    const int fall = StepUntil([&] { return Height() <= stand; });
    EXPECT_GT(fall, 40);
    EXPECT_LT(fall, 100);
}

TEST_F(JetpackHeroTest, IsLetGoInEveryKindOfRun)
{
    std::vector<RunRequest> requests = {{.kind = RunKind::Endless}, {.kind = RunKind::BossRush}};
    // The requests keep pointers to the loaded modes, so no records may be replaced until the last
    // run is over.
    for (const DefGameMode& mode : GetDefs<DefGameMode>())
        requests.push_back({.gameMode = &mode});
    for (const RunRequest& request : requests)
    {
        StartRun(request);
        const int steps = StepUntil([this] { return Hero().AcceptsWaves(); });
        // EXPECT instead of ASSERT lets the remaining kinds of run be tried after one fails, and
        // the message tells which one it was.
        EXPECT_GE(steps, 0) << (request.gameMode ? request.gameMode->GetId() : "kind") << " " << int(request.kind);
        Hold(true);
        const float height = Height();
        Step(20);
        EXPECT_NE(Height(), height);
        Hold(false);
    }
}

TEST_F(JetpackHeroTest, SurvivesALethalHitOnlyWithEnoughHealth)
{
    Fly();
    // This leaves 70 percent, enough to be saved from the hit that follows. He keeps between 8 and
    // 15 percent, which no longer saves him the next time.
    Hit(30);
    Hit(100);
    EXPECT_GE(Body().GetHealthPercent(), 8);
    EXPECT_LE(Body().GetHealthPercent(), 15);
    Step(2);
    EXPECT_EQ(Hero().GetState(), State::Flying);
    EXPECT_TRUE(Body().IsImmune());

    Hit(100);
    Step(150); // he is immune for a while, then falls
    EXPECT_TRUE(Hero().IsDying() || Hero().IsDead());
}

TEST_F(JetpackHeroTest, BouncesSlidesLiesAndGetsUpSlower)
{
    Fly();
    // The waves and four seconds of flight come before the speed is noted, because the speed after
    // the revival is compared with it.
    for (int i = 0; i < 5; ++i)
        Hero().OnWaveCompleted(false);
    Step(240);
    Hold(true);
    // He has to be in the air when he is hit, or there would be no fall to bounce from.
    Step(40);
    Hold(false);
    const float speed = Hero().GetVelocity().x;
    Hit(50);
    Hit(50);
    ASSERT_GE(StepUntil([this] { return Hero().IsDying(); }), 0);
    bool hasBounced = false;
    ASSERT_GE(StepUntil(
                  [&]
                  {
                      // Upward speed is negative, so a value below -1 while he is dying means that
                      // he has left the ground again. It is looked at after each step because a
                      // bounce is over long before he is dead.
                      hasBounced |= Hero().IsDying() && Hero().GetVelocity().y < -1;
                      return Hero().IsDead();
                  }),
              0);
    EXPECT_TRUE(hasBounced);
    EXPECT_EQ(Hero().GetVelocity().x, 0);
    EXPECT_EQ(Body().GetRotation(), 0);

    Step(60);
    EXPECT_TRUE(Hero().IsDead()) << "he waits to be asked";
    Hero().RequestRevive();
    // The second request must not be counted or paid for as another revival.
    Hero().RequestRevive();
    EXPECT_EQ(Hero().GetReviveCount(), 1);
    Fly();
    EXPECT_EQ(Body().GetHealthPercent(), 100);
    EXPECT_TRUE(Body().IsImmune());
    Step(120);
    EXPECT_LT(Hero().GetVelocity().x, speed);
    EXPECT_GT(Hero().GetVelocity().x, 3);
}

// Whoever pays to get up again still has to win the fight.
TEST_F(JetpackHeroTest, OnlyFindsBossesWhenHeGetsUp)
{
    const auto countEnemies = [this](std::string_view tag)
    {
        // Only living entities count, and empty tag references are passed over. An entity is
        // counted once however many of its tags match.
        return std::count_if(world->GetEntities().begin(), world->GetEntities().end(),
                             [tag](const auto& entity)
                             {
                                 const DefEntity* definition = entity->GetDefinition();
                                 return definition && entity->IsAlive() &&
                                        std::any_of(definition->entityTags.begin(), definition->entityTags.end(),
                                                    [tag](const auto& each) { return each && each->GetId() == tag; });
                             });
    };
    Fly();
    Die();
    for (const char* id :
         {"vendetta", "moodred", "quackuum", "heftor", "belchior", "tantrunk", "registra", "squint", "glover", "petri"})
        world->Spawn(GetDefs<DefEntity>().FindById(id), EntityKind::Run, Body().GetPosition() + Vector2{300, 0});
    // Exactly ten, so the run itself must not have brought any living enemy by now.
    EXPECT_EQ(countEnemies("enemy"), 10);
    Hero().RequestRevive();
    Fly();
    EXPECT_EQ(countEnemies("enemy"), 8);
    // Two of the ten are gone, and the number of bosses equals the number of enemies that remain.
    EXPECT_EQ(countEnemies("boss"), 8);
}

TEST_F(JetpackHeroTest, TouchesFreeHimFromIce)
{
    constexpr int ArmTrack = 1;
    Fly();
    // Without this he fires only when there is something to hit, and the arm track would be empty
    // before the ice as well.
    Hero().GetWeapon().shootMode = HeroWeapon::ShootMode::Always;
    Hold(true);
    Step(30);
    Hold(false);
    EXPECT_FALSE(Body().GetAnimation(ArmTrack).IsEmpty());
    Hero().Freeze();
    Step();
    ASSERT_EQ(Hero().GetState(), State::Frozen);
    EXPECT_TRUE(Body().GetAnimation(ArmTrack).IsEmpty()) << "he doesn't shoot";
    const float height = Height();
    Step(20);
    EXPECT_FLOAT_EQ(Height(), height);
    EXPECT_NE(Body().GetSprite()->figure.tint, ColourWhite);
    // Two touches leave him in the ice and the third frees him. Each needs its own press, so the
    // button is released in between.
    for (const State expected : {State::Frozen, State::Frozen, State::Flying})
    {
        Hold(true);
        Step(2);
        Hold(false);
        Step(2);
        EXPECT_EQ(Hero().GetState(), expected);
    }

    Hero().Freeze();
    Step();
    // Nobody touches the button this time. The ice holds for about 180 steps, or three seconds.
    EXPECT_NEAR(StepUntil([this] { return Hero().GetState() == State::Flying; }), 180, 2) << "it melts by itself";
}

TEST_F(JetpackHeroTest, FollowsAFingerOrAStickOnTheScreen)
{
    const auto useScheme = [](const char* settings)
    {
        // The settings are bare JSON members. The brace right after the placeholder closes the
        // scheme's own object.
        AddRecords("control_schemes", Format(R"({"control_schemes": [
            {"guid": "00000000-0000-0000-0000-0000000000d1", "id": "test", {0}}],
            "default": "00000000-0000-0000-0000-0000000000d1"})",
                                             settings));
    };
    // Measured on the screen, because in the world he also moves forward with the run.
    const auto place = [this] { return world->GetView().ToView(Body().GetPosition()); };
    Fly();
    Hold(true); // has no effect when he is steered by dragging
    useScheme(R"("control_type": "finger", "control_finger": {"gravity": true, "drag_multiplier": 1})");
    const Vector2 before = place();
    Hero().steering.finger = Vector2();
    Step();
    for (int i = 1; i <= 20; ++i)
    {
        // The finger's position is the whole way since it came down, not the way since the last
        // step. At i = 20 he is 60 to the right and 100 above where he began.
        Hero().steering.finger = Vector2{float(i) * 3, float(i) * -5};
        Step();
        EXPECT_NEAR(place().x, before.x + float(i) * 3, 1);
        EXPECT_NEAR(place().y, before.y - float(i) * 5, 1);
    }
    EXPECT_TRUE(Hero().IsThrusting());
    Hero().steering.finger.reset();
    Step(60);
    EXPECT_FALSE(Hero().IsThrusting());
    EXPECT_NEAR(place().y, before.y, 1) << "he falls when the finger is gone";

    Hold(false);
    useScheme(R"("control_type": "virtual_stick", "control_virtual_stick": {"speed_x": 4, "accel_x": 1})");
    const float start = place().x;
    Hero().steering.stick = {-1, -1};
    Step(20);
    EXPECT_LT(place().x, start - 50);
    EXPECT_LT(place().y, before.y - 20);
    Hero().steering.stick = {};
    // Ten steps to come to a halt before the place of rest is noted.
    Step(10);
    const float rest = place().x;
    Step(10);
    EXPECT_NEAR(place().x, rest, 0.5f) << "he stays where he was let go";
}

TEST_F(JetpackHeroTest, RandomJetpackIsAnotherThatThePlayerOwns)
{
    const DefJetpackSkin* const random = GetDefs<DefJetpackSkin>().FindById("random");
    PlayerProfile profile;
    profile.wardrobe.SetJetpackSkin(random);
    // One draw could be right by chance, so it is repeated.
    for (int run = 0; run < 5; ++run)
    {
        const DefJetpackSkin* const drawn = Loadout::Of(profile).jetpackSkin;
        EXPECT_NE(drawn, random);
        EXPECT_TRUE(profile.wardrobe.IsUnlocked(drawn));
    }
}

// A column of juice that contains an entity
TEST_F(JetpackHeroTest, ExhaustLastsAsLongAsTheJetpackBurns)
{
    AddRecords("entities", R"({"entities": [{"guid": "00000000-0000-0000-0000-0000000000e1", "id": "fish"}]})");
    // The record below repeats this skin's guid and id, so the new effect goes to the skin that is
    // already loaded and this pointer can go into the loadout.
    const DefJetpackSkin* const siphon = GetDefs<DefJetpackSkin>().FindById("siphon");
    AddRecords("jetpack_skins", Format(R"({"jetpack_skins": [{"guid": "{0}", "id": "siphon", "jetpack_fxs": [
        {"texture_height": "height_tiled", "scale": 1, "tiled_fadeout_time": 0.5,
         "entity": "00000000-0000-0000-0000-0000000000e1"}]}]})",
                                       siphon->GetGuid().ToString()));
    loadout.jetpackSkin = siphon;
    StartRun();
    Fly();
    EXPECT_EQ(CountEntities("fish"), 0);
    Hold(true);
    Step(10);
    EXPECT_EQ(CountEntities("fish"), 1);
    Hold(false);
    // The fade of 0.5 seconds takes 30 steps: the fish is still there after 20 and gone after 40.
    Step(20);
    EXPECT_EQ(CountEntities("fish"), 1) << "it fades";
    Step(20);
    EXPECT_EQ(CountEntities("fish"), 0);
}

TEST_F(JetpackHeroTest, ShootsOnceAPeriod)
{
    Fly();
    Step(60);
    EXPECT_EQ(CountEntities("hero_shot"), 0) << "there is nothing to hit";
    Hero().GetWeapon().shootMode = HeroWeapon::ShootMode::Always;
    ASSERT_GE(StepUntil([this] { return CountEntities("hero_shot") > 0; }), 0);
    Step(30); // two periods of 0.24 s
    // Shots at 0, 0.24 and 0.48 seconds fall into the half second, and the next would come at
    // 0.72. The first bubble must still exist for the count to be right.
    EXPECT_EQ(CountEntities("hero_shot"), 3);
}

TEST_F(JetpackHeroTest, ShootsInEachDirectionThatHisUpgradesAdd)
{
    Fly();
    for (const char* id : {"twin_shot", "sprinkler", "back_burp"})
        Hero().GetUpgrades().Take(*GetDefs<DefUpgrade>().FindById(id));
    Hero().GetWeapon().shootMode = HeroWeapon::ShootMode::Always;
    ASSERT_GE(StepUntil([this] { return CountEntities("hero_shot") > 0; }), 0);
    // A full second gives each direction several periods to fire in.
    Step(60);
    for (const char* id : {"hero_shot", "hero_shot_up", "hero_shot_steep_up", "hero_shot_steep_down", "hero_shot_back"})
        EXPECT_GT(CountEntities(id), 0) << id;
}

TEST_F(JetpackHeroTest, ShootsLargerBubblesWithEachUpgrade)
{
    float last = 0;
    for (const int level : {0, 1, 5, 14})
    {
        loadout.cannonLevel = level;
        StartRun();
        Fly();
        Hero().GetWeapon().shootMode = HeroWeapon::ShootMode::Always;
        ASSERT_GE(StepUntil([this] { return CountEntities("hero_shot") > 0; }), 0);
        for (const auto& entity : world->GetEntities())
            if (entity->GetDefinition()->GetId() == "hero_shot")
            {
                // Each level has to make the bubble more than 5 percent larger than the level
                // before. For the first, last is 0 and any positive scale will do.
                EXPECT_GT(entity->GetScale(), last * 1.05f) << level;
                last = entity->GetScale();
                // Only one bubble is measured in each run, as a second one of the same size would
                // fail against the first.
                break;
            }
    }
}
