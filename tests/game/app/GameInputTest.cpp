/*
 * Checks how keys, gamepad and virtual buttons become the game's own buttons. The fixture supplies
 * a small mapping and creates GameInput for each test; Step updates the raw input before the
 * buttons, so that a change counts in the same step.
 */
#include "game/app/GameInput.h"

#include "tests/engine/ui/DeviceFixture.h"

namespace Tavrel
{
class GameButtons : public DeviceFixture
{
protected:
    GameButtons()
    {
        // The mapping has to be in place before Create.
        AddFile("config/game/input.txt", "weapon: Gamepad_B; down\nstick_x: Gamepad_LeftStickX; move\n");
        GameInput::Create();
    }
    ~GameButtons() override { GameInput::Destroy(); }

    void Step(bool isRunning = true)
    {
        input.Update(1.0f / 60);
        buttons().Update(isRunning);
    }
    static GameInput& buttons() { return *GameInput::GetInstance(); }
};

TEST_F(GameButtons, PressCountsForOneFrame)
{
    Hold(App::ControllerButton::B);
    Step();
    // The mapping names B for the weapon alone, yet the same press also counts as Skip.
    for (const auto button : {GameInputButton::Weapon, GameInputButton::Skip})
    {
        EXPECT_TRUE(buttons().IsDown(button));
        EXPECT_TRUE(buttons().WasPressed(button));
    }
    Step();
    EXPECT_TRUE(buttons().IsDown(GameInputButton::Weapon));
    EXPECT_FALSE(buttons().WasPressed(GameInputButton::Weapon));
    Hold(App::ControllerButton::B, false);
    Step();
    EXPECT_FALSE(buttons().IsDown(GameInputButton::Weapon));

    GetAppEventHub().keyChanged(App::Key::Escape, true);
    Step();
    EXPECT_TRUE(buttons().WasPressed(GameInputButton::Pause));
    EXPECT_TRUE(buttons().WasPressed(GameInputButton::Skip));
}

TEST_F(GameButtons, StickHasToBePushedHalfWay)
{
    controllers.resize(1);
    // Exactly half way doesn't count yet: 0.5 leaves both directions up, 0.51 presses Right and
    // -0.51 presses Left.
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
    // Press and release both happen while the run waits. The press is kept, shows at the first
    // running step and stays until it is cleared.
    buttons().SetVirtualDown(GameInputButton::Jump, true);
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
