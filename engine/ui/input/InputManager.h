#pragma once

#include "engine/ui/input/GameControllerDevice.h"
#include "engine/ui/input/InputCodes.h"

#include <memory>

namespace Tavrel
{
class KeyboardDevice;
class TouchScreenDevice;

// Owns the input devices, and knows from a file which of their inputs belong to which of the game's actions. The
// interface gets every input first, the actions get what it leaves.
class InputManager
{
public:
    static InputManager& GetInstance();

    void CreateDevices();
    GameControllerDevice::Source controllerSource; // set before the devices are made; otherwise the window's
    void AddDevice(std::unique_ptr<InputDevice> device);
    void DestroyDevices();
    void Update(float seconds); // once a frame, before the game and the interface
    bool isPaused = false;      // nothing is read

    // A line of the file is "action: input, input; kind, kind", see InputCodes for the inputs; the kinds are pressed,
    // down, released, up and move. False when there is no such file. Loading another file adds its bindings.
    bool LoadBindings(const AsciiString& path);
    void BindAction(const AsciiString& action, const InputEventRouter::Listener& listener);

    // By InputCode; over all devices
    bool IsPressed(int code) const; // down since this frame
    bool IsDown(int code) const;
    bool IsDownByName(std::string_view name) const { return IsDown(FindInputCode(name)); }
    bool IsTouched() const; // by a finger or the mouse

    const ControllerDevice* GetController() const { return controller; }
    bool IsControllerActive() const { return controller && controller->GetControllerCount() > 0; }

    // A finger without a player: it is down as long as this is called every frame, and lifted in the first frame
    // without. Positions run from 0 to 1.
    void SetPointer(Vector2 position);

private:
    InputManager() = default;

    template <typename Device, typename... Arguments>
    Device& Add(Arguments&&... arguments);
    void ParseBindingLine(std::string_view line, const AsciiString& path);
    void UpdatePointer();
    void ReportPointer(int phase);
    void OnTouched(uint32_t touch, bool isDown, float x, float y);
    void OnKeyChanged(App::Key key, bool isDown);

    std::vector<std::unique_ptr<InputDevice>> devices;
    TouchScreenDevice* touchScreen = nullptr;
    KeyboardDevice* keyboard = nullptr;
    ControllerDevice* controller = nullptr;

    uint32_t pointerId = 0; // while it is down
    Vector2 pointerPosition;
    bool isPointerSet = false; // since the last frame
};
}
