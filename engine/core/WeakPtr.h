#pragma once

#include "engine/core/SmartPtr.h"

namespace Tavrel
{
// Observes a counted object without keeping it alive.
template <typename T>
class WeakPtr
{
public:
    WeakPtr() = default;
    WeakPtr(std::nullptr_t) {}
    WeakPtr(T* object) : pointer(object), proxy(object ? object->GetWeakProxy() : nullptr) { Add(); }
    template <typename U>
    requires std::convertible_to<U*, T*> WeakPtr(const SmartPtr<U>& object) : WeakPtr(static_cast<T*>(object.Get())) {}
    WeakPtr(const WeakPtr& other) : pointer(other.pointer), proxy(other.proxy) { Add(); }
    WeakPtr(WeakPtr&& other) noexcept
        : pointer(std::exchange(other.pointer, nullptr)), proxy(std::exchange(other.proxy, nullptr))
    {
    }
    ~WeakPtr()
    {
        if (proxy)
            proxy->ReleaseObserver();
    }

    WeakPtr& operator=(WeakPtr other) noexcept
    {
        std::swap(pointer, other.pointer);
        std::swap(proxy, other.proxy);
        return *this;
    }

    SmartPtr<T> Lock() const // null after the object was destroyed
    {
        return proxy && proxy->TryAddStrong() ? SmartPtr<T>::Adopt(pointer) : SmartPtr<T>();
    }
    void Reset() { *this = WeakPtr(); }
    bool IsSet() const { return proxy != nullptr; } // also if the object was destroyed since

    // Equal if they observe the same object, even after it was destroyed
    friend bool operator==(const WeakPtr& a, const WeakPtr& b) { return a.proxy == b.proxy; }

private:
    void Add() const
    {
        if (proxy)
            proxy->AddObserver();
    }

    T* pointer = nullptr;
    WeakProxy* proxy = nullptr;
};
}
