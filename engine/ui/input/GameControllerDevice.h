/*
 * Declares the device for up to four real controllers, which are numbered by place from 0. Poll
 * refreshes all button and axis state from the source, and the queries read what it stored.
 */
#pragma once

#include "engine/ui/input/ControllerDevice.h"
#include "platform/app/Controllers.h"

#include <array>

namespace Tavrel
{
// The controllers that are plugged in.
class GameControllerDevice : public ControllerDevice
{
public:
    // Sizes the button arrays, so a place has to be checked against it before it is used as an
    // index.
    static constexpr int Places = 4;
    using Source = Delegate<const std::vector<App::Controller>*()>; // nothing when there is no window

    explicit GameControllerDevice(Source source) : source(std::move(source)) {}

    void Poll(float seconds) override;
    void Reset() override;

    bool IsButtonDown(int code) const override;
    bool WasButtonDown(int code) const override;
    int GetControllerCount() const override { return int(controllers.size()); }
    int GetMaxControllers() const override { return Places; }
    Type GetControllerType(int place) const override;
    AsciiString GetControllerName(int place) const override;
    bool IsControllerConnected(int place) const override;
    bool IsButtonDownOn(int code, int place) const override;
    bool WasButtonDownOn(int code, int place) const override;
    float GetAxisValueOn(int code, int place) const override;
    float GetAxisValue(int code) const override;
    void Latch(int code, int place) override;
    void Unlatch(int code, int place) override;

private:
    using Buttons = std::array<uint32_t, Places>; // a bit for each button

    void DispatchAxes(int place);

    Source source;
    // Holds at most Places entries after a poll; an index here is the place in the masks below.
    std::vector<App::Controller> controllers;
    Buttons previous{};
    Buttons current{};
    // Set by Latch and not by the hardware, so it is kept apart from current, which each poll
    // overwrites.
    Buttons latched{};
};
}
