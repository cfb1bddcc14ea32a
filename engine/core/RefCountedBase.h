#pragma once

#include <atomic>
#include <cstdint>

namespace Tavrel
{
// The counts of an object that weak pointers observe. It lives until the last of them is gone.
class WeakProxy
{
public:
    explicit WeakProxy(int32_t strongCount) : strong(strongCount) {}

    bool TryAddStrong() // false once the object is dead
    {
        int32_t count = strong.load(std::memory_order_relaxed);
        while (count > 0)
            if (strong.compare_exchange_weak(count, count + 1, std::memory_order_acquire, std::memory_order_relaxed))
                return true;
        return false;
    }
    void AddObserver() { observers.fetch_add(1, std::memory_order_relaxed); }
    void ReleaseObserver();

private:
    friend class RefCountedBase;

    std::atomic<int32_t> strong;
    std::atomic<int32_t> observers{1}; // the object itself is one
};

// Base of all objects that SmartPtr and WeakPtr hold. Counting is thread-safe. A class must have this base only once:
// its other bases must not derive from it.
class RefCountedBase
{
public:
    RefCountedBase() = default;
    RefCountedBase(const RefCountedBase&) {}
    RefCountedBase& operator=(const RefCountedBase&) { return *this; }
    virtual ~RefCountedBase();

    int32_t AddReference() const // the new count
    {
        const int32_t count = Change(1);
        if (count == 1)
            const_cast<RefCountedBase*>(this)->OnFirstReference();
        return count;
    }
    int32_t ReleaseReference() const
    {
        const int32_t count = Change(-1);
        if (count == 0)
            const_cast<RefCountedBase*>(this)->OnLastReference();
        return count;
    }
    int32_t GetReferenceCount() const;
    WeakProxy* GetWeakProxy() const; // created on first use

protected:
    virtual void OnFirstReference() {} // the count went from 0 to 1
    virtual void OnLastReference();    // the count fell to 0: deletes the object, unless a class overrides it

private:
    // The count, until somebody observes the object; then the address of its proxy, which has the counts. A count is
    // kept as 2 * count + 1, so odd values are counts and even ones addresses.
    static constexpr uintptr_t One = 2;
    static constexpr uintptr_t NoReferences = 1;
    static WeakProxy* ProxyOf(uintptr_t value) { return value & 1 ? nullptr : reinterpret_cast<WeakProxy*>(value); }

    int32_t Change(int32_t by) const
    {
        const uintptr_t value = counts.load(std::memory_order_acquire);
        return value & 1 ? ChangeInPlace(by, value)
                         : ProxyOf(value)->strong.fetch_add(by, std::memory_order_acq_rel) + by;
    }
    int32_t ChangeInPlace(int32_t by, uintptr_t value) const;

    mutable std::atomic<uintptr_t> counts{NoReferences};
};
}
