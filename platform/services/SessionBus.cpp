/*
 * Opens a private connection to the session bus and subscribes it to signals. Connect finds an
 * address, opens it, registers and adds the rule; a failure on the way leaves `connection` null,
 * so that it can be called again.
 */
#include "platform/services/SessionBus.h"

#include <dbus/dbus.h>

#include <cstdlib>
#include <filesystem>
#include <string>
#include <utility>

namespace Services
{
namespace
{
// If the session has no bus, the library would start one.
std::string FindBus()
{
    if (const char* address = std::getenv("DBUS_SESSION_BUS_ADDRESS"))
        return address;
    std::error_code error;
    const char* folder = std::getenv("XDG_RUNTIME_DIR");
    const std::filesystem::path socket = std::filesystem::path(folder ? folder : "") / "bus";
    return folder && std::filesystem::exists(socket, error) ? "unix:path=" + socket.string() : "";
}

void Close(DBusConnection* connection)
{
    // libdbus requires a private connection to be closed before its last reference is dropped.
    dbus_connection_close(connection);
    dbus_connection_unref(connection);
}
}

SessionBus::~SessionBus()
{
    if (connection)
        Close(connection);
}

bool SessionBus::Connect(const char* wantedSignals)
{
    // A later call keeps the first connection and ignores its own `wantedSignals`.
    if (connection)
        return true;
    const std::string address = FindBus();
    if (address.empty())
        return false;
    connection = dbus_connection_open_private(address.c_str(), nullptr);
    if (!connection)
        return false;
    // If this were on, libdbus would end the process when the bus goes away.
    dbus_connection_set_exit_on_disconnect(connection, false);
    if (dbus_bus_register(connection, nullptr))
    {
        // Without an error argument this doesn't wait for the bus to accept the rule.
        dbus_bus_add_match(connection, wantedSignals, nullptr);
        return true;
    }
    Close(std::exchange(connection, nullptr));
    return false;
}
}
