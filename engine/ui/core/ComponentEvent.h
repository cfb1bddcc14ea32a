#pragma once

#include "engine/core/Event.h"
#include "engine/ui/animation/UICallbackList.h"

#include <memory>

namespace Tavrel
{
class Component;

// The part that all component events share: the name, and the script from the screen file. A component has about thirty
// events, nearly all without listeners, so each takes only two words of memory.
class ComponentEventBase
{
public:
    ComponentEventBase(Component* owner, const char* name); // the name must be a literal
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

    ComponentEventBase* GetFormer() const; // the event that is declared before this one in the component's class

    int32_t name;          // offset from a fixed address in the program
    uint32_t toFormer = 0; // offset in bytes; 0: this is the first event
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
        if (handlers && handlers->listeners)
            static_cast<TypedListeners&>(*handlers->listeners).event.Remove(listener);
    }

    // The script runs first. If it ends early, the listeners aren't called.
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
