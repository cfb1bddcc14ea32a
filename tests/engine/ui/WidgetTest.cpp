/*
 * Drives single widgets through short XML descriptions and checks their state after simulated
 * frames. ShowContents puts the description into a screen named "shown", RunFrames lets
 * animations, delays and refreshes proceed at about 60 frames a second, and the tests then read
 * fields, rectangles or text back. Tests about pixels or the mouse build on InterfacePicture and
 * call Draw as well. The world entity and the advertisement service are small types declared next
 * to their tests; whatever a test hooks into static state has to be taken out again before it
 * ends.
 */
#include "engine/core/Format.h"
#include "engine/ui/components/AdvertisingService.h"
#include "engine/ui/components/ComponentAdvertisingSpace.h"
#include "engine/ui/components/ComponentDebugger.h"
#include "engine/ui/components/ComponentExpandingItem.h"
#include "engine/ui/components/ComponentProfileBar.h"
#include "engine/ui/components/ComponentText.h"
#include "engine/ui/components/ComponentTriggerAnimation.h"
#include "engine/ui/components/ComponentVisual3d.h"
#include "engine/ui/input/InputCodes.h"
#include "tests/engine/ui/InterfacePicture.h"

#include <gmock/gmock.h>

using namespace Tavrel;
using testing::HasSubstr;

using Widgets = InterfaceFixture;
using ShownWidgets = InterfacePicture;

TEST_F(Widgets, ConsoleBrowsesTheTreeAndWatchesAComponent)
{
    ShowContents("<component type='ComponentVisual' Id='box'><component type='ComponentQuad' Id='lid'/></component>");
    manager.SetDebuggerShown(true);
    RunFrames(2);
    ASSERT_TRUE(manager.IsDebuggerShown());
    auto& console = *manager.GetRoot()->FindComponent<ComponentDebugger>("uidebugger.uidebuggerComponent");
    auto& output = *console.FindComponent<ComponentText>("console.consoleOutput");
    // Clears the output before the command runs, so that an expectation sees the answer to this
    // line alone. The text is returned as a copy, because the next call empties the component
    // again.
    const auto type = [&](const char* line)
    {
        output.text = AsciiString();
        console.Execute(line);
        return std::string(output.text->View());
    };

    // Blanks around a command don't matter. The listing cuts type names to 14 characters, which is
    // why ComponentScreen appears without its last letter here and ComponentVisual does below.
    EXPECT_THAT(type("  ls  "), HasSubstr("  <ComponentScree>  shown\n"));
    EXPECT_THAT(type("CD shown"), HasSubstr("cdir to $ROOT_Screen$.shown\n"));
    EXPECT_THAT(type("ls"), HasSubstr("  <ComponentVisua>  box\n"));
    EXPECT_THAT(type("cd box.lid"), HasSubstr("cdir to $ROOT_Screen$.shown.box.lid\n"));
    EXPECT_THAT(type("cd .."), testing::EndsWith("Current path: $ROOT_Screen$.shown.box\n"));
    // A failed cd reports the whole path it tried but stays where it was, in box. The relative
    // name "lid" in the commands below depends on that.
    EXPECT_THAT(type("cd nowhere"), HasSubstr("Sorry, path not found: $ROOT_Screen$.shown.box.nowhere\n"));
    // The whole text is compared here: the echoed line followed by the complaint, and nothing
    // else.
    EXPECT_EQ(type("profile"), "user>profile\nSorry, command not recognized: profile\n");
    EXPECT_THAT(type("set fontSize abc"), HasSubstr("Sorry, cannot set font size to abc."));
    // Setting names may be written in any case. Without a component path this setting belongs to
    // the console's own output.
    type("set FONTSIZE 7");
    EXPECT_EQ(output.fontSize, 7);

    type("watch lid");
    auto& watched = *console.FindComponent<ComponentText>("debugTextComponent");
    // The width is changed behind the console's back, so the watched text can show 321 only if it
    // is refreshed during the frames that follow.
    manager.GetRoot()->FindComponent<ComponentVisual>("shown.box.lid")->width = 321;
    RunFrames(2);
    EXPECT_THAT(std::string(watched.text->View()), HasSubstr("\"width\" : \"321"));
    type("set lid width 55");
    EXPECT_EQ(manager.GetRoot()->FindComponent<ComponentVisual>("shown.box.lid")->width, 55);
    EXPECT_THAT(type("set lid weight 5"), HasSubstr("Sorry, unrecognized property 'weight'."));
    EXPECT_THAT(type("help SET"), HasSubstr("set . width 200"));
    EXPECT_THAT(type("help me"), HasSubstr("the documentation for command 'me' has not been written yet."));

    // A path that starts at a root works from anywhere, although the console still stands in box.
    type("watch $ROOT_Layer$.top");
    RunFrames(2);
    EXPECT_THAT(std::string(watched.text->View()), HasSubstr("\"layerIndex\" : \"2\""));
    type("watch -none");

    manager.SetDebuggerShown(false);
    RunFrames(2);
    EXPECT_FALSE(manager.IsDebuggerShown());
}

