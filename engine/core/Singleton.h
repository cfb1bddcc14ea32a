#pragma once

#include <cassert>

namespace Tavrel
{
// The base of a class that has one object, which everybody reaches by GetInstance.
//
// There are two ways for such objects to live:
// - Nearly all derive from Singleton and belong to somebody who decides when they begin and end: a test, or the one
//   object that has all of the game's as its members. Each member finds those above it alive, from its constructor to
//   its destructor.
// - Registries that static initialisers fill before anybody could own them are static variables of a function:
//   component types, commands of scripts, names.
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

// For what isn't there all the time, so that callers have to ask: a run's display, the sound in a tool.
template <typename T>
class OptionalSingleton : public Singleton<T>
{
public:
    static T* GetInstance() { return Singleton<T>::FindInstance(); } // null before and after
};
}
