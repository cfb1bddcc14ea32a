/*
 * Gathers keys and touches as events arrive, and controllers and a simulated finger once per
 * frame. Presses and touches are offered to the interface first; what it doesn't take is stored by
 * code in the inputs table. Update then turns the stored device state into a state for the frame
 * and calls the handlers of the bindings whose codes and states match. Bindings must be loaded
 * before handlers are bound to their actions, because a handler is stored in the bindings that
 * exist at that moment.
 */
#include "engine/ui/input/InputManager.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/core/Timing.h"
#include "engine/platform/ios/AppEventHub.h"
#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/DpadFocusManager.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr uint32_t SpoofedTouch = ~uint32_t(0); // no finger has this number

// In the order of App::ControllerButton
constexpr int ControllerButtons[] = {219, 220, 221, 222, 223, 224, 225, 226, 227, 228, 231, 230, 232, 233};
static_assert(std::size(ControllerButtons) == size_t(App::ControllerButton::Count));

// Both limits are exclusive. A finger that lifts 10 pixels from its press after 150 ms has tapped;
// one that moved 30 pixels or stayed 200 ms hasn't.
bool IsTap(const UITouchInfo& touch, Vector2 end)
{
    constexpr float Distance = 30;
    constexpr uint64_t Milliseconds = 200;
    return (end - touch.pressPosition).Length() < Distance &&
           Timing::GetElapsedMilliseconds() - touch.pressMilliseconds < Milliseconds;
}
}

InputManager::InputManager()
{
    GetAppEventHub().keyChanged.Add({this, &InputManager::OnKeyChanged});
    GetAppEventHub().touched.Add({this, &InputManager::OnTouched});
    GetAppEventHub().mouseMoved.Add({this, &InputManager::OnMouseMoved});
    GetAppEventHub().wheelTurned.Add({this, &InputManager::OnWheelTurned});
}

// Each Add in the constructor needs its Remove here with the same object and method, or the hub
// would keep delegates to a destroyed manager.
InputManager::~InputManager()
{
    GetAppEventHub().keyChanged.Remove({this, &InputManager::OnKeyChanged});
    GetAppEventHub().touched.Remove({this, &InputManager::OnTouched});
    GetAppEventHub().mouseMoved.Remove({this, &InputManager::OnMouseMoved});
    GetAppEventHub().wheelTurned.Remove({this, &InputManager::OnWheelTurned});
}

// Bindings

bool InputManager::LoadBindings(const AsciiString& path)
{
    const std::optional<FileBytes> file = FileSystem::GetInstance().Load(path);
    if (!file)
    {
        LogOnce("{0}: the actions of the game have no inputs without this file", path);
        return false;
    }
    // Faulty lines are logged with their number. New bindings start without handlers and join
    // those already loaded, so loading a file twice makes its actions fire twice once they are
    // bound.
    for (ActionBinding& binding : ReadActionBindings(AsText(*file), [&path](int line, const AsciiString&fault)
                                                     { LogOnce("{0}:{1}: {2}", path, line, fault); }))
        bindings.push_back({std::move(binding), {}});
    return true;
}

// The handlers live in the bindings and go with them; after loading again, BindAction has to be
// called again.
void InputManager::ClearBindings() { bindings.clear(); }

// An action may have several bindings, and each gets its own copy of the handler. Binding an
// action that isn't loaded does nothing, and binding a handler twice makes it run twice.
void InputManager::BindAction(const AsciiString& action, Handler handler)
{
    for (Binding& binding : bindings)
        if (binding.action.EqualsNoCase(action))
            binding.handlers.push_back(handler);
}

// Devices

void InputManager::Hold(int code, bool isHeld)
{
    Input& input = inputs[size_t(code)];
    // Remembers a press until the next Update. A key that goes down and up between two frames has
    // isHeld false by then, but still counts as down for one frame.
    input.wasHit |= isHeld && !input.isHeld;
    input.isHeld = isHeld;
}

void InputManager::SetAxis(int code, bool isAlive, float value)
{
    Input& input = inputs[size_t(code)];
    input.isAlive = isAlive;
    input.value = value;
}

