/*
 * Builds lists of pages from XML templates, turns them by finger, wheel, command or property, and
 * checks where the pages come to rest. Positions are compared after enough frames for the movement
 * to end, as a new page number or a lifted finger only starts it. Further tests cover dots,
 * clipping, highlights and pages whose contents are chosen by name.
 */
#include "engine/ui/components/ComponentButton.h"
#include "engine/ui/components/ComponentSwipie.h"
#include "engine/ui/core/UIFrameStatistics.h"
#include "tests/engine/ui/InterfaceFixture.h"

using namespace Tavrel;

using Swipie = InterfaceFixture;

TEST_F(Swipie, TurnsItsPagesUnderAFinger)
{
    ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentSwipie' Id='swipie'>
          <property name='width' value='400'/><property name='height' value='200'/>
          <property name='inputEnabled' value='true'/><property name='numPages' value='4'/>
          <property name='currentPage' value='1'/>
          <component type='ComponentSwipiePage' Id='SwipiePageTemplate'>
            <property name='width' value='300'/><property name='inputEnabled' value='true'/>
            <component type='ComponentButton' Id='button'>
              <property name='inputEnabled' value='true'/>
            </component>
          </component>
        </component>
        <component type='ComponentButton' Id='next'>
          <property name='inputEnabled' value='true'/><property name='position' value='0,300,0'/>
          <event name='OnButtonPressed'>
            <command name='ScrollPages'><parameter value=':swipie'/><parameter value='5'/></command>
          </event>
        </component>)");
    auto& swipie = *screen.FindComponent<ComponentSwipie>("swipie");
    // Moves in five steps with a frame between them, so the list sees a finger with a speed rather
    // than one jump. The 60 frames after lifting let the page come to rest.
    const auto swipe = [&](float from, float to)
    {
        Press({from, 50});
        for (int i = 1; i <= 5; ++i)
        {
            RunFrames();
            Move({from + (to - from) * float(i) / 5, 50});
        }
        RunFrames();
        Lift({to, 50});
        RunFrames(60);
    };
    const auto getLeft = [&](int page) { return swipie.GetPage(page)->GetScreenRect().left; };

    // A page of 300 in a list of 400 leaves (400 - 300) / 2 = 50 on either side.
    EXPECT_EQ(getLeft(1), 50); // in the middle

    int clicks = 0;
    swipie.GetPage(1)->FindComponent<ComponentButton>("button")->touchUpEvent.Add([&](Component&, Vector2, bool&)
                                                                                  { ++clicks; });
    // One unit of movement still counts as a tap, so the button gets it and the page stays.
    swipe(100, 101);
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(swipie.currentPage, 1);

    swipe(100, 60); // a short flick that starts on the button
    EXPECT_EQ(clicks, 1);
    // A movement of 40 is far less than half a page, so it is the speed that turns the page. The
    // list has taken the finger over from the button, which therefore counts no second click.
    EXPECT_EQ(swipie.currentPage, 2);
    EXPECT_EQ(getLeft(2), 50);

    // Both swipes are longer than a page. Together they would lead beyond page 0, where the list
    // has to stop and centre the page again.
    swipe(10, 390);
    swipe(10, 390); // beyond the first page
    EXPECT_EQ(swipie.currentPage, 0);
    EXPECT_EQ(getLeft(0), 50);

    swipie.numPages = 3;
    RunFrames(2);
    // Presses the button `next`, which asks for 5 pages onwards from page 0. With three pages left
    // the list stops at page 2.
    Press({20, 320});
    Lift({20, 320});
    RunFrames(60);
    EXPECT_EQ(swipie.currentPage, 2);
    EXPECT_EQ(getLeft(2), 50);

    swipie.swipieDotsEnabled = true;
    RunFrames(3);
    // The middle one of three dots is centred at 200, half of the list's width, and its lower edge
    // lies on that of the list.
    EXPECT_EQ(swipie.FindComponent("dots.dot_1")->GetScreenRect(), (Rectangle{187.5f, 175, 212.5f, 200}));
    Press({180, 190}); // left of the last dot
    Lift({180, 190});
    RunFrames(60);
    // The tap goes back by one page, from 2 to 1, although it is also to the left of dot_1.
    EXPECT_EQ(swipie.currentPage, 1);

    RunFrames(60);
    EXPECT_EQ(UIFrameStatistics::last.updatedComponents, 0); // the swipie isn't updated any more
}

