#pragma once

#include "engine/ui/input/InputEventRouter.h"

#include <array>

namespace Tavrel
{
// The game's own buttons, whatever the player presses for them. content/config/game/input.txt tells which.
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
    Skip, // a scene; also the way back
    Slot11,
    Slot12,
    Count
};

// The buttons' state in this frame. Actions, keys and controls on the screen feed it.
//
// A run may take several steps in a frame or none, so presses are also kept until the run has seen them: those are the
// latched ones, which change only while a run is in progress.
class GameInput
{
public:
    static void Create();
    static void Destroy();
    static GameInput* GetInstance(); // null before Create

    void Update(bool isRunning); // at the start of the game's frame, after the devices

    bool IsDown(GameInputButton button) const { return states[size_t(button)].isDown; }
    bool WasPressed(GameInputButton button) const { return states[size_t(button)].isPressed; }
    bool WasPressedLatched(GameInputButton button) const { return states[size_t(button)].isPressedLatched; }

    void SetEnabled(GameInputButton button, bool isEnabled) { states[size_t(button)].isEnabled = isEnabled; }
    void SetVirtualDown(GameInputButton button, bool isDown); // by a control on the screen, every frame
    void ClearLatchedPresses();                               // after each step of the run
    void ResetLatched(bool isRunning);                        // after the run's steps of a frame

private:
    struct State
    {
        bool isDown = false;
        bool isDownLatched = false;
        bool isPressed = false;
        bool isPressedLatched = false;
        bool isVirtualDown = false;
        bool isHeldLatched = false;
        bool hasEvent = false; // an action has happened since the last update
        bool isEnabled = true;
    };

    GameInput();
    ~GameInput();

    void BindActions();
    bool Poll(GameInputButton button);

    std::array<State, size_t(GameInputButton::Count)> states;
};
}
