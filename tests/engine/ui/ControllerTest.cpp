/*
 * Checks the way from devices to the interface: bindings read from a file, touches and the
 * pointer, taps, and above all the focus that a controller or the keys move between components.
 * Keys and fingers are reported through the app's event hub, controllers through a list that the
 * fixture passes on each frame. A test changes these, calls RunInputFrames and reads the focus,
 * the properties or its own counters. The number of frames matters in many places, because a held
 * direction repeats, the focused component is enlarged gradually and some presses are ignored for
 * a while. 60 frames are one second.
 */
#include "engine/core/Format.h"
#include "engine/platform/ios/AppEventHub.h"
#include "engine/ui/components/ComponentButton.h"
#include "engine/ui/components/ComponentExpandingItem.h"
#include "engine/ui/components/ComponentSlideBar.h"
#include "engine/ui/components/ComponentSwipie.h"
#include "engine/ui/components/ComponentText.h"
#include "engine/ui/input/DpadFocusManager.h"
#include "engine/ui/input/InputManager.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Tavrel
{
// Keyboard, fingers and a controller, with bindings from a file
class InterfaceDevices : public InterfaceFixture
{
protected:
    // Input is updated before the interface in each frame, so the interface sees what was pressed
    // in that same frame. RunFrames alone would leave the devices unread.
    void RunInputFrames(int count = 1)
    {
        for (int i = 0; i < count; ++i)
        {
            input.Update(controllers);
            RunFrames();
        }
    }
    // Acts on the first controller, so the list must not be empty. The button stays down until it
    // is released by a second call with false.
    void Hold(App::ControllerButton button, bool isDown = true) { controllers[0].buttons[size_t(button)] = isDown; }

    // Nine buttons in rows of three; their names are their numbers
    ComponentScreen& ShowButtons()
    {
        std::string buttons;
        // Columns are 100 apart and rows 150, so button 5 is at 200,150. With a width of 50 there
        // is free space between them.
        for (int i = 0; i < 9; ++i)
            buttons += Format("<component type='ComponentButton' Id='{0}'><property name='inputEnabled' value='true'/>"
                              "<property name='allowDpadFocus' value='true'/><property name='width' value='50'/>"
                              "<property name='position' value='{1},{2},0'/></component>",
                              i, i % 3 * 100, i / 3 * 150)
                           .View();
        return ShowContents(buttons);
    }
    // Empty if nothing has the focus.
    std::string Focused() const
    {
        const Component* focused = manager.GetDpadFocus().GetFocusedComponent();
        return focused ? focused->GetName().CString() : "";
    }

    InputManager& input = InputManager::GetInstance();
    // Starts empty, which means that no controller is connected; resizing it connects some.
    std::vector<App::Controller> controllers;
};

TEST_F(InterfaceDevices, BindsActionsByAFile)
{
    // Mixes case, spaces, both kinds of line ends and a last line without one, which must all be
    // accepted. "nothing" names no state, so it is never heard, although its key is pressed below.
    AddFile("config/input.txt", "JUMP : space, Touch1 ; Pressed, released\r\n"
                                "tilt:Gamepad_LeftStickX;move\nnothing:space\nlast:Gamepad_A;down\n"
                                "aim:Pointer;move");
    ASSERT_TRUE(input.LoadBindings("config/input.txt"));
    EXPECT_FALSE(input.LoadBindings("config/missing.txt"));
    std::string heard;
    for (const char* action : {"jump", "tilt", "nothing", "last", "aim"})
        input.BindAction(
            action, [&heard, action](const InputEvent& event)
            { heard += Format("{0} {1} {2}%\n", action, int(event.state), int(event.value * 100)).CString(); });

    Vector2 aimed;
    // This second binding joins the first one for "aim" instead of replacing it: both the text and
    // the position are checked later.
    input.BindAction("aim", [&aimed](const InputEvent& event) { aimed = event.pointer; });

    // Pressed and released within one frame
    GetAppEventHub().keyChanged(App::Key::Space, true);
    GetAppEventHub().keyChanged(App::Key::Space, false);
    RunInputFrames(3);
    // The first number is the state: 1 for pressed, 2 for down, 4 for released and 16 for move.
    // Neither event is lost, although the key was already up again when the frame began.
    EXPECT_EQ(heard, "jump 1 100%\njump 4 0%\n");

    heard.clear();
    GetAppEventHub().touched(7, true, 0.9f, 0.9f);
    RunInputFrames();
    GetAppEventHub().touched(7, true, 0.8f, 0.9f);
    RunInputFrames();
    GetAppEventHub().touched(7, false, 0.8f, 0.9f);
    RunInputFrames();
    // The touch itself isn't a move; "aim" is first heard when the finger goes from 0.9 to 0.8.
    EXPECT_EQ(heard, "jump 1 100%\naim 16 80%\njump 4 0%\n");
    EXPECT_EQ(aimed, (Vector2{0.8f, 0.9f}));

    heard.clear();
    // One call is enough for a whole tap, as the touch is released by itself in the next frame.
    input.SpoofTouch({0.9f, 0.9f});
    RunInputFrames(2);
    EXPECT_EQ(heard, "jump 1 100%\njump 4 0%\n");

    heard.clear();
    controllers.resize(2);
    // The stick belongs to the second controller and the button to the first, so both must be
    // read.
    controllers[1].leftX = -0.75f;
    Hold(App::ControllerButton::A);
    RunInputFrames();
    EXPECT_EQ(heard, "tilt 16 -75%\nlast 2 100%\n");
}

TEST_F(InterfaceDevices, PointerFollowsTheNewestFinger)
{
    // Finger n touches at n / 10 of the width, so the result tells which finger the pointer
    // follows; 0 means that it is up.
    const auto runWith = [this](std::initializer_list<uint32_t> fingers)
    {
        for (const uint32_t finger : fingers)
            GetAppEventHub().touched(finger, true, float(finger) / 10, 0.5f);
        RunInputFrames();
        return input.IsDown(InputCode::Pointer) ? input.GetValue(InputCode::MouseAxisX) : 0;
    };
    EXPECT_EQ(runWith({1}), 0.1f);
    EXPECT_EQ(runWith({1, 2}), 0.2f);
    GetAppEventHub().touched(2, false, 0.2f, 0.5f);
    EXPECT_EQ(runWith({1}), 0); // it is released before another finger takes it
    EXPECT_EQ(runWith({1}), 0.1f);
    GetAppEventHub().touched(1, false, 0.1f, 0.5f);
    EXPECT_EQ(runWith({}), 0);
}

TEST_F(InterfaceDevices, TheInterfaceComesFirst)
{
    ShowButtons();
    for (const float place : {0.01f, 0.9f}) // on a button, then next to all of them
    {
        GetAppEventHub().touched(7, true, place, place);
        RunInputFrames();
        // Button 0 takes the first touch, which therefore must not reach the game's bindings.
        EXPECT_EQ(input.IsDown(InputCode::Touch1), place == 0.9f);
        GetAppEventHub().touched(7, false, place, place);
        RunInputFrames();
    }
}

TEST_F(InterfaceDevices, GameGetsTapsThatTheInterfaceIgnores)
{
    ShowButtons();
    int taps = 0;
    manager.inputDelegates.tap = [&taps](const UITouchInfo&, bool&) { ++taps; };
    for (const float end : {0.9f, 0.7f}) // the second finger slides
    {
        GetAppEventHub().touched(7, true, 0.9f, 0.9f);
        // No frame is needed, as a tap is recognised when the event arrives. The first finger ends
        // where it began; the second has moved by 0.2 of the width, which is no longer a tap.
        GetAppEventHub().touched(7, false, end, 0.9f);
    }
    EXPECT_EQ(taps, 1);
    // The delegate refers to the local counter, so it must not stay behind.
    manager.inputDelegates.tap = {};
}

TEST_F(InterfaceDevices, AFocusedSliderUsesLeftAndRight)
{
    const ComponentScreen& screen = ShowContents(
        "<component type='ComponentSlideBar' Id='bar'><property name='inputEnabled' value='true'/>"
        "  <property name='allowDpadFocus' value='true'/><property name='sliderPosOne' value='0.5'/></component>"
        "<component type='ComponentButton' Id='beside'><property name='inputEnabled' value='true'/>"
        "  <property name='allowDpadFocus' value='true'/><property name='position' value='300,0,0'/></component>");
    const auto& bar = *screen.FindComponent<ComponentSlideBar>("bar");
    controllers.resize(1);
    // Gives the focus time to arrive at the slider before a direction is pressed.
    RunInputFrames(2);
    Hold(App::ControllerButton::Right);
    RunInputFrames(2);
    // One step of 0.1, although the button is held for two frames: the repetition starts much
    // later. The focus stays, even though another button lies to the right.
    EXPECT_FLOAT_EQ(bar.sliderPosOne, 0.6f);
    EXPECT_EQ(Focused(), "bar");
}

TEST_F(InterfaceDevices, GlowComesAndGoesWithTheFocus)
{
    const auto makeText = [](const char* name, int y)
    {
        return Format("<component type='ComponentText' Id='{0}'><property name='position' value='0,{1},0'/>"
                      "<property name='inputEnabled' value='true'/><property name='allowDpadFocus' value='true'/>"
                      "<component type='ComponentFocusGlow' Id='glow'><property name='colour' value='9,8,7,200'/>"
                      "</component></component>",
                      name, y);
    };
    const ComponentScreen& screen = ShowContents(makeText("upper", 0) + makeText("lower", 200));
    const auto alphaOf = [&](const char* path)
    { return int(screen.FindComponent<ComponentVisual>(path)->colour->Alpha()); };
    RunInputFrames(2);
    // Without a controller nothing is focused, so the glow is hidden in spite of its own alpha.
    EXPECT_EQ(alphaOf("upper.glow"), 0);

    controllers.resize(1);
    RunInputFrames(4);
    EXPECT_NEAR(alphaOf("upper.glow"), 100, 34); // halfway
    RunInputFrames(10);
    // Rises to the alpha that the screen gave it, not to 255.
    EXPECT_EQ(alphaOf("upper.glow"), 200);
    EXPECT_EQ(alphaOf("lower.glow"), 0);
    const auto& text = *screen.FindComponent<ComponentText>("upper");
    // The focus also gives the text a shadow, whose alpha returns to 0 when the focus leaves.
    EXPECT_EQ(text.softShadowColour, Colour::FromBytes(2, 249, 255));

    Hold(App::ControllerButton::Down);
    RunInputFrames(10);
    EXPECT_EQ(alphaOf("upper.glow"), 0);
    EXPECT_EQ(alphaOf("lower.glow"), 200);
    EXPECT_EQ(text.softShadowColour->Alpha(), 0);
}

TEST_F(InterfaceDevices, FocusFollowsAHeldDirectionInSteps)
{
    ShowButtons();
    RunInputFrames();
    // The buttons could have the focus, but there is no controller or key press yet to show it
    // for.
    EXPECT_EQ(Focused(), "");
    controllers.resize(1);
    RunInputFrames();
    EXPECT_EQ(Focused(), "0");

    // Steps at 0, 0.4 and 0.5 s
    Hold(App::ControllerButton::Down);
    std::string steps;
    for (int frame = 0; frame < 40; ++frame)
    {
        const std::string before = Focused();
        RunInputFrames();
        if (Focused() != before)
            steps += Format("{0}@{1} ", Focused().c_str(), frame).CString();
    }
    // The second step comes at frame 24, which is 0.4 s. The third finds nothing below button 6,
    // so the focus stays there.
    EXPECT_EQ(steps, "3@0 6@24 ");
    Hold(App::ControllerButton::Down, false);
    RunInputFrames();
    Hold(App::ControllerButton::Right);
    RunInputFrames();
    EXPECT_EQ(Focused(), "7");
    // Right is still held, but the newer direction decides: from 7 the focus goes up to 4 and not
    // on to 8.
    Hold(App::ControllerButton::Up); // beside the held one
    RunInputFrames();
    EXPECT_EQ(Focused(), "4");
}

TEST_F(InterfaceDevices, FocusOpensItemsAndBringsTheirPagesIntoSight)
{
    ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentSwipie' Id='list'>
          <property name='height' value='250'/><property name='inputEnabled' value='true'/>
          <property name='orientation' value='vertical'/><property name='numPages' value='6'/>
          <property name='sortPagesOnInit' value='false'/>
          <component type='ComponentSwipiePage' Id='SwipiePageTemplate'>
            <property name='contentId' value='item'/><property name='inputEnabled' value='true'/>
            <component type='ComponentExpandingItem' Id='item'><property name='inputEnabled' value='true'/>
              <property name='allowDpadFocus' value='true'/><property name='expandedHeight' value='120'/></component>
          </component>
        </component>)");
    const auto& list = *screen.FindComponent<ComponentSwipie>("list");
    controllers.resize(1);
    RunInputFrames(30);
    EXPECT_EQ(list.currentPage, 0);
    for (int page = 1; page <= 3; ++page)
    {
        Hold(App::ControllerButton::Down);
        // A single frame makes a single step, as repeating needs 24. The 40 frames after it let
        // the list scroll and the item open.
        RunInputFrames();
        Hold(App::ControllerButton::Down, false);
        RunInputFrames(40);
        EXPECT_EQ(list.currentPage, page);
    }
    // The item with the focus opens by itself, while its neighbour stays closed.
    EXPECT_TRUE(screen.FindComponent<ComponentExpandingItem>("list[3].item")->isExpanded);
    EXPECT_FALSE(screen.FindComponent<ComponentExpandingItem>("list[4].item")->isExpanded);
}

