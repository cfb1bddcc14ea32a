/*
 * Sends touches to a running interface and checks who reacts: push buttons, radio and toggle
 * buttons, slide bars, dialogs, or the game below the screens. Each test builds its screen from
 * XML text, then touches it with Press, Move and Lift, fires a trigger or sets fields, and reads
 * the components afterwards. Touches go straight to the manager, while layout, animations and
 * removals are given time with RunFrames before the result is read.
 */
#include "engine/ui/components/ComponentButton.h"
#include "engine/ui/components/ComponentButtonRadio.h"
#include "engine/ui/components/ComponentSlideBar.h"
#include "engine/ui/components/ComponentTrigger.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Tavrel
{
class InterfaceInput : public InterfaceFixture
{
protected:
    // A button from (100, 100) to (200, 150) that counts its clicks
    ComponentButton& ShowButton(std::string_view more = "")
    {
        // The XML sets no width, so the right edge at 200 relies on the default width of 100. The
        // extra text comes after the button, which makes its components siblings of the button.
        ComponentScreen& screen = ShowContents(
            std::string("<component type='ComponentButton' Id='button'><property name='inputEnabled' value='true'/>"
                        "<property name='position' value='100,100,0'/><property name='height' value='50'/></component>")
                .append(more));
        auto& button = static_cast<ComponentButton&>(*screen.FindChild("button"));
        // The count starts at zero in each test, as gtest makes a new fixture object for each one.
        button.pressedEvent.Add([this](Component&, bool&) { ++clicks; });
        return button;
    }

    static constexpr Vector2 Inside{150, 125};
    static constexpr Vector2 Outside{300, 300};
    int clicks = 0;
};

TEST_F(InterfaceInput, ClicksOnceWhenTheFingerSlidesOffAndReturns)
{
    const ComponentButton& button = ShowButton();
    Press(Inside);
    EXPECT_TRUE(button.IsPressed());
    EXPECT_EQ(button.colour, button.pressedStateColour);
    // Sliding off raises the button but doesn't end its touch: on return it goes down again, and
    // the lift then counts as one click.
    Move(Outside);
    EXPECT_FALSE(button.IsPressed());
    Move(Inside);
    EXPECT_TRUE(button.IsPressed());
    Lift(Inside);
    EXPECT_EQ(clicks, 1);

    // Half a click isn't enough: the first touch starts on the button but ends elsewhere, the
    // second ends on it but starts elsewhere. The count has to stay at 1, and no component may
    // keep the focus after the last lift.
    Press(Inside);
    Lift(Outside);
    Press(Outside);
    Move(Inside);
    Lift(Inside);
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(manager.GetFocus(), nullptr);
}

TEST_F(InterfaceInput, ButtonIsUpAgainWhenItsScreenClosedUnderTheFinger)
{
    ComponentButton& button =
        ShowButton("<component type='ComponentButton' Id='animated'><property name='inputEnabled' value='true'/>"
                   "  <animation name='ButtonPressed'><keyframe timeMillis='0'>"
                   "    <keyframeValue property='width' value='50'/></keyframe></animation>"
                   "  <animation name='ButtonReleased'><keyframe timeMillis='100'>"
                   "    <keyframeValue property='width' value='60'/></keyframe></animation></component>");
    Component& screen = *button.GetUIParent();
    const auto& animated = *screen.FindComponent<ComponentButton>("animated");
    // The first place hits "animated", which has no position and so lies in the top left corner.
    // The second hits the plain button, which shows its state by colour instead of an animation.
    for (const Vector2 place : {Vector2{10, 10}, Inside})
    {
        Press(place);
        RunFrames(2);
        // The screen is disabled while the finger is still down, and the lift comes before it is
        // enabled again. The buttons therefore have to come up without a lift that reaches them in
        // an open screen.
        screen.SetEnabled(false);
        RunFrames();
        Lift(place);
        screen.SetEnabled(true);
        RunFrames();
        // Only two frames, about 33 ms, have run since the screen closed, while the keyframe of
        // ButtonReleased is at 100 ms. The width must still be the final 60, not 50 or a value in
        // between.
        EXPECT_EQ(animated.width, 60);
        EXPECT_EQ(button.colour, button.normalStateColour);
    }
}

TEST_F(InterfaceInput, DialogBlocksTouchesBelowIt)
{
    ShowButton();
    AddFile("interfacetest/screens/question.uiscreen",
            "<component type='ComponentScreenDialog' Id='question'><property name='inputEnabled' value='true'/>"
            "<property name='screenPriority' value='5'/></component>");
    Show("question");
    // This is the middle of the button, but the dialog has the higher priority and takes the
    // touch.
    Press(Inside);
    Lift(Inside);
    EXPECT_EQ(clicks, 0);
    manager.RemoveScreenByName("question");
    // The removed dialog gets two frames to go away before the same tap must reach the button.
    RunFrames(2);
    Press(Inside);
    Lift(Inside);
    EXPECT_EQ(clicks, 1);
}

TEST_F(InterfaceInput, BlockingScreenKeepsEveryTouchFromTheGame)
{
    ComponentScreen& screen = ShowContents("<component type='Component' Id='a'/>");
    int touches = 0;
    manager.inputDelegates.touchPressed = [&touches](const UITouchInfo&, bool&) { ++touches; };
    // Runs a frame first, so that the fields set just before are in effect, then returns the
    // presses that reached the game and sets the counter back to zero for the next tap.
    const auto tap = [&]
    {
        RunFrames();
        Press(Inside);
        Lift(Inside);
        return std::exchange(touches, 0);
    };
    screen.inputEnabled = false;
    EXPECT_EQ(tap(), 1);
    // Blocking doesn't depend on inputEnabled, which is still false here, nor on being visible, as
    // the next case shows.
    screen.blocksInputFromGame = true;
    EXPECT_EQ(tap(), 0);
    screen.visible = false;
    EXPECT_EQ(tap(), 0);
    // The masks 2 and 1 have no bit in common, so the screen is left out of updates and no longer
    // blocks.
    screen.updateMask = 2;
    manager.SetUpdateMask(1);
    EXPECT_EQ(tap(), 1);
    // A mask of -1 has all bits set, which brings the screen back in. The next tap reaches the
    // game only because the screen is disabled.
    manager.SetUpdateMask(-1);
    screen.SetEnabled(false);
    EXPECT_EQ(tap(), 1);
    // The delegate refers to the local counter, and the manager outlives this function, so it has
    // to be dropped here.
    manager.inputDelegates = {};
}

TEST_F(InterfaceInput, ScriptsCanRestrictTouches)
{
    const ComponentScreen& screen =
        ShowContents("<component type='ComponentVisual' Id='only'/>"
                     "<component type='ComponentTrigger' Id='choose'><event name='OnTrigger'>"
                     "  <command name='SetOnlyTouch'><parameter value=':only'/></command>"
                     "  <command name='SetUpdateMask'><parameter value='5'/></command>"
                     "  <command name='SpoofTouchAt'><parameter value=':nobody'/></command>"
                     "  <command name='SetUpdateMask'><parameter value='6'/></command></event></component>");
    // The commands run in order. SpoofTouchAt names a component that doesn't exist, and the mask
    // is expected to stay at 5, so the command after it, which would set 6, must not take effect.
    screen.FindComponent<ComponentTrigger>("choose")->Fire();
    EXPECT_EQ(manager.GetInputRestriction(), screen.FindChild("only"));
    EXPECT_EQ(manager.GetUpdateMask(), 5);
    manager.SetUpdateMask(-1);
    manager.SetInputRestriction(nullptr);
}

TEST_F(InterfaceInput, SecondFingerLeavesTheButtonAlone)
{
    ShowButton();
    Press(Outside);
    // Finger 1 is already down on an empty place, so a complete tap of finger 2 on the button must
    // not count.
    Touch(UIInputEvent::Kind::TouchDown, Inside, 2);
    Touch(UIInputEvent::Kind::TouchUp, Inside, 2);
    Lift(Outside);
    EXPECT_EQ(clicks, 0);
}

TEST_F(InterfaceInput, PlainComponentCanHoldTheFocus)
{
    ComponentScreen& screen = ShowContents("<component type='ComponentVisual' Id='a'>"
                                           "  <property name='inputEnabled' value='true'/>"
                                           "  <property name='holdsInput' value='true'/></component>");
    // The component has the default size of 100 x 100 at the top left corner, so this point is
    // inside it. With holdsInput it has the focus from the press until the lift.
    Press({50, 50});
    EXPECT_TRUE(screen.FindChild("a")->HasFocus());
    Lift({50, 50});
    EXPECT_FALSE(manager.GetFocus());
}

TEST_F(InterfaceInput, OneRadioButtonOfAGroupIsOn)
{
    ComponentScreen& screen = ShowContents("<component type='ComponentButtonRadio' Id='a'/>"
                                           "<component type='ComponentButtonRadio' Id='b'>"
                                           "  <property name='isDefault' value='true'/></component>"
                                           "<component type='ComponentButtonRadio' Id='c'/>");
    // Joins the names of the buttons that are on, so two at once would give "bc" and none an empty
    // text. The cast requires that the screen has no children but radio buttons.
    const auto on = [&]
    {
        std::string names;
        for (Component* radio = screen.GetFirstChild(); radio; radio = radio->GetNextSibling())
            if (static_cast<ComponentButtonRadio*>(radio)->checked)
                names += radio->GetName().CString();
        return names;
    };
    EXPECT_EQ(on(), "b");
    static_cast<ComponentButtonRadio*>(screen.FindChild("c"))->checked = true;
    EXPECT_EQ(on(), "c");
    // Turning off the one that is on has no effect, as the group would be left without a choice.
    static_cast<ComponentButtonRadio*>(screen.FindChild("c"))->checked = false;
    EXPECT_EQ(on(), "c");
    // When the chosen button goes away, the choice falls back to the one marked isDefault.
    manager.RemoveComponent(screen.FindChild("c"));
    RunFrames(2);
    EXPECT_EQ(on(), "b");
}

TEST_F(InterfaceInput, FilesCanTurnOnARadioButton)
{
    const std::string_view contents = "<component type='ComponentButtonRadio' Id='a'/>"
                                      "<component type='ComponentButtonRadio' Id='b'>"
                                      "  <property name='checked' value='true'/></component>";
    AddScreen("first", contents);
    AddScreen("second", contents);
    const ComponentScreen& first = Show("first");
    const ComponentScreen& second = Show("second");
    RunFrames(2);
    EXPECT_FALSE(first.FindComponent<ComponentButtonRadio>("a")->checked);
    EXPECT_TRUE(first.FindComponent<ComponentButtonRadio>("b")->checked);
    // Its file turns this button on as well, but the one in the first screen was on already and
    // stays so. The choice holds across screens.
    EXPECT_FALSE(second.FindComponent<ComponentButtonRadio>("b")->checked);
}

TEST_F(InterfaceInput, ToggleKeepsShowingItsState)
{
    ComponentScreen& screen = ShowContents("<component type='ComponentButtonToggle' Id='a'>"
                                           "  <component type='ComponentQuad' Id='enabledTexture'/>"
                                           "  <component type='ComponentQuad' Id='disabledTexture'/></component>");
    auto& toggle = *screen.FindComponent<ComponentButtonToggle>("a");
    // The textures follow the toggle's state, so a frame runs before they are compared. Exactly
    // one of them may be enabled, the one that belongs to the state.
    const auto isRight = [&](bool isOn)
    {
        RunFrames();
        return toggle.checked == isOn && toggle.FindChild("enabledTexture")->IsEnabled() == isOn &&
               toggle.FindChild("disabledTexture")->IsEnabled() != isOn;
    };
    toggle.checked = true;
    EXPECT_TRUE(isRight(true));
    // The file doesn't set checked, so a reset turns the toggle off, and the textures have to
    // change with it. Going to the default state afterwards must not enable both again.
    screen.Reset();
    EXPECT_TRUE(isRight(false));
    screen.SetState("~default");
    EXPECT_TRUE(isRight(false));
}

TEST_F(InterfaceInput, KnobsOfASlideBarPushEachOther)
{
    ComponentScreen& screen =
        ShowContents("<component type='ComponentSlideBar' Id='bar'><property name='inputEnabled' value='true'/>"
                     "  <property name='width' value='200'/><property name='hasSecondSlider' value='true'/>"
                     "  <property name='snapSliders' value='true'/><property name='totalValues' value='5'/>"
                     "  <property name='sliderSnapIndexTwo' value='2'/>"
                     "  <component type='ComponentTexture' Id='sliderOne'><property name='width' value='20'/>"
                     "    <property name='inputEnabled' value='true'/></component></component>");
    const SmartPtr<GameCore::GameCoreEntity> copy = screen.FindChild("bar")->Clone(); // as pages of lists are
    manager.RemoveComponent(screen.FindChild("bar"));
    screen.AddChild(copy);
    auto& bar = static_cast<ComponentSlideBar&>(*copy);
    RunFrames(2);
    // The middle of a knob runs along the whole width: with 5 values there are 4 steps of 200 / 4
    // = 50 pixels. Index 2 puts the middle at 100, and half of the knob's 20 pixels to the left is
    // 90.
    EXPECT_EQ(bar.FindChild("sliderTwo")->GetScreenRect().left, 90);

    // The first knob is at index 0 and reaches from -10 to 10, so this press takes hold of it.
    // Dragging it by 100 pixels is two steps, to index 2, where the second knob is; that one is
    // pushed on to 3.
    Press({5, 50});
    Move({105, 50});
    RunFrames();
    EXPECT_EQ(bar.sliderSnapIndexOne, 2u);
    EXPECT_EQ(bar.sliderSnapIndexTwo, 3u);
    // Far beyond the end, the second knob stops at the last index, 4, and the first has to stay
    // one step before it.
    Move({500, 50});
    EXPECT_EQ(bar.sliderSnapIndexOne, 3u);
    EXPECT_EQ(bar.sliderSnapIndexTwo, 4u);

    // Index 3 of 4 steps is 0.75 of the way, which is 4.5 of the new 6 steps and goes to index 5.
    // Its middle is at 5 * 200 / 6 = 166.7, and the left edge 10 pixels before it.
    bar.totalValues = 7;
    RunFrames();
    EXPECT_NEAR(bar.FindChild("sliderOne")->GetScreenRect().left, 157, 1); // the step next to its value
}
}
