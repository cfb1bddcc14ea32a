#pragma once

#include "engine/core/Singleton.h"

namespace Tavrel
{
// Reloads all game data before the next frame, for example after the save slot changed or a patch arrived.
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
    int GetCount() const { return count; } // since the program started

private:
    bool isRequested = false;
    int count = 0;
};
}
