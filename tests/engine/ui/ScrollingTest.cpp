/*
 * Drags a pane with a simulated finger and lets a marquee run, checking positions on the screen
 * frame by frame. The pane test is one sequence in which a drag starts from where the previous one
 * ended, so its steps can't be reordered. The marquee test builds a new screen for either
 * direction and compares the distances between items while they wrap round.
 */
#include "engine/ui/components/ComponentButton.h"
#include "engine/ui/components/ComponentPanZoom.h"
#include "engine/ui/core/UIFrameStatistics.h"
#include "tests/engine/ui/InterfaceFixture.h"

#include <algorithm>

using namespace Tavrel;

using Scrolling = InterfaceFixture;

TEST_F(Scrolling, PaneFollowsAFingerAndReturnsToItsEdges)
{
    // The contents are twice as large as the pane, so its position can rest between -400 and 0
    // across and between -300 and 0 down.
    ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentPanZoom' Id='pane'>
          <property name='width' value='400'/><property name='height' value='300'/>
          <property name='inputEnabled' value='true'/>
          <component type='ComponentScrollableSpace' Id='scrollableSpace'>
            <property name='width' value='800'/><property name='height' value='600'/>
            <property name='inputEnabled' value='true'/>
            <component type='ComponentButton' Id='button'><property name='inputEnabled' value='true'/></component>
          </component>
        </component>)");
    auto& pane = *screen.FindComponent<ComponentPanZoom>("pane");
    auto& button = *screen.FindComponent<ComponentButton>("pane.scrollableSpace.button");
    int starts = 0, stops = 0, clicks = 0;
    pane.scrollStartedEvent.Add([&](Component&) { ++starts; });
    pane.scrollStoppedEvent.Add([&](Component&) { ++stops; });
    button.pressedEvent.Add([&](Component&, bool&) { ++clicks; });
    // Returns the position while the finger is still down, which can differ from the final one.
    // The finger rests for 20 frames before it lifts, and the 60 frames afterwards let the pane
    // settle.
    const auto drag = [&](Vector2 from, Vector2 to)
    {
        Press(from);
        RunFrames();
        Move(to);
        RunFrames(20);
        const Vector2 held = pane.GetScrollPosition();
        Lift(to);
        RunFrames(60);
        return held;
    };
    const auto expectAt = [&](float x, float y)
    {
        EXPECT_NEAR(pane.GetScrollPosition().x, x, 0.01f);
        EXPECT_NEAR(pane.GetScrollPosition().y, y, 0.01f);
    };

    drag({50, 50}, {20, 30}); // starts on the button
    expectAt(-30, -20);
    EXPECT_EQ(clicks, 0);

    pane.allowPanVertical = false;
    // Adds 200 - 300 = -100 to the -30 from before; the 300 downwards are ignored as vertical
    // panning is off.
    drag({300, 200}, {200, 500}); // ends outside the pane
    expectAt(-130, -20);

    // Moves by 240 from -130, which would lead to 110. Beyond the edge at 0 the pane gives way
    // only in part, and it returns there when released.
    const Vector2 held = drag({150, 200}, {390, 200});
    EXPECT_GT(held.x, 1); // can be beyond the edge while the finger holds it
    EXPECT_LT(held.x, 110);
    expectAt(0, -20);

    auto& contents = *pane.FindComponent<ComponentVisual>("scrollableSpace");
    contents.width = contents.height = 100; // smaller than the pane
    drag({50, 50}, {90, 90});
    // The vertical position goes from -20 back to 0 although vertical panning is still off, since
    // contents that fit have no other place to rest.
    expectAt(0, 0);

    EXPECT_EQ(starts, 4);
    EXPECT_EQ(stops, 4);
    EXPECT_EQ(UIFrameStatistics::last.updatedComponents, 0); // the pane isn't updated any more
}

TEST_F(Scrolling, MarqueeRepeatsItsRowWithoutGaps)
{
    for (const char* speed : {"600,0", "-600,0"})
    {
        ComponentScreen& screen = ShowContents(std::string(R"(
            <component type='ComponentMarquee' Id='marquee'>
              <property name='width' value='100'/><property name='scale' value='2,2,1'/>
              <property name='autoLayoutOnLoad' value='true'/>
              <property name='marqueeScrollSpeed' value=')") +
                                               speed + R"('/>
              <component type='ComponentVisual' Id='content'>
                <component type='ComponentQuad' Id='a'><property name='width' value='60'/></component>
                <component type='ComponentQuad' Id='b'><property name='width' value='90'/></component>
                <component type='ComponentQuad' Id='c'><property name='width' value='60'/></component>
              </component>
            </component>)");
        const auto* content = screen.FindComponent<ComponentVisual>("marquee.content");
        // Only the first movement is compared with the start, because the row wraps round later.
        const float start = content->position->x;
        RunFrames();
        EXPECT_EQ(content->position->x > start, speed[0] != '-');
        for (int frame = 0; frame < 100; ++frame)
        {
            RunFrames();
            std::vector<Rectangle> items;
            for (const char* name : {"a", "b", "c"})
                items.push_back(content->FindComponent<ComponentVisual>(name)->GetScreenRect());
            // Items move from one end of the row to the other on their own, so their order on the
            // screen changes and has to be found anew.
            std::ranges::sort(items, {}, &Rectangle::left);
            // The rectangles are in screen units: with a scale of 2 a gap of 10 is 5 in the
            // marquee's own units.
            ASSERT_NEAR(items[1].left - items[0].right, 10, 0.1f) << speed << " frame " << frame;
            ASSERT_NEAR(items[2].left - items[1].right, 10, 0.1f) << speed << " frame " << frame;
            // The marquee covers 100 * 2 = 200 on the screen. After the first frames some part of
            // the row has to lie within it.
            if (frame > 20)
                ASSERT_TRUE(items[0].left < 200 && items[2].right > 0) << speed << " frame " << frame;
        }
        manager.RemoveScreenByName("shown");
        RunFrames();
    }
}
