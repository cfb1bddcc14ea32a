/*
 * Puts components made of pages on a test screen and checks what they show, how they scroll and
 * which of them takes a touch. The interface tests build their tree from XML with ShowContents,
 * let time pass with RunFrames and read pages, scroll and events back from the components. Lists
 * are filled during frames, not at the moment a property or a data entry changes, so the helper
 * lambdas run some frames before they read. Data sources are found by name across tests, which is
 * why the fixture clears them at its end. The Markdown test at the end needs no screen and calls
 * the parser directly.
 */
#include "engine/ui/components/ComponentCredits.h"
#include "engine/ui/components/ComponentDataSource.h"
#include "engine/ui/components/ComponentExpandingItem.h"
#include "engine/ui/components/ComponentMarkdownSwipie.h"
#include "engine/ui/components/ComponentQuad.h"
#include "engine/ui/components/ComponentText.h"
#include "tests/engine/ui/InterfaceFixture.h"

using namespace Tavrel;
using VelloUI::DataSource;

class Pages : public InterfaceFixture
{
protected:
    // Two tests use the source "shop". Were it kept, the second would find the goods of the first
    // in front of its own entry.
    ~Pages() override { DataSource::ForgetAll(); }

    // Leaves the finger down, so that the caller can check the drag while it lasts and must send
    // the lift itself. From {300, 200} to {150, 150} the moves go to {270, 190}, {240, 180} and so
    // on, with a frame between them.
    void Drag(Vector2 from, Vector2 to, uint32_t finger = 1)
    {
        Touch(UIInputEvent::Kind::TouchDown, from, finger);
        for (int i = 1; i <= 5; ++i)
        {
            RunFrames();
            Touch(UIInputEvent::Kind::TouchMoved, from + (to - from) * (float(i) / 5), finger);
        }
        // Lets the last move be handled before the caller looks at the result.
        RunFrames();
    }
};