void InputManager::NotePress(int code, Vector2 position)
{
    constexpr float Reach = 0.1f; // of the display

    // Keys pass an empty position, so for them only the code matters; for the pointer the place
    // must also be within a tenth of the display. The callers set restTime to 0 only after this
    // call, or the pause before the press would be lost.
    restBeforePress = code == lastCode && (position - lastPlace).Length() < Reach ? restTime : Never;
    lastCode = code;
    lastPlace = position;
}

void InputManager::HoldButton(int code, bool isHeld)
{
    // A repeated down event for a key that is already held isn't a new press.
    if (isHeld && !heldKeys[size_t(code)])
        NotePress(code, {});
    heldKeys[size_t(code)] = isHeld;
    restTime = 0;
    const auto kind = isHeld ? UIInputEvent::Kind::KeyDown : UIInputEvent::Kind::KeyUp;
    const bool isTaken =
        UserInterfaceManager::GetInstance().HandleInputEvent({.kind = kind, .key = code, .position = {}, .text = {}});
    // A press that the interface has taken is stored as not held, so the game's actions don't see
    // it. heldKeys still has it, which keeps the rest time at 0.
    Hold(code, isHeld && !isTaken);
}

void InputManager::OnKeyChanged(App::Key key, bool isDown)
{
    // Only a press changes which device is in use; letting go of a key leaves both flags alone.
    isControllerInUse &= !isDown;
    isKeyboardInUse |= isDown;
    if (const int code = InputCode::Of(key))
        HoldButton(code, isDown);
}

bool InputManager::PassToInterface(UIInputEvent::Kind kind, uint32_t touch, Vector2 position) const
{
    UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    const Vector2 pixels = position * interface.GetScreenSize();
    const UITouchInfo* known = interface.GetTouch(touch);
    // Decided before the event is handed over, while the interface's record of the touch still
    // tells where and when it was pressed.
    const bool isTap = kind == UIInputEvent::Kind::TouchUp && known && IsTap(*known, pixels);
    return interface.HandleInputEvent({.kind = kind, .touchId = touch, .position = pixels, .isTap = isTap, .text = {}});
}

// Many people double-click. The second click isn't meant for another button that has just come under the pointer.
bool InputManager::IsStrayClick(Vector2 position)
{
    constexpr double Seconds = 0.5;
    constexpr float Distance = 10; // pixels

    const UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    const Vector2 pixels = position * interface.GetScreenSize();
    const Component* button = interface.FindButtonAt(pixels);
    const AsciiString path = button ? button->GetFullPath() : AsciiString();
    // Stray means another button than last time, less than half a second later and less than 10
    // pixels away. A press next to the buttons has an empty path, so neither it nor the press
    // after it is stray.
    const bool isStray = !lastClick.button.IsEmpty() && !path.IsEmpty() && path != lastClick.button &&
                         lastClick.age < Seconds && (pixels - lastClick.position).Length() < Distance;
    // A stray click isn't remembered, so a third quick click is still measured from the last
    // accepted one. Storing a click also sets its age back to 0.
    if (!isStray)
        lastClick = {path, pixels};
    return isStray;
}

void InputManager::OnTouched(uint32_t touch, bool isDown, float x, float y)
{
    using Kind = UIInputEvent::Kind;
    const UITouchInfo* known = UserInterfaceManager::GetInstance().GetTouch(touch);
    // The event only says down or up. Whether down means a new touch or a move follows from what
    // the interface knows of this touch.
    const bool isNew = !known || !known->isDown;
    const Kind kind = !isDown ? Kind::TouchUp : isNew ? Kind::TouchDown : Kind::TouchMoved;
    if (kind == Kind::TouchDown)
        NotePress(InputCode::Pointer, {x, y});
    restTime = 0;
    // The interface isn't told about a stray touch, so its moves can look like new touches here.
    // The test for 0 keeps them from being judged again.
    if (kind == Kind::TouchDown && strayTouch == 0 && IsStrayClick({x, y}))
        strayTouch = touch;
    if (strayTouch != 0 && touch == strayTouch)
    {
        // Swallows the touch up to and including its end, then makes room for the next stray one.
        strayTouch = isDown ? touch : 0;
        return;
    }
    if (kind == Kind::TouchDown)
    {
        isControllerInUse = isKeyboardInUse = false;
        UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
        // Touching anything but a button that allows focus passes null. Simulated touches go
        // straight to PostTouch and skip this step and the check for stray clicks.
        auto* button =
            GameCore::Cast<ComponentVisual>(interface.FindButtonAt(Vector2{x, y} * interface.GetScreenSize()));
        interface.GetDpadFocus().OnTouched(button && button->allowDpadFocus ? button : nullptr);
    }
    PostTouch(kind, touch, {x, y});
}

