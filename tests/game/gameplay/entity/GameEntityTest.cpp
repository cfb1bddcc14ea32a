/*
 * Spawns entities from records made for these tests and checks hits, boxes, freezing, falling,
 * figures, sounds and the changes that badges make to coins. Some tests call TakeHit themselves,
 * which leaves out the search for touching boxes; others place entities next to each other and let
 * the world's steps find the hit. Sixty steps make one second. Where an entity may disappear, its
 * serial is kept and looked up, since a reference to it would no longer be valid.
 */
#include "game/gameplay/entity/GameEntity.h"

#include "game/defs/DefAmount.h"
#include "game/defs/DefBadge.h"
#include "game/defs/DefDatabase.h"
#include "game/defs/DefEffect.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefSoundCue.h"
#include "game/defs/MaxUpgradeLevel.h"
#include "game/gameplay/entity/EntityStrength.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/world/WorldSprite.h"
#include "tests/support/AllocationCounter.h"
#include "tests/support/CompiledRecords.h"
#include "tests/support/WorldFixture.h"

#include <limits>

using namespace Tavrel;

namespace
{
class GameEntityTest : public WorldFixture
{
protected:
    void SetUp() override
    {
        WorldFixture::SetUp();
        // The boxes of the target lie 100 apart and differ in how they treat a hit, so a test
        // picks a rule by the id of the box. Thorn and bird have "die_when": "never" and thus
        // survive their own hits, which lets them strike again. The shell has two named sets of
        // boxes, of which "open" is the default.
        AddRecords("entities", R"({"entities": [
            {"id": "target", "behavior": "standing", "health": "boss", "freeze": {"enabled": true, "duration": 1},
             "collision": {"own": [{"group": "enemy"}], "bboxes": [
                {"id": "soft", "size": {"x": 20, "y": 20}},
                {"id": "hard", "size": {"x": 20, "y": 20}, "offset": {"x": 100, "y": 0}, "damage_type": "invulnerable"},
                {"id": "thick", "size": {"x": 20, "y": 20}, "offset": {"x": 200, "y": 0}, "damage_percentage": 50},
                {"id": "ghost", "size": {"x": 20, "y": 20}, "offset": {"x": 300, "y": 0}, "damage_percentage": 0},
                {"id": "other", "size": {"x": 20, "y": 20}, "offset": {"x": 400, "y": 0},
                 "overwrite_col_groups": true, "col_groups_own": [{"group": "pickup"}]},
                {"id": "well", "size": {"x": 20, "y": 20}, "offset": {"x": 500, "y": 0}, "damage_type": "recover"}]}},
            {"id": "shell", "behavior": "standing",
             "collision": {"bboxes": [{"id": "soft"}, {"id": "hard"}], "bbox_context_default": "open",
                "bbox_contexts": [{"id": "open", "bboxes": [{"bbox": "soft"}]},
                                  {"id": "shut", "bboxes": [{"bbox": "hard"}]}]}},
            {"id": "thorn", "behavior": "standing",
             "collision": {"bboxes": [{"size": {"x": 10, "y": 10}}]},
             "damage": {"die_when": "never", "emits": [{"against": [{"group": "enemy"}], "damage": "heavy"}]}},
            {"id": "bird", "behavior": "standing", "sprite": {"def": "ride_hatch", "default_anim": "idle"},
             "collision": {"bboxes": [{"id": "beak", "size": {"x": 10, "y": 10}}]},
             "damage": {"die_when": "never", "emits": [{"against": [{"group": "enemy"}], "damage": "heavy"}]}},
            {"id": "icicle", "behavior": "standing",
             "damage": {"type": "ice", "emits": [{"against": [{"group": "enemy"}], "damage": "heavy"}]}}]})");
        StartRun();
    }
    GameEntity& Add(const char* id, Vector2 position = {300, 0})
    {
        return *world->Spawn(GetDefs<DefEntity>().FindById(id), EntityKind::Run, position);
    }
    static const DefBBox* FindBox(const GameEntity& entity, const char* id)
    {
        return entity.GetDefinition()->collision.boxes.FindById(id);
    }
};
}