TEST_F(ShownWidgets, ConsoleChangesWhatIsUnderTheMouse)
{
    const ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentQuad' Id='wall'>
          <property name='width' value='800'/><property name='height' value='600'/></component>
        <component type='ComponentQuad' Id='door'>
          <property name='width' value='400'/><property name='height' value='300'/></component>)");
    manager.SetDebuggerShown(true);
    Draw(); // sets the screen's size
    RunFrames(2);
    auto& console = *manager.GetRoot()->FindComponent<ComponentDebugger>("uidebugger.uidebuggerComponent");
    // This point has to lie inside the door while it is 400 wide and outside it once it is 100
    // wide. The first pick then finds the door, which comes later in the description and covers
    // the wall, and the second finds the wall. The order of the pairs in the loop follows from
    // this.
    const Vector2 mouse = manager.GetScreenSize() / 4;
    for (const auto& [name, width] : {std::pair{"door", 100}, {"wall", 700}})
    {
        Draw();
        manager.MovePointer(mouse);
        console.Execute("pick");
        // The dot stands for the current component, which pick has just set to the one under the
        // pointer. Without the pick both passes would change the same component.
        console.Execute(Format("set . width {0}", width).View());
        RunFrames(2);
        EXPECT_EQ(screen.FindComponent<ComponentVisual>(name)->width, width) << name;
    }

    int touches = 0;
    manager.inputDelegates.touchPressed = [&](const UITouchInfo&, bool&) { ++touches; };
    Press(mouse);
    Lift(mouse);
    EXPECT_EQ(touches, 0) << "the game is behind the console";
    RunFrames();
    // Escape arrives as an ordinary key event and closes the console, with no call to
    // SetDebuggerShown.
    manager.HandleInputEvent(
        {.kind = UIInputEvent::Kind::KeyDown, .key = InputCode::Escape, .position = {}, .text = {}});
    RunFrames(2);
    EXPECT_FALSE(manager.IsDebuggerShown());
}

// The delay takes 100 ms, "grow" 200 ms and "sink" another 200 ms, so the whole row ends after 500
// ms or about 30 frames. The checks come after 15, 21 and 51 frames: in the middle of "grow",
// early in "sink" and well after the end. The trigger asks for "grow" while the animation is
// called "Grow", so the case of the name doesn't matter.
TEST_F(Widgets, TriggerPlaysAnimationsInARow)
{
    const ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentVisual' Id='box'>
          <animation name='Grow'><keyframe timeMillis='0'><keyframeValue property='width' value='10'/></keyframe>
            <keyframe timeMillis='200'><keyframeValue property='width' value='50'/></keyframe></animation>
          <animation name='sink'><keyframe timeMillis='0'><keyframeValue property='height' value='10'/></keyframe>
            <keyframe timeMillis='200'><keyframeValue property='height' value='50'/></keyframe></animation>
        </component>
        <component type='ComponentTrigger' Id='last'/>
        <component type='ComponentTriggerAnimation' Id='first'>
          <property name='targetComponent' value=':box'/><property name='animationName' value='grow'/>
          <property name='delayMin' value='100'/><property name='delayMax' value='50'/>
          <property name='nextAnimationName' value='sink'/><property name='onFinishedTrigger' value=':last'/>
        </component>)");
    auto& first = *screen.FindComponent<ComponentTriggerAnimation>("first");
    auto& box = *screen.FindComponent("box");
    int ends = 0, fires = 0;
    first.targetAnimationFinishedEvent.Add([&](Component&) { ++ends; });
    screen.FindComponent<ComponentTrigger>("last")->triggerEvent.Add([&](Component&) { ++fires; });
    // The description gives a maximum of 50 below the minimum of 100. The maximum is raised to the
    // minimum, which also makes the random delay a fixed one that frames can be counted against.
    EXPECT_EQ(first.delayMax, 100u);

    first.Fire();
    RunFrames(15); // 100 ms of waiting and 150 of growing
    EXPECT_TRUE(box.IsAnimationPlaying("Grow", false));
    EXPECT_EQ(fires, 0);
    RunFrames(6);
    EXPECT_TRUE(box.IsAnimationPlaying("sink", false));
    RunFrames(30);
    // The event comes once for the whole row, not once for each of the two animations.
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(fires, 1);

    first.onFinishedTrigger = "this";
    first.Fire();
    // About 1000 ms is twice the length of the row, so a trigger that started itself again would
    // have time to play on and be noticed.
    RunFrames(60);
    EXPECT_EQ(ends, 2); // it doesn't fire itself
}

