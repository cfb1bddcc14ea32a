#pragma once

#include <cstdint>

namespace Tavrel
{
// Checks for new content and new versions of the game, at the start and after runs, and tells the player.
class UpdateNotice
{
public:
    void RequestAfterRun() { isRequested = true; } // checks at most once every three minutes

    // Call it once a frame while no popup is open. True if it has opened one.
    bool Update(int64_t now);

private:
    enum class State
    {
        Idle,
        Asking
    };

    void Ask(int64_t now);
    bool ShowAnswer();
    static void Act();

    State state = State::Idle;
    bool isFirst = true;
    bool isRequested = false;
    int64_t lastTime = 0;
};
}
