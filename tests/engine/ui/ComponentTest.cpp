/*
 * Checks the basics that components share: finding each other by path, layout by docks, anchors
 * and percentages, and passing visibility, enabling and colour down to children. The tests show a
 * small tree from XML, compare the derived values, then change a property and compare again.
 * Screen rectangles and colours are computed from the parents, so most changes are followed by
 * RunFrames before they are read.
 */
#include "engine/core/Format.h"
#include "engine/ui/components/ComponentVisual.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Tavrel
{
using Interface = InterfaceFixture;

TEST_F(Interface, FindsComponentsByPath)
{
    ComponentScreen& screen = ShowContents("<component type='ComponentVisual' Id='panel'>"
                                           "  <component type='Component' Id='row'>"
                                           "    <component type='ComponentVisual' Id='Cell'/>"
                                           "  </component></component>"
                                           "<component type='Component' Id='other'/>");
    Component* cell = screen.FindDescendant("cell");
    ASSERT_TRUE(cell);
    struct Case
    {
        Component* from;
        const char* path;
        // Empty if the path leads nowhere.
        const char* found;
    };
    // A dot goes to a direct child, so panel.cell fails because row lies between them, while @
    // searches at any depth. Names match in any case. A colon starts at the screen, and ^ climbs:
    // from cell, three steps reach row, panel and the screen "shown", and a fourth stays there.
    // Unknown variables and malformed brackets find nothing.
    const Case cases[] = {{&screen, "panel.row.cell", "Cell"},
                          {&screen, "panel@CELL", "Cell"},
                          {&screen, "panel.cell", ""},
                          {cell, ":other", "other"},
                          {cell, "^panel", "panel"},
                          {cell, "^^^^", "shown"},
                          {cell, "parent.parent", "panel"},
                          {cell, "parentscreen.other", "other"},
                          {cell, "$root_screen$.shown.other", "other"},
                          {cell, "$other", ""},
                          {&screen, "panel]row", ""},
                          {&screen, "panel[2]row", ""}};
    for (const Case& c : cases)
    {
        const Component* found = c.from->FindComponent(c.path);
        EXPECT_EQ(found ? found->GetName() : AsciiString(), c.found) << c.path;
    }
    EXPECT_EQ(manager.ResolvePath(*cell, "parentRoot.other")->GetName(), "other");
    EXPECT_EQ(manager.ResolvePath(*cell, "THIS"), cell);
}

TEST_F(Interface, LaysOutByDocksAnchorsAndPercentages)
{
    ComponentScreen& screen = ShowContents(
        "<component type='ComponentVisual' Id='panel'>"
        "  <property name='position' value='100,50,0'/><property name='width' value='400'/>"
        "  <property name='height' value='200'/><property name='layoutMarginsLeft' value='10'/>"
        "  <component type='ComponentVisual' Id='top'><property name='dock' value='Top'/>"
        "    <property name='height' value='30'/></component>"
        "  <component type='ComponentVisual' Id='fill'><property name='dock' value='Fill'/></component>"
        "  <component type='ComponentVisual' Id='right'><property name='anchor' value='Right, Top'/>"
        "    <property name='anchorValues' value='0,5,-20,0'/><property name='width' value='40'/></component>"
        "  <component type='ComponentVisual' Id='half'><property name='percentageSizeEnabledX' value='true'/>"
        "    <property name='percentageSize' value='50,0'/><property name='percentagePositionEnabledX' value='true'/>"
        "    <property name='percentagePosition' value='25,0'/></component>"
        "  <component type='ComponentVisual' Id='edge'><property name='anchor' value='Right'/>"
        "    <property name='position' value='0,30,0'/><property name='width' value='40'/></component>"
        "</component>");
    const auto rectOf = [&](const char* name) { return screen.FindDescendant(name)->GetScreenRect(); };
    // The panel covers 100 to 500 and 50 to 250. Its left margin of 10 moves docked children to
    // 110; top takes 30 of the height and fill gets the rest.
    EXPECT_EQ(rectOf("top"), (Rectangle{110, 50, 500, 80}));
    EXPECT_EQ(rectOf("fill"), (Rectangle{110, 80, 500, 250}));
    // The right edge is 500 - 20 = 480 and the width 40, so left is 440. The top is 50 + 5, and
    // the height is the default of 100.
    EXPECT_EQ(rectOf("right"), (Rectangle{440, 55, 480, 155}));
    // A quarter of 400 is 100, added to the panel's 100. The margin doesn't count here, as this
    // child isn't docked.
    EXPECT_EQ(rectOf("half").left, 200);
    EXPECT_EQ(rectOf("half").Width(), 200);

    static_cast<ComponentVisual*>(screen.FindChild("panel"))->width = 600;
    for (const char* animated : {"half", "edge"}) // only for the moment
    {
        auto& position = static_cast<ComponentVisual*>(screen.FindDescendant(animated))->position;
        // The override lasts for a frame and must not leak into the layout: later the tops are
        // back at 50 and at 50 + 30.
        position.SetFrameOverride(*position + Vector3{0, 100, 0});
    }
    RunFrames(4);
    EXPECT_EQ(rectOf("half").top, 50);
    EXPECT_EQ(rectOf("edge").top, 80);
    // The panel now ends at 100 + 600 = 700, and its children follow without being touched: 700 -
    // 20 = 680, and half of 600 is 300.
    EXPECT_EQ(rectOf("fill").right, 700);
    EXPECT_EQ(rectOf("right").right, 680);
    EXPECT_EQ(rectOf("half").Width(), 300);
}

TEST_F(Interface, LayoutFollowsTheSizeOfWhatItPlaces)
{
    const auto box = [](const char* name, const char* dock, int width, int height)
    {
        return Format("<component type='ComponentVisual' Id='{0}'><property name='dock' value='{1}'/>"
                      "<property name='width' value='{2}'/><property name='height' value='{3}'/></component>",
                      name, dock, width, height);
    };
    ComponentScreen& screen = ShowContents(
        ("<component type='ComponentVisual' Id='panel'>" + box("corner", "TopLeft", 20, 10) + box("top", "Top", 0, 15) +
         box("left", "Left", 20, 0) + box("bottom", "Bottom", 0, 5) +
         "</component><component type='ComponentFlow' Id='flow'><property name='contentAlignment' value='1,0'/>" +
         box("first", "None", 10, 10) + box("last", "None", 10, 10) + "</component>")
            .View());
    const auto find = [&](const char* name) -> ComponentVisual&
    { return static_cast<ComponentVisual&>(*screen.FindDescendant(name)); };
    // Docked children take their space in order. Top starts right of the corner's 20, and left
    // starts below top's 15. Left comes before bottom, so it reaches down to 100 and bottom has to
    // start at 20.
    EXPECT_EQ(find("top").GetScreenRect(), (Rectangle{20, 0, 100, 15}));
    EXPECT_EQ(find("left").GetScreenRect(), (Rectangle{0, 15, 20, 100}));

    // Only children are changed; their parents must notice that the others have to move.
    find("bottom").height = 30;
    find("last").width = 40;
    RunFrames();
    EXPECT_EQ(find("bottom").GetScreenRect(), (Rectangle{20, 70, 100, 100}));
    // The flow is 100 wide and aligned to the right: 100 - 10 - 40 = 50.
    EXPECT_EQ(find("first").GetScreenRect().left, 50);
}

TEST_F(Interface, HidesAndColoursWhatIsBelow)
{
    ComponentScreen& screen =
        ShowContents("<component type='ComponentVisual' Id='panel'><property name='colour' value='255,255,255,128'/>"
                     "  <component type='ComponentVisual' Id='child'><property name='inheritColour' value='false'/>"
                     "    <property name='colour' value='255,0,0,255'/></component></component>");
    auto& panel = static_cast<ComponentVisual&>(*screen.FindChild("panel"));
    const auto& child = static_cast<ComponentVisual&>(*panel.FindChild("child"));
    // Without inheritColour the child keeps its own red, but the panel's alpha of 128 still
    // applies.
    EXPECT_EQ(child.GetDerivedColour(), Colour::FromBytes(255, 0, 0, 128));

    panel.visible = false;
    // Visibility is looked up through the parents, so it is right without running a frame.
    EXPECT_FALSE(child.IsVisible());
    panel.visible = true;
    panel.SetEnabled(false);
    // Changed while the panel is disabled; the child must still have the new colour once the panel
    // is enabled again.
    panel.colour = ColourWhite;
    RunFrames();
    EXPECT_FALSE(child.IsEnabled());
    panel.SetEnabled(true);
    RunFrames();
    EXPECT_EQ(child.GetDerivedColour(), ColourRed);
}
}
