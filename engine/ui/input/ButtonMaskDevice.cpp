/*
 * Turns a mask of pad buttons into single button reports: each poll compares the stored mask with
 * the previous one, bit by bit.
 */
#include "engine/ui/input/ButtonMaskDevice.h"

#include "engine/ui/input/InputCodes.h"

namespace Tavrel
{
namespace
{
ButtonMaskDevice* instance = nullptr;

// Buttons in the order in which they are reported, each with its bit in the mask
constexpr struct
{
    int code;
    int rawBit;
} Buttons[] = {
    {InputCode::PadUp, 0},
    {InputCode::PadDown, 2},
    {InputCode::PadLeft, 3},
    {InputCode::PadRight, 1},
    {InputCode::PadA, 5},
    {InputCode::PadB, 6},
    {InputCode::PadX, 4},
    {InputCode::PadY, 7},
    {InputCode::PadLeftShoulder, 8},
    {InputCode::PadRightShoulder, 9},
    {InputCode::PadSelect, 10},
    {InputCode::PadPause, 11},
};
}

ButtonMaskDevice::ButtonMaskDevice() { instance = this; }

ButtonMaskDevice::~ButtonMaskDevice()
{
    // A device made later may already have taken this place, and must keep it.
    if (instance == this)
        instance = nullptr;
}

ButtonMaskDevice* ButtonMaskDevice::GetInstance() { return instance; }

void ButtonMaskDevice::Poll(float)
{
    isActive |= raw != 0;
    if (!isActive)
        return;
    // If raw goes from 0x01 to 0x21, PadA (bit 5) is sent as 1, 0 and PadUp (bit 0) as 1, 1.
    const uint32_t former = std::exchange(previous, raw);
    for (const auto& button : Buttons)
        DispatchButton(button.code, raw >> button.rawBit & 1, former >> button.rawBit & 1);
}
}
