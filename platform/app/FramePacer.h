#pragma once

#include <chrono>

namespace App
{

// Holds a loop at 60 rounds a second, whatever the display's own rate is.
class FramePacer
{
public:
    void Wait();

private:
    std::chrono::steady_clock::time_point next;
};

}