TEST_F(InterfaceDevices, FocusReachesPagesThatAListHasScrolledPast)
{
    ShowContents(R"(
        <component type='ComponentButton' Id='above'><property name='inputEnabled' value='true'/>
          <property name='allowDpadFocus' value='true'/><property name='height' value='40'/></component>
        <component type='ComponentSwipie' Id='list'>
          <property name='position' value='0,50,0'/><property name='height' value='200'/>
          <property name='inputEnabled' value='true'/><property name='orientation' value='vertical'/>
          <property name='clampAllRowsVisible' value='true'/><property name='numPages' value='5'/>
          <component type='ComponentSwipiePage' Id='SwipiePageTemplate'>
            <property name='inputEnabled' value='true'/>
            <component type='ComponentButton' Id='item'><property name='inputEnabled' value='true'/>
              <property name='allowDpadFocus' value='true'/></component>
          </component>
        </component>)");
    controllers.resize(1);
    RunInputFrames(30);
    // Returns the name of the page, since the buttons inside are all called "item".
    const auto press = [this](App::ControllerButton button)
    {
        Hold(button);
        RunInputFrames();
        Hold(button, false);
        RunInputFrames(40);
        const Component* focused = manager.GetDpadFocus().GetFocusedComponent();
        return std::string(focused ? focused->GetUIParent()->GetName().CString() : "");
    };
    // The focus may have started in the list, so it is first brought to a known place.
    while (Focused() != "above")
        press(App::ControllerButton::Up);
    for (int page = 0; page < 5; ++page)
        EXPECT_EQ(press(App::ControllerButton::Down), Format("SwipiePage_{0}", page).CString());
    // By now the list has scrolled to its end, so the way back leads to pages that were moved out
    // of sight. None of them may be skipped in favour of the button above.
    for (int page = 3; page >= 0; --page)
        EXPECT_EQ(press(App::ControllerButton::Up), Format("SwipiePage_{0}", page).CString());
    press(App::ControllerButton::Up);
    EXPECT_EQ(Focused(), "above");
}

