#pragma once

#include <chrono>

namespace App
{

// Notices when the system runs short of memory: when programs have to wait because there is none left.
class MemoryWatch
{
public:
    MemoryWatch();
    MemoryWatch(const MemoryWatch&) = delete;
    MemoryWatch& operator=(const MemoryWatch&) = delete;
    ~MemoryWatch();

    bool TakeWarning(); // at most once a minute; always false on systems without such reports

private:
    double GetPressure() const; // the part of the last ten seconds in which programs have waited, in percent

    int pressure = -1;
    std::chrono::steady_clock::time_point restEnd;
};

}
