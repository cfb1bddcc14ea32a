#pragma once

#include "engine/core/Event.h"
#include "engine/ui/animation/UICallbackList.h"

#include <memory>

namespace Tavrel
{
class Component;

// What all events of components share: the name, and the script that a screen file attached.
class ComponentEventBase
{
public:
    ComponentEventBase(Component* owner, const char* name); // the name must outlive the event
    ComponentEventBase(const ComponentEventBase&) = delete;
    ComponentEventBase& operator=(const ComponentEventBase&) = delete;

    const char* GetName() const { return name; }
    bool HasScript() const { return script && !script->IsEmpty(); }
    void AddScript(const std::vector<VelloUI::EventCommand>& statements);
    void CopyScriptFrom(const ComponentEventBase& other) { script = other.script; }

protected:
    ~ComponentEventBase() = default;
    bool RunScript(Component& owner) const;

private:
    friend class Component;

    const char* name;
    ComponentEventBase* next = nullptr; // of the same component
    SmartPtr<VelloUI::UICallbackList> script;
};

// Something that happens to a component: one line among its members,
//
//     ComponentEvent<Vector2, bool&> onTouchDown{this, "OnTouchDownEvent"};
//
// Files attach scripts to it by its name, code adds listeners. They get the component and the arguments.
template <typename... Arguments>
class ComponentEvent : public ComponentEventBase
{
public:
    using Listener = Delegate<void(Component&, Arguments...)>;
    using ComponentEventBase::ComponentEventBase;

    void Add(Listener listener)
    {
        if (!listeners)
            listeners = std::make_unique<Event<Component&, Arguments...>>();
        listeners->Add(std::move(listener));
    }
    void Remove(const Listener& listener)
    {
        if (listeners)
            listeners->Remove(listener);
    }

    // The script runs first; one that ends early keeps the event from the listeners.
    void operator()(Component& owner, Arguments... arguments)
    {
        if (RunScript(owner) && listeners)
            (*listeners)(owner, arguments...);
    }

private:
    std::unique_ptr<Event<Component&, Arguments...>> listeners;
};
}
