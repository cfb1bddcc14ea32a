#pragma once

#include <chrono>

namespace App
{

// Keeps a loop at 60 frames per second, regardless of the display's refresh rate.
class FramePacer
{
public:
    void Wait();

private:
    std::chrono::steady_clock::time_point next;
};

}
