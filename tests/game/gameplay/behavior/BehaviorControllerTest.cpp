/*
 * Runs small behaviours written as JSON, and the game's own records, in a world with a hero, and
 * checks what has become of them after a number of steps. A test adds its records, spawns the
 * entities, steps the world and then looks at entities, score, powerups or effects. In these
 * behaviours a trigger starts tasks, and a task names the trigger to run when it ends or hears
 * something, so one trigger can set off a whole chain. Sixty steps make one second, which turns
 * the times in the records into the step counts of the tests.
 */
#include "game/gameplay/behavior/BehaviorController.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "game/defs/DefDatabase.h"
#include "game/defs/DefGFFX.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefSprite.h"
#include "game/defs/DefTaskSettings.h"
#include "game/gameplay/effects/WorldEffects.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/RunScore.h"
#include "tests/support/CompiledRecords.h"
#include "tests/support/WorldFixture.h"

#include <gmock/gmock.h>

using namespace Tavrel;

namespace
{
class BehaviorControllerTest : public WorldFixture
{
protected:
    // The run started here uses the fixture's default request and loadout. A test that changes
    // either has to call StartRun again.
    void SetUp() override
    {
        WorldFixture::SetUp();
        StartRun();
    }
    GameEntity& Add(const char* id, Vector2 position = {300, 0})
    {
        return *world->Spawn(GetDefs<DefEntity>().FindById(id), EntityKind::Run, position);
    }
    // An entity whose behaviour contains this text
    GameEntity& AddWith(const char* id, std::string_view behavior)
    {
        // The text is pasted behind the type, so it must be a list of JSON members without outer
        // braces. Behaviour and entity share the id, which lets a test spawn more of the same kind
        // later through Add. One entity is spawned right away and counts in Count.
        AddRecords("behaviors", Format(R"({"behaviors": [{"id": "{0}", "type": "custom", {1}}]})", id, behavior));
        AddRecords("entities", Format(R"({"entities": [{"id": "{0}", "behavior": "{0}"}]})", id));
        return Add(id);
    }
    int Count(const char* id) const
    {
        const DefEntity* wanted = GetDefs<DefEntity>().FindById(id);
        // Compares definitions by address, so an entity that was spawned as something else doesn't
        // count, even if it has the same behaviour.
        return int(std::count_if(world->GetEntities().begin(), world->GetEntities().end(),
                                 [=](const auto& entity) { return entity->GetDefinition() == wanted; }));
    }
};
}

TEST_F(BehaviorControllerTest, TimerSpawnsAndDies)
{
    AddWith("seed", R"(
        "tasks": [{"id": "ripen", "type": "timer", "data": {"time": {"value": 0.5}, "on_timeout": "burst"}},
                  {"id": "fruit", "type": "spawn", "data": {"entity": {"value": "gem"}, "offset": {"value": {"x": 0, "y": 30}}},
                   "on_finished": "end"},
                  {"id": "vanish", "type": "die", "data": {"mode": "destroy"}}],
        "triggers": [{"id": "start", "actions": [{"type": "start_task", "data": {"task": "ripen"}}]},
                     {"id": "burst", "actions": [{"type": "start_task", "data": {"task": "fruit"}}]},
                     {"id": "end", "actions": [{"type": "start_task", "data": {"task": "vanish"}}]}],
        "on_start": "start")");
    // The timer of 0.5 s runs for 30 steps. The checks at 28 and 34 steps lie on both sides of it,
    // with a few steps left for the chain behind the timer: burst spawns the gem, and the end of
    // that task starts the one that destroys the seed.
    Step(28);
    EXPECT_EQ(Count("gem"), 0);
    Step(6);
    EXPECT_EQ(Count("gem"), 1);
    EXPECT_EQ(Count("seed"), 0);
}