TEST_F(Widgets, TriggerCanRemoveItsOwnScreen)
{
    auto& trigger =
        *ShowContents("<component type='ComponentTrigger' Id='end'/>").FindComponent<ComponentTrigger>("end");
    // The handler removes the screen that owns the trigger while the trigger is still calling its
    // handlers.
    trigger.triggerEvent.Add([this](Component&) { manager.RemoveScreenByName("shown"); });
    // Setting the property fires at once, without a frame in between. The reference must not be
    // used after this line, since its screen has been removed.
    trigger.trigger = true;
    EXPECT_FALSE(manager.FindScreen("shown"));
}

TEST_F(Widgets, ItemClosesWhenItCanNoLongerExpand)
{
    auto& item = *ShowContents("<component type='ComponentExpandingItem' Id='item'><property name='isExpanded' "
                               "value='true'/><property name='canExpand' value='false'/></component>")
                      .FindComponent<ComponentExpandingItem>("item");
    // The description opens the item although it can't expand. The first pass allows expansion and
    // finds the item still open, so loading alone hasn't closed it; the second forbids it and
    // expects the item to close within 30 frames.
    for (const bool canExpand : {true, false})
    {
        item.canExpand = canExpand;
        RunFrames(30);
        EXPECT_EQ(item.isExpanded, canExpand);
    }
}

TEST_F(Widgets, AnimationsRunWithoutUpdates)
{
    // The placeholder takes the loop setting: 0 for the box, which plays once, and "forever" for
    // the lamp inside it. Both have updating switched off, yet their animations have to advance.
    constexpr const char* Growing = R"(<property name='updating' value='false'/>
        <animation name='grow' loop='{0}'><keyframe timeMillis='0'><keyframeValue property='width' value='10'/>
          </keyframe><keyframe timeMillis='100'><keyframeValue property='width' value='50'/></keyframe></animation>)";
    const ComponentScreen& screen =
        ShowContents(Format("<component type='ComponentVisual' Id='box'>{0}<component type='ComponentVisual' "
                            "Id='lamp'>{1}</component></component>",
                            Format(Growing, 0), Format(Growing, "forever")));
    auto& box = *screen.FindComponent<ComponentVisual>("box");
    int ends = 0;
    // Playing starts the lamp's animation of the same name too. The callback has to come when the
    // box's own 100 ms are over, even though its child goes on; 60 frames leave about ten times as
    // long.
    box.PlayAnimation({"grow", true, 0, {}, [&ends](const AsciiString&) { ++ends; }});
    RunFrames(60);
    EXPECT_EQ(box.width, 50);
    EXPECT_EQ(ends, 1) << "the lamp never ends";
    // With true the question includes the components below, so the endless lamp makes the answer
    // true after the box has finished.
    EXPECT_TRUE(box.IsAnimationPlaying("grow", true));
}

TEST_F(Widgets, LevelMeterKeepsItsPeakForAWhile)
{
    const ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentProfileBar' Id='meter'><component type='ComponentVisual' Id='perfBar'>
          <property name='width' value='40'/><property name='height' value='100'/>
          <component type='ComponentVisual' Id='perfBarFg'/><component type='ComponentVisual' Id='slidingIndicator'/>
          <component type='ComponentVisual' Id='maxIndicator'/></component></component>)");
    auto& meter = *screen.FindComponent<ComponentProfileBar>("meter");
    meter.percentageValue = 1.5f;
    RunFrames();
    // A level of 1.5 counts as full, so the peak stops at 1.
    EXPECT_EQ(meter.percentageValuePeak, 1);
    meter.percentageValue = 0.5f;
    // The peak doesn't drop together with the level. After 90 frames, about 1.5 seconds, it has to
    // have come down to 0.5.
    RunFrames(90);
    EXPECT_NEAR(meter.percentageValuePeak, 0.5f, 0.01f);

    // The @ finds a component by its name at any depth; this one lies two levels below the meter.
    const auto& filling = *screen.FindComponent<ComponentVisual>("@perfBarFg");
    EXPECT_EQ(filling.height, 49);
    // Rectangle lists left, top, right and bottom. The filling is 38 wide, from 1 to 39 in a bar
    // of 40, and 49 high, from 49 to 98, which is half of 98.
    EXPECT_EQ(filling.GetRectInParent(), (Rectangle{1, 49, 39, 98}));
}

