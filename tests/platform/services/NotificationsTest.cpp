/*
 * Runs Notifications against a private message bus and a small desktop that belongs to the test.
 * TestDesktop starts the bus as a child process, takes the name of the notification service and
 * answers calls on its own thread. The tests schedule messages, start showing them and follow them
 * through the click back to TakeOpened. The desktop has to be made first, since its constructor
 * sets the address under which the bus is found. Flags and counters shared between threads are
 * atomic, while the shown text is a plain string.
 */
#include "platform/services/Notifications.h"

#include "tests/support/TestFolder.h"

#include <dbus/dbus.h>
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <csignal>
#include <cstdlib>
#include <ctime>

using namespace Services;

namespace
{
// A separate session bus with a desktop whose user clicks every notification.
class TestDesktop
{
public:
    TestDesktop()
    {
        const std::string address = "unix:path=" + (folder / "bus").string();
        setenv("DBUS_SESSION_BUS_ADDRESS", address.c_str(), 1);
        const std::string option = "--address=" + address;
        bus = fork();
        if (bus == 0)
        {
            execlp("dbus-daemon", "dbus-daemon", "--session", "--nofork", option.c_str(), nullptr);
            // Reached only if the daemon couldn't be started. _exit leaves out the cleanup of the
            // test process, of which this child is a copy.
            _exit(1);
        }
        // Tries for about five seconds, 500 times 10 milliseconds, until the bus listens. waitpid
        // returns 0 as long as the child runs, so a missing daemon ends the loop early.
        for (int i = 0; i < 500 && !connection && waitpid(bus, nullptr, WNOHANG) == 0; ++i)
        {
            // A private connection isn't shared with other users of libdbus in this process, but
            // it has to be closed explicitly before its last reference goes.
            connection = dbus_connection_open_private(address.c_str(), nullptr);
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        if (!connection)
            return;
        dbus_connection_set_exit_on_disconnect(connection, false);
        // The bus accepts no other request before this one, so the name can only be asked for
        // afterwards.
        dbus_bus_register(connection, nullptr);
        dbus_bus_request_name(connection, "org.freedesktop.Notifications", 0, nullptr);
        thread = std::thread([this] { Serve(); });
    }
    ~TestDesktop()
    {
        isEnding = true;
        // The thread uses the connection, so it must have ended before the connection is closed.
        if (thread.joinable())
            thread.join();
        if (connection)
        {
            dbus_connection_close(connection);
            dbus_connection_unref(connection);
            kill(bus, SIGTERM);
            waitpid(bus, nullptr, 0);
        }
        unsetenv("DBUS_SESSION_BUS_ADDRESS");
    }
    bool IsThere() const { return connection; }

    std::string shown; // only read it after StopShowing
    std::atomic<int> closed = 0;
    std::atomic<bool> isHanging = false; // it answers nothing any more
    std::atomic<bool> isAsked = false;

private:
    void Serve()
    {
        // The wait of 10 milliseconds bounds how long the destructor has to wait for the thread.
        // One read may bring several messages, so the inner loop empties the queue.
        while (!isEnding && dbus_connection_read_write(connection, 10))
            while (DBusMessage* message = dbus_connection_pop_message(connection))
            {
                // Set before the answer and even when there won't be one, so a test can wait for a
                // call that is left hanging.
                isAsked = true;
                if (!isHanging)
                    Answer(message);
                dbus_message_unref(message);
            }
    }

    void Answer(DBusMessage* message)
    {
        if (dbus_message_is_method_call(message, "org.freedesktop.Notifications", "Notify"))
            Show(message);
        else if (dbus_message_is_method_call(message, "org.freedesktop.Notifications", "CloseNotification"))
        {
            ++closed;
            Send(dbus_message_new_method_return(message));
        }
    }

    // Collects the text arguments of the call, each followed by a bar, and passes over numbers and
    // lists. Then it answers with the number 7 and at once reports a click on 7.
    void Show(DBusMessage* message)
    {
        DBusMessageIter argument;
        dbus_message_iter_init(message, &argument);
        do
            if (dbus_message_iter_get_arg_type(&argument) == DBUS_TYPE_STRING)
            {
                const char* text = nullptr;
                dbus_message_iter_get_basic(&argument, &text);
                shown += std::string(text) + "|";
            }
        while (dbus_message_iter_next(&argument));
        DBusMessage* reply = dbus_message_new_method_return(message);
        const dbus_uint32_t number = 7;
        dbus_message_append_args(reply, DBUS_TYPE_UINT32, &number, DBUS_TYPE_INVALID);
        // The caller learns the number only from this reply, so it has to go out before the click
        // that names it.
        Send(reply);

        DBusMessage* click =
            dbus_message_new_signal("/org/freedesktop/Notifications", "org.freedesktop.Notifications", "ActionInvoked");
        const char* action = "default";
        dbus_message_append_args(click, DBUS_TYPE_UINT32, &number, DBUS_TYPE_STRING, &action, DBUS_TYPE_INVALID);
        Send(click);
    }

    // Takes over the caller's reference; the connection keeps its own for as long as the message
    // is queued.
    void Send(DBusMessage* message)
    {
        dbus_connection_send(connection, message, nullptr);
        dbus_message_unref(message);
    }

    const TestFolder folder;
    pid_t bus = 0;
    DBusConnection* connection = nullptr;
    std::atomic<bool> isEnding = false;
    std::thread thread;
};
}

TEST(Notifications, AppearOnTheDesktopOnTime)
{
    TestDesktop desktop;
    if (!desktop.IsThere())
        GTEST_SKIP() << "there is no dbus-daemon here";
    const TestFolder folder;
    const int64_t now = std::time(nullptr);
    // This object is gone at the end of the statement and has shown nothing, so the next one can
    // know the message only from the file.
    Notifications(std::string("Game"), folder / "notifications.json")
        .Schedule({"message_1", "Energy <full> & more", now, {{"deep_link", "canvas_map"}}});

    Notifications notifications("Game", folder / "notifications.json");
    notifications.Schedule({"message_2", "tomorrow", now + 86400, {}});
    EXPECT_EQ(notifications.GetPending().size(), 2u);
    notifications.StartShowing();
    std::optional<Notifications::Payload> opened;
    // Waits up to about five seconds for the message to be shown, clicked and reported back.
    for (int i = 0; i < 500 && !opened; ++i)
    {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        opened = notifications.TakeOpened();
    }
    EXPECT_EQ(opened, (Notifications::Payload{{"deep_link", "canvas_map"}}));
    // Only tomorrow's message is left.
    EXPECT_EQ(notifications.GetPending().size(), 1u);
    notifications.StopShowing();
    // Has to drop the waiting message and also take the one already shown off the desktop, hence a
    // single close call below.
    notifications.RemoveAll();
    EXPECT_TRUE(notifications.GetPending().empty());
    for (int i = 0; i < 500 && desktop.closed == 0; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(desktop.closed, 1);
    // Name, empty icon, title and text. The desktop may read the text as markup, so < > and & must
    // arrive escaped.
    EXPECT_EQ(desktop.shown, "Game||Game|Energy &lt;full&gt; &amp; more|");
}

TEST(Notifications, NeverKeepTheProgramFromEnding)
{
    TestDesktop desktop;
    if (!desktop.IsThere())
        GTEST_SKIP() << "there is no dbus-daemon here";
    const TestFolder folder;
    desktop.isHanging = true;
    desktop.isAsked = false;
    auto notifications = std::make_unique<Notifications>("Game", folder / "notifications.json");
    notifications->Schedule({"message_1", "now", std::time(nullptr), {}});
    notifications->StartShowing();
    // Waits until a call is under way; otherwise the destructor would have nothing to give up.
    while (!desktop.isAsked)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    const auto start = std::chrono::steady_clock::now();
    notifications.reset();
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(1));
}
