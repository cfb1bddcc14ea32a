/*
 * Checks the path from raw touches, keys and controller states to clicks, the choice shown on
 * screen, and bound actions. A test usually builds a screen from XML, changes a device, runs
 * frames and then compares the clicked names or the focused name as text. State changes become
 * visible only through the frames that are run, so their number and place matter. Later tests
 * leave the focus aside and look at action bindings, including what an action hears when a button
 * on screen uses the same key.
 */
#include "engine/ui/components/ComponentButton.h"
#include "engine/ui/input/ButtonMaskDevice.h"
#include "engine/ui/input/DpadFocusManager.h"
#include "tests/engine/ui/DeviceFixture.h"

#include <sstream>

namespace Tavrel
{
class InputDevices : public DeviceFixture
{
protected:
    // Buttons of 60 x 60 pixels that write their names when they are clicked, at places such as "a 100 100 b 200 100"
    ComponentScreen& ShowButtons(const std::string& places, const std::string& more = "")
    {
        std::string contents;
        std::istringstream words(places);
        // Reads name, x and y as a triple and stops at the first incomplete one. "a 100 100 b 200
        // 100" gives two buttons.
        for (std::string name, x, y; words >> name >> x >> y;)
            contents += "<component type='ComponentButton' Id='" + name +
                        "'><property name='inputEnabled' value='true'/><property name='allowDpadFocus' value='true'/>"
                        "<property name='width' value='60'/><property name='height' value='60'/>"
                        "<property name='position' value='" +
                        x + "," + y + ",0'/></component>";
        ComponentScreen& screen = ShowContents(contents + more);
        // Only direct children of the screen are connected. The cast skips the other component
        // types that the additional contents can bring in.
        for (Component* child = screen.GetFirstChild(); child; child = child->GetNextSibling())
            if (auto* button = GameCore::Cast<ComponentButton>(child))
                button->pressedEvent.Add([this](Component& pressed, bool&) { clicks += pressed.GetName().CString(); });
        return screen;
    }

    // Returns an empty string when nothing has the focus, so tests can compare without checking
    // for null.
    std::string GetFocus() const
    {
        const Component* focused = focus.GetFocusedComponent();
        return focused ? focused->GetName().CString() : "";
    }