TEST_F(GameEntityTest, HitDoesWhatItsBoxAndItsVictimAllow)
{
    const auto nothing = [](GameEntity&) {};
    struct Case
    {
        const char* box;
        std::function<void(GameEntity&)> prepare;
        HitResult result;
        // A multiple of the strength of one hit: 0.5 for a box that lets half through, and -1 for
        // one that heals by as much as the hit would have hurt.
        float healthLost; // in hits
    };
    for (const auto& [box, prepare, result, healthLost] :
         std::initializer_list<Case>{
             {"soft", nothing, HitResult::Damaged, 1},
             {"hard", nothing, HitResult::Absorbed, 0},
             {"thick", nothing, HitResult::Damaged, 0.5f},
             {"ghost", nothing, HitResult::None, 0},
             {"other", nothing, HitResult::None, 0},
             {"well", [](GameEntity& target) { target.SetHealth(100); }, HitResult::Damaged, -1},
             {"soft", [](GameEntity& target) { target.isInvulnerable = true; }, HitResult::Absorbed, 0},
             {"soft", [](GameEntity& target) { target.ProtectFor(1); }, HitResult::Absorbed, 0},
             {"soft", [](GameEntity& target) { target.Freeze(); }, HitResult::Damaged, 0}})
    {
        // A new pair for each case, so that protection or frost from one doesn't reach the next.
        // No step is run, so the entities can't hit each other on their own.
        GameEntity& target = Add("target");
        GameEntity& thorn = Add("thorn");
        // The healing box needs a target that isn't at full health, or there would be no room for
        // the gain. That is why its case lowers the health to 100.
        prepare(target);
        const float before = target.GetHealth();
        const float strength = GetHitStrength(thorn, GetDefs<DefDamage>().FindById("heavy"));
        EXPECT_EQ(target.TakeHit(thorn, FindBox(target, box)), result) << box;
        EXPECT_NEAR(before - target.GetHealth(), strength * healthLost, 0.01f) << box;
    }
}

TEST_F(GameEntityTest, HasItsUsualBoxesUnlessItKnowsOthers)
{
    GameEntity& shell = Add("shell");
    // An empty name and an unknown one both lead to the default set. The second "shut" comes in
    // between so that "cracked" has to change the boxes back and can't pass on what was there
    // before.
    for (const auto& [context, box] : {std::pair{"shut", "hard"}, {"", "soft"}, {"shut", "hard"}, {"cracked", "soft"}})
    {
        shell.SetBoxContext(context);
        ASSERT_EQ(shell.GetBoxes().size(), 1u) << context;
        EXPECT_EQ(shell.GetBoxes()[0].definition->GetId(), box) << context;
    }
}

TEST_F(GameEntityTest, LastingTouchHurtsOnceInTwoSeconds)
{
    GameEntity& target = Add("target");
    // Only 12 and 8 away from the target, less than the 15 that half of both boxes make together,
    // so the two overlap from the start.
    Add("thorn", {312, 8});
    const float full = target.GetHealth();
    Step(3);
    const float hurt = target.GetHealth();
    EXPECT_LT(hurt, full);
    // These steps end at 103, about 1.7 s, when the touch must not hurt again. The next 25 lead to
    // 128, just past the two seconds.
    Step(100);
    EXPECT_EQ(target.GetHealth(), hurt);
    Step(25);
    EXPECT_LT(target.GetHealth(), hurt);
}

TEST_F(GameEntityTest, AttackHitsWhereTheFigureStrikes)
{
    // Ahead of the bird and above it, out of reach of the box around its position. The 30 idle
    // steps confirm that, so the later damage must come from the moving figure.
    GameEntity& target = Add("target", {363, -59});
    GameEntity& bird = Add("bird", {300, 0});
    const float full = target.GetHealth();
    Step(30);
    EXPECT_EQ(target.GetHealth(), full);
    bird.PlayAnimation("attack", false);
    Step(5);
    EXPECT_EQ(target.GetHealth(), full) << "the bird lifts its head first";
    Step(10);
    EXPECT_LT(target.GetHealth(), full);
    EXPECT_FALSE(target.FindTouchedBox(bird)) << "nothing can hit the attack";
}

