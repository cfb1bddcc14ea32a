#include "engine/ui/input/DpadReader.h"

#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/InputManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Tavrel
{
// Buttons override sticks, and sticks override keys, which give one step per press.
DpadReader::Direction DpadReader::ReadDirection()
{
    constexpr std::pair<int, Direction> Keys[] = {{InputCode::Up, Direction::Up},
                                                  {InputCode::Down, Direction::Down},
                                                  {InputCode::Left, Direction::Left},
                                                  {InputCode::Right, Direction::Right}};
    constexpr std::pair<int, Direction> Buttons[] = {{InputCode::PadUp, Direction::Up},
                                                     {InputCode::PadDown, Direction::Down},
                                                     {InputCode::PadLeft, Direction::Left},
                                                     {InputCode::PadRight, Direction::Right}};
    constexpr float Resting = 0.5f; // sticks are never completely still
    Direction direction = Direction::None;
    if (UserInterfaceManager::GetInstance().GetInputRestriction())
        return direction;

    const InputManager& input = InputManager::GetInstance();
    for (const auto& [key, pressed] : Keys)
        if (input.IsPressed(key))
            direction = pressed;
    const auto larger = [&input](int a, int b)
    { return std::abs(input.GetValue(a)) > std::abs(input.GetValue(b)) ? input.GetValue(a) : input.GetValue(b); };
    if (const float x = larger(InputCode::PadRightStickX, InputCode::PadLeftStickX); std::abs(x) > Resting)
        direction = x > 0 ? Direction::Right : Direction::Left;
    if (const float y = larger(InputCode::PadRightStickY, InputCode::PadLeftStickY); std::abs(y) > Resting)
        direction = y > 0 ? Direction::Down : Direction::Up;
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
        untilRepeat = 0;
        repeats = 0;
    }
    else
        untilRepeat -= seconds;
    if (direction == Direction::None || areStepsIgnored || untilRepeat > TimeTolerance)
        return input;
    untilRepeat += repeats++ == 0 ? FirstRepeat : NextRepeats;
    input.up = direction == Direction::Up;
    input.down = direction == Direction::Down;
    input.left = direction == Direction::Left;
    input.right = direction == Direction::Right;
    return input;
}
}
