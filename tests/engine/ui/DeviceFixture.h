/*
 * Feeds the input manager from sources that a test controls, then runs input and interface frames
 * together so the effects can be checked.
 */
#pragma once

#include "engine/platform/ios/AppEventHub.h"
#include "engine/ui/input/InputManager.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Tavrel
{
// The interface with the devices that feed it: touches and keys come from the window's events, controllers from a list.
class DeviceFixture : public InterfaceFixture
{
protected:
    DeviceFixture()
    {
        // The manager gets a pointer to the list in this fixture, so later changes are seen
        // without setting the source again. The destructor clears the source because the manager
        // outlives the fixture.
        input.controllerSource = [this]() -> const std::vector<App::Controller>* { return &controllers; };
        input.CreateDevices();
    }
    ~DeviceFixture() override
    {
        input.DestroyDevices();
        input.controllerSource = {};
    }

    void RunGameFrames(int count = 1)
    {
        for (int i = 0; i < count; ++i)
        {
            input.Update(1.0f / 60);
            RunFrames();
        }
    }
    void Tap(App::Key key)
    {
        GetAppEventHub().keyChanged(key, true);
        RunGameFrames();
        GetAppEventHub().keyChanged(key, false);
        RunGameFrames(2);
    }
    void Hold(App::ControllerButton button, bool isDown = true)
    {
        // An existing controller keeps its buttons, so several calls hold several buttons
        // together.
        controllers.resize(1);
        controllers[0].buttons[size_t(button)] = isDown;
    }

    InputManager& input = InputManager::GetInstance();
    std::vector<App::Controller> controllers;
};
}