TEST_F(GameEntityTest, FigureTurnsOverAndHidesWithoutAJump)
{
    GameEntity& bird = Add("bird");
    Step(2);
    // Puts size, side and visibility into one number: positive is upright, negative turned over
    // and 0 hidden. A jump in one of them thus shows as a jump of the number.
    const auto getHeight = [&bird]
    {
        const SpineInstance& figure = bird.GetSprite()->figure;
        return !figure.visible ? 0 : figure.flipY ? -figure.scale.y : figure.scale.y;
    };
    // The changes build on each other. The bird stays turned over while it is hidden, so it comes
    // back at -1 and not at 1.
    const std::pair<std::function<void()>, float> changes[] = {{[&] { bird.isFlipped = true; }, -1.0f},
                                                               {[&] { bird.isHidden = true; }, 0.0f},
                                                               {[&] { bird.isHidden = false; }, -1.0f}};
    for (const auto& [change, end] : changes)
    {
        change();
        for (int step = 0; step < 10; ++step)
        {
            const float before = getHeight();
            Step();
            // A turn from 1 to -1 is a change of 2, so at less than 0.3 a step it takes at least 7
            // of the 10 steps.
            EXPECT_LT(std::abs(getHeight() - before), 0.3f);
        }
        EXPECT_EQ(getHeight(), end);
    }
}

TEST_F(GameEntityTest, IceFreezesAndTheNextHitShatters)
{
    GameEntity& target = Add("target");
    GameEntity& icicle = Add("icicle", {0, 0});
    Step(2);
    const float full = target.GetHealth();
    EXPECT_EQ(target.TakeHit(icicle, nullptr), HitResult::Damaged);
    EXPECT_EQ(target.GetState(), EntityState::Frozen);
    // The record freezes for one second. After 50 steps the target is still frozen, and after 62
    // it has thawed.
    Step(50);
    EXPECT_EQ(target.GetState(), EntityState::Frozen);
    Step(12);
    EXPECT_EQ(target.GetState(), EntityState::Alive) << "it thaws";

    target.Freeze();
    target.TakeHit(icicle, nullptr);
    EXPECT_EQ(target.GetState(), EntityState::Shattered);
    // Neither the freezing hit nor the shattering one takes health; the end comes through the
    // state alone.
    EXPECT_EQ(target.GetHealth(), full);
    const int serial = target.GetSerial();
    Step(4);
    EXPECT_FALSE(world->Find(serial));
}

TEST_F(GameEntityTest, SoundCanEndWithItsEffect)
{
    EntityEffectAttachment glitter;
    glitter.effect = GetDefs<DefEffect>().FindById("coin_taken");
    // A loop doesn't end by itself, so the attachment can finish only if the end of the effect
    // stops the sound.
    glitter.soundCue = GetDefs<DefSoundCue>().FindById("garden"); // a loop
    glitter.stopsSoundOnFinish = true;
    GameEntity& target = Add("target");
    const int id = target.attachments.Play(glitter);
    Step(2);
    EXPECT_TRUE(target.attachments.IsPlaying(id));
    Step(60);
    // Moves the sound on by hand so that the fade can finish. The attachment notices in the steps
    // that follow.
    objects->sound.Update({}, 1); // fades out
    Step(2);
    EXPECT_FALSE(target.attachments.IsPlaying(id));
}

TEST_F(GameEntityTest, StaffIsKnockedOverAndGetsUpAgain)
{
    AddRecords("entities",
               R"({"entities": [{"id": "kick", "damage": {"emits": [{"against": [{"group": "staff"}]}]}}]})");
    GameEntity& worker = Add("flap", {700, 0}); // far enough ahead to stand up before the hero passes
    Step(3);
    const float floor = worker.GetPosition().y;
    EXPECT_EQ(worker.TakeHit(Add("kick", {0, 0}), nullptr), HitResult::Damaged);
    Step(6);
    EXPECT_LT(worker.GetPosition().y, floor - 10);
    // A failed wait is negative, so these limits check two things: that the animation comes at
    // all, and that it doesn't come too early.
    EXPECT_GE(StepUntil([&] { return worker.GetAnimation(0).View().starts_with("lie"); }), 30);
    EXPECT_GE(StepUntil([&] { return worker.GetAnimation(0) == "walk"; }), 120);
    EXPECT_TRUE(worker.IsAlive());
}

