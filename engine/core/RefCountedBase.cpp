/*
 * Counts references inside the object until somebody wants to observe it, then moves the count to
 * a proxy. GetWeakProxy makes that switch once, and the proxy outlives the object until its last
 * observer leaves.
 */
#include "engine/core/RefCountedBase.h"

namespace Tavrel
{
namespace
{
// Far from 0, so that pointers to the object that its own destructor makes don't delete it a second time.
constexpr int32_t Dying = INT32_MIN / 2;
}

void WeakProxy::ReleaseObserver()
{
    if (observers.fetch_sub(1, std::memory_order_acq_rel) == 1)
        delete this;
}

RefCountedBase::~RefCountedBase()
{
    // A strong count below 0 makes TryAddStrong fail from here on. Then the object gives up its
    // own place among the observers.
    if (WeakProxy* proxy = ProxyOf(counts.load(std::memory_order_acquire)))
    {
        proxy->strong.store(Dying, std::memory_order_release);
        proxy->ReleaseObserver();
    }
}

int32_t RefCountedBase::ChangeInPlace(int32_t by, uintptr_t value) const
{
    do
    {
        // A count of 2 is held as 5; taking 1 away gives 3, which shifts back to 1.
        const uintptr_t changed = value + uintptr_t(intptr_t(by)) * One;
        if (counts.compare_exchange_weak(value, changed, std::memory_order_acq_rel, std::memory_order_acquire))
            return int32_t(intptr_t(changed) >> 1);
    } while (value & 1);
    return Change(by); // somebody has just begun to observe the object
}

int32_t RefCountedBase::GetReferenceCount() const
{
    const uintptr_t value = counts.load(std::memory_order_acquire);
    return value & 1 ? int32_t(intptr_t(value) >> 1) : ProxyOf(value)->strong.load(std::memory_order_relaxed);
}

WeakProxy* RefCountedBase::GetWeakProxy() const
{
    uintptr_t value = counts.load(std::memory_order_acquire);
    if (!(value & 1))
        return ProxyOf(value);

    auto* made = new WeakProxy(0);
    // A failed exchange reloads the value, so the next try stores the newest count, or the loop
    // ends because another thread's proxy is there.
    while (value & 1)
    {
        made->strong.store(int32_t(intptr_t(value) >> 1), std::memory_order_relaxed);
        if (counts.compare_exchange_weak(value, reinterpret_cast<uintptr_t>(made), std::memory_order_acq_rel,
                                         std::memory_order_acquire))
            return made;
    }
    delete made; // another thread was first
    return ProxyOf(value);
}

void RefCountedBase::OnLastReference()
{
    Change(Dying);
    delete this;
}
}
