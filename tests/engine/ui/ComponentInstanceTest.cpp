/*
 * Checks that a ComponentInstance fills itself with a copy of a part from another screen, follows
 * a change of its path, gives up the copy while disabled if told to, and stops when parts contain
 * each other. The source screens are added by name, then the screen under test is shown from XML.
 * Changes made after that need some frames before the copy reflects them.
 */
#include "engine/ui/components/ComponentInstance.h"

#include "engine/core/Format.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Tavrel
{
using Instance = InterfaceFixture;

TEST_F(Instance, ShowsACopyOfAnotherScreensPart)
{
    AddScreen("parts", "<component type='ComponentVisual' Id='head'><component type='ComponentVisual' Id='title'/>"
                       "</component><component type='ComponentVisual' Id='foot'/>");
    ComponentScreen& screen = ShowContents(
        "<component type='ComponentInstance' Id='part'><property name='rootComponentPath' value='@parts.head'/>"
        "<property name='unloadSourceAfterClone' value='true'/></component>");
    auto* part = screen.FindComponent<ComponentInstance>("part");
    EXPECT_TRUE(part->FindComponent("head.title"));
    // The source was loaded for the copy alone, so unloadSourceAfterClone takes it away again.
    EXPECT_FALSE(manager.FindScreen("parts"));

    Show("parts");
    part->rootComponentPath = "parts.foot";
    RunFrames(2);
    EXPECT_TRUE(part->FindChild("foot"));
    EXPECT_EQ(part->GetLiveChildCount(), 1);
    EXPECT_TRUE(manager.FindScreen("parts")) << "it was already being shown";

    part->onlyInstanceWhenEnabled = true;
    part->SetEnabled(false);
    RunFrames(2);
    EXPECT_EQ(part->GetLiveChildCount(), 0);
    part->SetEnabled(true);
    RunFrames(2);
    EXPECT_TRUE(part->FindChild("foot"));
}

TEST_F(Instance, EndsWhenPartsContainEachOther)
{
    constexpr const char* Part =
        "<component type='ComponentVisual' Id='part'><component type='ComponentInstance' "
        "Id='copy'><property name='rootComponentPath' value='{0}.part'/></component></component>";
    AddScreen("first", Format(Part, "second"));
    AddScreen("second", Format(Part, "first"));
    const ComponentScreen& screen = ShowContents(Format(Part, "first"));
    const Component* last = screen.FindComponent("part.copy.part.copy.part.copy");
    ASSERT_TRUE(last);
    // The copies show first, then second; the third would show first's part inside itself, so it
    // stays empty.
    EXPECT_FALSE(last->GetFirstChild());
}
}
