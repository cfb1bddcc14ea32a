/*
 * Lays out a table of two rows with two cells each and compares the rectangles with numbers worked
 * out by hand. SetUp loads a fresh table for each test, which then measures it, changes limits or
 * flags and lets frames run before it measures again. Paths such as first.b name a row and then
 * its cell.
 */
#include "engine/ui/components/ComponentTableLayout.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Tavrel
{
class TableLayout : public InterfaceFixture
{
protected:
    // Two rows with heights of 30 and 20, in a table with a width of 320 and margins of 10
    void SetUp() override
    {
        table =
            ShowContents("<component type='ComponentTableLayout' Id='table'><property name='width' value='320'/>"
                         "<property name='originFromCenter' value='true'/>"
                         "<property name='layoutMarginsLeft' value='10'/>"
                         "<property name='layoutMarginsRight' value='10'/>"
                         "<property name='layoutMarginsTop' value='5'/>"
                         "<component type='ComponentTableRow' Id='first'><property name='height' value='30'/>"
                         "  <component type='ComponentVisual' Id='a'/>"
                         "  <component type='ComponentVisual' Id='b'><property name='width' value='50'/></component>"
                         "</component>"
                         "<component type='ComponentTableRow' Id='second'><property name='height' value='20'/>"
                         "  <component type='ComponentVisual' Id='c'><property name='width' value='70'/>"
                         "    <property name='dock' value='Right'/></component>"
                         "  <component type='ComponentVisual' Id='d'><property name='originFromCenter' value='true'/>"
                         "  </component></component></component>")
                .FindComponent<ComponentTableLayout>("table");
        ASSERT_TRUE(table);
    }

    // Position on the screen, relative to the table's corner
    Rectangle PlaceOf(const char* path) const
    {
        // Subtracting the corner keeps the table's own place on the screen, which depends on its
        // origin, out of the expected numbers.
        const Rectangle place = table->FindComponent(path)->GetScreenRect();
        const Vector2 corner = place.Position() - table->GetScreenRect().Position();
        return Rectangle::FromSize(corner.x, corner.y, place.Width(), place.Height());
    }

    // Marks the layout as stale and runs two frames, so callers can measure right away. In size, x
    // is for the column and y for the row.
    void Bound(const char* path, const char* property, Vector2 size)
    {
        DeclareComponentProperty(table->FindComponent(path)->GetPropertyMap(), property, size);
        table->InvalidateLayout();
        RunFrames(2);
    }

    ComponentTableLayout* table = nullptr;
};

TEST_F(TableLayout, PutsCellsIntoColumns)
{
    // A row gets 320 - 10 - 10 = 300 of the width. The second starts at 5 + 30 = 35.
    EXPECT_EQ(PlaceOf("first"), Rectangle::FromSize(10, 5, 300, 30));
    EXPECT_EQ(PlaceOf("second"), Rectangle::FromSize(10, 35, 300, 20));
    // Widths follow the first row, 100 and 50: c fills 100 although it asks for 70, and d gets 50
    // like b.
    EXPECT_EQ(PlaceOf("first.b"), Rectangle::FromSize(110, 5, 50, 30));
    EXPECT_EQ(PlaceOf("second.c"), Rectangle::FromSize(10, 35, 100, 20));
    EXPECT_EQ(PlaceOf("second.d"), Rectangle::FromSize(110, 35, 50, 20));

    // The column grows to 120, so d moves to 10 + 120 = 130, and its row grows from 20 to 40. Cell
    // a keeps its 100.
    Bound("second.c", "tableColumnMinimumSize", {120, 40});
    EXPECT_EQ(PlaceOf("first.a"), Rectangle::FromSize(10, 5, 100, 30));
    EXPECT_EQ(PlaceOf("second.d"), Rectangle::FromSize(130, 35, 50, 40));
}

TEST_F(TableLayout, FitsColumnsOrItself)
{
    table->autoSizeColumnsToFit = true;
    RunFrames(2);
    // The 300 are shared in the ratio 100 to 50, so the columns get 200 and 100.
    EXPECT_EQ(PlaceOf("second.d"), Rectangle::FromSize(210, 35, 100, 20));
    // Held at 120, the first column leaves 300 - 120 = 180 to the second.
    Bound("first.a", "tableColumnMaximumSize", {120, 0.5f});
    EXPECT_EQ(PlaceOf("second.d"), Rectangle::FromSize(130, 35, 180, 20));

    Bound("first.b", "tableColumnMaximumSize", {60, 0});
    table->autoSizeContainerWidth = true;
    table->autoSizeContainerHeight = true;
    RunFrames(2);
    // Now the table follows its columns: 120 + 60 and two margins of 10 make 200. The height is 5
    // + 30 + 20 = 55.
    EXPECT_EQ(table->width, 200);
    EXPECT_EQ(table->height, 55);
    EXPECT_EQ(PlaceOf("second"), Rectangle::FromSize(10, 35, 180, 20));
}
}
