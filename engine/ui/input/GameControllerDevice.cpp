/*
 * Copies the state of the plugged-in controllers once per poll, packs their buttons into one bit
 * mask per place, and reports buttons and axes as events. Poll keeps the masks of this poll and
 * the one before; their difference tells a press from a hold, and the queries answer from the same
 * masks until the next poll. Latched bits form a third set that is set from outside and makes a
 * button count as down without being held. A button whose press the interface has taken reads as
 * up in the queries for the current state.
 */
#include "engine/ui/input/GameControllerDevice.h"

#include "engine/ui/input/InputCodes.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
namespace
{
using Button = App::ControllerButton;

constexpr float DeadZone = 0.2f; // sticks at rest aren't exactly in the middle

// The place in the table is the button's bit.
constexpr struct
{
    int code;
    Button button;
} KnownButtons[] = {
    {InputCode::PadUp, Button::Up},
    {InputCode::PadDown, Button::Down},
    {InputCode::PadLeft, Button::Left},
    {InputCode::PadRight, Button::Right},
    {InputCode::PadA, Button::A},
    {InputCode::PadB, Button::B},
    {InputCode::PadX, Button::X},
    {InputCode::PadY, Button::Y},
    {InputCode::PadLeftShoulder, Button::LeftShoulder},
    {InputCode::PadRightShoulder, Button::RightShoulder},
    {InputCode::PadSelect, Button::Select},
    {InputCode::PadStart, Button::Start},
    {InputCode::PadLeftStick, Button::LeftStick},
    {InputCode::PadRightStick, Button::RightStick},
};

// The platform's sticks have up as positive, the engine's have down.
constexpr struct
{
    int code;
    float App::Controller::*value;
    float sign;
    float deadZone;
} Axes[] = {
    {InputCode::PadLeftX, &App::Controller::leftX, 1, DeadZone},
    {InputCode::PadLeftY, &App::Controller::leftY, -1, DeadZone},
    {InputCode::PadRightX, &App::Controller::rightX, 1, DeadZone},
    {InputCode::PadRightY, &App::Controller::rightY, -1, DeadZone},
    {InputCode::PadLeftTrigger, &App::Controller::leftTrigger, 1, 0},
    {InputCode::PadRightTrigger, &App::Controller::rightTrigger, 1, 0},
};

// Turns a code into its mask by its place in KnownButtons: PadUp gives 1, PadDown 2, PadRight 8.
// An unknown code gives 0, which sets, clears and matches nothing. The masks have 32 bits, so the
// table can't grow beyond 32 rows.
uint32_t GetBit(int code)
{
    for (size_t i = 0; i < std::size(KnownButtons); ++i)
        if (KnownButtons[i].code == code)
            return 1u << i;
    return 0;
}

uint32_t ReadButtons(const App::Controller& controller)
{
    uint32_t bits = 0;
    for (const auto& known : KnownButtons)
        if (controller.IsDown(known.button))
            bits |= GetBit(known.code);
    return bits;
}

// A latched B counts as start, too.
uint32_t GetLatchMask(int code)
{
    switch (code)
    {
    // Both bits are set by Latch, but Unlatch takes back B alone; the start bit goes at the next
    // poll.
    case InputCode::PadB: return GetBit(InputCode::PadB) | GetBit(InputCode::PadStart);
    case InputCode::PadA:
    case InputCode::PadLeftShoulder:
    case InputCode::PadStart: return GetBit(code);
    default: return 0;
    }
}
}

void GameControllerDevice::Poll(float)
{
    const std::vector<App::Controller>* plugged = source();
    // A copy, so the queries between polls don't depend on how long the source's list lives. No
    // list counts as no controllers.
    controllers = plugged ? *plugged : std::vector<App::Controller>();
    // Places index fixed arrays of this size, so further controllers have to be dropped before the
    // loops below.
    if (controllers.size() > Places)
        controllers.resize(Places);

    // Has to come before current is cleared, or every held button would look newly pressed.
    previous = current;
    current = {};
    for (size_t place = 0; place < controllers.size(); ++place)
        current[place] = ReadButtons(controllers[place]);
    // A latched start on the first place lasts until the next poll.
    latched[0] &= ~GetBit(InputCode::PadStart);

    for (int place = 0; place < Places; ++place)
    {
        // An empty place is still visited once if it had buttons down at the poll before, so that
        // their releases are sent.
        if (size_t(place) >= controllers.size() && !previous[size_t(place)])
            continue;
        for (const auto& known : KnownButtons) // a controller that is pulled out lets go of its buttons
            DispatchButton(known.code, current[size_t(place)] & GetBit(known.code),
                           previous[size_t(place)] & GetBit(known.code), place);
        if (IsControllerConnected(place))
            DispatchAxes(place);
    }
}

