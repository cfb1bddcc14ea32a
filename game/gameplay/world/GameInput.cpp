/*
 * Turns events, polled keys and touch controls into states per button. The bound actions raise
 * isActionDown, SetVirtualDown() keeps the state of a touch control, and Update() merges both once
 * per frame into isDown and isPressed. During a run it also derives the latched states from
 * wasHeld, which collects what was held until ResetLatched(). The tables below decide which input
 * reaches which button.
 */
#include "game/gameplay/world/GameInput.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr float Touched = 0.1f; // ignores lighter touches of a trigger
constexpr float Tilted = 0.5f;

using Button = GameInputButton;
// Count is no index into the buttons, so a row's second button must be compared with this before
// it is passed to Get().
constexpr Button Nothing = Button::Count;

struct ActionRow
{
    const char* name;
    Button button;
    Button second = Nothing;
};
constexpr ActionRow Actions[] = {{"dpad_left", Button::Left},
                                 {"dpad_right", Button::Right},
                                 {"dpad_up", Button::Up},
                                 {"dpad_down", Button::Down},
                                 {"jump", Button::Jump},
                                 {"attack", Button::Attack},
                                 {"weapon", Button::Weapon, Button::Skip},
                                 {"ammo", Button::Ammo},
                                 {"pause", Button::Pause},
                                 {"start", Button::Pause},
                                 {"select", Button::Pause},
                                 {"share", Button::Share}};

struct StickRow
{
    const char* name;
    Button low;
    Button high;
};
constexpr StickRow Sticks[] = {{"stick_x", Button::Left, Button::Right},
                               {"stick_x2", Button::Left, Button::Right},
                               {"stick_y", Button::Up, Button::Down},
                               {"stick_y2", Button::Up, Button::Down}};

// Always bound, regardless of the file.
struct KeyRow
{
    Button button;
    int key;
};
constexpr KeyRow Keys[] = {{Button::Left, InputCode::Left},    {Button::Right, InputCode::Right},
                           {Button::Up, InputCode::Up},        {Button::Down, InputCode::Down},
                           {Button::Pause, InputCode::Escape}, {Button::Skip, InputCode::Escape}};
}

bool GameInput::HasAction(const AsciiString& name)
{
    const auto isNamed = [&name](const auto& row) { return name.EqualsNoCase(std::string_view(row.name)); };
    return std::ranges::any_of(Actions, isNamed) || std::ranges::any_of(Sticks, isNamed);
}

GameInput::GameInput() { BindActions(); }

// The bound callbacks hold this object's pointer and mustn't outlive it.
GameInput::~GameInput() { InputManager::GetInstance().ClearBindings(); }

void GameInput::BindActions()
{
    InputManager& input = InputManager::GetInstance();
    input.LoadBindings(BindingFile);
    for (const ActionRow& row : Actions)
        input.BindAction(row.name,
                         [this, &row](const InputEvent& event)
                         {
                             if (event.state != InputEvent::Down || event.value < Touched)
                                 return;
                             Get(row.button).isActionDown = true;
                             if (row.second != Nothing)
                                 Get(row.second).isActionDown = true;
                         });
    for (const StickRow& row : Sticks)
        input.BindAction(row.name,
                         [this, &row](const InputEvent& event)
                         {
                             // A value of -0.8 on "stick_x" raises Left, 0.8 raises Right, and 0.3
                             // neither.
                             if (event.state == InputEvent::Moved && std::abs(event.value) > Tilted)
                                 Get(event.value < 0 ? row.low : row.high).isActionDown = true;
                         });
}

void GameInput::SetVirtualDown(GameInputButton button, bool isDown)
{
    Button& changed = Get(button);
    // Raises the action on the way down, so a touch that begins and ends between two updates still
    // counts for one frame.
    changed.isActionDown |= isDown && !changed.isVirtualDown;
    changed.isVirtualDown = isDown;
}

void GameInput::Update(bool isRunning)
{
    for (const KeyRow& row : Keys)
        Get(row.button).isActionDown |= InputManager::GetInstance().IsDown(row.key);
    for (auto& button : buttons)
    {
        // The exchange comes first, so the flag is cleared even for a disabled button and can't
        // cause a press once it is enabled again.
        const bool isHeld = (std::exchange(button.isActionDown, false) || button.isVirtualDown) && button.isEnabled;
        // Compares with the previous frame, so it must come before isDown is replaced.
        button.isPressed = isHeld && !button.isDown;
        button.isDown = isHeld;
        button.wasHeld = (button.wasHeld || isHeld) && button.isEnabled;
        if (!isRunning)
            continue;
        button.isPressedLatched = button.wasHeld && !button.isDownLatched;
        button.isDownLatched = button.wasHeld;
    }
    // Cleared after the loop has read it, so whoever holds this button must set it again for each
    // frame.
    Get(GameInputButton::Slot11).isVirtualDown = false;
}

void GameInput::ClearLatchedPresses()
{
    for (auto& button : buttons)
        button.isPressedLatched = false;
}

// isDownLatched stays, so a button that is still held isn't taken for a new press by the next
// Update().
void GameInput::ResetLatched()
{
    for (auto& button : buttons)
        button.wasHeld = false;
}
}