// The interface gets it first; the game's actions get what it doesn't take.
void InputManager::PostTouch(UIInputEvent::Kind kind, uint32_t touch, Vector2 position)
{
    using Kind = UIInputEvent::Kind;
    const bool isDown = kind != Kind::TouchUp;
    const bool isTaken = PassToInterface(kind, touch, position);

    // A touch that already has a place keeps it until it ends, even if the interface takes a later
    // event. One that the interface took at its start never gets a place, so its moves don't reach
    // the game.
    auto place = std::find(touches.begin(), touches.end(), touch);
    if (place == touches.end() && kind == Kind::TouchDown && !isTaken)
    {
        // Zero marks a free place. With all 16 in use, the new touch is ignored by the game.
        place = std::find(touches.begin(), touches.end(), 0u);
        if (place != touches.end())
            newestTouch = touch;
    }
    if (place == touches.end())
        return;
    *place = isDown ? touch : 0;
    // The place, not the touch's id, selects the codes: the touch in place 2 uses Touch1 + 2 and
    // the matching axes until it ends.
    const int number = int(place - touches.begin());
    Hold(InputCode::Touch1 + number, isDown);
    SetAxis(InputCode::TouchAxisX1 + number, isDown, position.x);
    SetAxis(InputCode::TouchAxisY1 + number, isDown, position.y);
    // Only the newest touch also acts as mouse and pointer; the others stop here.
    if (touch != newestTouch)
        return;
    // Set on release too, so handlers of the released button get the place where the finger was
    // lifted.
    pointer = position;
    if (!isDown)
        newestTouch = 0;
    Hold(InputCode::MouseButton1, isDown);
    Hold(InputCode::Pointer, isDown);
    SetAxis(InputCode::Pointer, kind == Kind::TouchMoved, position.x);
    SetAxis(InputCode::MouseAxisX, isDown, position.x);
    SetAxis(InputCode::MouseAxisY, isDown, position.y);
}

// A moving mouse only reaches the interface. The pointer position and mouse axes that handlers see
// come from touches in PostTouch.
void InputManager::OnMouseMoved(float x, float y)
{
    UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    interface.MovePointer(Vector2{x, y} * interface.GetScreenSize());
}

void InputManager::OnWheelTurned(float x, float y, int right, int down)
{
    UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    interface.TurnWheel(Vector2{x, y} * interface.GetScreenSize(), right, down);
}

// All controllers are combined.
void InputManager::ReadControllers(std::span<const App::Controller> controllers)
{
    using App::Controller;
    // When the last controller has gone, the old count lets one more pass through. With an empty
    // list it releases the buttons still held and sets the axes to 0 and not alive.
    if (controllers.empty() && controllerCount == 0)
        return;
    controllerCount = controllers.size();
    for (size_t i = 0; i < std::size(ControllerButtons); ++i)
    {
        const bool isHeld = std::any_of(controllers.begin(), controllers.end(),
                                        [i](const Controller& controller) { return controller.buttons[i]; });
        const int code = ControllerButtons[i];
        // Only changes of the combined state go on. A button held on two controllers is pressed
        // once, and released when both have let go.
        if (isHeld == heldButtons[i])
            continue;
        heldButtons[i] = isHeld;
        isControllerInUse |= isHeld;
        isKeyboardInUse &= !isHeld;
        HoldButton(code, isHeld);
        if (code == InputCode::PadStart)
            HoldButton(InputCode::PadPause, isHeld);
    }

    struct AxisRow
    {
        int code;
        float Controller::*axis;
        float sign;
    };
    constexpr AxisRow Axes[] = {{InputCode::PadLeftStickX, &Controller::leftX, 1},
                                {InputCode::PadLeftStickY, &Controller::leftY, -1},
                                {InputCode::PadRightStickX, &Controller::rightX, 1},
                                {InputCode::PadRightStickY, &Controller::rightY, -1},
                                {InputCode::PadLeftTrigger, &Controller::leftTrigger, 1},
                                {InputCode::PadRightTrigger, &Controller::rightTrigger, 1}};
    for (const AxisRow& row : Axes)
    {
        // The controller whose axis is furthest from 0 wins, whatever its direction. With leftY at
        // 0.3 and -0.8 the result is 0.8, because that row flips the sign.
        float furthest = 0;
        for (const Controller& controller : controllers)
            if (std::abs(controller.*row.axis) > std::abs(furthest))
                furthest = row.sign * controller.*row.axis;
        SetAxis(row.code, !controllers.empty(), furthest);
    }
}