TEST_F(BehaviorControllerTest, WaitsForTheNextEventAfterReactingToOne)
{
    // The trigger "again" runs at the start and whenever the throw task finishes. It restarts that
    // same task, which then waits for the next event, and drops a gem. The start therefore
    // accounts for the first gem and each event adds one more.
    GameEntity& thrower = AddWith("thrower", R"(
        "tasks": [{"id": "throw", "type": "spine_event", "on_finished": "again"},
                  {"id": "stone", "type": "spawn", "data": {"entity": {"value": "gem"}, "spawn_on_create": true}}],
        "triggers": [{"id": "again", "actions": [{"type": "start_task", "data": {"task": "throw"}},
                                                 {"type": "start_task", "data": {"task": "stone"}}]}],
        "on_start": "again")");
    Step(2);
    for (int thrown = 1; thrown <= 3; ++thrown)
    {
        // Looks before sending the event: one gem from the start, two after the first event, three
        // after the second. A task that couldn't be restarted from its own finish would leave the
        // count at two.
        EXPECT_EQ(Count("gem"), thrown);
        thrower.GetController()->OnAnimationEvent("throw");
        Step(1);
    }
}

TEST_F(BehaviorControllerTest, HearsTheHeroBreakThroughTheWall)
{
    AddWith("plaster", R"(
        "tasks": [{"id": "listen", "type": "world_events", "data": {"on_wall_break": "fall"}},
                  {"id": "vanish", "type": "die", "data": {"mode": "destroy"}}],
        "triggers": [{"id": "start", "actions": [{"type": "start_task", "data": {"task": "listen"}}]},
                     {"id": "fall", "actions": [{"type": "start_task", "data": {"task": "vanish"}}]}],
        "on_start": "start")");
    // A second of waiting shows that the listener doesn't fire by itself. The plaster may vanish
    // only once the hero has started.
    Step(60);
    EXPECT_EQ(Count("plaster"), 1);
    StepUntil([this] { return Hero().HasStarted(); });
    Step(2);
    EXPECT_EQ(Count("plaster"), 0);
}

TEST_F(BehaviorControllerTest, ZoomsInOnWhatCausesTheEffect)
{
    // With apply_at_once the zoom needs no time to build up, so the factor can be compared exactly
    // after three steps.
    AddRecords("gffxs", R"({"gffxs": [{"id": "look", "events": [
        {"type": "zoom", "duration": 1, "zoom": {"zoom": 2, "relative": true, "apply_at_once": true}}]}]})");
    AddWith("star", R"(
        "tasks": [{"id": "shine", "type": "spawn_gffx",
                   "data": {"gffx": {"value": "look"}, "target": "spawner", "offset": {"value": {"x": 10, "y": 0}}}}],
        "triggers": [{"id": "start", "actions": [{"type": "start_task", "data": {"task": "shine"}}]}],
        "on_start": "start")");
    Step(3);
    const WorldEffects::Zoom& zoom = world->GetEffects().zoom;
    EXPECT_FLOAT_EQ(zoom.factor, 2);
    // The centre is measured from the middle of the view, so adding the middle gives a place in
    // the world. The star stands at 300 and the offset adds 10, hence 310.
    EXPECT_NEAR(zoom.centre.x + world->GetView().GetMiddle().x, 310, 30); // the view has moved on
}

// A zoom stays until the next one. Slow motion without a speed doesn't stop the run.
TEST_F(BehaviorControllerTest, ScreenEffectsLeaveTheRunGoing)
{
    // The first zoom is complete after 30 steps. The second starts at step 120 and is complete at
    // 150. The checks at 100 and 200 steps thus see the first zoom held and then the second one
    // finished, provided that the slow motion of speed 0 hasn't brought the steps to a halt.
    AddRecords("gffxs", R"({"gffxs": [{"id": "look", "events": [
        {"type": "slow_motion", "duration": 1, "slow_motion": {"speed": 0}},
        {"type": "zoom", "zoom": {"zoom": 3, "time": 0.5}},
        {"type": "zoom", "start_time": 2, "zoom": {"zoom": 1, "time": 0.5}}]}]})");
    WorldEffects& effects = world->GetEffects();
    effects.PlayScreenEffect(GetDefs<DefGFFX>().FindById("look"), {});
    Step(100);
    EXPECT_FLOAT_EQ(effects.zoom.factor, 3);
    Step(100);
    EXPECT_FLOAT_EQ(effects.zoom.factor, 1);
}

