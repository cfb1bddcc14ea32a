#pragma once

#include "platform/services/SessionBus.h"

#include <cstdint>

namespace App
{

// Notices when the player can't see the program although its window is open. Call it once a frame.
class AbsenceWatch
{
public:
    void Connect();                          // to the desktop, which knows whether the screen is locked
    void SetKeyboardGrabbed(bool isGrabbed); // by another program: simple ones lock the screen without the desktop

    bool IsScreenLocked();
    bool HasStoodStill(); // since the last call: the computer was suspended, or the program was stopped

private:
    bool IsLockedByDesktop();

    Services::SessionBus bus;
    bool isLocked = false;
    int64_t grabTime = 0; // 0: the keyboard isn't grabbed
    int64_t lastTime = 0;
    int64_t lastWork = 0;
};

}
