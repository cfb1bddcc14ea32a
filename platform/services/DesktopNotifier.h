#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct DBusConnection;
struct DBusMessage;

namespace Services
{
// The desktop's own notifications, by its session bus. All calls wait for the desktop: they belong on a background
// thread, always the same one.
class DesktopNotifier
{
public:
    DesktopNotifier() = default;
    ~DesktopNotifier();
    DesktopNotifier(const DesktopNotifier&) = delete;
    DesktopNotifier& operator=(const DesktopNotifier&) = delete;

    bool Connect(); // false where there is no desktop

    uint32_t Show(const std::string& title, const std::string& text); // its number; 0 when it can't be shown
    void Close(uint32_t number);
    std::vector<uint32_t> TakeOpened(int milliseconds); // waits so long for those that the player has clicked

private:
    DBusMessage* Call(DBusMessage* message);

    DBusConnection* connection = nullptr;
};
}