TEST_F(Swipie, HighlightsThePageThatItOpensWith)
{
    const ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentSwipie' Id='swipie'>
          <property name='width' value='300'/><property name='numPages' value='5'/>
          <property name='currentPage' value='3'/>
          <component type='ComponentSwipiePage' Id='SwipiePageTemplate'>
            <property name='width' value='300'/>
            <animation name='pageHighlight_In'>
              <keyframe timeMillis='0'><keyframeValue property='layerOffset' value='1'/></keyframe>
            </animation>
          </component>
        </component>)");
    RunFrames(2);
    auto& swipie = *screen.FindComponent<ComponentSwipie>("swipie");
    // The animation is copied to the pages with their template and sets the offset to 1. It must
    // run on page 3, which was never turned to but is current from the start, and on no other.
    for (int page = 0; page < 5; ++page)
        EXPECT_EQ(swipie.GetPage(page)->layerOffset, page == 3) << page;
}

TEST_F(Swipie, StaysAtItsEndAfterATap)
{
    ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentSwipie' Id='swipie'>
          <property name='width' value='100'/><property name='height' value='260'/>
          <property name='inputEnabled' value='true'/><property name='numPages' value='4'/>
          <property name='orientation' value='vertical'/><property name='clampAllRowsVisible' value='true'/>
          <property name='detentNotchParent' value='0'/><property name='detentNotchContent' value='0'/>
          <component type='ComponentSwipiePage' Id='SwipiePageTemplate'>
            <property name='height' value='100'/><property name='inputEnabled' value='true'/>
          </component>
        </component>)");
    auto& swipie = *screen.FindComponent<ComponentSwipie>("swipie");
    swipie.currentPage = 3;
    RunFrames(60);
    // Four pages of 100 in a height of 260 end at a scroll of 400 - 260 = 140. That isn't a
    // multiple of the page height, so snapping to the start of a page would move the list away
    // from its end.
    EXPECT_EQ(swipie.GetPage(3)->GetScreenRect().bottom, 260);

    // A press without movement mustn't start such a snap when it is lifted.
    Press({50, 200});
    RunFrames(3);
    Lift({50, 200});
    RunFrames(60);
    EXPECT_EQ(swipie.GetPage(3)->GetScreenRect().bottom, 260);
}

TEST_F(Swipie, ReachesItsEndWhilePagesPopUp)
{
    ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentSwipie' Id='swipie'>
          <property name='width' value='250'/><property name='height' value='100'/>
          <property name='numPages' value='9'/>
          <property name='snapToPages' value='false'/><property name='clampAllRowsVisible' value='true'/>
          <component type='ComponentSwipiePage' Id='SwipiePageTemplate'><property name='width' value='100'/></component>
        </component>)");
    auto& swipie = *screen.FindComponent<ComponentSwipie>("swipie");
    for (int page = 0; page < 9; ++page)
        swipie.GetPage(page)->scale.SetFrameOverride({0.5f, 0.5f, 1}); // like a transition
    // The end has to be worked out from the full page widths, 9 * 100 - 250 = 650. With the halved
    // scale it would come out as 450 - 250 = 200, and the last page would be far outside.
    swipie.JumpToPage(8);
    RunFrames(2);
    EXPECT_EQ(swipie.GetPage(8)->GetScreenRect().right, 250);
}

