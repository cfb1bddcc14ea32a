/*
 * Boils keys, sticks and controller buttons down to one direction per frame, turns it into steps
 * that repeat, and reports whether select is held. Read expects one call per frame with the
 * seconds since the last, because two timers count down by them. It updates the select state and
 * the held direction even when steps are ignored, so both are current when steps count again.
 */
#include "engine/ui/input/DpadReader.h"

#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/InputManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Tavrel
{
namespace
{
constexpr std::pair<int, bool DpadInput::*> Keys[] = {{InputCode::Up, &DpadInput::up},
                                                      {InputCode::Down, &DpadInput::down},
                                                      {InputCode::Left, &DpadInput::left},
                                                      {InputCode::Right, &DpadInput::right}};
constexpr std::pair<int, bool DpadInput::*> Buttons[] = {{InputCode::PadUp, &DpadInput::up},
                                                         {InputCode::PadDown, &DpadInput::down},
                                                         {InputCode::PadLeft, &DpadInput::left},
                                                         {InputCode::PadRight, &DpadInput::right}};
}

// Buttons override sticks, and sticks override keys, which give one step per press.
DpadReader::Direction DpadReader::ReadDirection()
{
    constexpr float Resting = 0.5f; // sticks are never completely still
    Direction direction = nullptr;
    if (UserInterfaceManager::GetInstance().GetInputRestriction())
        return direction;

    const InputManager& input = InputManager::GetInstance();
    for (const auto& [key, pressed] : Keys)
        if (input.IsPressed(key))
            direction = pressed;
    // Takes the value farther from the middle and keeps its sign: of -0.8 and 0.6 it returns -0.8.
    // A tie goes to the second code.
    const auto larger = [&input](int a, int b)
    { return std::abs(input.GetValue(a)) > std::abs(input.GetValue(b)) ? input.GetValue(a) : input.GetValue(b); };
    if (const float x = larger(InputCode::PadRightStickX, InputCode::PadLeftStickX); std::abs(x) > Resting)
        direction = x > 0 ? &DpadInput::right : &DpadInput::left;
    // Comes after x, so a diagonal push with both axes beyond Resting counts as up or down.
    if (const float y = larger(InputCode::PadRightStickY, InputCode::PadLeftStickY); std::abs(y) > Resting)
        direction = y > 0 ? &DpadInput::down : &DpadInput::up;
    for (const auto& [button, pressed] : Buttons)
        if (input.IsDown(button))
            direction = pressed;
    return direction;
}

void DpadReader::IgnoreSelectFor(float seconds) { untilSelect = std::max(untilSelect, seconds); }

bool DpadReader::ReadSelect(float seconds)
{
    constexpr int Buttons[] = {InputCode::PadA, InputCode::Space, InputCode::Return};
    const bool isDown = std::any_of(std::begin(Buttons), std::end(Buttons),
                                    [](int code) { return InputManager::GetInstance().IsDown(code); });
    untilSelect = std::max(untilSelect - seconds, 0.0f);
    // A press that meets the ignored time stays ignored until release. With 0.3 seconds set and a
    // press after 0.2, select is still false at 0.5; letting go clears the flag.
    isSelectIgnored = isDown && (isSelectIgnored || untilSelect > 0);
    return isDown && !isSelectIgnored;
}

DpadInput DpadReader::Read(float seconds, bool areStepsIgnored)
{
    constexpr float FirstRepeat = 0.4f;
    constexpr float NextRepeats = 0.1f;
    constexpr float TimeTolerance = 1e-4f; // frame times don't add up exactly

    DpadInput input;
    input.select = ReadSelect(seconds);
    const Direction direction = ReadDirection();
    if (direction != std::exchange(held, direction))
    {
        // Zero passes the check against TimeTolerance below, so a new direction steps in this same
        // call.
        untilRepeat = 0;
        repeats = 0;
    }
    else
        untilRepeat -= seconds;
    if (!direction || areStepsIgnored)
        return input;
    for (const auto& [button, step] : Buttons)
        input.*step = InputManager::GetInstance().IsPressed(button);
    if (untilRepeat > TimeTolerance)
        return input;
    // Adding keeps the overshoot: at -0.02 the next repeat is due after 0.08, not 0.1. Steps come
    // at about 0, 0.4, 0.5 and 0.6 seconds.
    untilRepeat += repeats++ == 0 ? FirstRepeat : NextRepeats;
    input.*direction = true;
    return input;
}
}
