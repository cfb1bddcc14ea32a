#include "platform/app/MemoryWatch.h"

#include <fcntl.h>
#include <poll.h>
#include <unistd.h>

namespace App
{

MemoryWatch::MemoryWatch() : pressure(open("/proc/pressure/memory", O_RDWR | O_NONBLOCK | O_CLOEXEC))
{
    // Programs have waited for a tenth of the last two seconds. Shorter spans are for administrators only.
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

bool MemoryWatch::TakeWarning() const
{
    pollfd wanted{pressure, POLLPRI, 0};
    return poll(&wanted, 1, 0) > 0 && (wanted.revents & POLLPRI) != 0;
}

}
