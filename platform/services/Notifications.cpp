/*
 * Keeps a list of requests, mirrored in a file, and shows the due ones from a background job. That
 * job, State::Show, runs on the shower queue between StartShowing and StopShowing: in each round
 * it takes the due requests, passes them to the desktop and collects clicks for TakeOpened. The
 * mutex guards what the job and the callers both change. The job holds its own reference to the
 * State, because a desktop that doesn't answer can keep it running after the Notifications object
 * is gone.
 */
#include "platform/services/Notifications.h"

#include "platform/services/DesktopNotifier.h"
#include "platform/services/SavedFile.h"

#include <algorithm>
#include <condition_variable>
#include <mutex>
#include <utility>

namespace Services
{
namespace
{
constexpr std::chrono::milliseconds Interval(250); // between checks for due and clicked notifications
constexpr std::chrono::milliseconds Patience(300); // with a desktop that doesn't answer, when the program ends

int64_t GetNow() { return std::time(nullptr); }
}

struct Notifications::State
{
    State(std::string title, std::filesystem::path path) : title(std::move(title)), file(std::move(path)) {}

    // Call these with the mutex locked.
    void Read(const Json::Value& saved);
    Json::Value ToJson() const;
    void Write() { file.Save(ToJson()); }
    std::vector<Request> TakeDue();

    void Show(); // until StopShowing

    const std::string title;
    std::mutex mutex;
    std::vector<Request> pending;
    std::optional<Payload> opened;
    std::condition_variable stopped;
    bool isShowing = false;
    SavedFile file;
};

Notifications::Notifications(std::string title, std::filesystem::path path)
    : state(std::make_shared<State>(std::move(title), std::move(path))), shower(Patience)
{
    // Needs no lock, because no job shares the state before StartShowing.
    const Json::Value saved = state->file.Load();
    if (saved.isArray())
        state->Read(saved);
    state->file.CheckLoaded(saved, state->ToJson());
}

Notifications::~Notifications()
{
    // Must come before Finish. Show checks isShowing and calls TakeDue under one lock, so once
    // this returns the job doesn't save the file any more.
    StopShowing();
    state->file.Finish();
}

void Notifications::State::Read(const Json::Value& saved)
{
    for (const Json::Value& entry : saved)
    {
        if (!entry.isObject() || !entry["id"].isString() || !entry["text"].isString() || !entry["time"].isInt64())
            continue;
        Request& request = pending.emplace_back();
        request.id = entry["id"].asString();
        request.text = entry["text"].asString();
        request.time = entry["time"].asInt64();
        if (const Json::Value& payload = entry["payload"]; payload.isObject())
            for (const std::string& key : payload.getMemberNames())
                if (payload[key].isString())
                    request.payload[key] = payload[key].asString();
    }
}

Json::Value Notifications::State::ToJson() const
{
    Json::Value saved(Json::arrayValue);
    for (const Request& request : pending)
    {
        Json::Value& entry = saved.append(Json::objectValue);
        entry["id"] = request.id;
        entry["text"] = request.text;
        entry["time"] = Json::Int64(request.time);
        // An empty payload leaves the key out, which Read turns into an empty payload again.
        for (const auto& [key, value] : request.payload)
            entry["payload"][key] = value;
    }
    return saved;
}

void Notifications::Schedule(Request request)
{
    const std::lock_guard lock(state->mutex);
    // Must happen before the new request is added, since that has the same id. A time in the past
    // is fine: the request is then shown at the next check.
    std::erase_if(state->pending, [&](const Request& other) { return other.id == request.id; });
    state->pending.push_back(std::move(request));
    state->Write();
}

void Notifications::RemoveAll()
{
    const std::lock_guard lock(state->mutex);
    if (state->pending.empty())
        return;
    state->pending.clear();
    state->Write();
}

std::vector<Notifications::Request> Notifications::GetPending() const
{
    const std::lock_guard lock(state->mutex);
    return state->pending;
}

void Notifications::StartShowing()
{
    const std::lock_guard lock(state->mutex);
    // A second call must not post another Show, which would only wait behind the first.
    if (std::exchange(state->isShowing, true))
        return;
    shower.Post([state = state] { state->Show(); });
}

void Notifications::StopShowing()
{
    const std::lock_guard lock(state->mutex);
    state->isShowing = false;
    // Ends the job's wait before the interval is over. The job then closes its notifications on
    // its own thread; this method doesn't wait for that.
    state->stopped.notify_all();
}

std::optional<Notifications::Payload> Notifications::TakeOpened()
{
    const std::lock_guard lock(state->mutex);
    return std::exchange(state->opened, std::nullopt);
}

std::vector<Notifications::Request> Notifications::State::TakeDue()
{
    // Moves the due requests to the end and keeps the order within both groups. At time 100,
    // requests for 90, 150 and 100 become 150, 90, 100, and the last two are taken.
    const auto due = std::stable_partition(pending.begin(), pending.end(),
                                           [now = GetNow()](const Request& request) { return request.time > now; });
    std::vector<Request> taken(std::make_move_iterator(due), std::make_move_iterator(pending.end()));
    pending.erase(due, pending.end());
    // Saved before they are shown, so that they don't appear again after a restart.
    if (!taken.empty())
        Write();
    return taken;
}

void Notifications::State::Show()
{
    DesktopNotifier desktop;
    std::map<uint32_t, Payload> shown;
    std::unique_lock lock(mutex);
    while (isShowing)
    {
        const std::vector<Request> due = TakeDue();
        // Desktop calls can block for seconds, and Schedule or TakeOpened would have to wait for
        // the mutex that long. The shown map needs no lock, as it belongs to this call alone.
        lock.unlock();
        for (const Request& request : due)
            if (desktop.Connect())
                if (const uint32_t number = desktop.Show(title, request.text))
                    shown[number] = request.payload;
        const std::vector<uint32_t> clicked = desktop.TakeOpened(0);
        lock.lock();
        // Numbers that aren't in shown are ignored. If several were clicked, the last one stays in
        // opened.
        for (const uint32_t number : clicked)
            if (const auto found = shown.find(number); found != shown.end())
                opened = found->second;
        stopped.wait_for(lock, Interval, [this] { return !isShowing; });
    }
    lock.unlock();
    for (const auto& [number, payload] : shown)
        desktop.Close(number);
}
}