TEST_F(Swipie, LetsItsPagesStickOutUnlessItClipsThem)
{
    ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentSwipie' Id='swipie'>
          <property name='position' value='0,100,0'/><property name='numPages' value='1'/>
          <property name='width' value='150'/><property name='height' value='50'/>
          <component type='ComponentSwipiePage' Id='SwipiePageTemplate'>
            <property name='width' value='50'/><property name='height' value='50'/>
            <property name='clipsChildren' value='false'/>
          </component>
        </component>)");
    auto& swipie = *screen.FindComponent<ComponentSwipie>("swipie");
    // The page doesn't clip, so this limit comes from what is above it: the list at 100, or the
    // screen at 0 once the list stops clipping.
    const auto getTop = [&] { return swipie.GetPage(0)->GetClipRegion().GetBounds().top; };
    RunFrames();
    EXPECT_EQ(getTop(), 100);
    swipie.clipsChildren = false;
    RunFrames();
    EXPECT_EQ(getTop(), 0);
}

TEST_F(Swipie, ShowsAllPagesOfAReplacedRowAtOnce)
{
    ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentSwipie' Id='rows'>
          <property name='position' value='200,0,0'/><property name='numPages' value='1'/>
          <property name='width' value='150'/><property name='height' value='50'/>
          <component type='ComponentSwipiePage' Id='SwipiePageTemplate'>
            <property name='width' value='150'/><property name='height' value='50'/>
            <property name='clipsChildren' value='false'/>
            <component type='ComponentSwipie' Id='row'>
              <property name='width' value='150'/><property name='height' value='50'/>
              <property name='clipsChildren' value='false'/>
              <property name='necLock' value='true'/><property name='necAlign' value='0'/>
              <component type='ComponentSwipiePage' Id='SwipiePageTemplate'>
                <property name='width' value='50'/><property name='height' value='50'/>
              </component>
            </component>
          </component>
        </component>)");
    auto& rows = *screen.FindComponent<ComponentSwipie>("rows");
    // Going through 0 discards the page along with its inner list, and a new one is made from the
    // template. The inner list may therefore be looked up only after this.
    rows.numPages = 0;
    rows.numPages = 1;
    auto& row = *screen.FindComponent<ComponentSwipie>("rows[0].row");
    row.numPages = 3;
    // Three pages of 50 just fill the width of 150, so they have to be visible together without
    // waiting for further frames.
    RunFrames();
    for (int page = 0; page < 3; ++page)
        EXPECT_TRUE(row.GetPage(page)->IsShown()) << page;
}

TEST_F(Swipie, FillsPagesFromTheirTemplates)
{
    ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentSwipie' Id='swipie'>
          <property name='multiTemplate' value='true'/>
          <component type='ComponentSwipiePage' Id='ContentTemplates'>
            <component type='ComponentQuad' Id='small'><property name='width' value='40'/></component>
            <component type='ComponentQuad' Id='large'><property name='width' value='90'/></component>
          </component>
        </component>)");
    auto& swipie = *screen.FindComponent<ComponentSwipie>("swipie");
    // Pages have to exist before they can be told which template to use.
    swipie.numPages = 2;
    swipie.GetPage(0)->contentTemplate = "small";
    swipie.GetPage(1)->contentTemplate = "large";
    RunFrames(3);
    EXPECT_EQ(swipie.GetPage(0)->width, 40);
    // A page takes the width of its contents, so the second one begins where the 40 of the first
    // end.
    EXPECT_EQ(swipie.GetPage(1)->position->x, 40);
    EXPECT_TRUE(screen.FindComponent("swipie[1].large")->IsShown());
    // The templates are only copied from and never shown themselves.
    EXPECT_FALSE(screen.FindComponent("swipie.ContentTemplates")->IsShown());

    swipie.currentPage = 1;
    RunFrames(60);
    // Centred at 50, the page reaches from 5 to 95.
    EXPECT_EQ(swipie.GetPage(1)->GetScreenRect().Centre().x, 50);
    // The narrower contents would leave the page off centre if its left edge stayed at 5; it has
    // to move to 30.
    swipie.GetPage(1)->contentTemplate = "small";
    RunFrames(3);
    EXPECT_EQ(swipie.GetPage(1)->width, 40);
    EXPECT_EQ(swipie.GetPage(1)->GetScreenRect().Centre().x, 50); // stays in the middle
    // The old contents are removed when the new ones replace them.
    EXPECT_FALSE(screen.FindComponent("swipie[1].large"));
}