    DpadFocusManager& focus = DpadFocusManager::GetInstance();
    std::string clicks;
};

TEST_F(InputDevices, ShortTapOfAFingerClicksOnce)
{
    ShowButtons("a 100 100");
    // Touches are given as fractions of an 800 x 600 window. Pixel 130, 130 is the middle of the
    // button, which spans 100 to 160 in both directions.
    const auto touch = [](bool isDown) { GetAppEventHub().touched(7, isDown, 130.0f / 800, 130.0f / 600); };
    touch(true);
    // Both events arrive before a frame has run. The press must still count, although the finger
    // is already up when the devices are updated.
    touch(false);
    RunGameFrames(3);
    EXPECT_EQ(clicks, "a");
    EXPECT_EQ(GetFocus(), "");
}

TEST_F(InputDevices, KeysShowMoveAndPressTheChoice)
{
    ShowButtons("a 100 100 b 200 100");
    EXPECT_EQ(GetFocus(), "");
    // The first direction key only shows the choice, on "a". The second one moves it to "b".
    Tap(App::Key::Right);
    EXPECT_EQ(GetFocus(), "a");
    Tap(App::Key::Right);
    EXPECT_EQ(GetFocus(), "b");
    Tap(App::Key::Space);
    Tap(App::Key::Return);
    EXPECT_EQ(clicks, "bb");

    // A touch hides the choice again, even at a corner where there is no button.
    GetAppEventHub().touched(1, true, 0, 0);
    RunGameFrames(2);
    EXPECT_EQ(GetFocus(), "");
}

TEST_F(InputDevices, HeldDirectionStepsAgainAfterAWhileAndThenFaster)
{
    ShowButtons("a 0 0 b 100 0 c 200 0 d 300 0 e 400 0");
    // A connected controller is enough to show the choice on the first button; no direction has to
    // be pressed.
    controllers.resize(1);
    RunGameFrames(2);
    ASSERT_EQ(GetFocus(), "a");

    Hold(App::ControllerButton::Right);
    std::vector<int> steps;
    std::string former = GetFocus();
    for (int frame = 0; frame < 40; ++frame)
    {
        RunGameFrames();
        // The exchange stores the present focus and returns the former one, so a frame is recorded
        // only when the choice has moved in it.
        if (std::exchange(former, GetFocus()) != GetFocus())
            steps.push_back(frame);
    }
    // The first step comes with the press, the second 24 frames later, and the others 6 frames
    // apart. Four steps from "a" reach "e", the last button, so there are no more within the 40
    // frames.
    EXPECT_EQ(steps, (std::vector{0, 24, 30, 36})); // at 0, 0.4, 0.5 and 0.6 seconds
    // The focused button is drawn about a tenth larger; the tolerance leaves room for the scale to
    // be in motion.
    EXPECT_NEAR(static_cast<ComponentVisual*>(focus.GetFocusedComponent())->scale->x, 1.1f, 0.05f);
}

TEST_F(InputDevices, DirectionsPreferWhatLiesStraightAhead)
{
    // Right of "a" lies "far" in its row; "near" is nearer, but lower. "hidden" is covered.
    ComponentScreen& screen =
        ShowButtons("a 100 100 near 180 180 far 600 120 hidden 300 100 below 100 400",
                    "<component type='ComponentVisual' Id='cover'><property name='inputEnabled' value='true'/>"
                    "<property name='blocksinputfromgame' value='true'/><property name='position' value='290,90,0'/>"
                    "</component>");
    controllers.resize(1);
    RunGameFrames(2);
    const auto go = [&](App::ControllerButton button)
    {
        // Each call presses for one frame and releases for one, so the next call counts as a new
        // press and not as a held direction that waits to repeat.
        Hold(button);
        RunGameFrames();
        Hold(button, false);
        RunGameFrames();
        return GetFocus();
    };
    ASSERT_EQ(GetFocus(), "a");
    // From "a", "far" is 500 pixels to the right and 20 down, while "near" is 80 to the right and
    // 80 down. The small sideways offset outweighs the distance.
    EXPECT_EQ(go(App::ControllerButton::Right), "far");
    EXPECT_EQ(go(App::ControllerButton::Left), "a");
    // A target set on the button overrides the search by position. The path starts at the button
    // itself, so it goes up to the screen before it names "near".
    static_cast<ComponentVisual*>(screen.FindChild("a"))->dpadTargetRight = AsciiString("parent.near");
    EXPECT_EQ(go(App::ControllerButton::Right), "near");
}

TEST_F(InputDevices, ScriptsMoveTheChoice)
{
    ComponentScreen& screen = ShowButtons(
        "a 100 100", "<component type='ComponentVisual' Id='panel'><property name='inputEnabled' value='true'/>"
                     "<component type='ComponentVisual' Id='inner'><property name='inputEnabled' value='true'/>"
                     "<property name='allowDpadFocus' value='true'/></component></component>");
    controllers.resize(1);
    RunGameFrames(2);
    const std::vector<DefaultId> panel{DefaultId("panel")};
    const auto run = [&](const char* name, UICallback::Arguments arguments)
    {
        // Runs a command as a script would, with the screen as its context, and then one frame
        // before the focus is checked.
        const ScriptResult result = UICallback::Find(EventCommandId(name))->Execute(&screen, arguments);
        RunGameFrames();
        return result;
    };
    // The panel doesn't allow the focus itself, so the command goes on to the first component
    // inside that does.
    EXPECT_EQ(run("DpadNavigateToFirstDescendant", panel), ScriptResult::Continue);
    EXPECT_EQ(GetFocus(), "inner");
    EXPECT_EQ(run("DpadRequestFocus", panel), ScriptResult::Continue); // it can't have the focus
    EXPECT_EQ(GetFocus(), "inner");
    const std::vector<DefaultId> missing{DefaultId("nothing")};
    // Only a target that can't be found aborts the script. One that exists but refuses the focus
    // lets it continue.
    EXPECT_EQ(run("DpadRequestFocus", missing), ScriptResult::Abort);
}

TEST_F(InputDevices, ActionsGetWhatTheInterfaceLeaves)
{
    // The lines differ on purpose in case, spaces, line ends and number of phases. All must be
    // read alike: "JUMP" answers to "jump", and "down,up" asks for two phases.
    AddFile("bindings.txt", "JUMP: space, gamepad_a ;Down\nshare: Gamepad_Y\nweapon:Gamepad_B;down,up\r\n"
                            "fire:Gamepad_X ; pressed , released");
    ASSERT_TRUE(input.LoadBindings("bindings.txt"));
    std::string heard;
    for (const char* action : {"jump", "share", "weapon", "fire"})
        input.BindAction(action, [&heard, action](const InputEvent& event)
                         { heard += action + std::to_string(event.phase) + " "; });
    for (const auto button : {App::ControllerButton::A, App::ControllerButton::B, App::ControllerButton::X})
        Hold(button);
    RunGameFrames();
    // The digit is the phase: 2 for down, 1 for pressed. "share" is silent because its button
    // isn't held.
    EXPECT_EQ(heard, "jump2 weapon2 fire1 ");
    controllers.clear(); // pulled out
    heard.clear();
    RunGameFrames();
    // Taking the controller away counts as letting go of its buttons. "weapon" asked for up, 8,
    // and "fire" for released, 4, while "jump" asked for down alone and hears nothing.
    EXPECT_EQ(heard, "weapon8 fire4 ");

    // A name that is no key is skipped, and the space after it still works. The button then takes
    // the key, so "jump", bound to space as well, must not hear it.
    static_cast<ComponentButton*>(ShowButtons("a 100 100").FindChild("a"))->keyName = AsciiString("nonsense;space");
    heard.clear();
    Tap(App::Key::Space);
    EXPECT_EQ(heard, "");
    EXPECT_EQ(clicks, "a");
}

TEST_F(InputDevices, PadWithAMaskPlugsItselfIn)
{
    ButtonMaskDevice& pad = *ButtonMaskDevice::GetInstance();
    AddFile("bindings.txt", "right:Gamepad_DPad_Right;pressed,released\n");
    input.LoadBindings("bindings.txt");
    int phases = 0;
    // Phases are appended as decimal digits: pressed gives 0 * 10 + 1 = 1, then released gives 1 *
    // 10 + 4 = 14. A repeated or missing phase would change the number.
    input.BindAction("right", [&](const InputEvent& event) { phases = phases * 10 + event.phase; });
    RunGameFrames();
    // The pad counts as connected only once it has reported a button, and stays so after the mask
    // returns to zero.
    EXPECT_FALSE(pad.IsControllerConnected(0));
    pad.SetRawButtons(0x1002);
    RunGameFrames(2);
    pad.SetRawButtons(0);
    RunGameFrames(2);
    EXPECT_TRUE(pad.IsControllerConnected(0));
    EXPECT_EQ(phases, 14);
}
}
