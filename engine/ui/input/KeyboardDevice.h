#pragma once

#include "engine/ui/input/InputCodes.h"
#include "engine/ui/input/InputDevice.h"

#include <bitset>

namespace Tavrel
{
// The keys that no text field has taken.
class KeyboardDevice : public InputDevice
{
public:
    void KeyChanged(App::Key key, bool isDown); // at any time; a key that is only tapped still counts for a frame

    void Poll(float seconds) override;
    void Reset() override;
    bool IsButtonDown(int code) const override { return IsKeyCode(code) && current[size_t(code)] && !IsTaken(code); }
    bool WasButtonDown(int code) const override { return IsKeyCode(code) && previous[size_t(code)]; }

private:
    using Keys = std::bitset<InputCode::LastKey + 1>;

    Keys held;
    Keys tapped; // since the last poll
    Keys previous;
    Keys current;
};
}
