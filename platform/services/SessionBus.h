#pragma once

struct DBusConnection;

namespace Services
{
// A connection to the desktop's session bus. Only for one thread at a time.
class SessionBus
{
public:
    SessionBus() = default;
    ~SessionBus();
    SessionBus(const SessionBus&) = delete;
    SessionBus& operator=(const SessionBus&) = delete;

    bool Connect(const char* wantedSignals);           // a rule in the bus's own notation; false without a desktop
    DBusConnection* Get() const { return connection; } // null until connected

private:
    DBusConnection* connection = nullptr;
};
}