TEST_F(Pages, ShowTheEntriesOfAList)
{
    // The source exists before the screen, but nothing connects the two until SetDataSource is
    // called below.
    const SmartPtr<DataSource> source = DataSource::GetOrCreate("shop");
    const auto add = [&](const char* name, int price, const char* kind)
    {
        Json::Value entry;
        entry["name"] = name;
        entry["price"] = price;
        entry["kind"] = kind;
        source->Edit().Child("goods").Append(entry);
    };
    add("boots", 30, "worn");
    add("lamp", 10, "used");
    add("hat", 20, "worn");
    add("cape", 30, "worn");

    // Pages are made from the child called SwipiePageTemplate. In its bindings '^' stands for the
    // entry of the page. The second visual names the swipie by its path from the screen instead,
    // and must still get the entry of its own page.
    ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentDataSource' Id='data'/>
        <component type='ComponentSwipie' Id='swipie'>
          <property name='width' value='800'/><property name='pageDataSourcePath' value='@(data).goods'/>
          <component type='ComponentSwipiePage' Id='SwipiePageTemplate'>
            <component type='ComponentVisual' Id='name'>
              <DataSourceBindings><Property name='userData' path='@(^).name'/></DataSourceBindings>
            </component>
            <component type='ComponentVisual' Id='as in older files'>
              <DataSourceBindings><Property name='width' path='@(shown.swipie).price'/></DataSourceBindings>
            </component>
          </component>
        </component>)");
    auto& swipie = *screen.FindComponent<ComponentSwipie>("swipie");
    const auto getNames = [&]
    {
        // Filtering, sorting and binding happen during frames, so a change made just before the
        // call shows only after these.
        RunFrames(4);
        std::string names;
        for (int page = 0; page < swipie.GetPageCount(); ++page)
            names += std::string(swipie.GetPage(page)->FindChild("name")->userData->CString()) + " ";
        return names;
    };
    // Without a source the path '@(data).goods' leads nowhere, which gives an empty list and no
    // error.
    EXPECT_EQ(getNames(), "");
    // The template is only a model for the pages and must not appear as one itself.
    EXPECT_FALSE(swipie.FindChild("SwipiePageTemplate")->IsShown());
    screen.FindComponent<VelloUI::ComponentDataSource>("data")->SetDataSource(source);
    EXPECT_EQ(getNames(), "boots lamp hat cape ");
    // Page 2 is the hat, with price 20. A binding that took the first entry for each page would
    // give 30, the price of the boots.
    EXPECT_EQ(screen.FindComponent<ComponentVisual>("swipie[2].as in older files")->width, 20);

    swipie.pageDataSourceFilterKey = "kind";
    swipie.pageDataSourceFilterOperator = "==";
    swipie.pageDataSourceFilterValue = "worn"; // isn't valid JSON, so it is used as text
    EXPECT_EQ(getNames(), "boots hat cape ");
    // The text was replaced by its JSON form, quotes included, so whoever reads the property back
    // doesn't get what was set.
    EXPECT_EQ(swipie.pageDataSourceFilterValue, AsciiString("\"worn\""));

    swipie.pageDataSourceSortKey = "price";
    swipie.pageDataSourceSorter = "By JSON Value";
    // Boots and cape both cost 30 and keep the order in which they were added.
    EXPECT_EQ(getNames(), "hat boots cape ");
    swipie.pageDataSourceSortDescending = true;
    // Descending is the exact reverse of the ascending order, so the two entries of equal price
    // change places as well.
    EXPECT_EQ(getNames(), "cape boots hat ");

    add("mask", 25, "worn");
    // At 25 the new entry belongs between boots and hat, although it was appended last.
    EXPECT_EQ(getNames(), "cape boots mask hat ");
    (*source->Edit().Child("goods").GetValue())[3]["name"] = "cloak";
    // Index 3 counts the entries of the source, not the pages: boots, lamp, hat, cape. The value
    // is changed in place while the number of entries stays the same, and the page must still
    // notice it.
    EXPECT_EQ(getNames(), "cloak boots mask hat ");

    swipie.pageDataSourceFilterKey = "price";
    // This is valid JSON, so prices are compared with a number. Since the filter by kind is gone,
    // the lamp comes back.
    swipie.pageDataSourceFilterValue = "25";
    swipie.pageDataSourceFilterOperator = "<=";
    EXPECT_EQ(getNames(), "mask hat lamp ");
    swipie.pageDataSourceFilterOperator = "like";
    // An operator that can't be applied lets no entry through, instead of switching the filter
    // off.
    EXPECT_EQ(getNames(), "");
}

TEST_F(Pages, KeepTheirEntriesWhenPropertiesAreRestored)
{
    const SmartPtr<DataSource> source = DataSource::GetOrCreate("shop");
    // The entry is a plain string without fields, so the binding below uses '@(^)' for the entry
    // itself.
    source->Edit().Child("goods").Append("lamp");
    ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentDataSource' Id='data'><property name='dataSource' value='shop'/></component>
        <component type='ComponentSwipie' Id='swipie'>
          <property name='width' value='800'/><property name='pageDataSourcePath' value='@(data).goods'/>
          <component type='ComponentSwipiePage' Id='SwipiePageTemplate'>
            <component type='ComponentVisual' Id='name'>
              <DataSourceBindings><Property name='userData' path='@(^)'/></DataSourceBindings>
            </component>
          </component>
        </component>)");
    const auto getName = [&]
    {
        RunFrames(4);
        // The lookup gives null if the page is gone. The text returned then makes the test fail
        // with a readable message.
        const auto* name = screen.FindComponent("swipie[0].name");
        return name ? *name->userData : AsciiString("no page");
    };
    EXPECT_EQ(getName(), AsciiString("lamp"));
    // Restoring properties must not undo what came from data: neither the page nor the text bound
    // in it is part of the XML.
    screen.Reset();
    EXPECT_EQ(getName(), AsciiString("lamp"));
    screen.SetState("~default");
    EXPECT_EQ(getName(), AsciiString("lamp"));
}

