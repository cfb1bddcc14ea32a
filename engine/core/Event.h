#pragma once

#include "engine/core/Delegate.h"

#include <algorithm>
#include <vector>

namespace Tavrel
{
// A list of listeners, called in the order in which they were added. During a call, listeners may add and remove others
// and call the event again. An added one is first called the next time, a removed one never again. The event must
// outlive its call.
template <typename... Arguments>
class Event
{
public:
    using Listener = Delegate<void(Arguments...)>;

    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    void Add(Listener listener)
    {
        if (listener)
            entries.push_back({std::make_shared<Listener>(std::move(listener)), calls});
    }
    void Remove(const Listener& listener) // the first one that is equal
    {
        for (Entry& entry : entries)
            if (entry.listener && *entry.listener == listener)
            {
                entry.listener.reset();
                break;
            }
        Purge();
    }
    void Clear()
    {
        for (Entry& entry : entries)
            entry.listener.reset();
        Purge();
    }
    bool IsEmpty() const
    {
        return std::none_of(entries.begin(), entries.end(), [](const Entry& entry) { return bool(entry.listener); });
    }

    void operator()(Arguments... arguments)
    {
        const uint64_t call = ++calls;
        ++depth;
        for (size_t i = 0; i < entries.size(); ++i)
            if (entries[i].addedAt < call)
                if (const std::shared_ptr<Listener> listener = entries[i].listener) // it may remove itself
                    (*listener)(arguments...);
        --depth;
        Purge();
    }

private:
    struct Entry
    {
        std::shared_ptr<Listener> listener; // null after it was removed
        uint64_t addedAt;
    };

    void Purge()
    {
        if (depth == 0)
            std::erase_if(entries, [](const Entry& entry) { return !entry.listener; });
    }

    std::vector<Entry> entries;
    uint64_t calls = 0;
    int depth = 0;
};
}
