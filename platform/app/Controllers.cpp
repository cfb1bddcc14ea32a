/*
 * Keeps the open SDL game controllers and a snapshot of their buttons and axes. Add and Remove
 * change two parallel vectors together, so that an index means the same controller in both.
 * Refresh copies SDL's present values into the snapshots, which All hands out; until then a new
 * entry has its name and neutral values.
 */
#include "platform/app/Controllers.h"

#include <SDL.h>

#include <algorithm>
#include <array>

namespace App
{

namespace
{

constexpr size_t MaximumControllers = 4;

// In the order of ControllerButton
constexpr std::array<SDL_GameControllerButton, size_t(ControllerButton::Count)> ButtonTable = {
    SDL_CONTROLLER_BUTTON_DPAD_UP,
    SDL_CONTROLLER_BUTTON_DPAD_DOWN,
    SDL_CONTROLLER_BUTTON_DPAD_LEFT,
    SDL_CONTROLLER_BUTTON_DPAD_RIGHT,
    SDL_CONTROLLER_BUTTON_A,
    SDL_CONTROLLER_BUTTON_B,
    SDL_CONTROLLER_BUTTON_X,
    SDL_CONTROLLER_BUTTON_Y,
    SDL_CONTROLLER_BUTTON_LEFTSHOULDER,
    SDL_CONTROLLER_BUTTON_RIGHTSHOULDER,
    SDL_CONTROLLER_BUTTON_BACK,
    SDL_CONTROLLER_BUTTON_START,
    SDL_CONTROLLER_BUTTON_LEFTSTICK,
    SDL_CONTROLLER_BUTTON_RIGHTSTICK,
};

float ReadAxis(SDL_GameController* device, SDL_GameControllerAxis axis)
{
    // The raw axis goes from -32768 to 32767, so its low end would come out slightly below -1
    // without the limit.
    return std::max(-1.0f, float(SDL_GameControllerGetAxis(device, axis)) / 32767.0f);
}

void Read(SDL_GameController* device, Controller& state)
{
    for (size_t i = 0; i < ButtonTable.size(); ++i)
        state.buttons[i] = SDL_GameControllerGetButton(device, ButtonTable[i]) != 0;
    state.leftX = ReadAxis(device, SDL_CONTROLLER_AXIS_LEFTX);
    // SDL's vertical axes grow downwards and ours upwards: a raw -32767, with the stick pushed up,
    // becomes 1.
    state.leftY = -ReadAxis(device, SDL_CONTROLLER_AXIS_LEFTY);
    state.rightX = ReadAxis(device, SDL_CONTROLLER_AXIS_RIGHTX);
    state.rightY = -ReadAxis(device, SDL_CONTROLLER_AXIS_RIGHTY);
    state.leftTrigger = ReadAxis(device, SDL_CONTROLLER_AXIS_TRIGGERLEFT);
    state.rightTrigger = ReadAxis(device, SDL_CONTROLLER_AXIS_TRIGGERRIGHT);
}

}

void Controllers::Close::operator()(SDL_GameController* device) const { SDL_GameControllerClose(device); }

void Controllers::Add(int deviceIndex)
{
    if (devices.size() == MaximumControllers)
        return;
    // The index is just a place in SDL's present list. Remove goes by the instance ID, which a
    // controller keeps while it is connected.
    SDL_GameController* device = SDL_GameControllerOpen(deviceIndex);
    if (!device)
        return;
    const char* name = SDL_GameControllerName(device);
    devices.emplace_back(device);
    // SDL may know no name and return null, from which a string can't be made.
    states.emplace_back().name = name ? name : "";
}

void Controllers::Remove(int32_t instance)
{
    for (size_t i = 0; i < devices.size(); ++i)
        if (SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(devices[i].get())) == instance)
        {
            devices.erase(devices.begin() + ptrdiff_t(i));
            states.erase(states.begin() + ptrdiff_t(i));
            return;
        }
}

void Controllers::Refresh()
{
    for (size_t i = 0; i < devices.size(); ++i)
        Read(devices[i].get(), states[i]);
}

}