TEST_F(InterfaceDevices, ASecondDirectionDoesNotTurnBackInAList)
{
    ShowContents(R"(
        <component type='ComponentSwipie' Id='list'>
          <property name='width' value='100'/><property name='inputEnabled' value='true'/>
          <property name='clampAllRowsVisible' value='true'/><property name='numPages' value='5'/>
          <component type='ComponentSwipiePage' Id='SwipiePageTemplate'>
            <property name='inputEnabled' value='true'/>
            <component type='ComponentButton' Id='item'><property name='inputEnabled' value='true'/>
              <property name='allowDpadFocus' value='true'/></component>
          </component>
        </component>)");
    controllers.resize(1);
    RunInputFrames(30);
    for (int page = 1; page < 5; ++page)
    {
        // Both directions go down in the same frame and up in the same frame. There is nothing
        // above the row of pages, so Up mustn't spoil the step to the right or lead back.
        for (const bool isDown : {true, false})
        {
            Hold(App::ControllerButton::Right, isDown);
            Hold(App::ControllerButton::Up, isDown);
            RunInputFrames(isDown ? 1 : 40);
        }
        EXPECT_EQ(manager.GetDpadFocus().GetFocusedComponent()->GetUIParent()->GetName(),
                  Format("SwipiePage_{0}", page));
    }
}

