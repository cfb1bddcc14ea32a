/*
 * Puts the hero on vehicles that are steered by a move_input task and checks how each kind answers
 * the button, an event, a smash and its own removal. Ride writes the records for a new vehicle,
 * starts a run, waits until the hero flies and mounts him, and the tests then press and step.
 * Positions are read as y, which is 0 in the middle and grows downwards to the floor at 152.
 */
#include "engine/core/Format.h"
#include "game/defs/DefEntity.h"
#include "game/defs/DefIdentities.h"
#include "game/defs/DefTaskSettings.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "tests/support/CompiledRecords.h"
#include "tests/support/WorldFixture.h"

using namespace Tavrel;

namespace
{
class RideTaskTest : public WorldFixture
{
protected:
    // Mounts a vehicle with a height of 40.
    GameEntity& Ride(const char* settings)
    {
        // A fresh number keeps the records of several rides in one test apart. It has to stay a
        // single digit, because c1, a zero and one digit complete the twelve places of the guid's
        // last group.
        const AsciiString number = Format("{0}", ++vehicles);
        const auto guid = [&](const char* part)
        { return Format("00000000-0000-0000-0000-00000000{0}0{1}", part, number); };
        // When the behaviour starts, trigger c3 runs and starts task c2, which does the steering.
        // The settings become the members of the task's data, so "type": "mech" arrives as
        // {"type": "mech"}.
        AddRecords("behaviors", Format(R"({"behaviors": [{"guid": "{0}", "id": "ride_{3}", "type": "custom",
            "tasks": [{"guid": "{1}", "id": "steer", "type": "move_input", "data": {{4}}}],
            "triggers": [{"guid": "{2}", "id": "start",
                          "actions": [{"type": "start_task", "data": {"task": "{1}"}}]}],
            "on_start": "{2}"}]})",
                                       guid("c1"), guid("c2"), guid("c3"), number, settings));
        AddRecords("entities", Format(R"({"entities": [{"guid": "{0}", "id": "vehicle_{1}", "behavior": "{2}",
                                          "collision": {"ground_ceiling_size": 20}}]})",
                                      guid("c4"), number, guid("c1")));
        StartRun();
        StepUntil([this] { return Hero().GetState() == JetpackHero::State::Flying; });
        Hero().MountVehicle(GetDefs<DefEntity>().FindById(Format("vehicle_{0}", number).View()));
        // The vehicle is asked for only after two steps, when the mounting has taken place.
        Step(2);
        return *Hero().GetVehicle();
    }
    int vehicles = 0;

    void Press(int steps)
    {
        Hold(true);
        Step(steps);
        Hold(false);
        // One more step lets the vehicle notice the release, so Press(20) takes 21 steps.
        Step();
    }
};
}

TEST_F(RideTaskTest, EachVehicleAnswersTheButtonInItsWay)
{
    // Half the vehicle's height above the floor: its middle rests at 132, or at -132 under the
    // ceiling.
    constexpr float Floor = 152 - 20;
    struct Case
    {
        const char* settings;
        float before; // height of its middle after two seconds without a press
        float after;  // height shortly after a press
    };
    for (const auto& [settings, before, after] :
         {Case{R"("type": "mech", "post_boost": 0.9)", Floor, 55},
          {R"("type": "jetpack")", Floor, 110},
          {R"("type": "jetpack", "jetpack_flip_y": true)", -Floor, -110},
          {R"("type": "gravity")", Floor, 37},
          {R"("type": "dino")", Floor, 45},
          {R"("type": "void_jumper", "void_jumper_position_top": -90, "void_jumper_position_bottom": 90)", 0, -90}})
    {
        GameEntity& vehicle = Ride(settings);
        Step(120);
        EXPECT_NEAR(vehicle.GetPosition().y, before, 1) << settings;
        // Noted before the press, to see that the vehicle also keeps moving forward while it
        // answers.
        const float x = vehicle.GetPosition().x;
        Press(20);
        EXPECT_NEAR(vehicle.GetPosition().y, after, 25) << settings;
        EXPECT_GT(vehicle.GetPosition().x, x + 60) << settings;
        EXPECT_LT((Body().GetPosition() - vehicle.GetPosition()).Length(), 15) << "the hero sits on it";
    }
}

TEST_F(RideTaskTest, GravityTurnsOverOnceForAnEvent)
{
    AddRecords("custom_events",
               R"({"custom_events": [{"guid": "00000000-0000-0000-0000-0000000000e1", "id": "turn"}]})");
    // The suit listens for the same event that it sends when it turns. If it answered its own, it
    // would end up on the floor again.
    GameEntity& suit = Ride(R"("type": "gravity", "graviy_event_listen": "00000000-0000-0000-0000-0000000000e1",
                               "graviy_event_send": "00000000-0000-0000-0000-0000000000e1")");
    Step(60);
    world->SendCustomEvent(*GetDefs<DefCustomEvent>().FindById("turn"), Body(), EventAudience::World);
    Step(120);
    EXPECT_FLOAT_EQ(suit.GetPosition().y, 20 - 152) << "its own event doesn't turn it back";
}

TEST_F(RideTaskTest, HamsterBouncesHigherAfterASmash)
{
    const GameEntity& vehicle = Ride(R"("type": "hamster", "hamster_increasing_factor": 4)");
    const auto findTop = [&]
    {
        // Up is negative, so the top is the smallest y. The search begins at the floor line, which
        // is lower than the vehicle's middle can get.
        float top = 152;
        for (int i = 0; i < 40; ++i, Step())
            top = std::min(top, vehicle.GetPosition().y);
        return top;
    };
    Step(60);
    const float usual = findTop();
    // The press has to come near the top of a bounce, within 3 units of the usual one, so that the
    // smash has a height to fall from.
    StepUntil([&] { return vehicle.GetPosition().y < usual + 3; });
    Press(1);
    EXPECT_LT(findTop(), usual - 20);
}

TEST_F(RideTaskTest, LosingTheVehicleProtectsTheHeroForAMoment)
{
    GameEntity& vehicle = Ride(R"("type": "mech")");
    EXPECT_TRUE(Body().isHidden);
    vehicle.Remove();
    Step(3);
    EXPECT_EQ(Hero().GetState(), JetpackHero::State::Flying);
    EXPECT_FALSE(Body().isHidden);
    EXPECT_TRUE(Body().IsImmune());
}
