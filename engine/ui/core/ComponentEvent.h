#pragma once

#include "engine/core/Event.h"
#include "engine/ui/animation/UICallbackList.h"

#include <memory>

namespace Tavrel
{
class Component;

// The part that all component events share: the name, and the script from the screen file. A component has about thirty
// events, nearly all without listeners, so each takes only eight bytes, and the component keeps the handlers of all.
class ComponentEventBase
{
public:
    ComponentEventBase(Component* owner, const char* name); // the name must be a literal
    ComponentEventBase(const ComponentEventBase&) = delete;
    ComponentEventBase& operator=(const ComponentEventBase&) = delete;

    const char* GetName() const;
    bool HasScript() const;
    void AddScript(const std::vector<VelloUI::EventCommand>& statements);
    void CopyScriptFrom(const ComponentEventBase& other);

protected:
    struct Listeners
    {
        virtual ~Listeners() = default;
    };
    struct Handlers
    {
        const ComponentEventBase* event;
        std::unique_ptr<Handlers> next; // those of another event
        SmartPtr<VelloUI::UICallbackList> script;
        std::unique_ptr<Listeners> listeners;
    };

    ~ComponentEventBase() = default;
    Handlers* FindHandlers() const { return hasHandlers ? &FindInComponent() : nullptr; }
    Handlers& GetHandlers();
    static bool RunScript(const Handlers& handlers, Component& owner);

private:
    friend class Component;

    ComponentEventBase* GetFormer() const; // the event that is declared before this one in the component's class
    Component& GetComponent() const;
    Handlers& FindInComponent() const;

    int32_t name; // offset from a fixed address in the program
    uint32_t isFirst : 1;
    uint32_t hasHandlers : 1 = false;
    uint32_t toFormer : 30; // offset in bytes; the first event has that to the component here
};

// An event of a component, declared as a member:
//
//     ComponentEvent<Vector2, bool&> onTouchDown{this, "OnTouchDownEvent"};
//
// Files attach scripts to it by name, code adds listeners. They receive the component and the arguments.
template <typename... Arguments>
class ComponentEvent : public ComponentEventBase
{
public:
    using Listener = Delegate<void(Component&, Arguments...)>;
    using ComponentEventBase::ComponentEventBase;

    void Add(Listener listener)
    {
        std::unique_ptr<Listeners>& listeners = GetHandlers().listeners;
        if (!listeners)
            listeners = std::make_unique<TypedListeners>();
        static_cast<TypedListeners&>(*listeners).event.Add(std::move(listener));
    }
    void Remove(const Listener& listener)
    {
        if (const Handlers* handlers = FindHandlers(); handlers && handlers->listeners)
            static_cast<TypedListeners&>(*handlers->listeners).event.Remove(listener);
    }

    // The script runs first. If it ends early, the listeners aren't called.
    void operator()(Component& owner, Arguments... arguments)
    {
        const Handlers* handlers = FindHandlers();
        if (handlers && RunScript(*handlers, owner) && handlers->listeners)
            static_cast<TypedListeners&>(*handlers->listeners).event(owner, arguments...);
    }

private:
    struct TypedListeners final : Listeners
    {
        Event<Component&, Arguments...> event;
    };
};
}
