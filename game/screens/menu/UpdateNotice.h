#pragma once

#include <cstdint>

namespace Tavrel
{
// Looks for newer content, and for a newer game, when the program starts and after runs, and tells the player.
class UpdateNotice
{
public:
    void RequestAfterRun() { isRequested = true; } // not more often than every three minutes

    // Once a frame while no popup is open. True when it has opened one.
    bool Update(int64_t now);

private:
    enum class State
    {
        Idle,
        Asking,
        Told
    };

    void Ask(int64_t now);
    bool Tell();
    void Act();

    State state = State::Idle;
    bool isFirst = true;
    bool isRequested = false;
    int64_t lastTime = 0;
};
}
