#include "platform/services/Notifications.h"

#include "platform/services/DesktopNotifier.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <utility>

namespace Services
{
namespace
{
constexpr std::chrono::milliseconds Interval(250); // between checks for due and clicked notifications

int64_t GetNow() { return std::time(nullptr); }
}

Notifications::Notifications(std::string title, std::filesystem::path path)
    : title(std::move(title)), file(std::move(path))
{
    const Json::Value saved = file.Load();
    if (!saved.isArray())
        return;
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

void Notifications::Schedule(Request request)
{
    const std::lock_guard lock(mutex);
    std::erase_if(pending, [&](const Request& other) { return other.id == request.id; });
    pending.push_back(std::move(request));
    Write();
}

void Notifications::RemoveAll()
{
    const std::lock_guard lock(mutex);
    if (pending.empty())
        return;
    pending.clear();
    Write();
}

std::vector<Notifications::Request> Notifications::GetPending() const
{
    const std::lock_guard lock(mutex);
    return pending;
}

void Notifications::Write()
{
    Json::Value saved(Json::arrayValue);
    for (const Request& request : pending)
    {
        Json::Value& entry = saved.append(Json::objectValue);
        entry["id"] = request.id;
        entry["text"] = request.text;
        entry["time"] = Json::Int64(request.time);
        for (const auto& [key, value] : request.payload)
            entry["payload"][key] = value;
    }
    file.Save(saved);
}

void Notifications::StartShowing()
{
    const std::lock_guard lock(mutex);
    if (std::exchange(isShowing, true))
        return;
    shower.Post([this] { Show(); });
}

void Notifications::StopShowing()
{
    const std::lock_guard lock(mutex);
    isShowing = false;
    stopped.notify_all();
}

std::optional<Notifications::Payload> Notifications::TakeOpened()
{
    const std::lock_guard lock(mutex);
    return std::exchange(opened, std::nullopt);
}

std::vector<Notifications::Request> Notifications::TakeDue()
{
    const std::lock_guard lock(mutex);
    const auto due = std::stable_partition(pending.begin(), pending.end(),
                                           [now = GetNow()](const Request& request) { return request.time > now; });
    std::vector<Request> taken(std::make_move_iterator(due), std::make_move_iterator(pending.end()));
    pending.erase(due, pending.end());
    if (!taken.empty())
        Write();
    return taken;
}

void Notifications::Show()
{
    DesktopNotifier desktop;
    std::map<uint32_t, Payload> shown;
    std::unique_lock lock(mutex);
    while (isShowing)
    {
        lock.unlock();
        for (const Request& request : TakeDue())
            if (desktop.Connect())
                if (const uint32_t number = desktop.Show(title, request.text))
                    shown[number] = request.payload;
        const std::vector<uint32_t> clicked = desktop.TakeOpened(0);
        lock.lock();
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
