/*
 * Decides for each input event whether the interface or the game gets it. Dispatch asks the filter
 * first, then the interface, and calls the game's listeners if neither keeps the event. Listeners
 * are found in two steps, from code and phase to an action and from the action to its listener.
 * DispatchButton builds the events of one button from its state now and before, and remembers
 * presses that the interface took.
 */
#include "engine/ui/input/InputEventRouter.h"

#include "engine/core/Timing.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/InputCodes.h"

namespace Tavrel
{
namespace
{
constexpr float LeastMove = 1e-4f; // of a touch, in pixels
constexpr float TapDistance = 30;
constexpr uint64_t TapMilliseconds = 200;

// A focused component claims the whole screen; without one, the interface claims the spots where
// its root blocks input.
bool IsOnInterface(const UserInterfaceManager& interface, Vector2 position)
{
    return interface.GetFocus() || interface.GetRoot()->IsInputBlockedAt(position);
}

// Needs both a short way and a short time: 20 pixels in 150 milliseconds is a tap, 200
// milliseconds is too long.
bool IsTap(const UITouchInfo& touch, Vector2 end)
{
    return (end - touch.pressPosition).Length() < TapDistance &&
           Timing::GetElapsedMilliseconds() - touch.pressMilliseconds < TapMilliseconds;
}

bool OfferTouch(UserInterfaceManager& interface, const InputEvent& event)
{
    // Events carry positions from 0 to 1 and the interface works in pixels: 0.5 on a screen 800
    // wide becomes 400.
    const Vector2 size = interface.GetScreenSize();
    UIInputEvent touched;
    touched.touchId = event.touchId;
    touched.position = {event.position.x * size.x, event.position.y * size.y};
    // Null if the interface doesn't know the touch; its release is then no tap, and its moves
    // aren't passed on.
    const UITouchInfo* known = interface.GetTouch(event.touchId);
    if (event.phase == InputPhase::Pressed)
        touched.kind = UIInputEvent::Kind::TouchDown;
    else if (event.phase == InputPhase::Released)
    {
        touched.kind = UIInputEvent::Kind::TouchUp;
        touched.isTap = known && IsTap(*known, touched.position);
    }
    else if (known && (touched.position - known->position).Length() > LeastMove)
        touched.kind = UIInputEvent::Kind::TouchMoved;
    else
        return IsOnInterface(interface, touched.position);
    return interface.HandleInputEvent(touched);
}

// Of buttons the interface hears when they go down or up. As long as a component has the focus, the game hears nothing.
bool OfferToInterface(const InputEvent& event)
{
    UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    if (!interface.IsInitialised())
        return false;
    if (event.code == InputCode::Pointer)
        return OfferTouch(interface, event);
    // Other inputs, such as mouse buttons, aren't handed to the interface; the pointer's position
    // or the focus decides whether the game hears them.
    if (!IsKeyCode(event.code) && !IsControllerCode(event.code))
        return IsOnInterface(interface, interface.GetPointerPosition());
    if (event.phase != InputPhase::Pressed && event.phase != InputPhase::Released)
        return interface.GetFocus() != nullptr;
    UIInputEvent key;
    key.kind = event.phase == InputPhase::Pressed ? UIInputEvent::Kind::KeyDown : UIInputEvent::Kind::KeyUp;
    key.key = event.code;
    return interface.HandleInputEvent(key);
}
}

// Shared by all routers, which is why it is told which one the event came from.
Delegate<bool(InputEventRouter&, const InputEvent&)> InputEventRouter::filter;

void InputEventRouter::RegisterListener(int code, int phases, uint32_t action)
{
    // Duplicates aren't sorted out: the same binding registered twice calls its listener twice.
    bindings.push_back({code, phases, action});
}

void InputEventRouter::SetListener(uint32_t action, const Listener& listener) { listeners[action] = listener; }

void InputEventRouter::RemoveListeners(int code)
{
    std::erase_if(bindings, [code](const Binding& binding) { return code == 0 || binding.code == code; });
    // Runs after the bindings are gone and drops listeners whose action has none left. That
    // includes a listener set before its first binding, so register bindings first if this is
    // called in between.
    std::erase_if(listeners,
                  [this](const auto& listener)
                  {
                      return std::none_of(bindings.begin(), bindings.end(),
                                          [&](const Binding& binding) { return binding.action == listener.first; });
                  });
}

bool InputEventRouter::Dispatch(const InputEvent& event)
{
    if (filter && filter(*this, event))
        return false;
    if (OfferToInterface(event))
        return true;
    // Goes by index because adding a binding can move the vector's contents; bindings added
    // meanwhile are reached in the same round.
    for (size_t i = 0; i < bindings.size(); ++i) // a listener may add others
        if (bindings[i].code == event.code && (bindings[i].phases & event.phase))
            if (const auto found = listeners.find(bindings[i].action); found != listeners.end())
            {
                // A copy, since the listener may replace or remove its own entry while it runs.
                const Listener listener = found->second;
                listener(event);
            }
    return false;
}

bool InputEventRouter::IsTaken(int code, int place) const { return taken.contains({code, place}); }

void InputEventRouter::DispatchButton(int code, bool isDown, bool wasDown, int place)
{
    const auto tell = [&](int phase, float value)
    { return Dispatch({.code = code, .phase = phase, .value = value, .place = place, .position = {}}); };
    // Swallows everything while a taken button is held, including its release. The poll that sees
    // it up clears the entry, and the one after reports it as up.
    if (IsTaken(code, place))
    {
        if (!isDown)
            taken.erase({code, place});
        return;
    }
    // The answer to the press alone decides whether the button is taken. A press that the game
    // gets is followed at once by Down, which then repeats at each poll while the button is held.
    if (isDown && !wasDown && tell(InputPhase::Pressed, 1))
    {
        taken.insert({code, place});
        return;
    }
    if (wasDown && !isDown)
        tell(InputPhase::Released, 0);
    if (isDown)
        tell(InputPhase::Down, 1);
    else
        tell(InputPhase::Up, 0);
}
}
