#pragma once

#include "platform/services/SavedFile.h"

#include <atomic>
#include <cstdint>
#include <map>
#include <vector>

namespace Services
{
// What the player is to be told while he is away. It waits in a file, and the desktop shows it when its time has come
// and the program is minimised; nobody shows anything while the program doesn't run.
class Notifications
{
public:
    using Payload = std::map<std::string, std::string>;
    struct Request
    {
        std::string id; // a later one takes the place of an earlier one with the same
        std::string text;
        int64_t time = 0; // in seconds since 1970
        Payload payload;
    };

    Notifications(std::string title, std::filesystem::path file);
    ~Notifications() { StopShowing(); }

    void Schedule(Request request);
    void RemoveAll();
    std::vector<Request> GetPending() const;

    void StartShowing();
    void StopShowing();                  // what the desktop still shows goes, too
    std::optional<Payload> TakeOpened(); // of a notification that the player has clicked since

private:
    void Write(); // with the mutex held
    void Show();
    std::vector<Request> TakeDue();

    const std::string title;
    mutable std::mutex mutex;
    std::vector<Request> pending;
    std::optional<Payload> opened;
    std::condition_variable stopped;
    bool isShowing = false;
    BackgroundQueue shower;
    SavedFile file;
};
}