TEST_F(InterfaceDevices, OnlyADirectionLeadsToAButtonThatCosts)
{
    const ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentButton' Id='pay'><property name='inputEnabled' value='true'/>
          <property name='allowDpadFocus' value='true'/><property name='dpadFocusPriority' value='1'/>
          <property name='dpadFocusNeedsDirection' value='true'/><property name='width' value='50'/></component>
        <component type='ComponentButton' Id='leave'><property name='inputEnabled' value='true'/>
          <property name='allowDpadFocus' value='true'/><property name='width' value='50'/>
          <property name='position' value='200,0,0'/></component>)");
    controllers.resize(1);
    const auto press = [this](App::ControllerButton button)
    {
        Hold(button);
        RunInputFrames(2);
        Hold(button, false);
        RunInputFrames(2);
        return Focused();
    };
    RunInputFrames(30);
    // "pay" has the higher priority but needs a direction, so the focus begins at the other
    // button.
    EXPECT_EQ(Focused(), "leave");
    EXPECT_EQ(press(App::ControllerButton::Left), "pay");
    auto& pay = *screen.FindComponent<ComponentButton>("pay");
    pay.visible = false;
    RunInputFrames(5);
    // Leaves "pay" as the sole candidate, and the focus still doesn't go there by itself.
    screen.FindComponent<ComponentButton>("leave")->visible = false;
    pay.visible = true; // a new offer, alone
    RunInputFrames(5);
    // Selecting gives it no focus either; it takes a direction, even one that doesn't point at
    // anything.
    EXPECT_EQ(press(App::ControllerButton::A), "");
    EXPECT_EQ(press(App::ControllerButton::Up), "pay");
}