TEST_F(Swipie, TheWheelScrollsTheListBelowThePointer)
{
    ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentSwipie' Id='outer'>
          <property name='width' value='400'/><property name='height' value='200'/>
          <property name='inputEnabled' value='true'/><property name='numPages' value='3'/>
          <component type='ComponentSwipiePage' Id='SwipiePageTemplate'>
            <property name='width' value='400'/><property name='height' value='200'/>
            <property name='inputEnabled' value='true'/>
            <component type='ComponentSwipie' Id='inner'>
              <property name='orientation' value='vertical'/><property name='snapToPages' value='false'/>
              <property name='width' value='200'/><property name='height' value='200'/>
              <property name='inputEnabled' value='true'/><property name='numPages' value='9'/>
              <component type='ComponentSwipiePage' Id='SwipiePageTemplate'>
                <property name='width' value='200'/><property name='height' value='50'/>
              </component>
            </component>
          </component>
        </component>)");
    auto& outer = *screen.FindComponent<ComponentSwipie>("outer");
    auto& inner = *outer.GetPage(0)->FindComponent<ComponentSwipie>("inner");
    // The movement is measured from here, so the test doesn't depend on where the list starts.
    const float top = inner.GetScroll();

    manager.TurnWheel({100, 100}, 0, 1);
    RunFrames(60);
    // A step of the wheel is 200 / 4 = 50. The inner list takes it, so the outer one stays on its
    // page.
    EXPECT_NEAR(top - inner.GetScroll(), 50, 1); // a quarter of its height
    EXPECT_EQ(outer.currentPage, 0);

    // The inner list ends at 200, so only the outer one is below this point. It turns a page
    // although it runs sideways and the wheel was turned vertically.
    manager.TurnWheel({300, 100}, 0, 1); // beside it
    RunFrames(60);
    EXPECT_EQ(outer.currentPage, 1);
    // The inner list of page 1 is below the pointer now, but it can't move sideways, so the step
    // passes on to the outer list.
    manager.TurnWheel({100, 100}, -1, 0);
    RunFrames(60);
    EXPECT_EQ(outer.currentPage, 0);
}

TEST_F(Swipie, DotsFollowItsPagesWhateverTheirName)
{
    ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentSwipie' Id='swipie'>
          <property name='width' value='400'/><property name='height' value='100'/><property name='numPages' value='4'/>
          <component type='ComponentSwipiePage' Id='SwipiePageTemplate'>
            <property name='width' value='400'/>
          </component>
          <component type='ComponentSwipieDotsContainer' Id='row'>
            <property name='width' value='400'/><property name='height' value='20'/>
          </component>
        </component>)");
    RunFrames(60);
    // The dots are in a container named "row" here, so the list has to recognise it by its type.
    // Waiting first makes sure that the dots follow a later change and not just the initial page.
    screen.FindComponent<ComponentSwipie>("swipie")->targetPage = 2;
    RunFrames(120);
    EXPECT_GT(screen.FindComponent<ComponentVisual>("swipie.row.dot_2")->colour->Red(), 250); // bright
}

TEST_F(Swipie, HasALimitedNumberOfPages)
{
    const ComponentScreen& screen = ShowContents(
        "<component type='ComponentSwipie' Id='swipie'><property name='numPages' value='2000000'/></component>");
    // A page is a whole component, so an absurd number in a file is cut to MaxPages instead of
    // creating two million of them.
    EXPECT_EQ(screen.FindComponent<ComponentSwipie>("swipie")->GetPageCount(), ComponentSwipie::MaxPages);
}
