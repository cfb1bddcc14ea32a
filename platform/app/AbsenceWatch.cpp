#include "platform/app/AbsenceWatch.h"

#include <dbus/dbus.h>

#include <ctime>
#include <string_view>
#include <utility>

namespace App
{

namespace
{

int64_t GetMilliseconds(clockid_t clock)
{
    timespec time{};
    clock_gettime(clock, &time);
    return int64_t(time.tv_sec) * 1000 + time.tv_nsec / 1'000'000;
}

}

void AbsenceWatch::Connect()
{
    // Each desktop has its own interface for this, "org.gnome.ScreenSaver" for example.
    bus.Connect("type='signal',member='ActiveChanged'");
}

void AbsenceWatch::SetKeyboardGrabbed(bool isGrabbed) { grabTime = isGrabbed ? GetMilliseconds(CLOCK_MONOTONIC) : 0; }

bool AbsenceWatch::IsScreenLocked()
{
    constexpr int64_t Longest = 1000; // for keys that belong to the desktop, such as those for the volume
    return IsLockedByDesktop() || (grabTime != 0 && GetMilliseconds(CLOCK_MONOTONIC) - grabTime > Longest);
}

bool AbsenceWatch::IsLockedByDesktop()
{
    if (!bus.Get())
        return false;
    dbus_connection_read_write(bus.Get(), 0);
    while (DBusMessage* message = dbus_connection_pop_message(bus.Get()))
    {
        const char* interface = dbus_message_get_interface(message);
        dbus_bool_t isActive = false;
        if (interface && std::string_view(interface).ends_with(".ScreenSaver") &&
            dbus_message_get_args(message, nullptr, DBUS_TYPE_BOOLEAN, &isActive, DBUS_TYPE_INVALID))
            isLocked = isActive;
        dbus_message_unref(message);
    }
    return isLocked;
}

// A frame can also be late because it loads much. Then the program has worked in the meantime.
bool AbsenceWatch::HasStoodStill()
{
    constexpr int64_t Milliseconds = 1500;
    const int64_t time = GetMilliseconds(CLOCK_BOOTTIME); // goes on while the computer is suspended
    const int64_t work = GetMilliseconds(CLOCK_PROCESS_CPUTIME_ID);
    const int64_t passed = time - std::exchange(lastTime, time);
    const int64_t worked = work - std::exchange(lastWork, work);
    return passed != time && passed - worked > Milliseconds;
}

}
