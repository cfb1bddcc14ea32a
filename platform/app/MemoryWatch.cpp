#include "platform/app/MemoryWatch.h"

#include <fcntl.h>
#include <poll.h>
#include <unistd.h>

#include <charconv>
#include <iterator>
#include <string_view>

namespace App
{

MemoryWatch::MemoryWatch() : pressure(open("/proc/pressure/memory", O_RDWR | O_NONBLOCK | O_CLOEXEC))
{
    // The system reports when programs have waited for a tenth of two seconds. Shorter spans are for administrators.
    constexpr char Threshold[] = "some 200000 2000000";
    if (pressure >= 0 && write(pressure, Threshold, sizeof Threshold) < 0)
    {
        close(pressure);
        pressure = -1;
    }
}

MemoryWatch::~MemoryWatch()
{
    if (pressure >= 0)
        close(pressure);
}

double MemoryWatch::GetPressure() const
{
    constexpr size_t Start = std::string_view("some avg10=").size();
    char text[32] = {};
    double percent = 0;
    if (pread(pressure, text, sizeof text, 0) > 0)
        std::from_chars(text + Start, std::end(text), percent);
    return percent;
}

// The first report counts all waiting since the system's start, so it has to be checked.
bool MemoryWatch::TakeWarning()
{
    constexpr double Shortage = 10;
    constexpr std::chrono::minutes Rest(1); // what is dropped has to be made again, which costs time, too
    pollfd wanted{pressure, POLLPRI, 0};
    const bool isReported = poll(&wanted, 1, 0) > 0 && (wanted.revents & POLLPRI) != 0;
    const auto now = std::chrono::steady_clock::now();
    if (!isReported || now < restEnd || GetPressure() < Shortage)
        return false;
    restEnd = now + Rest;
    return true;
}

}