TEST(ParamCache, SettingsShareTheRollOfTheirVariable)
{
    VariableValue size;
    // With so wide a spread, two separate rolls would hardly ever agree. Equal results mean that
    // the cache rolled once for the variable and gave both settings the same number.
    size.numberSpread = 100;
    size.hasNumberSpread = true;
    TaskParam<float> width, height;
    width.source = height.source = ParamSource::Entity;
    ParamCache cache;
    EXPECT_EQ(cache.Read(width, &size), cache.Read(height, &size));
}

// An action that starts a task overrides the task's value; an entity overrides its behaviour's.
TEST_F(BehaviorControllerTest, NearestValueOfASettingCounts)
{
    // The placeholders are {0} for the parameters that the action hands to the task, {1} for
    // whether the setting looks among the task's parameters or the variables of the behaviour, and
    // {2} for the name it looks up. The other braces belong to the JSON.
    constexpr std::string_view Behavior = R"(
        "variables": [{"id": "size", "type": "float", "float": 3}],
        "tasks": [{"id": "grow", "type": "set_sprite_scale2",
                   "parameters": [{"id": "scale", "type": "float", "float": 2}],
                   "data": {"scale": {"use_var_context": {1}, "var": "{2}"}}}],
        "triggers": [{"id": "start", "actions": [{"type": "start_task", "data": {"task": "grow", "parameters": [{0}]}}]}],
        "on_start": "start")";
    // Has the name and the type of the task's own parameter, so its 5 replaces the task's 2.
    constexpr const char* Given = R"({"var": {"id": "scale", "type": "float", "float": 5}, "ref": "scale"})";
    // Has the right name but is an int where the task's parameter is a float. It must be ignored,
    // which leaves the task's 2.
    constexpr const char* OfOtherType = R"({"var": {"id": "scale", "type": "int", "int": 5}, "ref": "scale"})";
    GameEntity& given = AddWith("given", Format(Behavior.data(), Given, 1, "scale").View());
    GameEntity& usual = AddWith("usual", Format(Behavior.data(), OfOtherType, 1, "scale").View());
    // Without the task's context the setting reads the behaviour's variable, which is 3.
    GameEntity& plain = AddWith("plain", Format(Behavior.data(), "", 0, "size").View());
    // Uses the behaviour of "plain" but gives size its own value, so the same task now reads 4
    // instead of 3.
    AddRecords("entities", R"({"entities": [{"id": "tall", "behavior": "plain",
                               "behavior_variables": [{"id": "size", "type": "float", "float": 4}]}]})");
    GameEntity& tall = Add("tall");
    Step(2);
    EXPECT_EQ(given.GetScale(), 5);
    EXPECT_EQ(usual.GetScale(), 2);
    EXPECT_EQ(plain.GetScale(), 3);
    EXPECT_EQ(tall.GetScale(), 4);
}

