#pragma once

#include "game/screens/ScreenBase.h"

namespace Tavrel
{
// Short remarks to the player that come and go by themselves, over all menus. A new one takes the place of the last.
class MessageBar final : public ScreenBase
{
public:
    MessageBar() : ScreenBase(BarMessage) {}

    void Play(const AsciiString& text)
    {
        SetText("message", text);
        FireTrigger("message_play");
    }
};
}