TEST_F(Pages, AreSwitchedOffOutOfSight)
{
    ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentSwipie' Id='swipie'>
          <property name='width' value='250'/><property name='numPages' value='9'/>
          <property name='currentPage' value='4'/>
        </component>)");
    auto& swipie = *screen.FindComponent<ComponentSwipie>("swipie");
    // Writes one letter for each page: '-' is disabled, 'e' enabled only, 'u' also updating and
    // 'x' visible too. The 40 frames give the swipie time to arrive at its target page.
    const auto getStates = [&]
    {
        RunFrames(40);
        std::string states;
        for (int i = 0; i < 9; ++i)
        {
            const ComponentSwipiePage& page = *swipie.GetPage(i);
            states += page.IsEnabled() ? page.IsUpdating() ? page.IsVisible() ? 'x' : 'u' : 'e' : '-';
        }
        return states;
    };
    // Pages are 100 wide and the current one is centred in 250, so it covers 75 to 175. Its
    // neighbours stick out by 25 on each side, and the next pages lie wholly outside.
    EXPECT_EQ(getStates(), "---xxx---");
    // Nine pages are eight steps of 100 apart. Pages that are switched off must still count, or
    // the swipie couldn't scroll to them.
    const auto limits = swipie.GetLimits();
    EXPECT_EQ(limits.high - limits.low, 800); // of all nine pages

    swipie.autoCullingMode = "setupdating";
    // In this mode pages out of sight stay enabled and only stop updating.
    EXPECT_EQ(getStates(), "eeexxxeee");
    swipie.autoCullingMode = "SetVisible";
    swipie.targetPage = 0;
    // Here they go on updating and are merely hidden. Page 0 is now in the centre, so only page 1
    // is visible beside it.
    EXPECT_EQ(getStates(), "xxuuuuuuu");
    swipie.autoCullingEnabled = false;
    // Switching the culling off must also bring back the pages it had hidden before.
    EXPECT_EQ(getStates(), "xxxxxxxxx");

    // The current page is drawn above its neighbours, these above theirs.
    const Component* root = swipie.GetPage(0)->GetUIParent();
    std::string order;
    // Later children are drawn on top, so page 0, the current one, has to come last. Skipping the
    // prefix of a name leaves the page number, a single digit for nine pages.
    for (const Component* page = root->GetFirstChild(); page; page = page->GetNextSibling())
        order += page->GetName().CString() + std::string_view("SwipiePage_").size();
    EXPECT_EQ(order, "876543210");
}

// Both panes lie under the same finger, so the direction of the drag decides which of them
// scrolls.
TEST_F(Pages, LetAnInnerPaneScroll)
{
    ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentSwipie' Id='column'>
          <property name='width' value='400'/><property name='height' value='400'/>
          <property name='inputEnabled' value='true'/><property name='orientation' value='vertical'/>
          <property name='numPages' value='3'/>
          <component type='ComponentSwipiePage' Id='SwipiePageTemplate'>
            <property name='width' value='400'/><property name='height' value='400'/>
            <property name='inputEnabled' value='true'/>
            <component type='ComponentSwipie' Id='row'>
              <property name='width' value='400'/><property name='height' value='400'/>
              <property name='inputEnabled' value='true'/><property name='numPages' value='3'/>
            </component>
          </component>
        </component>)");
    auto& column = *screen.FindComponent<ComponentSwipie>("column");
    auto& row = *screen.FindComponent<ComponentSwipie>("column[0].row");
    // Goes 150 to the left and only 50 up, so the horizontal row inside takes the drag and the
    // column must stay still.
    Drag({300, 200}, {150, 150});
    EXPECT_TRUE(row.IsDragging());
    EXPECT_FALSE(column.IsDragging());
    Lift({150, 150});
    RunFrames(60);
    EXPECT_EQ(row.currentPage, 2);
    EXPECT_EQ(column.currentPage, 0);

    // Now 250 up and 10 to the left. The column turns its page, since 250 is more than half of
    // 400, and the row keeps its place.
    Drag({200, 300}, {190, 50});
    Lift({190, 50});
    RunFrames(60);
    EXPECT_EQ(row.currentPage, 2);
    EXPECT_EQ(column.currentPage, 1);
}

