#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Delegate.h"
#include "engine/core/Mutex.h"

#include <json/value.h>

#include <map>
#include <vector>

namespace Tavrel
{
// A named source of diagnostic values, such as statistics. It can be found by name while it exists.
class DiagnosticDataPublisher
{
public:
    explicit DiagnosticDataPublisher(const AsciiString& name);
    DiagnosticDataPublisher(const DiagnosticDataPublisher&) = delete;
    DiagnosticDataPublisher& operator=(const DiagnosticDataPublisher&) = delete;
    virtual ~DiagnosticDataPublisher();

    const AsciiString& GetName() const { return name; }

    // Listeners call these, and get the values through the registry.
    virtual void PublishBuild() {}
    virtual void PublishValues() {}

protected:
    void Publish(const AsciiString& key, const Json::Value& value) const;

private:
    const AsciiString name;
};

// All publishers, on any thread. Listeners are added and called on the main thread.
class DiagnosticRegistry
{
public:
    struct Listener
    {
        Delegate<void(const AsciiString& publisher)> onPublisher; // a new one, or one that is gone
        Delegate<void(const AsciiString& publisher, const AsciiString& key, const Json::Value& value)> onValue;
    };

    static DiagnosticRegistry& GetInstance();

    DiagnosticDataPublisher* Find(const AsciiString& name) const; // null if there is none
    void AddListener(Listener listener);
    void RemoveListeners() { listeners.clear(); }

private:
    friend class DiagnosticDataPublisher;

    void Register(const AsciiString& name, DiagnosticDataPublisher* publisher);
    void Hand(const AsciiString& name, const AsciiString& key, const Json::Value& value) const;

    mutable Mutex mutex;
    std::map<AsciiString, DiagnosticDataPublisher*> publishers;
    std::vector<Listener> listeners;
};
}
