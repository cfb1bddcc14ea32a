/*
 * Leads a screen's paged element through adding, turning, choosing and clearing its pages, without
 * the rest of the game. The test asks for changes through Element, lets some rounds of Run pass
 * and then looks at the component itself and at the events PagedScreen has collected.
 */
#include "engine/ui/components/ComponentSwipie.h"
#include "engine/ui/components/ComponentTrigger.h"
#include "game/screens/base/ScreenBase.h"
#include "tests/engine/ui/InterfaceFixture.h"

using namespace Tavrel;

namespace
{
class PagedScreen : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

    void OnEvent(const ScreenEvent& event) override { events.push_back(event); }

    std::vector<ScreenEvent> events;
};
}

class ScreenPages : public InterfaceFixture
{
protected:
    // An event reaches PagedScreen in two steps: the flow delivers it and the screen then
    // processes it. Both must follow the frames, or what happened in them would not be in `events`
    // after the last round.
    void Run(int frames)
    {
        for (int i = 0; i < frames; ++i)
        {
            flow.ChangeLayouts();
            RunFrames();
            flow.DeliverEvents();
            screen.ProcessEvents();
        }
    }

    ScreenFlow flow;
    PagedScreen screen{PopupSaveSlots};
};

TEST_F(ScreenPages, AreAddedTurnedAndTellTheirEvents)
{
    // AddPage names the quad `slot` under ContentTemplates, and each page gets its own copy, with
    // a trigger that can be fired on its own.
    AddScreen(PopupSaveSlots.GetLayoutName(), R"(
        <component type='ComponentSwipie' Id='swipie'>
          <property name='handle' value='slots'/><property name='multiTemplate' value='true'/>
          <component type='ComponentSwipiePage' Id='ContentTemplates'>
            <component type='ComponentQuad' Id='slot'>
              <component type='ComponentTrigger' Id='chosen'><property name='triggerOut' value='slot_chosen'/></component>
            </component>
          </component>
        </component>)");
    screen.Load();
    screen.SetShown(true);
    const Element slots(PopupSaveSlots, "slots");
    const Element first = slots.AddPage("slot");
    const Element second = slots.AddPage("slot");
    Run(5);
    auto& swipie = static_cast<ComponentSwipie&>(*flow.FindElement(PopupSaveSlots, "slots"));
    ASSERT_EQ(swipie.GetPageCount(), 2);

    // Drops the events of loading and adding pages, so that the single event expected below can
    // only come from the turn.
    screen.events.clear();
    slots.LeafThrough();
    Run(60);
    ASSERT_EQ(screen.events.size(), 1u);
    EXPECT_EQ(screen.events[0].kind, ScreenEvent::Kind::PageChanged);
    EXPECT_EQ(screen.events[0].name, "slots");
    EXPECT_EQ(screen.events[0].formerPage, first.GetPath());
    EXPECT_EQ(screen.events[0].page, second.GetPath());

    // The two pages are counted from 0, so there is no page 2, and the second request must leave
    // the first page in place.
    slots.GoToPage(first, false);
    slots.GoToPage(2);
    Run(2);
    EXPECT_EQ(swipie.currentPage, 0);

    screen.events.clear();
    // Fires the trigger on the second page although the first one is current.
    swipie.FindComponent<ComponentTrigger>("this[1].slot.chosen")->Fire();
    Run(2);
    ASSERT_EQ(screen.events.size(), 1u);
    EXPECT_TRUE(screen.events[0].Is("slot_chosen"));

    slots.ClearPages();
    Run(2);
    EXPECT_EQ(swipie.GetPageCount(), 0);
    EXPECT_FALSE(swipie.GetPage(0));
}