TEST_F(Pages, FollowTheFirstOfSeveralFingers)
{
    ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentSwipie' Id='swipie'>
          <property name='width' value='400'/><property name='inputEnabled' value='true'/>
          <property name='multiTouchEnabled' value='true'/><property name='numPages' value='9'/>
        </component>)");
    auto& swipie = *screen.FindComponent<ComponentSwipie>("swipie");
    // This finger lands outside the swipie. Being the first on the screen must not make it the one
    // that is followed.
    Touch(UIInputEvent::Kind::TouchDown, {700, 500}, 1); // somewhere else
    Drag({300, 50}, {200, 50}, 2);
    EXPECT_TRUE(swipie.IsDragging());
    const float place = swipie.GetScroll();
    Drag({100, 50}, {300, 50}, 3);
    // Finger 3 travels 200 to the right. Were it followed as well, the scroll would change by far
    // more than 10.
    EXPECT_NEAR(swipie.GetScroll(), place, 10);
    Touch(UIInputEvent::Kind::TouchUp, {300, 50}, 3);
    RunFrames();
    // Lifting a finger that isn't followed doesn't end the drag.
    EXPECT_TRUE(swipie.IsDragging());
    Touch(UIInputEvent::Kind::TouchUp, {200, 50}, 2);
    RunFrames(60);
    // Finger 2 went 100 to the left, the width of one page.
    EXPECT_EQ(swipie.currentPage, 1);

    // The lock applies to new touches: the same kind of drag as before no longer starts.
    swipie.SetTouchLocked(true);
    Drag({300, 50}, {100, 50}, 4);
    EXPECT_FALSE(swipie.IsDragging());
}

TEST_F(Pages, ScrollUnderAModifier)
{
    ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentSwipie' Id='swipie'>
          <property name='snapToPages' value='false'/><property name='numPages' value='2'/>
          <component type='UIModifierScroll' Id='scroll'><property name='scrollSpeed' value='60'/></component>
        </component>)");
    auto& swipie = *screen.FindComponent<ComponentSwipie>("swipie");
    const float start = swipie.GetScroll();
    RunFrames(30);
    // A speed of 60 per second over 30 frames of a sixtieth gives 30 units, in the direction of
    // falling scroll values.
    EXPECT_NEAR(swipie.GetScroll(), start - 30, 0.01f);
    RunFrames(120);
    // Another 120 frames would lead past the last page. The scroll stops exactly at its limit, and
    // the current page follows although snapping is off.
    EXPECT_EQ(swipie.GetScroll(), -100);
    EXPECT_EQ(swipie.currentPage, 1);
}