namespace
{
// The least an entity needs to be followed: a position that findWorldView below can read.
struct Planet : GameCore::GameCoreEntity
{
    Property<Vector3> position{this, "position"};
};
const RegisterComponentType<Planet, GameCore::GameCoreEntity> registration("Planet");
}

TEST_F(Widgets, VisualFollowsAnEntityOfTheWorld)
{
    const ComponentScreen& screen = ShowContents("<component type='ComponentVisual3d' Id='label'/>");
    auto& label = *screen.FindComponent<ComponentVisual3d>("label");
    SmartPtr<Planet> planet = GameCore::MakeEntity<Planet>();
    // The label asks this static hook where its entity is. The cast is valid because a Planet is
    // the only entity that this test lets a label follow. Returning true says that the view has
    // been filled in.
    ComponentVisual3d::findWorldView = [](const GameCore::GameCoreEntity& entity, ComponentVisual3d::WorldView& view)
    {
        view.entity = TaggedMatrix::Compose(static_cast<const Planet&>(entity).position, Vector3::One, 0);
        return true;
    };
    label.FollowEntity(planet.Get());
    label.worldEntityPosition = Vector3{300, 200, 0};
    RunFrames();
    EXPECT_EQ(label.GetAbsolutePosition(), (Vector3{300, 200, 0}));

    // Letting go of this pointer must be enough to end the entity, so the label may not own what
    // it follows. Without an entity it goes back to zero and drops its offset of 300, 200 too.
    planet.Reset();
    RunFrames(2);
    EXPECT_EQ(label.GetAbsolutePosition(), Vector3::Zero);
    // The hook is static and would otherwise stay in place for the tests that run later.
    ComponentVisual3d::findWorldView = {};
}

// Widgets create and adjust some of their parts when they are loaded, and a reset must not undo that.
TEST_F(Widgets, KeepTheirPartsAfterAReset)
{
    // The source of the copy below is invisible and lives in another screen, which is added first
    // so that the path parts.hidden leads somewhere.
    AddScreen("parts", "<component type='ComponentVisual' Id='hidden'><property name='visible' value='false'/>"
                       "</component>");
    ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentSwipie' Id='list'>
          <property name='numPages' value='3'/><property name='swipieDotsEnabled' value='true'/>
          <property name='inputEnabled' value='true'/><component type='ComponentSwipiePage' Id='SwipiePageTemplate'/>
        </component>
        <component type='ComponentSlideBar' Id='slider'>
          <property name='snapSliders' value='true'/><property name='totalValues' value='5'/>
          <property name='sliderSnapIndexOne' value='2'/></component>
        <component type='ComponentExpandingItem' Id='item'/>
        <component type='ComponentTimer' Id='timer'><property name='text' value='{0} left'/>
          <property name='localiseText' value='true'/><property name='selfCountdown' value='false'/></component>
        <component type='ComponentInstance' Id='copy'><property name='rootComponentPath' value='parts.hidden'/>
        </component>)");
    // Writes one line for each shown component with its path, place, size, input state and text,
    // so that a failed comparison names the part that differs. The 200 frames before it let
    // movements come to rest; otherwise the two descriptions could catch different moments.
    const auto describe = [&]
    {
        RunFrames(200);
        std::string shown;
        // The cast gives null for a component that isn't a text. The condition after it tests
        // whether the component is shown, so such components are listed too, with an empty text.
        for (Component* each = &screen; each; each = each->GetNextInTree(&screen))
            if (const auto* text = GameCore::Cast<ComponentText>(each); each->IsShown())
            {
                const Rectangle place = each->GetScreenRect();
                shown += Format("{0} {1},{2} {3}x{4} {5} {6}\n", each->GetFullPath(), place.left, place.top,
                                place.Width(), place.Height(), each->IsInputEnabled(), text ? text->GetText() : "")
                             .View();
            }
        return shown;
    };
    const std::string loaded = describe();
    // The source is invisible, yet its copy is listed among the shown components. This is an
    // adjustment made at loading that the reset has to keep, and it proves that the description
    // isn't empty.
    EXPECT_THAT(loaded, HasSubstr("copy.hidden"));
    screen.Reset();
    EXPECT_EQ(describe(), loaded);
}

