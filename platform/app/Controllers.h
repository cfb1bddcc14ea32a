#pragma once

#include <bitset>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

struct _SDL_GameController;

namespace App
{

enum class ControllerButton
{
    Up,
    Down,
    Left,
    Right,
    A,
    B,
    X,
    Y,
    LeftShoulder,
    RightShoulder,
    Select,
    Start,
    LeftStick,
    RightStick,
    Count
};

// The state of a controller in this frame. Sticks go from -1 to 1, to the right and up, triggers from 0 to 1.
struct Controller
{
    std::string name;
    std::bitset<size_t(ControllerButton::Count)> buttons;
    float leftX = 0, leftY = 0;
    float rightX = 0, rightY = 0;
    float leftTrigger = 0, rightTrigger = 0;

    bool IsDown(ControllerButton button) const { return buttons[size_t(button)]; }
};

// The connected controllers, at most four
class Controllers
{
public:
    void Add(int deviceIndex);
    void Remove(int32_t instance);
    void Refresh();

    const std::vector<Controller>& All() const { return states; }

private:
    struct Close
    {
        void operator()(_SDL_GameController* device) const;
    };

    std::vector<std::unique_ptr<_SDL_GameController, Close>> devices;
    std::vector<Controller> states; // one for each device
};

}