TEST_F(Pages, CloseEachOthersItems)
{
    ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentSwipie' Id='list'>
          <property name='width' value='200'/><property name='height' value='600'/>
          <property name='inputEnabled' value='true'/><property name='orientation' value='vertical'/>
          <property name='clampAllRowsVisible' value='true'/><property name='snapToPages' value='false'/>
          <property name='numPages' value='3'/><property name='pageExclusiveMode' value='true'/>
          <component type='ComponentSwipiePage' Id='SwipiePageTemplate'>
            <property name='contentId' value='item'/><property name='inputEnabled' value='true'/>
            <component type='ComponentExpandingItem' Id='item'><property name='inputEnabled' value='true'/>
              <component type='ComponentVisual' Id='Content'/></component>
          </component>
        </component>)");
    auto& list = *screen.FindComponent<ComponentSwipie>("list");
    // The cast is valid because contentId names the expanding item of the template, so it is the
    // content of each page.
    const auto getItem = [&](int page) -> ComponentExpandingItem&
    { return static_cast<ComponentExpandingItem&>(*list.GetPage(page)->GetContent()); };
    std::string heard;
    getItem(0).expandingStartedEvent.Add([&](Component&) { heard += "starts "; });
    getItem(0).expandedEvent.Add([&](Component&) { heard += "is open "; });
    getItem(0).contractedEvent.Add([&](Component&) { heard += "is closed "; });

    Press({50, 50});
    Lift({50, 50});
    RunFrames(3);
    // Opening takes several frames: after three of them the item is on its way from 100 to 200.
    EXPECT_GT(getItem(0).height, 110);
    EXPECT_LT(getItem(0).height, 200);
    EXPECT_EQ(list.GetPage(1)->position->y, getItem(0).height); // moves within the same frame
    EXPECT_TRUE(getItem(0).FindChild("Content")->IsShown());
    RunFrames(20);
    EXPECT_EQ(getItem(0).height, 200);
    EXPECT_TRUE(getItem(0).isExpanded);
    EXPECT_EQ(heard, "starts is open ");

    // Item 0 is open and 200 high, so this place now belongs to page 1. While all were closed, it
    // would have hit page 2.
    Press({50, 250});
    Lift({50, 250});
    RunFrames(25);
    // In exclusive mode opening item 1 closes item 0, which nobody touched.
    EXPECT_EQ(heard, "starts is open is closed ");
    EXPECT_FALSE(getItem(0).FindChild("Content")->IsShown());
    EXPECT_EQ(list.GetPage(1)->position->y, 100);
    EXPECT_TRUE(getItem(1).isExpanded);

    // Withdrawing the permission closes an item that is already open.
    getItem(1).canExpand = false;
    RunFrames(25);
    EXPECT_EQ(getItem(1).height, 100);
    // Setting the property skips both the animation and canExpand, which is still false here.
    getItem(1).isExpanded = true; // at once
    EXPECT_EQ(getItem(1).height, 200);
}

TEST_F(Pages, OfCreditsRepeat)
{
    ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentCredits' Id='credits'>
          <property name='height' value='200'/><property name='orientation' value='vertical'/>
          <property name='inputEnabled' value='true'/><property name='numPages' value='3'/>
          <property name='autoScrollEnabled' value='true'/><property name='autoScrollSpeed' value='-300'/>
          <component type='ComponentQuad' Id='SwipiePageTemplate'><component type='ComponentText' Id='name'/></component>
        </component>)");
    auto& credits = *screen.FindComponent<ComponentCredits>("credits");
    const auto getTop = [&] { return credits.GetPage(0)->GetScreenRect().top; };
    EXPECT_NEAR(getTop(), 200, 2); // just out of sight
    // The template is a plain quad instead of a swipie page, and its children are copied into the
    // pages all the same.
    EXPECT_TRUE(credits.GetPage(2)->FindChild("name"));

    RunFrames(120);
    const float before = getTop();
    RunFrames();
    // 300 units per second are 5 for each frame.
    EXPECT_NEAR(getTop(), before - 5, 0.1f);
    float highest = before;
    // Three pages of 100 and the pane's 200 make a round of about 100 frames, so 120 frames
    // contain a restart. The highest place seen is kept, because its exact frame isn't known.
    for (int frame = 0; frame < 120; ++frame)
    {
        RunFrames();
        highest = std::max(highest, getTop());
    }
    EXPECT_NEAR(highest, 200, 10); // again

    Press({50, 100});
    const float held = getTop();
    RunFrames(20);
    // A finger stops the automatic scrolling. The tolerance of 6 has room for one step of 5, while
    // 20 frames of scrolling would make 100.
    EXPECT_NEAR(getTop(), held, 6);
    Move({50, 130});
    RunFrames(10);
    // While held, the credits follow the finger, here 30 down.
    EXPECT_NEAR(getTop(), held + 30, 6);
    Lift({50, 130});
    RunFrames(200);
    EXPECT_LT(getTop(), held);
}