TEST_F(InterfaceDevices, FocusStaysOnACardThatExchangesItsButton)
{
    const ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentSwipie' Id='list'>
          <property name='inputEnabled' value='true'/><property name='numPages' value='2'/>
          <component type='ComponentSwipiePage' Id='SwipiePageTemplate'>
            <property name='inputEnabled' value='true'/><property name='width' value='60'/>
            <component type='ComponentButton' Id='claim'><property name='inputEnabled' value='true'/>
              <property name='allowDpadFocus' value='true'/></component>
            <component type='ComponentButton' Id='play'><property name='inputEnabled' value='true'/>
              <property name='allowDpadFocus' value='true'/><property name='visible' value='false'/></component>
          </component>
        </component>)");
    controllers.resize(1);
    RunInputFrames(30);
    auto& claim = *screen.FindComponent<ComponentButton>("list[1].claim");
    auto& play = *screen.FindComponent<ComponentButton>("list[1].play");
    // Moves the focus to the second page, so that falling back to the first one would be noticed.
    manager.GetDpadFocus().Request(claim, false);
    RunInputFrames(2);
    ASSERT_EQ(manager.GetDpadFocus().GetFocusedComponent(), &claim);
    claim.visible = false;
    play.visible = true;
    RunInputFrames(5);
    // The first page's "claim" is visible too, but the button in the same card has to take over.
    EXPECT_EQ(manager.GetDpadFocus().GetFocusedComponent(), &play);
}

