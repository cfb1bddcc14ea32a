/*
 * Checks components that fill themselves with the contents of another screen. Loading happens in
 * the background, so the tests run frames until a condition holds instead of counting them. They
 * cover loading and unloading as the loader is shown and hidden, replacing the contents from a
 * script, a screen that doesn't exist, and two screens that contain each other.
 */
#include "engine/core/Format.h"
#include "engine/ui/components/ComponentLazyLoader.h"
#include "engine/ui/components/ComponentTrigger.h"
#include "tests/engine/ui/InterfaceFixture.h"

#include <thread>

namespace Tavrel
{
class LazyLoader : public InterfaceFixture
{
protected:
    // Gives up after 2000 frames, with a pause of at least 1 ms in each so that other threads can
    // work. The condition is checked before the first frame and once more for the result, so it
    // must bear being called again after it has come true.
    template <typename Condition>
    bool RunUntil(Condition isReached) // screens load in the background
    {
        for (int i = 0; i < 2000 && !isReached(); ++i)
        {
            RunFrames();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return isReached();
    }
};

TEST_F(LazyLoader, HoldsAScreensContentsWhileItIsVisible)
{
    AddScreen("first", "<component type='ComponentVisual' Id='one'/>");
    AddScreen("second", "<component type='ComponentVisual' Id='two'/>");
    ComponentScreen& screen = ShowContents(
        "<component type='ComponentVisual' Id='panel'><property name='visible' value='false'/>"
        "<component type='ComponentLazyLoader' Id='a'><property name='screenName' value='first'/></component>"
        "<component type='ComponentLazyLoader' Id='b'><property name='screenName' value='first'/></component>"
        "</component><component type='ComponentTrigger' Id='done'/>"
        "<component type='ComponentTrigger' Id='go'><event name='OnTrigger'><command name='SetLazyLoaderContent'>"
        "<parameter value=':panel.a'/><parameter value='second'/><parameter value=':done'/></command></event>"
        "</component>");
    Component* panel = screen.FindChild("panel");
    auto* a = panel->FindComponent<ComponentLazyLoader>("a");
    auto* b = panel->FindComponent<ComponentLazyLoader>("b");
    // Both loaders are in an invisible panel, so even after some frames the manager must have no
    // entry for their screen.
    RunFrames(5);
    EXPECT_FALSE(manager.FindScreenEntry("first"));

    panel->visible = true;
    // Two loaders name the same screen, and each has to get its own copy of the component.
    EXPECT_TRUE(RunUntil([&] { return a->FindChild("one") && b->FindChild("one"); }));
    RunFrames(5);
    // The contents belong to the loaders now; the screen itself must not be among the shown ones.
    EXPECT_FALSE(manager.FindScreen("first"));

    int fired = 0;
    screen.FindComponent<ComponentTrigger>("done")->triggerEvent.Add([&](Component&) { ++fired; });
    // The command gives loader "a" another screen and names a trigger to fire when that is done.
    // The trigger must have fired exactly once by the time the new contents are found, and the old
    // ones must be gone.
    screen.FindComponent<ComponentTrigger>("go")->Fire();
    EXPECT_TRUE(RunUntil([&] { return a->FindChild("two"); }));
    EXPECT_FALSE(a->FindChild("one"));
    EXPECT_EQ(fired, 1);

    // Hiding the parent is enough to make both loaders drop their contents.
    panel->visible = false;
    EXPECT_TRUE(RunUntil([&] { return !a->GetFirstChild() && !b->GetFirstChild(); }));
}

TEST_F(LazyLoader, HidesWhenItsScreenCantBeLoaded)
{
    ComponentScreen& screen = ShowContents(
        "<component type='ComponentLazyLoader' Id='a'><property name='screenName' value='nowhere'/></component>");
    auto* loader = screen.FindComponent<ComponentLazyLoader>("a");
    // No file has this name. The loader shows the failure by hiding itself.
    EXPECT_TRUE(RunUntil([&] { return !loader->visible; }));

    AddScreen("spare", "<component type='ComponentVisual' Id='one'/>");
    loader->loadingFailed.Add([](Component& failed)
                              { static_cast<ComponentLazyLoader&>(failed).screenName = AsciiString("spare"); });
    // Showing it again starts with the missing name, which fails a second time. The handler then
    // changes the name during the event, and the loader must go on with "spare" without being
    // shown once more.
    loader->visible = true;
    EXPECT_TRUE(RunUntil([&] { return loader->FindChild("one"); }));
}

TEST_F(LazyLoader, RefusesToLoadWhatItIsPartOf)
{
    constexpr const char* Loader =
        "<component type='ComponentLazyLoader' Id='loader'><property name='screenName' value='{0}'/></component>";
    // Each screen has a loader for the other, so loading without a check would never end.
    AddScreen("first", Format(Loader, "second"));
    AddScreen("second", Format(Loader, "first"));
    const ComponentScreen& screen = Show("first");
    auto* inner = static_cast<Component*>(nullptr);
    // The outer loader may load "second". The loader in there asks for "first", which it is itself
    // inside of, so it has to hide and stay empty. The condition also keeps the component it finds
    // for the checks below.
    EXPECT_TRUE(RunUntil([&] { return (inner = screen.FindChild("loader")->FindChild("loader")) != nullptr; }));
    EXPECT_TRUE(RunUntil([&] { return !inner->visible; }));
    EXPECT_FALSE(inner->GetFirstChild());
}
}