TEST_F(BehaviorControllerTest, ChildrenHearTheirParentAndAnswer)
{
    AddRecords("custom_events", R"({"custom_events": [{"id": "supper"}]})");
    // AddWith also spawns a child of its own here, besides defining it. Nobody bore that one, so
    // the event sent to the parent's offspring must pass it by.
    AddWith("child", R"(
        "tasks": [{"id": "ear", "type": "custom_event_listener",
                   "data": {"custom_event": "supper", "from": "ancestry", "on_listened": "come"}},
                  {"id": "vanish", "type": "die", "data": {"mode": "destroy"}}],
        "triggers": [{"id": "start", "actions": [{"type": "start_task", "data": {"task": "ear"}}]},
                     {"id": "come", "actions": [{"type": "start_task", "data": {"task": "vanish"}}]}],
        "on_start": "start")");
    // Bears two children and calls them after 0.2 s. Two answers within a second run "content",
    // which raises the counter; a timeout would run "worry", which does nothing, so a missing
    // answer shows as a counter of 0.
    GameEntity& parent = AddWith("parent", R"(
        "tasks": [{"id": "bear", "type": "spawn", "data": {"entity": {"value": "child"}}},
                  {"id": "wait", "type": "timer", "data": {"time": {"value": 0.2}, "on_timeout": "call"}},
                  {"id": "call", "type": "custom_event_sender", "data": {"custom_event": "supper", "to": "offspring",
                   "expected_acks": {"value": 2}, "timeout": {"value": 1.0}, "on_all_acks": "content", "on_timeout": "worry"}}],
        "triggers": [{"id": "start", "actions": [{"type": "start_task", "data": {"task": "bear"}},
                                                 {"type": "start_task", "data": {"task": "bear"}},
                                                 {"type": "start_task", "data": {"task": "wait"}}]},
                     {"id": "call", "actions": [{"type": "start_task", "data": {"task": "call"}}]},
                     {"id": "content", "actions": [{"type": "inc_counter", "data": {"inc_counter_counter": "meals"}}]},
                     {"id": "worry", "actions": []}],
        "counters": [{"id": "meals"}],
        "on_start": "start")");
    // The call comes after 12 steps. At 10 steps the two children and the orphan are still there;
    // at 20 the two have heard the call and vanished.
    Step(10);
    EXPECT_EQ(Count("child"), 3) << "with one that has no parent";
    Step(10);
    EXPECT_EQ(Count("child"), 1) << "who doesn't listen to others";
    const auto& controller = static_cast<BehaviorController&>(*parent.GetController());
    EXPECT_EQ(controller.GetCounter(controller.GetBehavior()->counters.FindById("meals")), 1);
}

TEST_F(BehaviorControllerTest, CoinGoesToTheHeroWhoTouchesIt)
{
    // StepUntil returns the number of steps it took, or a negative number if the condition didn't
    // come true, hence the comparison with 0.
    ASSERT_GE(StepUntil([this] { return Hero().AcceptsWaves(); }), 0);
    Add("coin", Body().GetPosition() + Vector2{60, 0});
    // Negative y is up, so this coin hangs 150 above the hero's height. It must still be there
    // when he has passed, while the one ahead of him is taken.
    Add("coin", Body().GetPosition() + Vector2{60, -150});
    Step(60);
    EXPECT_EQ(world->GetScore().GetCoins(), 1);
    EXPECT_EQ(Count("coin"), 1);
}

TEST_F(BehaviorControllerTest, CaughtCoinFliesOnlyWhereTheDisplayCountsIt)
{
    const auto mode = [](const char* id) { return RunRequest{.gameMode = GetDefs<DefGameMode>().FindById(id)}; };
    // Each request is paired with whether its run shows a coin counter. The coin must raise the
    // score in all three runs, but only with a counter does the entity remain for its flight.
    for (const auto& [request, hasCounter] :
         {std::pair{mode("glove_storm"), true}, {mode("one_heart"), false}, {{.kind = RunKind::BossRush}, false}})
    {
        SCOPED_TRACE(int(request.kind));
        StartRun(request);
        ASSERT_GE(StepUntil([this] { return Hero().AcceptsWaves(); }), 0);
        Add("coin", Body().GetPosition());
        Step(3);
        EXPECT_GT(world->GetScore().GetCoins(), 0);
        // Three steps after the touch the coin is either still on its way to the counter, which
        // gives 1, or already gone, which gives 0.
        EXPECT_EQ(Count("coin"), int(hasCounter));
    }
}

TEST_F(BehaviorControllerTest, MagnetPullsCoinsUntilItsTimeIsOver)
{
    ASSERT_GE(StepUntil([this] { return Hero().AcceptsWaves(); }), 0);
    const auto catchesCoin = [this]
    {
        // Compares with the score before the coin was added, since the coins of earlier calls stay
        // in the score.
        const int coins = world->GetScore().GetCoins();
        // Far enough above the hero's path that he passes below it without the magnet, as the
        // first and the last call confirm.
        Add("coin", Body().GetPosition() + Vector2{300, -120});
        Step(90);
        return world->GetScore().GetCoins() > coins;
    };
    EXPECT_FALSE(catchesCoin());
    world->GetPowerups().Give(GetDefs<DefPowerup>().FindById("magnet"), true);
    EXPECT_TRUE(catchesCoin());
    world->GetPowerups().End();
    EXPECT_FALSE(catchesCoin());
}