TEST_F(InterfaceDevices, DropsARequestForWhatCannotHaveTheFocus)
{
    ComponentScreen& screen = ShowButtons();
    auto& second = static_cast<ComponentVisual&>(*screen.FindChild("1"));
    controllers.resize(1);
    second.allowDpadFocus = false;
    // The request is made while the button refuses the focus. It must be forgotten rather than
    // kept, so allowing the focus a frame later changes nothing and button 0 gets it as usual.
    manager.GetDpadFocus().Request(second, false);
    RunInputFrames();
    second.allowDpadFocus = true;
    RunInputFrames();
    EXPECT_EQ(Focused(), "0");
}

TEST_F(InterfaceDevices, SelectTapsWhatHasTheFocus)
{
    ComponentScreen& screen = ShowButtons();
    auto& second = static_cast<ComponentButton&>(*screen.FindChild("1"));
    int clicks = 0;
    second.pressedEvent.Add([&](Component&, bool&) { ++clicks; });
    for (int press = 0; press < 2; ++press) // without a controller, keys steer; the first one shows the focus
    {
        GetAppEventHub().keyChanged(App::Key::Right, true);
        RunInputFrames();
        GetAppEventHub().keyChanged(App::Key::Right, false);
        RunInputFrames(10);
    }
    ASSERT_EQ(Focused(), "1");
    // The focused button is enlarged by a tenth, which the 10 frames above allow to finish.
    EXPECT_FLOAT_EQ(second.scale->x, 1.1f);

    GetAppEventHub().keyChanged(App::Key::Return, true);
    // Holding the key keeps the button pressed; the click counts once it is released.
    RunInputFrames(3);
    EXPECT_TRUE(second.IsPressed());
    GetAppEventHub().keyChanged(App::Key::Return, false);
    RunInputFrames(2);
    EXPECT_EQ(clicks, 1);

    const Vector2 centre = second.GetScreenRect().Centre();
    // Touches are given as fractions of the screen, while rectangles are in its own units.
    const Vector2 place = {centre.x / manager.GetScreenSize().x, centre.y / manager.GetScreenSize().y};
    GetAppEventHub().touched(9, true, place.x, place.y); // the keys' focus vanishes, but the finger still presses it
    RunInputFrames(3);
    GetAppEventHub().touched(9, false, place.x, place.y);
    EXPECT_EQ(clicks, 2);
    GetAppEventHub().keyChanged(App::Key::Right, true);
    RunInputFrames();
    GetAppEventHub().keyChanged(App::Key::Right, false);
    // The touch had hidden the focus, so this key just shows it again where it was, without moving
    // on to button 2.
    ASSERT_EQ(Focused(), "1");

    GetAppEventHub().touched(9, true, 0.9f, 0.9f);
    GetAppEventHub().touched(9, false, 0.9f, 0.9f);
    // A touch beside all buttons hides the focus too, and the button must shrink back from 55 to
    // its width of 50.
    RunInputFrames(10);
    EXPECT_EQ(Focused(), "");
    EXPECT_EQ(second.scale->x, 1);
    EXPECT_EQ(second.GetScreenRect().Width(), 50);
}

