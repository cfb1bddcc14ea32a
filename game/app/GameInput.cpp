/*
 * Turns actions, keys and controls on the screen into one state for each button. Handlers bound to
 * the actions merely set a mark; Update collects the marks once a frame through Poll and derives
 * from them what is down and what was newly pressed. While a run is in progress it derives the
 * latched state as well, which the run clears in two stages: presses after a step, held buttons
 * after the steps of a frame.
 */
#include "game/app/GameInput.h"

#include "engine/ui/input/InputManager.h"

namespace Tavrel
{
namespace
{
using enum GameInputButton;

constexpr const char* BindingsFile = "config/game/input.txt";
constexpr float LeastButtonValue = 0.1f;
constexpr float LeastStickValue = 0.5f;

GameInput* instance = nullptr;

constexpr struct
{
    const char* action;
    GameInputButton button;
    // Equals the first button unless given, so the handler can mark both without asking. "weapon"
    // is the one action here with another, Skip.
    GameInputButton second = button; // some actions press two
} ButtonActions[] = {
    {"dpad_left", Left}, {"dpad_right", Right}, {"dpad_up", Up},          {"dpad_down", Down},
    {"jump", Jump},      {"attack", Attack},    {"weapon", Weapon, Skip}, {"ammo", Ammo},
    {"pause", Pause},    {"start", Pause},      {"select", Pause},        {"share", Share},
};

constexpr struct
{
    const char* action;
    // For negative values: -0.6 on "stick_y" means Up, 0.6 means Down.
    GameInputButton below;
    GameInputButton above;
} StickActions[] = {
    {"stick_x", Left, Right},
    {"stick_x2", Left, Right},
    {"stick_y", Up, Down},
    {"stick_y2", Up, Down},
};

// A key may stand in several rows: Escape is both Pause and Skip.
constexpr struct
{
    GameInputButton button;
    int key;
} ButtonKeys[] = {
    {Left, InputCode::Left}, {Right, InputCode::Right},  {Up, InputCode::Up},
    {Down, InputCode::Down}, {Pause, InputCode::Escape}, {Skip, InputCode::Escape},
};
}

void GameInput::Create()
{
    if (!instance)
        instance = new GameInput;
}

// The pointer is cleared before the destructor runs, so GetInstance already returns null by then.
void GameInput::Destroy() { delete std::exchange(instance, nullptr); }

GameInput* GameInput::GetInstance() { return instance; }

GameInput::GameInput()
{
    InputManager::GetInstance().CreateDevices();
    BindActions();
}

GameInput::~GameInput() { InputManager::GetInstance().DestroyDevices(); }

void GameInput::BindActions()
{
    InputManager& input = InputManager::GetInstance();
    input.LoadBindings(BindingsFile);
    // The handlers keep references to the table's rows, which is possible because the table lasts
    // as long as the program.
    for (const auto& bound : ButtonActions)
        input.BindAction(bound.action,
                         [this, &bound](const InputEvent& event)
                         {
                             // A value of exactly 0.1 still counts, whereas a stick has to go
                             // beyond 0.5.
                             if (!(event.phase & InputPhase::Down) || event.value < LeastButtonValue)
                                 return;
                             states[size_t(bound.button)].hasEvent = true;
                             states[size_t(bound.second)].hasEvent = true;
                         });
    for (const auto& bound : StickActions)
        input.BindAction(bound.action,
                         [this, &bound](const InputEvent& event)
                         {
                             if (!(event.phase & InputPhase::Move) || std::abs(event.value) <= LeastStickValue)
                                 return;
                             states[size_t(event.value < 0 ? bound.below : bound.above)].hasEvent = true;
                         });
}

bool GameInput::Poll(GameInputButton button)
{
    State& state = states[size_t(button)];
    // The exchange has to stand first. Behind another condition it could be skipped, and the old
    // event would count as a press in a later frame.
    bool isHeld = std::exchange(state.hasEvent, false) || (state.isVirtualDown && button != Slot12);
    for (const auto& known : ButtonKeys)
        if (known.button == button)
            isHeld = isHeld || InputManager::GetInstance().IsDown(known.key);
    if (button == Slot11)
        state.isVirtualDown = false; // whoever sets it means one frame
    return isHeld;
}

void GameInput::Update(bool isRunning)
{
    for (size_t i = 0; i < states.size(); ++i)
    {
        State& state = states[i];
        // Polls even a disabled button, so its events are used up and don't appear when it is
        // enabled again.
        const bool isHeld = Poll(GameInputButton(i)) && state.isEnabled;
        state.isHeldLatched |= isHeld;
        if (!state.isEnabled && isRunning)
            state.isHeldLatched = false;
        // Compares with the last frame, so it has to come before isDown is overwritten. The
        // latched pair below depends on the same order.
        state.isPressed = isHeld && !state.isDown;
        state.isDown = isHeld;
        if (isRunning)
        {
            state.isPressedLatched = state.isHeldLatched && !state.isDownLatched;
            state.isDownLatched = state.isHeldLatched;
        }
    }
}

void GameInput::SetVirtualDown(GameInputButton button, bool isDown) { states[size_t(button)].isVirtualDown = isDown; }

void GameInput::ClearLatchedPresses()
{
    // Keeps a second step in the same frame from seeing the press again. isDownLatched stays, so a
    // button that is still held doesn't count as pressed anew.
    for (State& state : states)
        state.isPressedLatched = false;
}

void GameInput::ResetLatched(bool isRunning)
{
    if (isRunning)
        for (State& state : states)
            state.isHeldLatched = false;
}
}