TEST_F(GameEntityTest, BodyWithoutLifeFallsAndLies)
{
    AddRecords("entities", R"({"entities": [{"id": "crate", "behavior": "standing", "health": "small",
        "sprite": {"bbox_size": {"x": 20, "y": 20}}, "physics": {"enable_on_default_die": true}}]})");
    GameEntity& crate = Add("crate", {300, -100});
    Step(2);
    crate.Kill();
    // The position of the crate when it lies: its centre is 10, half its height, above the floor.
    const float floor = world->GetView().GetFloorHeight() - 10;
    const int fall = StepUntil([&] { return crate.GetPosition().y >= floor; });
    EXPECT_GT(fall, 20);
    EXPECT_LT(fall, 70);
    Step(5);
    EXPECT_LT(crate.GetPosition().y, floor) << "it bounces";
    Step(100);
    EXPECT_EQ(crate.GetPosition().y, floor);
}

TEST_F(GameEntityTest, BadgesDrawCoinsAndMakeAGemOfSome)
{
    ASSERT_GE(StepUntil([this] { return Hero().AcceptsWaves(); }), 0);
    const Vector2 place = Body().GetPosition() + Vector2{70, -75};
    // True if the coin is gone after a second. It is placed 70 ahead of where the hero was at the
    // start and 75 above him, too high to be touched in passing.
    const auto fly = [&]
    {
        const int serial = Add("coin", place).GetSerial();
        Step(60);
        return !world->Find(serial);
    };
    EXPECT_FALSE(fly()) << "he passes below it";

    const DefBadge* gemology = GetDefs<DefBadge>().FindById("gem_nose");
    loadout.levels = {{GetDefs<DefBadge>().FindById("sticky_fingers"), MaxUpgradeLevel}, {gemology, MaxUpgradeLevel}};
    // Sets the countdown to the full interval of the badge, so that the number of coins before the
    // first gem is known.
    loadout.coinsUntilGem = int(loadout.GetValue(*gemology));
    StartRun();
    ASSERT_GE(StepUntil([this] { return Hero().AcceptsWaves(); }), 0);
    EXPECT_TRUE(fly());

    const DefEntity* gem = GetDefs<DefEntity>().FindById("gem");
    int gems = 0;
    // The exchange happens at the spawn, so the definition tells at once. Two intervals give two
    // gems: with a value of 10, the coin of fly and these 20 make 21, of which the 10th and the
    // 20th are gems.
    for (int i = 0; i < 2 * loadout.coinsUntilGem; ++i)
        gems += Add("coin").GetDefinition() == gem;
    EXPECT_EQ(gems, 2);
}

TEST_F(GameEntityTest, StepInWhichNothingHappensAsksForNoMemory)
{
    // A lab without contents keeps its own spawns from disturbing the count.
    AddRecords("labs", R"({"labs": [{"id": "empty"}]})");
    StartRun({.lab = GetDefs<DefLab>().FindById("empty")});
    ASSERT_GE(StepUntil([this] { return Hero().AcceptsWaves(); }), 0);
    const Vector2 corner = world->GetView().ToWorld({-100, -140});
    for (int i = 0; i < 30; ++i)
        Add(i % 2 ? "glover" : "coin", corner + Vector2{float(i) * 8, 0});
    Step(20); // they have just started to drift
    // Starts at the highest value so that the first window replaces it. One window of five steps
    // without an allocation is enough to pass.
    uint64_t least = std::numeric_limits<uint64_t>::max();
    for (int i = 0; i < 4; ++i) // at least one is between the hero's footsteps, whose sounds allocate
    {
        const uint64_t before = CountAllocations();
        Step(5);
        least = std::min(least, CountAllocations() - before);
    }
    EXPECT_EQ(least, 0);
}
