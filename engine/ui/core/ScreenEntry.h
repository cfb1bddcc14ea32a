#pragma once

#include "engine/core/Event.h"
#include "engine/core/WorkerPool.h"

namespace Tavrel
{
class ComponentScreen;
class ComponentInstantiationDefinition;

// A screen that has been requested by name, and its loading state.
struct ScreenEntry
{
    enum class State
    {
        New,
        Queued,
        Loading,
        Loaded,
        Failed
    };
    using Listener = Delegate<void(ScreenEntry&)>;

    AsciiString name;
    AsciiString path;
    State state = State::New;
    SmartPtr<ComponentScreen> screen;
    SmartPtr<PoolTask> job;                                              // reads the file in the background
    std::shared_ptr<const ComponentInstantiationDefinition> description; // set while the screen waits for its resources
    bool isShownWhenLoaded = false;

    // Each listener is called once, then removed.
    std::vector<Listener> loadListeners;
    std::vector<Listener> transitionInListeners;
    std::vector<Listener> transitionOutListeners;
    void NotifyOnce(std::vector<Listener> ScreenEntry::*listeners)
    {
        for (const Listener& listener : std::exchange(this->*listeners, {}))
            listener(*this);
    }
};
}
