#pragma once

#include <cassert>

namespace Tavrel
{
// The base of a class with a single object, which everybody gets by GetInstance. There are two ways for such objects to
// live:
// - Most derive from Singleton and have an owner, which decides when they are created and destroyed. Those of the game
//   are members in GameObjects.h. The engine's belong to the program's shell or to the interface. Tests create the ones
//   that they need.
// - What is needed before or after every owner is a static variable in GetInstance: registries that static initialisers
//   fill, such as component types and script commands, and what threads and static objects use to the very end, such as
//   files, the log and the GPU.
template <typename T>
class Singleton
{
public:
    static T& GetInstance()
    {
        assert(instance);
        return *instance;
    }
    static T* FindInstance() { return instance; } // null before and after

    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;

protected:
    Singleton()
    {
        assert(!instance);
        instance = static_cast<T*>(this);
    }
    ~Singleton() { instance = nullptr; }

private:
    inline static T* instance = nullptr;
};

// For objects that don't always exist, such as the display of a run. Callers have to check.
template <typename T>
class OptionalSingleton : public Singleton<T>
{
public:
    static T* GetInstance() { return Singleton<T>::FindInstance(); } // null before and after
};
}
