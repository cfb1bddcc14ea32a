#pragma once

#include "engine/core/Event.h"
#include "engine/ui/animation/UICallbackList.h"

#include <memory>

namespace Tavrel
{
class Component;

// What all events of components share: the name, and the script that a screen file attached. A component has some
// thirty, nearly all without anybody who listens, so one takes two words.
class ComponentEventBase
{
public:
    ComponentEventBase(Component* owner, const char* name); // the name is a literal
    ComponentEventBase(const ComponentEventBase&) = delete;
    ComponentEventBase& operator=(const ComponentEventBase&) = delete;

    const char* GetName() const;
    bool HasScript() const { return handlers && handlers->script && !handlers->script->IsEmpty(); }
    void AddScript(const std::vector<VelloUI::EventCommand>& statements);
    void CopyScriptFrom(const ComponentEventBase& other);

protected:
    struct Listeners
    {
        virtual ~Listeners() = default;
    };
    struct Handlers
    {
        SmartPtr<VelloUI::UICallbackList> script;
        std::unique_ptr<Listeners> listeners;
    };

    ~ComponentEventBase() = default;
    Handlers& GetHandlers();
    bool RunScript(Component& owner) const;

    std::unique_ptr<Handlers> handlers;

private:
    friend class Component;

    ComponentEventBase* GetFormer() const; // the one that the component's class declares before this one

    int32_t name;          // its distance from a fixed place in the program
    uint32_t toFormer = 0; // in bytes; 0: this is the first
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
        std::unique_ptr<Listeners>& listeners = GetHandlers().listeners;
        if (!listeners)
            listeners = std::make_unique<TypedListeners>();
        static_cast<TypedListeners&>(*listeners).event.Add(std::move(listener));
    }
    void Remove(const Listener& listener)
    {
        if (handlers && handlers->listeners)
            static_cast<TypedListeners&>(*handlers->listeners).event.Remove(listener);
    }

    // The script runs first; one that ends early keeps the event from the listeners.
    void operator()(Component& owner, Arguments... arguments)
    {
        if (handlers && RunScript(owner) && handlers->listeners)
            static_cast<TypedListeners&>(*handlers->listeners).event(owner, arguments...);
    }

private:
    struct TypedListeners final : Listeners
    {
        Event<Component&, Arguments...> event;
    };
};
}