TEST_F(InterfaceDevices, FirstKeyShowsTheFocusAndSelectTapsAtOnce)
{
    ComponentScreen& screen = ShowButtons();
    int clicks = 0;
    static_cast<ComponentButton*>(screen.FindChild("0"))->pressedEvent.Add([&](Component&, bool&) { ++clicks; });
    const auto hit = [&](App::Key key)
    {
        GetAppEventHub().keyChanged(key, true);
        // Down and up arrive before any frame runs, so even the shortest press has to work.
        GetAppEventHub().keyChanged(key, false);
        RunInputFrames(3);
    };
    hit(App::Key::Right);
    EXPECT_EQ(Focused(), "0");
    hit(App::Key::Right);
    EXPECT_EQ(Focused(), "1");
    GetAppEventHub().touched(9, true, 0.9f, 0.9f);
    GetAppEventHub().touched(9, false, 0.9f, 0.9f);
    RunInputFrames();
    // The touch hid the focus at button 1. The first press shows it there and the second moves it
    // to 0, where Space then clicks.
    hit(App::Key::Left);
    hit(App::Key::Left);
    hit(App::Key::Space);
    EXPECT_EQ(clicks, 1);
}

TEST_F(InterfaceDevices, SelectDoesNotPressAPanelThatHasJustOpened)
{
    ComponentScreen& screen = ShowButtons();
    int clicks = 0;
    static_cast<ComponentButton*>(screen.FindChild("0"))->pressedEvent.Add([&](Component&, bool&) { ++clicks; });
    const auto press = [&](bool isDown, int frames)
    {
        GetAppEventHub().keyChanged(App::Key::Space, isDown);
        RunInputFrames(frames);
    };
    manager.GetDpadFocus().isEnabled = false; // the keys control the game
    press(true, 5);
    manager.GetDpadFocus().isEnabled = true;
    // The key is still held a second later, while the focus is already on a button.
    RunInputFrames(60);
    press(false, 5);
    EXPECT_EQ(Focused(), "0");
    // The press began before the focus was there, so its release must not click. A new press does.
    EXPECT_EQ(clicks, 0);
    press(true, 5);
    press(false, 5);
    EXPECT_EQ(clicks, 1);
}

TEST_F(InterfaceDevices, DoublePressIsNotMeantForTheNextButton)
{
    ComponentScreen& screen = ShowButtons();
    const auto getButton = [&screen](const char* name)
    { return static_cast<ComponentButton*>(screen.FindChild(name)); };
    int clicks = 0;
    // Pressing this button disables it, which sends the focus on to button 1.
    getButton("0")->pressedEvent.Add([](Component& pressed, bool&) { pressed.enabled = false; });
    getButton("1")->pressedEvent.Add([&clicks](Component&, bool&) { ++clicks; });
    const auto press = [&]
    {
        GetAppEventHub().keyChanged(App::Key::Return, true);
        RunInputFrames(4);
        GetAppEventHub().keyChanged(App::Key::Return, false);
        RunInputFrames(4);
    };
    press();
    EXPECT_EQ(Focused(), "1");
    press();
    // The second press came a few frames after the focus had moved by itself, so button 1 ignored
    // it.
    EXPECT_EQ(clicks, 0);
    // After another 0.4 s the focus has rested long enough, and presses count again.
    RunInputFrames(24);
    press();
    press();
    EXPECT_EQ(clicks, 2) << "on the same button, every press counts";

    getButton("2")->pressedEvent.Add([&clicks](Component&, bool&) { ++clicks; });
    RunInputFrames(60);
    getButton("1")->enabled = false; // as part of a popup that took some time to close
    RunInputFrames(10);
    // The last press was long ago, but the focus moved on just 10 frames ago. The pause counts
    // from that move, so this press is ignored as well.
    press();
    EXPECT_EQ(clicks, 2);
}

