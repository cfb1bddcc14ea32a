#pragma once

#include <cassert>

namespace Tavrel
{
// The base of a class with a single object, available everywhere through GetInstance. Most singletons derive from this
// class and have an owner that creates and destroys them: the game's are members in GameObjects.h, the engine's belong
// to the program's shell or to the interface, and tests create those that they need. Objects that are needed before or
// after any owner exists are static variables in GetInstance instead: registries filled by static initialisers, such as
// component types and script commands, and things that threads and static objects use until the end, such as files, the
// log and the GPU.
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
