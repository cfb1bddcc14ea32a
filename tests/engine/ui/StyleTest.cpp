/*
 * Changes style files and an override set while a component that uses them is on the screen, and
 * checks its properties after each step. The box uses "large", which is based on "plain", so
 * changes to "plain" have to reach it through two levels. The steps build on each other.
 */
#include "engine/ui/components/ComponentVisual.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Tavrel
{
using InterfaceStyles = InterfaceFixture;

TEST_F(InterfaceStyles, ChangesReachAllUsersAndCanBeTakenBack)
{
    const auto addStyle = [&](const char* name, const char* attributes, const char* properties)
    {
        AddFile(Format("interfacetest/styles/{0}.uistyle", name),
                Format("<component type='ComponentVisual' {0}>{1}</component>", attributes, properties));
    };
    addStyle("plain", "", "<property name='colour' value='255,0,0,255'/>");
    addStyle("large", "style='plain'", "<property name='layoutMarginsLeft' value='7'/>");
    const ComponentScreen& screen = ShowContents("<component type='ComponentVisual' Id='box' style='large'/>");
    const auto& box = static_cast<ComponentVisual&>(*screen.FindChild("box"));
    EXPECT_EQ(box.colour, ColourRed);
    EXPECT_EQ(box.layoutMarginsLeft, 7);

    addStyle("plain", "", "<property name='clipsChildren' value='true'/>");
    manager.OnFileChanged("interfacetest/styles/plain.uistyle");
    // The new file no longer sets a colour, so the box returns to its default instead of keeping
    // the red.
    EXPECT_EQ(box.colour, ColourWhite);
    EXPECT_TRUE(box.clipsChildren);

    const AsciiString set = "interfacetest/night.vss";
    const auto addSet = [&](const char* margin)
    {
        AddFile(set, Format("<styles><component type='ComponentVisual' Id='plain'><property name='layoutMarginsTop' "
                            "value='{0}'/></component></styles>",
                            margin));
    };
    addSet("3");
    // A set takes effect in the frames that follow, whereas a changed style file was applied at
    // once above.
    manager.RequestStyleOverrideFile(set);
    RunFrames();
    EXPECT_EQ(box.layoutMarginsTop, 3);
    EXPECT_TRUE(box.clipsChildren) << "a set's style is based on the file's";
    addSet("4");
    manager.OnFileChanged(set);
    RunFrames();
    EXPECT_EQ(box.layoutMarginsTop, 4);

    // A name of nothing but white space removes the set. The margin it gave goes back to 0, and
    // the values from the files remain.
    manager.RequestStyleOverrideFile(" \n");
    RunFrames();
    EXPECT_EQ(box.layoutMarginsTop, 0);
    EXPECT_TRUE(box.clipsChildren);
    EXPECT_EQ(box.layoutMarginsLeft, 7);
}
}
