#pragma once

#include "engine/core/SmartPtr.h"
#include "engine/core/TypeInfo.h"

#include <memory>
#include <new>
#include <type_traits>

namespace Tavrel
{
// A bound callable, held by value: a free function, a member of an object, or any function object. Calling an empty one
// does nothing. Two are equal if they call the same function on the same object. A function object is equal to its
// copies only if it has no members.
template <typename Signature>
class Delegate;

template <typename Result, typename... Arguments>
class Delegate<Result(Arguments...)>
{
public:
    Delegate() = default;
    Delegate(std::nullptr_t) {}
    Delegate(Result (*function)(Arguments...))
    {
        if (function)
            Emplace(Function{function});
    }
    template <typename X> // the object must outlive the delegate
    Delegate(X* object, Result (X::*method)(Arguments...))
    {
        Emplace(Callee<X, X*, Result (X::*)(Arguments...)>{object, method});
    }
    template <typename X>
    Delegate(const X* object, Result (X::*method)(Arguments...) const)
    {
        Emplace(Callee<X, const X*, Result (X::*)(Arguments...) const>{object, method});
    }
    template <typename X, typename Y> // the delegate keeps the object alive
    Delegate(SmartPtr<X> object, Result (Y::*method)(Arguments...))
    {
        Emplace(Callee<X, SmartPtr<X>, Result (Y::*)(Arguments...)>{std::move(object), method});
    }
    template <typename F>
    requires(!std::is_same_v<std::decay_t<F>, Delegate> && !std::is_pointer_v<std::decay_t<F>> &&
             std::is_invocable_r_v<Result, std::decay_t<F>&, Arguments...>) Delegate(F&& function)
    {
        Emplace(Lambda<std::decay_t<F>>{std::forward<F>(function)});
    }

    Delegate(const Delegate& other) : operations(other.operations)
    {
        if (operations)
            operations->copy(storage, other.storage);
    }
    Delegate(Delegate&& other) noexcept : operations(std::exchange(other.operations, nullptr))
    {
        if (operations)
            operations->move(storage, other.storage);
    }
    Delegate& operator=(Delegate other) noexcept
    {
        Clear();
        operations = std::exchange(other.operations, nullptr);
        if (operations)
            operations->move(storage, other.storage);
        return *this;
    }
    ~Delegate() { Clear(); }

    void Clear()
    {
        if (const Operations* old = std::exchange(operations, nullptr))
            old->destroy(storage);
    }

    Result operator()(Arguments... arguments) const
    {
        if (operations)
            return operations->call(storage, std::forward<Arguments>(arguments)...);
        if constexpr (!std::is_void_v<Result>)
            return Result();
    }
    explicit operator bool() const { return operations != nullptr; }

    friend bool operator==(const Delegate& a, const Delegate& b)
    {
        return a.operations == b.operations && (!a.operations || a.operations->equals(a.storage, b.storage));
    }

private:
    struct Operations
    {
        Result (*call)(void* target, Arguments&&... arguments);
        void (*copy)(void* to, const void* from);
        void (*move)(void* to, void* from); // also destroys the old one
        void (*destroy)(void* target);
        bool (*equals)(const void* a, const void* b);
    };

    struct Function
    {
        Result (*function)(Arguments...);
        Result operator()(Arguments&&... arguments) { return function(std::forward<Arguments>(arguments)...); }
        bool operator==(const Function&) const = default;
    };

    template <typename X, typename Pointer, typename Method>
    struct Callee
    {
        Pointer object;
        Method method;
        Result operator()(Arguments&&... arguments)
        {
            return ((*object).*method)(std::forward<Arguments>(arguments)...);
        }
        bool operator==(const Callee& other) const { return object == other.object && method == other.method; }
    };

    template <typename F>
    struct Lambda
    {
        F function;
        Result operator()(Arguments&&... arguments) { return function(std::forward<Arguments>(arguments)...); }
        bool operator==(const Lambda&) const { return std::is_empty_v<F>; }
    };

    static constexpr size_t StorageSize = 4 * sizeof(void*);

    // Targets that don't fit into the storage are allocated.
    template <typename T>
    static constexpr bool IsInPlace = sizeof(T) <= StorageSize &&
                                      alignof(T) <= alignof(void*) && std::is_nothrow_move_constructible_v<T>;

    template <typename T>
    static T& Target(const void* storage)
    {
        if constexpr (IsInPlace<T>)
            return *const_cast<T*>(static_cast<const T*>(storage));
        else
            return **static_cast<T* const*>(storage);
    }

    template <typename T>
    static void Construct(void* storage, T value)
    {
        if constexpr (IsInPlace<T>)
            new (storage) T(std::move(value));
        else
            new (storage) T*(new T(std::move(value)));
    }

    template <typename T>
    void Emplace(T target)
    {
        static constexpr Operations Table = {
            [](void* self, Arguments&&... arguments) -> Result
            { return Target<T>(self)(std::forward<Arguments>(arguments)...); },
            [](void* to, const void* from) { Construct<T>(to, Target<T>(from)); },
            [](void* to, void* from)
            {
                if constexpr (IsInPlace<T>)
                {
                    new (to) T(std::move(Target<T>(from)));
                    Target<T>(from).~T();
                }
                else
                    new (to) T*(&Target<T>(from));
            },
            [](void* self)
            {
                if constexpr (IsInPlace<T>)
                    Target<T>(self).~T();
                else
                    delete &Target<T>(self);
            },
            [](const void* a, const void* b) { return Target<T>(a) == Target<T>(b); },
        };
        Construct<T>(storage, std::move(target));
        operations = &Table;
    }

    const Operations* operations = nullptr;
    alignas(void*) mutable std::byte storage[StorageSize];
};
}
