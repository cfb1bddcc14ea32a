#pragma once

#include <chrono>

namespace App
{

// Keeps a loop from running faster than wanted.
class FramePacer
{
public:
    void Wait(double framesPerSecond);

private:
    std::chrono::steady_clock::time_point next;
};

}
