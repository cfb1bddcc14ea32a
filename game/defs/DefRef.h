/*
 * Lets content records point at each other without dangling: a reference is a node in its target's
 * linked list, which Set maintains and the record's destructor walks to empty it.
 */
#pragma once

#include "game/defs/DefRecord.h"

namespace Tavrel
{
// The base of all references; see DefRef.
class DefRefBase
{
public:
    DefRefBase() = default;
    // Copies only the target; the links belong to the node, so the copy joins the list by itself.
    DefRefBase(const DefRefBase& other) { Set(other.target); }
    DefRefBase& operator=(const DefRefBase& other)
    {
        Set(other.target);
        return *this;
    }
    ~DefRefBase() { Set(nullptr); }

    bool IsSet() const { return target != nullptr; }
    DefRecord* GetRecord() const { return target; }
    void Set(DefRecord* record);

private:
    DefRecord* target = nullptr;
    DefRefBase* previous = nullptr;
    DefRefBase* next = nullptr;
};

// A reference to a record. It becomes empty when the record is gone.
template <typename T>
class DefRef : public DefRefBase
{
public:
    DefRef() = default;
    DefRef(const T* record) { *this = record; }
    DefRef& operator=(const T* record)
    {
        // The record is changed only to hook the reference into its list; users get it back as
        // const.
        Set(const_cast<T*>(record));
        return *this;
    }

    const T* Get() const { return static_cast<const T*>(GetRecord()); }
    const T* operator->() const { return Get(); }
    // Requires a set reference, since an empty one has a null target.
    const T& operator*() const { return *Get(); }
    explicit operator bool() const { return IsSet(); }

    friend bool operator==(const DefRef& a, const DefRef& b) { return a.GetRecord() == b.GetRecord(); }
    friend bool operator==(const DefRef& a, const T* b) { return a.GetRecord() == b; }
};
}