TEST_F(InterfaceDevices, FocusReachesOnlyWhatCanBeSeen)
{
    ComponentScreen& screen = ShowButtons();
    const SmartPtr<ComponentVisual> cover = GameCore::MakeEntity<ComponentVisual>();
    cover->blocksInputFromGame = true;
    // Covers 90 to 170 and so the whole of button 1, which lies from 100 to 150. Added last, it is
    // on top of it.
    cover->position = Vector3{90, 0, 0};
    cover->width = 80;
    screen.AddChild(cover); // over the second button
    // An explicit target goes before the position: without it, Down would lead from 0 to button 3.
    static_cast<ComponentVisual*>(screen.FindChild("0"))->dpadTargetDown = AsciiString(":8");
    controllers.resize(1);
    RunInputFrames(3);
    Hold(App::ControllerButton::Right);
    RunInputFrames();
    // Button 1 is nearer but hidden by the cover, so it is skipped, as it is on the way back.
    EXPECT_EQ(Focused(), "2");
    controllers.resize(1);
    Hold(App::ControllerButton::Right, false);
    Hold(App::ControllerButton::Left);
    RunInputFrames();
    EXPECT_EQ(Focused(), "0");
    Hold(App::ControllerButton::Left, false);
    Hold(App::ControllerButton::Down);
    RunInputFrames();
    EXPECT_EQ(Focused(), "8");
}

TEST_F(InterfaceDevices, FocusMovesOnByItselfUntilThePlayerChooses)
{
    ComponentScreen& screen = ShowButtons();
    const auto button = [&screen](const char* name) { return static_cast<ComponentVisual*>(screen.FindChild(name)); };
    // The other buttons keep the default priority, so 4 goes before them and 8 before 4.
    button("4")->dpadFocusPriority = 1;
    button("8")->dpadFocusPriority = 2;
    button("4")->visible = button("8")->visible = false;
    controllers.resize(1);
    RunInputFrames(2);
    EXPECT_EQ(Focused(), "0");
    button("4")->visible = true;
    RunInputFrames(2);
    // Nobody has pressed a direction yet, so the focus may still move to a better place.
    EXPECT_EQ(Focused(), "4");

    screen.visible = false; // another one covers it for a moment
    RunInputFrames(2);
    screen.visible = button("8")->visible = true;
    RunInputFrames(3);
    // Hiding the whole screen for a moment doesn't count as a choice: the highest priority wins
    // again.
    EXPECT_EQ(Focused(), "8");
    button("8")->visible = false;
    RunInputFrames(2);
    EXPECT_EQ(Focused(), "4");

    Hold(App::ControllerButton::Left);
    RunInputFrames();
    Hold(App::ControllerButton::Left, false);
    button("8")->visible = true;
    RunInputFrames(2);
    // Left went from 4 to 3. This is the player's choice, so button 8 no longer draws the focus
    // when it appears.
    EXPECT_EQ(Focused(), "3");
}

TEST_F(InterfaceDevices, DialogKeepsTheFocus)
{
    ShowButtons();
    // Stored where the manager looks for screens, so that Show can find it by its name.
    AddFile("interfacetest/screens/question.uiscreen",
            "<component type='ComponentScreenDialog' Id='question'><property name='inputEnabled' value='true'/>"
            "<property name='screenPriority' value='5'/><component type='ComponentButton' Id='yes'>"
            "<property name='inputEnabled' value='true'/><property name='allowDpadFocus' value='true'/>"
            "<property name='position' value='400,300,0'/></component></component>");
    controllers.resize(1);
    RunInputFrames(2);
    ASSERT_EQ(Focused(), "0");
    // Lets button 0 grow to its full focused size, so that the width below shows whether it
    // shrinks back.
    RunInputFrames(10);
    Show("question");
    RunInputFrames(2);
    EXPECT_EQ(Focused(), "yes");
    EXPECT_EQ(manager.FindScreen("shown")->FindChild("0")->GetScreenRect().Width(), 50) << "the old focus is enlarged";
    Hold(App::ControllerButton::Left);
    RunInputFrames(2);
    // The buttons of the screen behind are to the left, but the focus can't leave the dialog.
    EXPECT_EQ(Focused(), "yes");
}
}
