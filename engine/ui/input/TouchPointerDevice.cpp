/*
 * Presents one finger as a mouse with a position and a first button. Each poll reads what the
 * touch screen device's last poll left, follows a touch until it ends, and then sends the axes
 * before the button.
 */
#include "engine/ui/input/TouchPointerDevice.h"

#include "engine/ui/input/InputCodes.h"
#include "engine/ui/input/TouchScreenDevice.h"

namespace Tavrel
{
void TouchPointerDevice::Poll(float)
{
    // When the followed finger lifts, this poll releases the button even if other fingers are
    // down. The newest of those is picked up in the next poll.
    const ScreenTouch* touch = followed ? screen.FindTouch(followed) : screen.GetNewestDownTouch();
    wasDown = isDown;
    isDown = touch && touch->isDown;
    if (isDown)
    {
        // A newly followed finger starts with no change, or the pointer would seem to jump from
        // the previous finger.
        const Vector2 change = followed ? touch->position - last : Vector2();
        followed = touch->id;
        last = touch->position;
        Dispatch({.code = InputCode::MouseAxisX,
                  .phase = InputPhase::Move,
                  .value = last.x,
                  .change = change.x,
                  .position = {}});
        Dispatch({.code = InputCode::MouseAxisY,
                  .phase = InputPhase::Move,
                  .value = last.y,
                  .change = change.y,
                  .position = {}});
    }
    else
        followed = 0;
    DispatchButton(InputCode::MouseButton1, isDown, wasDown);
}

void TouchPointerDevice::Reset()
{
    followed = 0;
    isDown = wasDown = false;
}

bool TouchPointerDevice::IsButtonDown(int code) const { return code == InputCode::MouseButton1 && isDown; }

bool TouchPointerDevice::WasButtonDown(int code) const { return code == InputCode::MouseButton1 && wasDown; }
}