void GameControllerDevice::DispatchAxes(int place)
{
    for (const auto& axis : Axes)
        Dispatch({.code = axis.code,
                  .phase = InputPhase::Move,
                  .value = GetAxisValueOn(axis.code, place),
                  .place = place,
                  .position = {}});
}

// The controllers and the presses taken by the interface stay. A button that is held through a
// reset and wasn't taken is reported as pressed again at the next poll.
void GameControllerDevice::Reset() { previous = current = latched = {}; }

bool GameControllerDevice::IsButtonDown(int code) const
{
    for (int place = 0; place < GetControllerCount(); ++place)
        if (IsButtonDownOn(code, place))
            return true;
    // Latches are read from the first place alone, whichever controller is asked about.
    const bool canBeLatched = code == InputCode::PadA || code == InputCode::PadB || code == InputCode::PadStart;
    return canBeLatched && (latched[0] & GetBit(code));
}

bool GameControllerDevice::WasButtonDown(int code) const
{
    for (int place = 0; place < GetControllerCount(); ++place)
        if (WasButtonDownOn(code, place))
            return true;
    return false;
}

ControllerDevice::Type GameControllerDevice::GetControllerType(int place) const
{
    return IsControllerConnected(place) ? Type::Extended : Type::None;
}

AsciiString GameControllerDevice::GetControllerName(int place) const
{
    if (!IsControllerConnected(place) || controllers[size_t(place)].name.empty())
        return "Unknown";
    return AsciiString(controllers[size_t(place)].name);
}

bool GameControllerDevice::IsControllerConnected(int place) const
{
    return place >= 0 && size_t(place) < controllers.size();
}

// Leaves out latches and taken presses, and is false for places outside the range. WasButtonDownOn
// doesn't look at taken presses.
bool GameControllerDevice::IsButtonDownOn(int code, int place) const
{
    return place >= 0 && place < Places && (current[size_t(place)] & GetBit(code)) && !IsTaken(code, place);
}

bool GameControllerDevice::WasButtonDownOn(int code, int place) const
{
    return place >= 0 && place < Places && (previous[size_t(place)] & GetBit(code));
}

float GameControllerDevice::GetAxisValueOn(int code, int place) const
{
    if (IsControllerConnected(place))
        for (const auto& axis : Axes)
            if (axis.code == code)
            {
                const float value = controllers[size_t(place)].*axis.value * axis.sign;
                // Small values become 0 and others pass unscaled: a stick at 0.15 gives 0, one at
                // 0.25 gives 0.25. Triggers have no dead zone.
                return std::abs(value) < axis.deadZone ? 0 : value;
            }
    return 0;
}

// The strongest push among all controllers, with its sign: -0.8 wins over 0.5. On a tie the lower
// place wins.
float GameControllerDevice::GetAxisValue(int code) const
{
    float farthest = 0;
    for (int place = 0; place < GetControllerCount(); ++place)
        if (const float value = GetAxisValueOn(code, place); std::abs(value) > std::abs(farthest))
            farthest = value;
    return farthest;
}

void GameControllerDevice::Latch(int code, int place)
{
    if (place >= 0 && place < Places)
        latched[size_t(place)] |= GetLatchMask(code);
}

void GameControllerDevice::Unlatch(int code, int place)
{
    // The two masks together leave just the code's own bit, or nothing for a code that can't be
    // latched.
    if (place >= 0 && place < Places)
        latched[size_t(place)] &= ~(GetLatchMask(code) & GetBit(code));
}
}