TEST_F(BehaviorControllerTest, BubbleGivesThePowerupThatItShows)
{
    // The levels have to be in the loadout before StartRun, because the run from SetUp began
    // without them.
    for (const char* id : {"big_burp", "twin_bottle", "cap_rain", "lucky_cap"})
        loadout.levels[GetDefs<DefPowerup>().FindById(id)] = 0;
    StartRun();
    ASSERT_GE(StepUntil([this] { return Hero().AcceptsWaves(); }), 0);
    for (int i = 0; i < 6; ++i)
    {
        const GameEntity& bubble = Add("powerup", Body().GetPosition() + Vector2{150, 0});
        Step(10);
        // Keeps a copy of the name, as the bubble may be gone by the time its powerup is active.
        const AsciiString shown = bubble.GetAnimation(0);
        ASSERT_GE(StepUntil([this] { return world->GetPowerups().GetActive(); }), 0);
        EXPECT_EQ(world->GetPowerups().GetActive()->GetId(), shown);
        // The powerup must end before the next round. Otherwise the next StepUntil would find the
        // old one still active and return before the new bubble is touched.
        world->GetPowerups().End();
        Step(60);
    }
}

TEST_F(BehaviorControllerTest, MaySpawnWhenAPowerupEnds)
{
    constexpr int Trees = 40; // enough to make the world's list grow
    AddWith("tree", R"(
        "tasks": [{"id": "fruit", "type": "spawn", "data": {"entity": {"value": "gem"}, "spawn_on_create": true}}],
        "triggers": [{"id": "drop", "actions": [{"type": "start_task", "data": {"task": "fruit"}}]}],
        "on_powerup_finish": "drop")");
    // Starts at 1 because AddWith has already spawned the first tree.
    for (int i = 1; i < Trees; ++i)
        Add("tree");
    world->GetPowerups().Give(GetDefs<DefPowerup>().FindById("magnet"), true);
    world->GetPowerups().End();
    // There is no Step after End, so the gems must have been spawned during that call, while the
    // trees were being told. A walk through the world's list that can't bear additions would break
    // here.
    EXPECT_EQ(Count("gem"), Trees);
}

// Players must be able to see attacks coming: the warning in the record lasts at least 0.4 s.
// With their animation, or with a sign that comes when they do
TEST_F(BehaviorControllerTest, EnemiesWarnBeforeTheyStrike)
{
    constexpr int ShortestWarning = 24; // steps: 0.4 seconds
    constexpr int MostSteps = 600;
    int strikers = 0;
    for (const DefEntity& definition : GetDefs<DefEntity>())
    {
        const DefSprite* sprite = definition.sprite.sprite.Get();
        // Leaves out what isn't an enemy and what lacks either animation, since the wait below is
        // measured between the two.
        if (definition.enemyTags.empty() || !sprite || !sprite->animations.FindById("warning") ||
            !sprite->animations.FindById("attack"))
            continue;
        SCOPED_TRACE(definition.GetId().CString());
        const char* id = definition.GetId().CString();
        GameEntity& enemy = Add(id, {world->GetView().GetRightEdge() - 60, 0});
        bool hasWarned = false;
        // A task that shows a warning sign counts as a warning from the moment the enemy appears.
        // For such an enemy the count runs from its spawn unless its warning animation starts it
        // anew.
        for (const DefTask& task : definition.behavior->tasks)
            hasWarned |= task.Find<WarningMsgSettings>() != nullptr;
        int sinceWarning = 0;
        for (int i = 0; i < MostSteps && enemy.GetAnimation(0) != "attack"; ++i, ++sinceWarning)
        {
            const bool isWarning = enemy.GetAnimation(0) == "warning";
            Step(1);
            // Has to come before anything else reads the enemy, including the loop's condition,
            // because the entity may no longer exist. The check behind the loop is there for the
            // same reason.
            if (Count(id) == 0)
                break; // it has left
            // Reacts to the change into the animation and not to its presence, so a long warning
            // is measured from its beginning. A second warning starts the count again.
            if (!isWarning && enemy.GetAnimation(0) == "warning")
            {
                sinceWarning = 0;
                hasWarned = true;
            }
        }
        if (Count(id) == 0)
            continue;
        if (enemy.GetAnimation(0) == "attack")
        {
            EXPECT_TRUE(hasWarned);
            EXPECT_GE(sinceWarning, ShortestWarning);
            // Counted so that the test can't pass merely because no enemy got as far as an attack.
            ++strikers;
        }
        enemy.Remove();
    }
    EXPECT_GE(strikers, 10) << "most enemies strike within the time";
}

