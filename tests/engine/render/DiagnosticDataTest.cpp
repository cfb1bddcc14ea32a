/*
 * Checks that published values reach the registry's listeners on the main thread, whichever thread
 * publishes them.
 */
#include "engine/render/DiagnosticData.h"

#include "engine/core/Format.h"
#include "engine/core/MainThreadQueue.h"

#include <gtest/gtest.h>

#include <thread>

using namespace Tavrel;

namespace
{
class Counter final : public DiagnosticDataPublisher
{
public:
    Counter() : DiagnosticDataPublisher("counter") {}
    void PublishValues() override { Publish("count", ++count); }

private:
    int count = 0;
};
}

TEST(DiagnosticData, ReachesListenersOnTheMainThread)
{
    DiagnosticRegistry& registry = DiagnosticRegistry::GetInstance();
    AsciiString heard;
    {
        Counter counter;
        // The counter exists already, and its name is reported at once. The same callback is
        // called again when it is destroyed.
        registry.AddListener({[&](const AsciiString& name) { heard += name + " "; },
                              [&](const AsciiString& name, const AsciiString& key, const Json::Value& value)
                              { heard += Format("{0}.{1}={2} ", name, key, value.asInt()); }});
        registry.Find("counter")->PublishValues();
        std::thread([&] { registry.Find("counter")->PublishValues(); }).join();
        // The second value was published on another thread, so it has to wait for RunPending.
        EXPECT_EQ(heard, "counter counter.count=1 ");
        MainThreadQueue::GetInstance().RunPending();
    }
    EXPECT_EQ(heard, "counter counter.count=1 counter.count=2 counter ");
    EXPECT_FALSE(registry.Find("counter"));
    // The listeners refer to the local text, and the registry outlives it.
    registry.RemoveListeners();
}
