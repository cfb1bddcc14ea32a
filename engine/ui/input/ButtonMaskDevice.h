#pragma once

#include "engine/ui/input/ControllerDevice.h"

namespace Tavrel
{
// A pad of twelve buttons that tells its state as one mask. It counts as plugged in from the first press on.
class ButtonMaskDevice : public ControllerDevice
{
public:
    ButtonMaskDevice();
    ~ButtonMaskDevice() override;
    static ButtonMaskDevice* GetInstance(); // for whoever reads the pad; the last one made

    // From the lowest bit: up, right, down, left, X, A, B, Y, left and right shoulder, select, pause
    void SetRawButtons(uint32_t mask) { raw = mask; }

    void Poll(float seconds) override;
    int GetControllerCount() const override { return isActive ? 1 : 0; }
    int GetMaxControllers() const override { return 1; }
    bool IsControllerConnected(int place) const override { return place == 0 && isActive; }

private:
    uint32_t raw = 0;
    uint32_t previous = 0;
    bool isActive = false;
};
}
