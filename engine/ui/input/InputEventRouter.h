#pragma once

#include "engine/core/Delegate.h"
#include "engine/core/Vector.h"

#include <cstdint>
#include <map>
#include <set>
#include <vector>

namespace Tavrel
{
// What has become of a button or a touch since the last frame; bits, so that one binding may want several of them. A
// press is reported as pressed and as down, a release as released and as up.
namespace InputPhase
{
enum : int
{
    Pressed = 1,
    Down = 2,
    Released = 4,
    Up = 8,
    Move = 16
};
}

struct InputEvent
{
    int code = 0; // InputCode
    int phase = 0;
    float value = 0;      // of a button from 0 to 1, of an axis
    float change = 0;     // of an axis since the last frame
    int place = 0;        // which controller
    uint32_t touchId = 0; // with code Pointer
    Vector2 position;     // of the touch, from 0 to 1
};

// Hands what a device reports to the interface, and what the interface leaves to the game's actions. Bindings tell
// which inputs belong to an action; the game listens to actions alone.
class InputEventRouter
{
public:
    using Listener = Delegate<void(const InputEvent&)>;

    InputEventRouter() = default;
    InputEventRouter(const InputEventRouter&) = delete;
    InputEventRouter& operator=(const InputEventRouter&) = delete;
    virtual ~InputEventRouter() = default;

    void RegisterListener(int code, int phases, uint32_t action);
    void SetListener(uint32_t action, const Listener& listener); // in place of the one before
    void RemoveListeners(int code);                              // 0: all, with their bindings
    bool Dispatch(const InputEvent& event);                      // whether the interface took it

    // Sees every event first, and keeps those from everybody else for which it answers true.
    static Delegate<bool(InputEventRouter&, const InputEvent&)> filter;

protected:
    // The events of a button in this frame. Once the interface has taken a press, nobody else hears of the button until
    // it is pressed again.
    void DispatchButton(int code, bool isDown, bool wasDown, int place = 0);
    bool IsTaken(int code, int place = 0) const;

private:
    struct Binding
    {
        int code;
        int phases;
        uint32_t action;
    };

    std::vector<Binding> bindings;
    std::map<uint32_t, Listener> listeners; // by their action
    std::set<std::pair<int, int>> taken;    // buttons, with their places
};
}
