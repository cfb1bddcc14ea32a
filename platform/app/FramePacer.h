#pragma once

#include <chrono>

namespace App
{

// Keeps a loop at 60 frames a second, whatever the display's refresh rate is.
class FramePacer
{
public:
    void Wait();

private:
    std::chrono::steady_clock::time_point next;
};

}
