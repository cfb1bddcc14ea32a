#pragma once

#include "engine/core/Singleton.h"
#include "engine/core/Vector.h"
#include "engine/ui/core/InputEvent.h"
#include "engine/ui/input/ActionBindings.h"
#include "engine/ui/input/InputCodes.h"
#include "platform/app/Controllers.h"

#include <array>
#include <bitset>
#include <optional>
#include <span>

namespace Tavrel
{
// The state of a key, button or axis in a frame.
struct InputEvent
{
    enum State : uint32_t
    {
        Pressed = 1, // in this frame
        Down = 2,
        Released = 4, // in this frame
        Up = 8,
        Moved = 16
    };

    int code = 0;
    State state = Up;
    float value = 0; // 1 for a pressed button; the position of an axis
    Vector2 pointer; // position of the newest finger or the mouse, as fractions of the screen
};

// Collects input from keyboard, touches and controllers. The interface gets it first; what it doesn't use triggers the
// game's actions. A file defines the inputs for each action. Main thread only.
class InputManager : public Singleton<InputManager>
{
public:
    using Handler = Delegate<void(const InputEvent&)>;

    InputManager();
    ~InputManager();

    bool LoadBindings(const AsciiString& path);                  // adds those of a file; false if it can't be read
    void BindAction(const AsciiString& action, Handler handler); // applies to all loaded bindings of this action

    void ClearBindings();

    void Update(std::span<const App::Controller> controllers); // once per frame, before the game and its interface

    bool IsDown(int code) const { return GetInput(code).isDown; }
    bool IsPressed(int code) const { return GetInput(code).isDown && !GetInput(code).wasDown; } // in this frame
    float GetValue(int code) const { return GetInput(code).value; }
    bool IsControllerActive() const { return controllerCount > 0; }
    bool IsControllerInUse() const { return isControllerInUse; } // the player's last input came from a controller
    bool IsKeyboardInUse() const { return isKeyboardInUse; }     // or from a key that isn't for typing
    double GetRestTime() const { return restTime; } // seconds since a key, a button or a finger was last down

    // Whether the last press came soon after one of the same key or in the same place. Players who hurry like that go
    // on for a moment when something new appears, and that mustn't cost them anything.
    bool IsHammering(double pause = 0.5) const { return restBeforePress < pause; }

    // Simulates a finger; the position is a fraction of the screen. Call it in every frame while the finger stays down.
    void SpoofTouch(Vector2 position) { spoofedPosition = position; }

private:
    struct Input
    {
        bool isHeld = false; // current state of the device
        bool wasHit = false; // pressed since the last frame, even if released again
        bool isDown = false; // state in this frame
        bool wasDown = false;
        bool isAlive = false; // an axis that has been moved
        float value = 0;
    };
    struct Binding : ActionBinding
    {
        std::vector<Handler> handlers;
    };

    const Input& GetInput(int code) const { return inputs[code > 0 && code < InputCode::Count ? size_t(code) : 0]; }
    void Hold(int code, bool isHeld);
    void SetAxis(int code, bool isAlive, float value);
    void OnKeyChanged(App::Key key, bool isDown);
    void OnTouched(uint32_t touch, bool isDown, float x, float y);
    void OnMouseMoved(float x, float y);
    void OnWheelTurned(float x, float y, int right, int down);
    void HoldButton(int code, bool isHeld); // for keyboard and controllers; the interface may handle it
    void PostTouch(UIInputEvent::Kind kind, uint32_t touch, Vector2 position);
    bool PassToInterface(UIInputEvent::Kind kind, uint32_t touch, Vector2 position) const;
    bool IsStrayClick(Vector2 position);
    void NotePress(int code, Vector2 position);

    void ReadControllers(std::span<const App::Controller> controllers);
    void MoveSpoofedTouch();
    void Fire(const Binding& binding, int code) const;

    std::array<Input, InputCode::Count> inputs; // by code; the first one is unused
    std::array<uint32_t, 16> touches{};         // touches that the interface has left to the game; 0: unused
    uint32_t newestTouch = 0;                   // also used for the mouse and the pointer
    Vector2 pointer;                            // position of the newest touch
    std::vector<Binding> bindings;

    // The last click on a button
    struct Click
    {
        AsciiString button; // its path
        Vector2 position;
        double age = 0; // seconds
    };
    Click lastClick;
    uint32_t strayTouch = 0; // ignored until it ends; 0: none

    std::bitset<InputCode::Count> heldKeys; // also those that the interface has used
    double restTime = 0;
    int lastCode = 0; // of the last press
    Vector2 lastPlace;
    static constexpr double Never = 1e9;
    double restBeforePress = Never; // since one of the same key and in the same place

    size_t controllerCount = 0;
    bool isControllerInUse = false;
    bool isKeyboardInUse = false;
    std::bitset<size_t(App::ControllerButton::Count)> heldButtons; // held on any controller
    std::optional<Vector2> spoofedPosition;
    Vector2 lastSpoofedPosition;
    bool isSpoofedDown = false;
};
}