void InputManager::MoveSpoofedTouch()
{
    using Kind = UIInputEvent::Kind;
    // SpoofTouch has to be called anew for each frame, as the position is used up here. After a
    // single call, one Update sends TouchDown and the next TouchUp. The release has no position of
    // its own, so it uses the last one, moved onto the screen if it was outside.
    if (spoofedPosition)
    {
        lastSpoofedPosition = *spoofedPosition;
        PostTouch(std::exchange(isSpoofedDown, true) ? Kind::TouchMoved : Kind::TouchDown, SpoofedTouch,
                  lastSpoofedPosition);
    }
    else if (std::exchange(isSpoofedDown, false))
        PostTouch(Kind::TouchUp, SpoofedTouch,
                  {std::clamp(lastSpoofedPosition.x, 0.0f, 1.0f), std::clamp(lastSpoofedPosition.y, 0.0f, 1.0f)});
    spoofedPosition.reset();
}

// Frames

void InputManager::Update(std::span<const App::Controller> controllers)
{
    const double seconds = Timing::GetInstance().GetLastFrameSeconds();
    lastClick.age += seconds;
    // Events set the rest time to 0 as they arrive; this keeps it there while a key or the
    // interface's pointer stays down.
    const bool isResting = heldKeys.none() && UserInterfaceManager::GetInstance().GetPointerId() == 0;
    restTime = isResting ? restTime + seconds : 0;
    // Controllers and the simulated finger must come before the loop over the inputs, or their
    // changes would show one frame late.
    ReadControllers(controllers);
    MoveSpoofedTouch();
    for (Input& input : inputs)
    {
        input.wasDown = input.isDown;
        // The exchange must stand first. If isHeld came first, a held key would skip it, wasHit
        // would stay set, and the key would count as down for one frame after its release.
        input.isDown = std::exchange(input.wasHit, false) || input.isHeld;
    }
    // When the newest finger has lifted, the remaining touch with the highest id takes over as
    // mouse and pointer from its next event on. With no touches left this stays 0.
    if (newestTouch == 0)
        newestTouch = *std::max_element(touches.begin(), touches.end());
    for (size_t i = 0; i < bindings.size(); ++i)
        for (size_t k = 0; k < bindings[i].codes.size(); ++k)
            Fire(bindings[i], bindings[i].codes[k]);
}

void InputManager::Fire(const Binding& binding, int code) const
{
    const Input& input = GetInput(code);
    // Combines all states that hold in this frame. A button that has just gone down is both
    // Pressed and Down, and one just let go is both Released and Up.
    uint32_t current = input.isDown ? InputEvent::Down : InputEvent::Up;
    if (input.isDown != input.wasDown)
        current |= input.isDown ? InputEvent::Pressed : InputEvent::Released;
    // Nothing clears isAlive between frames, so an axis counts as moved in each frame until
    // SetAxis ends it.
    if (input.isAlive)
        current |= InputEvent::Moved;
    // Each handler is called once per state that the binding asks for, in this order, so Pressed
    // comes before Down and Released before Up.
    for (const InputEvent::State state :
         {InputEvent::Pressed, InputEvent::Down, InputEvent::Released, InputEvent::Up, InputEvent::Moved})
        if (state & current & binding.states)
            for (const Handler& handler : binding.handlers)
                handler({code, state, state == InputEvent::Moved ? input.value : float(input.isDown), pointer});
}
}
