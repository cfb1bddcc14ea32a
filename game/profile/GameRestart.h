#pragma once

#include "engine/core/Singleton.h"

namespace Tavrel
{
// Brings the game's data down and up again, as after a change of the save slot or a new patch. Screens ask for it, and
// the game does it before its next frame.
class GameRestart : public Singleton<GameRestart>
{
public:
    void Request() { isRequested = true; }
    bool TakeRequest()
    {
        const bool wasRequested = isRequested;
        isRequested = false;
        count += wasRequested;
        return wasRequested;
    }
    int GetCount() const { return count; } // since the program began

private:
    bool isRequested = false;
    int count = 0;
};
}