// One task of each kind that moves, rotates or changes an entity, and its result after a while.
TEST_F(BehaviorControllerTest, TaskDoesWhatItsSettingsSay)
{
    // The view moves along with the run, so places are compared within the view. Its middle is {0,
    // 0}, where the cases start.
    const auto place = [](GameEntity& entity) { return entity.GetPositionIn(Coordinates::View); };
    const auto isAt = [=](float x, float y) {
        return [=](GameEntity& entity) { return (place(entity) - Vector2{x, y}).Length() < 1.5f; };
    };
    // Rotation is in radians and isn't wrapped: turning counter-clockwise to 90 degrees ends at
    // -270.
    const auto isTurned = [](float degrees)
    { return [=](GameEntity& entity) { return std::abs(entity.GetRotation() * 57.29578f - degrees) < 0.5f; }; };
    const auto hasHealth = [](int percent)
    { return [=](GameEntity& entity) { return entity.GetHealthPercent() == percent; }; };
    struct Case
    {
        // The quoted type of the task, followed by its further members if it has some. The record
        // built below supplies the opening and the closing brace.
        const char* task;
        int steps;
        std::function<bool(GameEntity&)> isDone;
    };
    // Angle 0 points left and 90 up. Speed 60 covers 60 in 60 steps, or half of that if it takes
    // the whole second to build up. The dest_pos is a share of the view: 0.5 and -0.5 end at 126
    // and -84. An acceleration of 120 gives 61 and not 60, because each step adds speed before it
    // moves: 120 / 3600 * (1 + 2 + ... + 60) = 61. Falling cases end on the floor, at 152.
    const Case cases[] = {
        // they start in the middle of the view
        {R"("move", "data": {"angle": {"value": 0}, "speed": {"value": 60}})", 60, isAt(-60, 0)},
        {R"("move", "data": {"angle": {"value": 90}, "speed": {"value": 60}})", 60, isAt(0, -60)},
        {R"("move", "data": {"speed": {"value": 60}, "time_accel": {"value": 1}})", 60, isAt(-30, 0)},
        {R"("move", "data": {"dir_mode": "dest_pos", "dest_pos": {"value": {"x": 0.5, "y": -0.5}},
                             "speed": {"value": 200}, "distance_decel": {"value": 40}})",
         200, isAt(126, -84)},
        {R"("move", "data": {"dir_mode": "circle", "circle_radius": {"value": 40}, "speed": {"value": 0.5}})", 60,
         isAt(-40, 0)},
        {R"("move", "data": {"dir_mode": "follow_entity", "follow_entity_start_teleport": {"value": true},
                             "follow_entity_start_offset": {"value": {"x": 50, "y": 0}}})",
         30, [this](GameEntity& entity) { return std::abs(entity.GetPosition().x - Body().GetPosition().x - 50) < 6; }},
        {R"("move_accel", "data": {"angle": {"value": -90}, "amount": {"value": 120}})", 60, isAt(0, 61)},
        {R"("move_accel", "data": {"angle": {"value": -90}, "amount": {"value": 500},
                                   "ground": {"enabled": {"value": true}, "restitution_x": {"value": 0}}})",
         90, isAt(0, 152)},
        {R"("move_path", "data": {"points": [{"xy": {"x": 60, "y": 0}}], "speed": {"value": 4}})", 26,
         [=](GameEntity& entity) { return place(entity).x > 30 && place(entity).x < 70; }},
        {R"("move_teleport", "data": {"coordinates": "view", "position": {"value": {"x": 30, "y": 40}}})", 2,
         isAt(30, 40)},
        {R"("apply_gravity")", 90, isAt(0, 152)},
        {R"("rotate", "data": {"speed": {"value": 1}})", 60, isTurned(57.3f)},
        {R"("change_rotation", "data": {"rotation": {"value": 90}})", 30, isTurned(90)},
        {R"("change_rotation", "data": {"rotation": {"value": 90}, "direction": "counter_clockwise"})", 90,
         isTurned(-270)},
        {R"("change_rotation", "data": {"rotation": {"value": -60}, "rotation_mode": "accel"})", 120, isTurned(-60)},
        {R"("refill_health", "data": {"type": "decrease", "amount_type": "percentage", "amount": {"value": 40},
                                      "time": {"value": 0.5}})",
         40, hasHealth(60)},
        {R"("set_bbox_scale", "data": {"scale": {"value": 2}, "transition_time": 0.5})", 40,
         [](GameEntity& entity) { return entity.GetBoxScale() == 2; }},
        {R"("increase_sprite_scale", "data": {"scale": {"value": -0.5}})", 3,
         [](GameEntity& entity) { return entity.GetScale() == 0.5f; }}};
    ASSERT_GE(StepUntil([this] { return Hero().AcceptsWaves(); }), 0);
    int number = 0;
    for (const auto& [task, steps, isDone] : cases)
    {
        // The number gives each case records of its own, so that a case can't pick up the
        // behaviour of the one before.
        const AsciiString name = Format("case_{0}", ++number);
        AddRecords("behaviors", Format(R"({"behaviors": [{"id": "{0}", "type": "custom", "on_start": "start",
            "tasks": [{"id": "task", "type": {1}}],
            "triggers": [{"id": "start", "actions": [{"type": "start_task", "data": {"task": "task"}}]}]}]})",
                                       name, task));
        AddRecords("entities", Format(R"({"entities": [{"id": "{0}", "behavior": "{0}", "health": "boss"}]})", name));
        GameEntity& entity = Add(name.CString(), world->GetView().ToWorld({}));
        const int serial = entity.GetSerial();
        Step(steps);
        // Looks the entity up by its serial before isDone uses the reference, which would be
        // invalid if the entity had died on the way.
        ASSERT_TRUE(world->Find(serial)) << task;
        EXPECT_TRUE(isDone(entity)) << task << ": " << place(entity).x << ", " << place(entity).y << " turned by "
                                    << entity.GetRotation();
        entity.Remove();
    }
}

