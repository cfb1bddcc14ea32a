#include "game/gameplay/behavior/BehaviorController.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "game/defs/DefDatabase.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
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
    void SetUp() override
    {
        WorldFixture::SetUp();
        StartRun();
    }
    GameEntity& Add(const char* id, Vector2 position = {300, 0})
    {
        return *world->Spawn(GetDefs<DefEntity>().FindById(id), EntityKind::Run, position);
    }
    // An entity that does what the text says, besides being there
    GameEntity& AddWith(const char* id, std::string_view behavior)
    {
        AddRecords("behaviors", Format(R"({"behaviors": [{"id": "{0}", "type": "custom", {1}}]})", id, behavior));
        AddRecords("entities", Format(R"({"entities": [{"id": "{0}", "behavior": "{0}"}]})", id));
        return Add(id);
    }
    int Count(const char* id) const
    {
        const DefEntity* wanted = GetDefs<DefEntity>().FindById(id);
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
    Step(28);
    EXPECT_EQ(Count("gem"), 0);
    Step(6);
    EXPECT_EQ(Count("gem"), 1);
    EXPECT_EQ(Count("seed"), 0);
}

// A value comes from the action that starts the task, else from the task; from the entity, else from its behaviour.
TEST_F(BehaviorControllerTest, NearestValueOfASettingCounts)
{
    constexpr std::string_view Behavior = R"(
        "variables": [{"id": "size", "type": "float", "float": 3}],
        "tasks": [{"id": "grow", "type": "set_sprite_scale2",
                   "parameters": [{"id": "scale", "type": "float", "float": 2}],
                   "data": {"scale": {"use_var_context": {1}, "var": "{2}"}}}],
        "triggers": [{"id": "start", "actions": [{"type": "start_task", "data": {"task": "grow", "parameters": [{0}]}}]}],
        "on_start": "start")";
    constexpr const char* Given = R"({"var": {"id": "scale", "type": "float", "float": 5}, "ref": "scale"})";
    constexpr const char* OfOtherType = R"({"var": {"id": "scale", "type": "int", "int": 5}, "ref": "scale"})";
    GameEntity& given = AddWith("given", Format(Behavior.data(), Given, 1, "scale").View());
    GameEntity& usual = AddWith("usual", Format(Behavior.data(), OfOtherType, 1, "scale").View());
    GameEntity& plain = AddWith("plain", Format(Behavior.data(), "", 0, "size").View());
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
    AddWith("child", R"(
        "tasks": [{"id": "ear", "type": "custom_event_listener",
                   "data": {"custom_event": "supper", "from": "ancestry", "on_listened": "come"}},
                  {"id": "vanish", "type": "die", "data": {"mode": "destroy"}}],
        "triggers": [{"id": "start", "actions": [{"type": "start_task", "data": {"task": "ear"}}]},
                     {"id": "come", "actions": [{"type": "start_task", "data": {"task": "vanish"}}]}],
        "on_start": "start")");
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
    Step(10);
    EXPECT_EQ(Count("child"), 3) << "with one that has no parent";
    Step(10);
    EXPECT_EQ(Count("child"), 1) << "who doesn't listen to others";
    const auto& controller = static_cast<BehaviorController&>(*parent.GetController());
    EXPECT_EQ(controller.GetCounter(controller.GetBehavior()->counters.FindById("meals")), 1);
}

TEST_F(BehaviorControllerTest, CoinGoesToTheHeroWhoTouchesIt)
{
    ASSERT_GE(StepUntil([this] { return Hero().AcceptsWaves(); }), 0);
    Add("coin", Body().GetPosition() + Vector2{60, 0});
    Add("coin", Body().GetPosition() + Vector2{60, -150});
    Step(60);
    EXPECT_EQ(world->GetScore().GetCoins(), 1);
    EXPECT_EQ(Count("coin"), 1);
}

// Nobody is hurt by what he couldn't see coming: the record's warning is there for at least 0.4 s.
TEST_F(BehaviorControllerTest, EnemiesWarnBeforeTheyStrike)
{
    for (const char* id : {"glover", "petri", "pinch", "vendetta", "belchior"})
    {
        GameEntity& enemy = Add(id, {world->GetView().GetRightEdge() - 60, 0});
        const auto plays = [&](const char* anim) { return enemy.GetAnimation(0) == anim; };
        ASSERT_GE(StepUntil([&] { return plays("warning"); }), 0) << id;
        EXPECT_GE(StepUntil([&] { return plays("attack"); }), 24) << id;
        enemy.Remove();
    }
}

// What the records name is there: animations of their figures, tasks that something carries out.
TEST_F(BehaviorControllerTest, EveryEntityOfTheGameFindsWhatItsRecordNames)
{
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
        if (&entity == Body().GetDefinition())
            continue;
        GameEntity& born = *world->Spawn(&entity, EntityKind::Run, world->GetView().ToWorld({150, 0}));
        const int serial = born.GetSerial();
        Step(120);
        if (GameEntity* living = world->Find(serial))
        {
            living->Kill();
            Step(60);
        }
        world->ClearEntities({}, nullptr);
        Body().SetHealth(Body().GetMaxHealth());
    }
    SetLogSink(former);
    EXPECT_THAT(complaints, testing::IsEmpty());
}
