/*
 * Ties one reference of an object to the lifetime of a pointer variable. Copying or starting from
 * a raw pointer adds a reference, moving hands it over, and destruction gives it back. Detach and
 * Adopt carry a reference out and in without changing the count.
 */
#pragma once

#include "engine/core/RefCountedBase.h"

#include <concepts>
#include <cstddef>
#include <functional>
#include <utility>

namespace Tavrel
{
// Keeps a counted object alive. The count is in the object, so making several of them from a raw pointer is fine.
template <typename T>
class SmartPtr
{
public:
    SmartPtr() = default;
    SmartPtr(std::nullptr_t) {}
    SmartPtr(T* object) : pointer(object) { Add(); }
    SmartPtr(const SmartPtr& other) : pointer(other.pointer) { Add(); }
    SmartPtr(SmartPtr&& other) noexcept : pointer(std::exchange(other.pointer, nullptr)) {}
    template <std::convertible_to<T*> U>
    SmartPtr(U object) : SmartPtr(static_cast<T*>(object))
    {
    }
    template <typename U>
    requires std::convertible_to<U*, T*> SmartPtr(const SmartPtr<U>& other) : SmartPtr(static_cast<T*>(other.Get())) {}
    template <typename U>
    requires std::convertible_to<U*, T*> SmartPtr(SmartPtr<U>&& other)
    noexcept : pointer(other.Detach()) {}
    ~SmartPtr() { Release(pointer); }

    // The parameter already holds its own reference and takes the old object away in the swap.
    // That one is released last, so assigning a pointer to itself keeps the object alive.
    SmartPtr& operator=(SmartPtr other) noexcept
    {
        std::swap(pointer, other.pointer);
        return *this;
    }

    // The member is null before the release, so a destructor that gets back to this pointer finds
    // it empty.
    void Reset() { Release(std::exchange(pointer, nullptr)); }
    T* Get() const { return pointer; }
    T* operator->() const { return pointer; }
    T& operator*() const { return *pointer; }
    explicit operator bool() const { return pointer != nullptr; }

    T* Detach() { return std::exchange(pointer, nullptr); } // the caller takes over the reference
    static SmartPtr Adopt(T* object)                        // takes over a reference of the caller
    {
        SmartPtr adopted;
        // Set directly, because the constructor from a raw pointer would add a second reference.
        adopted.pointer = object;
        return adopted;
    }

    friend bool operator==(const SmartPtr& a, const SmartPtr& b) { return a.pointer == b.pointer; }
    friend bool operator==(const SmartPtr& a, const T* b) { return a.pointer == b; }
    friend bool operator==(const SmartPtr& a, std::nullptr_t) { return a.pointer == nullptr; }

private:
    void Add() const
    {
        if (pointer)
            pointer->AddReference();
    }
    static void Release(T* object)
    {
        if (object)
            object->ReleaseReference();
    }

    T* pointer = nullptr;
};

template <typename T, typename... Arguments>
SmartPtr<T> MakeSmart(Arguments&&... arguments)
{
    // RefCountedBase starts its count at 0, and this constructor raises it to 1.
    return SmartPtr<T>(new T(std::forward<Arguments>(arguments)...));
}

template <typename To, typename From>
SmartPtr<To> StaticCast(const SmartPtr<From>& from)
{
    // There is no check at run time: the object must really be a To. Null stays null.
    return SmartPtr<To>(static_cast<To*>(from.Get()));
}
}

template <typename T>
struct std::hash<Tavrel::SmartPtr<T>>
{
    // Equality compares addresses, so the hash must use the address too.
    size_t operator()(const Tavrel::SmartPtr<T>& pointer) const noexcept { return std::hash<T*>()(pointer.Get()); }
};