TEST_F(Widgets, FrameCounterShowsTheRateOfItsFrames)
{
    const ComponentScreen& screen = ShowContents("<component type='ComponentFPS' Id='counter'/>");
    RunFrames(150);
    EXPECT_THAT(std::string(screen.FindComponent<ComponentText>("@fpsText")->text->View()), testing::AnyOf("61", "62"));
}

namespace
{
struct Poster : Advertisement
{
    SmartPtr<Texture2D> GetTexture() const override { return picture; }
    // Remembers the latest place. Null means that the advertisement is shown nowhere and is kept
    // as an empty rectangle, which the test checks with IsEmpty.
    void Place(const Rectangle&, const Rectangle* newPlace) override { place = newPlace ? *newPlace : Rectangle(); }
    SmartPtr<Texture2D> picture;
    Rectangle place;
};

// Is the installed service for as long as it lives, so a test declares one as a local variable
// before it shows its screen. It knows the placement "shop" and answers null for others.
struct Posters : IAdvertisingServiceAggregate
{
    Posters() { Install(this); }
    ~Posters() override { Install(nullptr); }
    SmartPtr<Advertisement> FindAdvertisement(const AsciiString& placement) override
    {
        return placement == "shop" ? poster : nullptr;
    }
    SmartPtr<Poster> poster = MakeSmart<Poster>();
};
}

TEST_F(InterfacePicture, AdvertisementReportsItsPlaceWhileVisible)
{
    const Posters service;
    service.poster->picture = renderer.MakeTexture(1, 1, std::vector{ColourRed.value});
    const ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentAdvertisingSpace' Id='space'>
          <property name='adspaceDimensions' value='320x50'/><property name='adspaceName' value='shop'/>
          <property name='autoShowCloseBtnInTime' value='0.5'/><property name='texture' value='p.png'/>
          <component type='ComponentVisual' Id='closeButton'/></component>)");
    auto& space = *screen.FindComponent<ComponentAdvertisingSpace>("space");
    const auto& closeButton = *screen.FindComponent("@closeButton");
    RunFrames(2);
    EXPECT_EQ(service.poster->place, (Rectangle{0, 0, 320, 50}));
    EXPECT_FALSE(closeButton.visible);
    // Switching the automatic button off shows the button at once. Switching it on hides it again
    // and starts the wait of 0.5 seconds anew: 30 frames, and one more to be past it.
    space.autoShowCloseBtn = false;
    EXPECT_TRUE(closeButton.visible);
    space.autoShowCloseBtn = true;
    EXPECT_FALSE(closeButton.visible);
    RunFrames(31);
    EXPECT_TRUE(closeButton.visible);

    // The space keeps the proportions of 320x50: twice the height gives twice the width, 640. The
    // pixel checked below lies near the far corner of the enlarged place, where the old size
    // wouldn't reach.
    space.height = 100;
    RunFrames(2);
    EXPECT_EQ(service.poster->place, (Rectangle{0, 0, 640, 100}));
    Draw();
    EXPECT_EQ(At(630, 90), ColourRed);
    // Hiding is reported at once; no frame runs before the check.
    space.visible = false;
    EXPECT_TRUE(service.poster->place.IsEmpty());
    space.adspaceName = "garage"; // there is no advertisement for this one
    space.visible = true;
    RunFrames(3);
    EXPECT_TRUE(service.poster->place.IsEmpty());
    Draw();
    EXPECT_EQ(At(320, 50), Colour{0xFF80C0FF}); // its own picture
}

TEST_F(Widgets, SpaceWithoutAdvertisementCanBeClosed)
{
    const ComponentScreen& screen = ShowContents("<component type='ComponentAdvertisingSpace' Id='space'>"
                                                 "<component type='ComponentVisual' Id='closeButton'/></component>");
    // No service is installed here and the space has no name, so the button must appear without
    // any advertisement to wait for.
    RunFrames(3);
    EXPECT_TRUE(screen.FindComponent("@closeButton")->IsShown());
}
