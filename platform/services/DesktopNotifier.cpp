/*
 * Talks to the desktop's notification service through libdbus. Show and Close build a method call
 * and send it with Call, which blocks for the reply. Clicks come back as ActionInvoked signals,
 * which Connect asks for; they gather in the connection's incoming queue, even during a Call,
 * until TakeOpened drains it. The number that Show returns ties such a signal to its notification.
 * Without a connection, Show, Close and TakeOpened return at once.
 */
#include "platform/services/DesktopNotifier.h"

#include <dbus/dbus.h>

#include <cstring>

namespace Services
{
namespace
{
constexpr const char* Service = "org.freedesktop.Notifications";
constexpr const char* Path = "/org/freedesktop/Notifications";
constexpr int Patience = 5000; // milliseconds

// Desktops interpret the text as markup.
std::string Escape(const std::string& text)
{
    // Looks at each original letter once. Replacing the brackets in the whole text first and the
    // ampersands afterwards would escape the inserted ampersands again.
    std::string escaped;
    for (const char letter : text)
        switch (letter)
        {
        case '&': escaped += "&amp;"; break;
        case '<': escaped += "&lt;"; break;
        case '>': escaped += "&gt;"; break;
        default: escaped += letter;
        }
    return escaped;
}

// The list holds pairs of an action's identifier and its caption. TakeOpened compares with the
// same identifier, "default", so change both together.
void AppendActions(DBusMessageIter& arguments)
{
    DBusMessageIter list;
    dbus_message_iter_open_container(&arguments, DBUS_TYPE_ARRAY, "s", &list);
    for (const char* text : {"default", ""}) // a click on the notification itself, which has no caption
        dbus_message_iter_append_basic(&list, DBUS_TYPE_STRING, &text);
    dbus_message_iter_close_container(&arguments, &list);
}
}

bool DesktopNotifier::Connect()
{
    return bus.Connect("type='signal',interface='org.freedesktop.Notifications',member='ActionInvoked'");
}

// Takes over the message and releases it. The result is null after an error or when Patience runs
// out; otherwise the caller must unref it. Callers check bus.Get() for null first.
DBusMessage* DesktopNotifier::Call(DBusMessage* message)
{
    DBusMessage* reply = dbus_connection_send_with_reply_and_block(bus.Get(), message, Patience, nullptr);
    dbus_message_unref(message);
    return reply;
}

uint32_t DesktopNotifier::Show(const std::string& title, const std::string& text)
{
    const std::string escaped = Escape(text);
    // libdbus requires its strings to be valid UTF-8, so other text is refused here.
    if (!bus.Get() || !dbus_validate_utf8(title.c_str(), nullptr) || !dbus_validate_utf8(escaped.c_str(), nullptr))
        return 0;
    DBusMessage* message = dbus_message_new_method_call(Service, Path, Service, "Notify");
    DBusMessageIter arguments, hints;
    dbus_message_iter_init_append(message, &arguments);
    const char* name = title.c_str();
    const char* icon = "";
    const char* body = escaped.c_str();
    const dbus_uint32_t replaced = 0;
    const dbus_int32_t usualTime = -1;
    // The Notify method fixes the order and types of these arguments, so even the empty hints must
    // be appended. A replaced number of 0 asks for a new notification, and a time of -1 leaves the
    // duration to the desktop.
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_STRING, &name);
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_UINT32, &replaced);
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_STRING, &icon);
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_STRING, &name);
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_STRING, &body);
    AppendActions(arguments);
    dbus_message_iter_open_container(&arguments, DBUS_TYPE_ARRAY, "{sv}", &hints);
    dbus_message_iter_close_container(&arguments, &hints);
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_INT32, &usualTime);

    DBusMessage* reply = Call(message);
    if (!reply)
        return 0;
    // Stays 0, which means not shown, if the reply holds no number.
    dbus_uint32_t number = 0;
    dbus_message_get_args(reply, nullptr, DBUS_TYPE_UINT32, &number, DBUS_TYPE_INVALID);
    dbus_message_unref(reply);
    return number;
}

void DesktopNotifier::Close(uint32_t number)
{
    if (!bus.Get())
        return;
    DBusMessage* message = dbus_message_new_method_call(Service, Path, Service, "CloseNotification");
    const dbus_uint32_t closed = number;
    dbus_message_append_args(message, DBUS_TYPE_UINT32, &closed, DBUS_TYPE_INVALID);
    if (DBusMessage* reply = Call(message))
        dbus_message_unref(reply);
}

std::vector<uint32_t> DesktopNotifier::TakeOpened(int milliseconds)
{
    std::vector<uint32_t> opened;
    if (!bus.Get())
        return opened;
    dbus_connection_read_write(bus.Get(), milliseconds);
    while (DBusMessage* message = dbus_connection_pop_message(bus.Get()))
    {
        dbus_uint32_t number = 0;
        const char* action = nullptr;
        // The action points into the message, so it must be compared before the unref below.
        // Messages of other kinds are dropped.
        if (dbus_message_is_signal(message, Service, "ActionInvoked") &&
            dbus_message_get_args(message, nullptr, DBUS_TYPE_UINT32, &number, DBUS_TYPE_STRING, &action,
                                  DBUS_TYPE_INVALID) &&
            std::strcmp(action, "default") == 0)
            opened.push_back(number);
        dbus_message_unref(message);
    }
    return opened;
}
}
