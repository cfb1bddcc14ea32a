#pragma once

#include "platform/services/SessionBus.h"

#include <cstdint>
#include <string>
#include <vector>

struct DBusMessage;

namespace Services
{
// Shows notifications through the desktop's session bus. Calls block until the desktop answers, so use a single
// background thread for all of them.
class DesktopNotifier
{
public:
    bool Connect(); // false without a desktop

    uint32_t Show(const std::string& title, const std::string& text); // returns its number; 0: not shown
    void Close(uint32_t number);
    std::vector<uint32_t> TakeOpened(int milliseconds); // those clicked since the last call; waits at most this long

private:
    DBusMessage* Call(DBusMessage* message);

    SessionBus bus;
};
}
