#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Delegate.h"
#include "engine/core/Mutex.h"

#include <json/value.h>

#include <map>
#include <vector>

namespace Tavrel
{
// A named source of values for whoever looks for a fault, as the renderer's statistics are. It is found by its name for
// as long as it lives.
class DiagnosticDataPublisher
{
public:
    explicit DiagnosticDataPublisher(const AsciiString& name);
    DiagnosticDataPublisher(const DiagnosticDataPublisher&) = delete;
    DiagnosticDataPublisher& operator=(const DiagnosticDataPublisher&) = delete;
    virtual ~DiagnosticDataPublisher();

    const AsciiString& GetName() const { return name; }

    // Asked for by listeners, who get the values through the registry
    virtual void PublishBuild() {}
    virtual void PublishValues() {}

protected:
    void Publish(const AsciiString& key, const Json::Value& value) const;

private:
    const AsciiString name;
};

// All publishers, from any thread. Listeners belong to the main thread and are called there.
class DiagnosticRegistry
{
public:
    struct Listener
    {
        Delegate<void(const AsciiString& publisher)> onPublisher; // one has come or gone
        Delegate<void(const AsciiString& publisher, const AsciiString& key, const Json::Value& value)> onValue;
    };

    static DiagnosticRegistry& GetInstance();

    DiagnosticDataPublisher* Find(const AsciiString& name) const; // null when there is none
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