TEST_F(Pages, OfMarkdownIndentOnlyBullets)
{
    const ComponentScreen& screen = ShowContents(R"(
        <component type='ComponentMarkdownSwipie' Id='news'>
          <property name='orientation' value='vertical'/><property name='markdown' value='* one'/>
          <component type='ComponentSwipiePage' Id='SwipiePageTemplate'>
            <property name='layoutMarginsLeft' value='5'/>
            <component type='ComponentText' Id='ParagraphText'/><component type='ComponentQuad' Id='QuadBreak'/>
          </component>
        </component>)");
    auto& news = *screen.FindComponent<ComponentMarkdownSwipie>("news");
    RunFrames(3);
    // A bullet gets a margin of 30, whatever the template says.
    EXPECT_EQ(news.GetPage(0)->layoutMarginsLeft, 30);
    news.markdown = "one";
    RunFrames(3);
    // The same page number now holds plain text and must be back at the margin of the template,
    // not keep that of the bullet.
    EXPECT_EQ(news.GetPage(0)->layoutMarginsLeft, 5);
}

// Each line of the table gives exactly one paragraph, with its kind and the text left after the
// marks are removed or replaced by tags.
TEST(Markdown, IsSplitIntoParagraphs)
{
    using Kind = MarkdownParagraph::Kind;
    struct Case
    {
        const char* line;
        Kind kind;
        const char* text;
    };
    for (const auto& [line, kind, text] : {
             // Several rules differ from common Markdown. A '#' within a line makes a heading and
             // stays in the text, five of them are dropped without making one, a '*' followed by a
             // space makes a bullet even in the middle, and '---' is no rule. An empty line still
             // counts as a paragraph. Entities are replaced only in lower case, and escaped marks
             // lose their meaning.
             Case{"", Kind::Text, ""},
             Case{"# one", Kind::Heading1, "one"},
             Case{"word #1", Kind::Heading1, "word #1"},
             Case{"#### four", Kind::Heading4, "four"},
             Case{"##### five", Kind::Text, "five"},
             Case{"# **bold** x", Kind::Heading1, "<colour_markdown_bold_tag>bold</colour_markdown_bold_tag> x"},
             Case{"**bold** x", Kind::Text, "<colour_markdown_bold_tag>bold</colour_markdown_bold_tag> x"},
             Case{"2 * 3 *", Kind::Bullet, "- 2 * 3 *"},
             Case{"[a](b) c", Kind::Text, "<colour_markdown_link_tag>a</colour_markdown_link_tag>(b) c"},
             Case{"[a] (b)", Kind::Text, "[a] (b)"},
             Case{"* item", Kind::Bullet, "- item"},
             Case{"- item", Kind::Bullet, "- item"},
             Case{"* * *", Kind::Rule, "* * *"},
             Case{"---", Kind::Text, "---"},
             Case{"a &amp; b&nbsp;c &AMP;", Kind::Text, "a & b c &AMP;"},
             Case{"\\# \\*a\\*", Kind::Text, "# *a*"},
         })
    {
        const std::vector<MarkdownParagraph> read = MarkdownParagraph::Parse(line);
        // Stops here if the number is wrong, since read[0] may not exist then.
        ASSERT_EQ(read.size(), 1u) << line;
        EXPECT_EQ(read[0].kind, kind) << line;
        EXPECT_EQ(read[0].text, text);
    }

    const std::vector<MarkdownParagraph> several = MarkdownParagraph::Parse("one\r\n\n![picture][name] two\n");
    // The four are "one" without its carriage return, the empty line, the picture and the text
    // behind it. A picture splits its line, and the line break at the end adds nothing.
    ASSERT_EQ(several.size(), 4u);
    EXPECT_EQ(several[0].text, "one");
    EXPECT_EQ(several[2].kind, Kind::Image);
    EXPECT_EQ(several[3].text, " two");
}
