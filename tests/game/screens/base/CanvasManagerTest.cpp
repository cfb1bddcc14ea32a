/*
 * Checks how a CanvasManager opens, leaves and reopens screens, with small layouts written in the
 * tests and without the game's own screens. The screens made here write down each entry and event
 * in a string, so a test compares one line of text to see what happened and in which order. The
 * fixture's Run carries manager, flow and interface through the same frames together; Open and
 * Close are followed by Run before their effects are checked.
 */
#include "game/screens/base/CanvasManager.h"

#include "engine/ui/components/ComponentSwipie.h"
#include "tests/engine/ui/InterfaceFixture.h"

using namespace Tavrel;

namespace
{
class ListeningScreen : public ScreenBase
{
public:
    explicit ListeningScreen(ScreenId id) : ScreenBase(id) {}
    void OnEnterRunning() override
    {
        // The base class is called before the request is read and noted.
        ScreenBase::OnEnterRunning();
        // Without a request, or with one of another type, GetRequest<int> gives 0, so "entered0"
        // means that no number was handed over.
        heard += "entered" + std::to_string(GetRequest<int>()) + " ";
    }
    void OnEvent(const ScreenEvent& event) override { heard += std::string(event.name.View()) + " "; }

    std::string heard;
};

class TwoScreens : public CanvasManager
{
public:
    // Any id is accepted, so the tests can borrow real ids and give them layouts of their own.
    bool HasScreen(ScreenId) const override { return true; }
    std::unique_ptr<ScreenBase> CreateScreen(ScreenId id) override { return std::make_unique<ListeningScreen>(id); }
    // The cast holds because CreateScreen makes no other type. The screen must already have been
    // created, or there is nothing to read from.
    std::string& Heard(ScreenId id) { return static_cast<ListeningScreen*>(GetScreen(id))->heard; }
};

class Canvases : public InterfaceFixture
{
protected:
    // Events are delivered and processed after the interface's frame, so what a trigger raises in
    // it can reach the screen in the same round. At the usual 0.02 seconds, 60 frames are 1.2
    // seconds.
    void Run(int frames, float seconds = 0.02f)
    {
        for (int i = 0; i < frames; ++i)
        {
            screens.Update(seconds);
            flow.ChangeLayouts();
            RunFrames();
            flow.DeliverEvents();
            screens.ProcessEvents();
        }
    }

    // The flow is declared first and so destroyed last, after the manager and its screens.
    ScreenFlow flow;
    TwoScreens screens;
};
}

TEST_F(Canvases, ArriveAndLeaveByTheirOwnWayForTheOtherOne)
{
    // The leave trigger is bound to canvas_map as the destination, and it hides the door. A hidden
    // door therefore shows that this very transition has run.
    AddScreen(CanvasShop.GetLayoutName(), R"(
        <component type='ComponentTransition' Id='leave'><property name='toGameScreen' value='canvas_map'/>
          <property name='triggerIn' value='leave'/></component>
        <component type='ComponentQuad' Id='door'><property name='handle' value='door'/>
          <component type='ComponentTrigger' Id='close'><property name='triggerIn' value='leave'/>
            <event name='OnTrigger'><command name='SetProperty'>
              <parameter value='parent'/><parameter value='visible'/><parameter value='false'/></command></event>
          </component></component>)");
    AddScreen(CanvasMap.GetLayoutName(), R"(
        <component type='ComponentTransition' Id='arrive'><property name='fromGameScreen' value='canvas_shop'/>
          <property name='triggerIn' value='arrive'/></component>
        <component type='ComponentTrigger' Id='came'><property name='triggerIn' value='arrive'/>
          <property name='triggerOut' value='came_from_shop'/></component>)");
    screens.Open(CanvasShop);
    Run(60);
    // The door has to be visible before the change, or the later check would pass without any
    // transition.
    EXPECT_TRUE(static_cast<ComponentVisual*>(flow.FindElement(CanvasShop, "door"))->visible);
    screens.Open(CanvasMap);
    Run(5);
    EXPECT_FALSE(static_cast<ComponentVisual*>(flow.FindElement(CanvasShop, "door"))->visible);
    EXPECT_EQ(screens.Heard(CanvasMap), "entered0 came_from_shop ");
}

TEST_F(Canvases, HearThePlayerWhenTheyStayAfterAll)
{
    AddScreen(CanvasShop.GetLayoutName(), R"(
        <component type='ComponentTrigger' Id='buy'><property name='triggerIn' value='buy'/>
          <property name='triggerOut' value='buy_pressed'/></component>)");
    screens.Open(CanvasShop);
    Run(60);
    // Closed and opened again with no frame in between, the screen never gets to leave. It must
    // still hear its buttons, and it isn't entered a second time.
    screens.GetScreen(CanvasShop)->Close();
    screens.Open(CanvasShop);
    Run(5);
    flow.FireTrigger(CanvasShop, "buy");
    Run(2);
    EXPECT_EQ(screens.Heard(CanvasShop), "entered0 buy_pressed ");
}

TEST_F(Canvases, GetWhatTheyAreOpenedWithAndStayOpenOtherwise)
{
    AddScreen("canvas_shop", "");
    screens.Open(CanvasShop, 1);
    Run(60);
    // Opening an open screen without a request changes nothing, while the later one with 2 enters
    // it again.
    screens.Open(CanvasShop); // it is already open
    Run(60);
    screens.Open(CanvasShop, 2);
    Run(5);
    EXPECT_EQ(screens.Heard(CanvasShop), "entered1 entered2 ");
    screens.Close(CanvasShop);
    Run(60);
    // A string where the screen asks for an int is treated like no request. The text heard before
    // is still there, so the screen object has outlived its closing.
    screens.Open(CanvasShop, std::string("for another screen"));
    Run(5);
    EXPECT_EQ(screens.Heard(CanvasShop), "entered1 entered2 entered0 ");
}

// The first frames are long, since they load the screen's pictures.
TEST_F(Canvases, ShowCardsOnlyWhenTheyAreInTheirPlaces)
{
    constexpr float LongFrame = 0.1f;
    AddScreen(PopupBadges.GetLayoutName(), R"(
        <component type='ComponentVisual' Id='frame'>
          <property name='width' value='800'/><property name='height' value='600'/>
          <component type='ComponentSwipie' Id='cards'><property name='handle' value='cards'/>
            <property name='width' value='800'/><property name='height' value='200'/>
            <property name='necLock' value='true'/><property name='necAlign' value='0'/>
            <component type='ComponentSwipiePage' Id='SwipiePageTemplate'><property name='width' value='200'/>
            </component></component></component>)");
    // Created ahead of the opening, so that the four cards are in the list before the popup first
    // runs.
    screens.GetOrCreateScreen(PopupBadges);
    for (int card = 0; card < 4; ++card)
        Element(PopupBadges)["cards"].AddPage();
    screens.Open(PopupBadges);
    Run(1, LongFrame);
    auto& cards = *static_cast<ComponentSwipie*>(flow.FindElement(PopupBadges, "cards"));
    // The list and its last card can each be faded, and what is seen is the product: 255 * 255 is
    // reached only when both are opaque.
    const auto getAlpha = [&] { return cards.colour->Alpha() * cards.GetPage(3)->colour->Alpha(); };
    for (int frame = 0, shown = 0; frame < 20; ++frame)
    {
        // Twenty frames of 0.1 seconds make two seconds, during which the card may only grow more
        // visible.
        Run(1, LongFrame);
        EXPECT_GE(getAlpha(), shown) << frame; // it never vanishes again
        shown = getAlpha();
    }
    EXPECT_EQ(getAlpha(), 255 * 255);
}
