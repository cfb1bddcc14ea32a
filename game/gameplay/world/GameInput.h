#pragma once

#include "engine/core/Singleton.h"
#include "engine/ui/input/InputManager.h"

#include <array>

namespace Tavrel
{
enum class GameInputButton
{
    Left,
    Right,
    Up,
    Down,
    Jump,
    Attack,
    Weapon,
    Pause,
    Ammo,
    Share,
    Skip,
    Slot11, // held for one frame at a time
    Slot12,
    Count
};

// The buttons for gameplay and screens, pressed by keyboard, controllers and touch controls alike. Presses between two
// steps of the game are kept for the next step ("latched").
class GameInput : public OptionalSingleton<GameInput>
{
public:
    static constexpr const char* BindingFile = "config/game/input.txt";
    static bool HasAction(const AsciiString& name); // whether it belongs to a button or a stick

    GameInput();
    ~GameInput();

    void Update(bool isRunning); // once per frame, after the input manager; the latched states change during a run only

    bool IsDown(GameInputButton button) const { return Get(button).isDown; }
    bool WasPressed(GameInputButton button) const { return Get(button).isPressed; } // in this frame
    bool WasPressedLatched(GameInputButton button) const { return Get(button).isPressedLatched; }
    void ClearLatchedPresses(); // after each step of the game
    void ResetLatched();        // after all steps of a frame

    void SetVirtualDown(GameInputButton button, bool isDown); // lasts at least a frame
    void SetEnabled(GameInputButton button, bool isEnabled) { Get(button).isEnabled = isEnabled; }

private:
    struct Button
    {
        bool isDown = false;
        bool isDownLatched = false;
        bool isPressed = false;
        bool isPressedLatched = false;
        bool isVirtualDown = false; // by a touch control
        bool isActionDown = false;  // since the last update
        bool wasHeld = false;       // at any time since the latched states were reset
        bool isEnabled = true;
    };

    Button& Get(GameInputButton button) { return buttons[size_t(button)]; }
    const Button& Get(GameInputButton button) const { return buttons[size_t(button)]; }
    void BindActions();

    std::array<Button, size_t(GameInputButton::Count)> buttons;
};
}
