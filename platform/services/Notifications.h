#pragma once

#include "platform/services/BackgroundQueue.h"

#include <cstdint>
#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Services
{
// Scheduled notifications, stored in a file. The desktop shows them when they are due, but only between StartShowing
// and StopShowing, so never while the program is closed.
class Notifications
{
public:
    using Payload = std::map<std::string, std::string>;
    struct Request
    {
        std::string id; // scheduling the same one again replaces it
        std::string text;
        int64_t time = 0; // in seconds since 1970
        Payload payload;
    };

    Notifications(std::string title, std::filesystem::path file);
    ~Notifications();

    void Schedule(Request request);
    void RemoveAll();
    std::vector<Request> GetPending() const;

    void StartShowing();
    void StopShowing();                  // also closes those that are still on the screen
    std::optional<Payload> TakeOpened(); // the last notification that was clicked

private:
    struct State; // shared with the thread that waits for the desktop
    const std::shared_ptr<State> state;
    BackgroundQueue shower;
};
}