// Everything that the records name must exist: animations of their figures, and code for their tasks.
TEST_F(BehaviorControllerTest, EveryEntityOfTheGameFindsWhatItsRecordNames)
{
    // Static, so that the lambda below can reach it without a capture. It outlives the test, hence
    // the clearing, which matters if the test is repeated in one process.
    static std::vector<std::string> complaints;
    complaints.clear();
    const LogSink former = SetLogSink(
        [](std::string_view line)
        {
            if (line.starts_with("Entity \"") || line.starts_with("Behaviour \""))
                complaints.emplace_back(line);
        });
    for (const DefEntity& entity : GetDefs<DefEntity>())
    {
        // The hero's definition is left out, as he is in the run already.
        if (&entity == Body().GetDefinition())
            continue;
        GameEntity& born = *world->Spawn(&entity, EntityKind::Run, world->GetView().ToWorld({150, 0}));
        const int serial = born.GetSerial();
        Step(120);
        // Within two seconds the entity may have left or died, so it is looked up again. One that
        // still lives is killed and given another second, so that what its record names for its
        // death is tried as well.
        if (GameEntity* living = world->Find(serial))
        {
            living->Kill();
            Step(60);
        }
        // Clears away what the entity has left or spawned, and heals the hero. Otherwise the
        // damage of many entities would add up until he died in the middle of the list.
        world->ClearEntities({}, nullptr);
        Body().SetHealth(Body().GetMaxHealth());
    }
    // The sink is shared by the whole process, so the former one must be back before other tests
    // log.
    SetLogSink(former);
    EXPECT_THAT(complaints, testing::IsEmpty());
}
