/*
 * Plays a controller and on-screen buttons to the game's input and checks what is down, what was
 * just pressed and what is kept for a waiting run. The tests set a state, call Step, and read the
 * result for that frame.
 */
#include "game/gameplay/world/GameInput.h"

#include "engine/platform/ios/AppEventHub.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Tavrel
{
class GameButtons : public InterfaceFixture
{
protected:
    GameButtons()
    {
        // The bindings have to exist before GameInput is created, which is when it reads them.
        AddFile("config/game/input.txt", "weapon: Gamepad_Y; down\nstick_x: Gamepad_LeftStickX; move\n");
        input.emplace();
    }

    void Step(bool isRunning = true)
    {
        // The devices are read first, so that GameInput works with the state of this frame and not
        // of the last.
        InputManager::GetInstance().Update(controllers);
        buttons().Update(isRunning);
    }
    static GameInput& buttons() { return *GameInput::GetInstance(); }

    std::vector<App::Controller> controllers{1};
    std::optional<GameInput> input;
};

TEST_F(GameButtons, PressCountsForOneFrame)
{
    controllers[0].buttons[size_t(App::ControllerButton::Y)] = true;
    Step();
    // Y also counts as Skip, although the file binds it only to the weapon.
    for (const auto button : {GameInputButton::Weapon, GameInputButton::Skip})
    {
        EXPECT_TRUE(buttons().IsDown(button));
        EXPECT_TRUE(buttons().WasPressed(button));
    }
    Step();
    EXPECT_TRUE(buttons().IsDown(GameInputButton::Weapon));
    EXPECT_FALSE(buttons().WasPressed(GameInputButton::Weapon));
    controllers.clear(); // pulled out
    Step();
    EXPECT_FALSE(buttons().IsDown(GameInputButton::Weapon));
}

TEST_F(GameButtons, TapWithinAFrameCounts)
{
    buttons().SetVirtualDown(GameInputButton::Jump, true);
    // Both changes come before the update, so the final state alone would hide the tap. It still
    // counts as down for one frame.
    buttons().SetVirtualDown(GameInputButton::Jump, false);
    Step();
    EXPECT_TRUE(buttons().IsDown(GameInputButton::Jump));
    Step();
    EXPECT_FALSE(buttons().IsDown(GameInputButton::Jump));
}

TEST_F(GameButtons, StickHasToBePushedHalfWay)
{
    // The stick has to go beyond one half: exactly 0.5 in either direction isn't enough.
    for (const auto& [value, isLeft, isRight] :
         {std::tuple{0.5f, false, false}, {0.51f, false, true}, {-0.5f, false, false}, {-0.51f, true, false}})
    {
        controllers[0].leftX = value;
        Step();
        EXPECT_EQ(buttons().IsDown(GameInputButton::Left), isLeft) << value;
        EXPECT_EQ(buttons().IsDown(GameInputButton::Right), isRight) << value;
    }
}

TEST_F(GameButtons, RunThatWaitsStillSeesAPress)
{
    buttons().SetVirtualDown(GameInputButton::Jump, true);
    // The press comes and goes while the run waits. It's reported only once a step runs again, and
    // then stays until ClearLatchedPresses.
    Step(false);
    buttons().SetVirtualDown(GameInputButton::Jump, false);
    Step(false);
    EXPECT_FALSE(buttons().WasPressedLatched(GameInputButton::Jump));
    Step(true);
    EXPECT_TRUE(buttons().WasPressedLatched(GameInputButton::Jump));
    buttons().ClearLatchedPresses();
    EXPECT_FALSE(buttons().WasPressedLatched(GameInputButton::Jump));
}
}
