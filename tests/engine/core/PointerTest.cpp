/*
 * Tests shared and weak ownership, delegates and events where lifetimes are delicate:
 * self-assignment, a pointer made inside a destructor, locking a weak pointer while other threads
 * drop the last owner, and listeners that change the event calling them. The pointer tests count
 * living objects, and the count must be back at 0 once the last owner has gone.
 */
#include "engine/core/Event.h"
#include "engine/core/WeakPtr.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

using namespace Tavrel;

namespace
{
struct Counted : RefCountedBase
{
    explicit Counted(std::atomic<int>& living) : living(living) { ++living; }
    ~Counted() override
    {
        // Taking and dropping a reference here must not start a second destruction, which would
        // lower the count twice.
        SmartPtr<Counted> self(this); // as code that is called from a destructor may do
        --living;
    }
    void Add(int value) { sum += value; }

    std::atomic<int>& living;
    int sum = 0;
};
}

TEST(SmartPtr, OwnsItsObject)
{
    std::atomic<int> living = 0;
    SmartPtr<Counted> pointer = MakeSmart<Counted>(living);
    const SmartPtr<Counted>& itself = pointer;
    pointer = itself;
    // Letting go of the old object before taking the new one would destroy it here, as both are
    // the same.
    pointer = pointer.Get();
    EXPECT_EQ(pointer->GetReferenceCount(), 1);
    WeakPtr<Counted> weak = pointer;
    EXPECT_EQ(weak.Lock(), pointer);
    pointer.Reset();
    EXPECT_EQ(living, 0);
    EXPECT_FALSE(weak.Lock());
}

TEST(WeakPtr, NeverReturnsADestroyedObject)
{
    std::atomic<int> living = 0;
    for (int round = 0; round < 200; ++round)
    {
        SmartPtr<Counted> object = MakeSmart<Counted>(living);
        std::atomic<int> waiting = 0;
        std::vector<std::thread> threads;
        for (int i = 0; i < 8; ++i)
            threads.emplace_back(
                [&waiting, object]() mutable
                {
                    ++waiting;
                    // Holds the threads back until the eight have started, so that they drop their
                    // references at about the same time.
                    while (waiting < 8)
                        std::this_thread::yield();
                    WeakPtr<Counted> weak = object;
                    object.Reset();
                    for (int i = 0; i < 50; ++i)
                    {
                        if (const SmartPtr<Counted> locked = weak.Lock())
                        {
                            ASSERT_GT(locked->living, 0);
                        }
                    }
                });
        object.Reset();
        for (std::thread& thread : threads)
            thread.join();
        ASSERT_EQ(living, 0);
    }
}

TEST(Delegate, ComparesFunctionAndObject)
{
    std::atomic<int> living = 0;
    const SmartPtr<Counted> a = MakeSmart<Counted>(living);
    const SmartPtr<Counted> b = MakeSmart<Counted>(living);
    using Call = Delegate<void(int)>;
    EXPECT_EQ(Call(a, &Counted::Add), Call(a, &Counted::Add));
    EXPECT_NE(Call(a, &Counted::Add), Call(b, &Counted::Add));
    EXPECT_NE(Call(a, &Counted::Add), Call());
    Call()(1); // does nothing

    const std::array<int, 20> large = {1}; // too large to be stored in place
    const Delegate<int()> copied = Delegate<int()>([large] { return large[0]; });
    EXPECT_EQ(copied(), 1);
}

TEST(Event, AllowsChangesWhileItIsCalled)
{
    Event<int> event;
    std::string log;
    Delegate<void(int)> second = [&](int) { log += "2"; };
    // Calls second through its address, so second must outlive the event; object and function make
    // it comparable, which lets Remove find it.
    const Delegate<void(int)> bound(&second, &Delegate<void(int)>::operator());
    const Delegate<void(int)> late = [&](int) { log += "3"; };
    event.Add(
        [&](int depth)
        {
            log += "1";
            event.Add(late);
            event.Remove(bound);
            if (depth > 0)
                event(depth - 1);
        });
    event.Add(bound);
    // The log gets 1 from the outer call, 1 from the inner one and 3 from late in the inner one;
    // the outer call reaches neither late nor the removed bound.
    event(1); // the inner call already reaches the listener that the outer one added
    EXPECT_EQ(log, "113");
}
