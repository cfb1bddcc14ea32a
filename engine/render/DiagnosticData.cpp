/*
 * Passes named diagnostic values from publishers to listeners through one registry. Creating or
 * destroying a publisher changes the map under the mutex on the calling thread, then tells the
 * listeners on the main thread. Values take the same route to the main thread, so the listener
 * list has no lock and must be touched on that thread alone.
 */
#include "engine/render/DiagnosticData.h"

#include "engine/core/MainThreadQueue.h"

namespace Tavrel
{
namespace
{
// On the main thread the call finishes before this returns. From other threads it is posted and
// runs later, so it must own copies of what it uses.
template <typename Call>
void RunOnMainThread(Call call)
{
    if (MainThreadQueue::IsMainThread())
        call();
    else
        MainThreadQueue::GetInstance().Post(call);
}
}

DiagnosticDataPublisher::DiagnosticDataPublisher(const AsciiString& name) : name(name)
{
    DiagnosticRegistry::GetInstance().Register(name, this);
}

// The name stays in the map with a null pointer, which Find returns as it is and AddListener
// skips.
DiagnosticDataPublisher::~DiagnosticDataPublisher() { DiagnosticRegistry::GetInstance().Register(name, nullptr); }

void DiagnosticDataPublisher::Publish(const AsciiString& key, const Json::Value& value) const
{
    // The name is copied, not reached through `this`, because the publisher may be gone when a
    // posted call runs.
    RunOnMainThread([publisher = name, key, value] { DiagnosticRegistry::GetInstance().Hand(publisher, key, value); });
}

DiagnosticRegistry& DiagnosticRegistry::GetInstance()
{
    static auto* registry = new DiagnosticRegistry; // static publishers outlive other statics
    return *registry;
}

void DiagnosticRegistry::Register(const AsciiString& name, DiagnosticDataPublisher* publisher)
{
    {
        const MutexLock lock(mutex);
        publishers[name] = publisher;
    }
    // Runs after the lock is released, so that a listener can call Find from its callback.
    RunOnMainThread(
        [this, name]
        {
            for (const Listener& listener : listeners)
                if (listener.onPublisher)
                    listener.onPublisher(name);
        });
}

DiagnosticDataPublisher* DiagnosticRegistry::Find(const AsciiString& name) const
{
    const MutexLock lock(mutex);
    const auto found = publishers.find(name);
    return found == publishers.end() ? nullptr : found->second;
}

// Notifies the new listener of all existing publishers.
void DiagnosticRegistry::AddListener(Listener listener)
{
    // Names are collected under the lock and announced without it, for the same reason as in
    // Register.
    std::vector<AsciiString> present;
    {
        const MutexLock lock(mutex);
        for (const auto& [name, publisher] : publishers)
            if (publisher)
                present.push_back(name);
    }
    for (const AsciiString& name : present)
        if (listener.onPublisher)
            listener.onPublisher(name);
    listeners.push_back(std::move(listener));
}

void DiagnosticRegistry::Hand(const AsciiString& name, const AsciiString& key, const Json::Value& value) const
{
    for (const Listener& listener : listeners)
        if (listener.onValue)
            listener.onValue(name, key, value);
}
}
