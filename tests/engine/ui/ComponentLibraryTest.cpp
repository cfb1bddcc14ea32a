/*
 * Checks how data sources reach components, how much work an unchanged interface causes, how
 * messages find their listeners and how a schema describes JSON data. The interface tests show a
 * screen from XML, run frames and then read properties or UIFrameStatistics. Data sources and the
 * message dispatcher live outside the fixture, so the tests that use them clean up after
 * themselves.
 */
#include "engine/core/Format.h"
#include "engine/entity/DataSourceSchema.h"
#include "engine/ui/components/ComponentDataSourceNode.h"
#include "engine/ui/core/MessageDispatcher.h"
#include "engine/ui/core/UIFrameStatistics.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Tavrel
{
using ComponentLibrary = InterfaceFixture;

TEST_F(ComponentLibrary, DataSourceNodesShowPartsOfTheirSource)
{
    using namespace VelloUI;
    const SmartPtr<DataSource> source = DataSource::GetOrCreate("shop");
    // Takes index 0, so that items[1] is the object appended below.
    source->Edit().Child("items").Append(Json::Value("zero"));
    Json::Value item;
    item["name"] = "one";
    item["price"]["coins"] = 5;
    source->Edit().Child("items").Append(item);

    ComponentScreen& screen = ShowContents(
        "<component type='ComponentDataSource' Id='data'><property name='dataSource' value='shop'/></component>"
        "<component type='ComponentDataSourceNode' Id='outer'>"
        "  <property name='dataSourcePath' value='@(data).items[1]'/>"
        "  <component type='ComponentDataSourceNode' Id='inner'>"
        "    <property name='dataSourcePath' value='@(^^).price'/>"
        "    <component type='ComponentVisual' Id='leaf'/></component></component>");
    auto* leaf = screen.FindDescendant("leaf");
    // Seen from the leaf, ^ is the inner node, which stands at price, and ^^ is the outer one,
    // which stands at items[1]. So name gives "one" and coins gives 5.
    leaf->BindProperty("userData", DataSourcePath("@(^^).name"));
    leaf->BindProperty("width", DataSourcePath("@(^).coins"));
    RunFrames(3);
    EXPECT_EQ(leaf->userData, AsciiString("one"));
    EXPECT_EQ(static_cast<ComponentVisual*>(leaf)->width, 5);

    (*source->Edit().Child("items").GetValue())[1]["price"]["coins"] = 7;
    // The value was changed in place, deep inside the array, and the binding still has to notice
    // it.
    RunFrames(4);
    EXPECT_EQ(static_cast<ComponentVisual*>(leaf)->width, 7);

    std::vector<AsciiString> paths;
    EXPECT_TRUE(screen.FindDescendant("inner")->GetDropDownValues("SubDataSource", paths));
    EXPECT_NE(std::find(paths.begin(), paths.end(), "@(^).price.coins"), paths.end());
    // Sources are kept by name, so "shop" would otherwise still be there, with its items, for a
    // later test.
    DataSource::ForgetAll();
}

TEST_F(ComponentLibrary, SleepsWhileNothingChanges)
{
    ComponentScreen& screen = ShowContents("<component type='ComponentQuad' Id='a'/><component type='ComponentQuad'/>");
    const auto run = [&]
    {
        // The draw is counted in the frame that is then current; the second RunFrames turns that
        // frame into the last one, whose counts are returned.
        RunFrames();
        manager.DrawAllLayers();
        RunFrames();
        return UIFrameStatistics::last;
    };
    // The first run loads and draws everything, so its counts are ignored.
    run();
    EXPECT_EQ(run().updatedComponents, 0);
    EXPECT_EQ(run().renderedComponents, 0);
    EXPECT_EQ(run().highestLayer, 1);
    static_cast<ComponentVisual*>(screen.FindChild("a"))->position = Vector3{5, 0, 0};
    const UIFrameStatistics moved = run();
    EXPECT_EQ(moved.updatedComponents, 2); // including its screen, which checks the layout
    EXPECT_EQ(moved.renderedComponents, 1);
}

// Changed, hidden in the same frame, and destroyed before its layer is drawn again
TEST_F(ComponentLibrary, DoesNotDrawComponentsDestroyedWhileHidden)
{
    ComponentScreen& screen =
        ShowContents("<component type='ComponentVisual' Id='a'><component type='ComponentQuad'/></component>"
                     "<component type='ComponentQuad'/>");
    RunFrames();
    manager.DrawAllLayers();
    auto& panel = static_cast<ComponentVisual&>(*screen.FindChild("a"));
    panel.position = Vector3{5, 0, 0};
    panel.visible = false;
    RunFrames();
    panel.DestroyChildren();
    RunFrames();
    manager.DrawAllLayers();
    // The other quad hasn't changed, so it isn't drawn again either.
    EXPECT_EQ(UIFrameStatistics::current.renderedComponents, 0);
}

TEST(MessageDispatcher, NotifiesItsListeners)
{
    struct Till
    {
        std::string heard;
        void OnBought(const Message& message)
        {
            const MessageValue& price = message.values.at("price");
            heard += Format("{0} {1};", price.GetInteger(), price.GetText()).CString();
        }
    } till;
    MessageDispatcher& dispatcher = MessageDispatcher::GetInstance();
    dispatcher.Subscribe("Bought", {&till, &Till::OnBought});
    // Subscribed as "Bought" but sent as "bought": the names match in any case.
    dispatcher.Dispatch({"bought", {{"price", 2.75f}}});
    dispatcher.Dispatch({"bought", {{"price", 123456789}}});
    dispatcher.Dispatch({"sold", {}});
    // The dispatcher outlives till, so the listener must go before the test ends. The message
    // after this has no price, for which at() would throw.
    dispatcher.Unsubscribe("Bought", {&till, &Till::OnBought});
    dispatcher.Dispatch({"bought", {}});
    // As an integer 2.75 is cut to 2. The large number must not pass through a float, which would
    // make it 123456792.
    EXPECT_EQ(till.heard, "2 2.750000;123456789 123456789;");
}

TEST_F(ComponentLibrary, SchemaUnitesAllElementsOfAnArray)
{
    Json::Value list;
    list.append(1);
    list.append("text");
    list.append(Json::objectValue);
    list[2]["k"] = true;
    VelloUI::DataSourceSchema schema(list);
    // Merging the same list again mustn't lose or change anything.
    schema.Merge(list);
    const VelloUI::DataSourceSchema* element = schema.GetElements();
    ASSERT_TRUE(element);
    for (const Json::ValueType type : {Json::intValue, Json::stringValue, Json::objectValue})
        EXPECT_TRUE(element->HasType(type));
    EXPECT_TRUE(element->GetMembers().at("k").HasType(Json::booleanValue));
    // The types of the elements belong to the element schema, not to the list itself.
    EXPECT_FALSE(schema.HasType(Json::objectValue));
}
}
