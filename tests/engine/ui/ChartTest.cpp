/*
 * Shows chart components from XML text, draws them and checks single pixels. A test may then
 * change the component's fields directly; RunFrames has to come before the next Draw so that the
 * component takes up the change.
 */
#include "engine/ui/components/ComponentLineGraph.h"
#include "engine/ui/components/ComponentPieChartSegment.h"
#include "tests/engine/ui/InterfacePicture.h"

namespace Tavrel
{
using Charts = InterfacePicture;

TEST_F(Charts, ShowAPieSlice)
{
    auto* pie = ShowContents("<component type='ComponentPieChartSegment' Id='pie'>"
                             "<property name='originFromCenter' value='true'/>"
                             "<property name='position' value='100,50,0'/><property name='width' value='200'/>"
                             "<property name='colour' value='255,0,0,255'/></component>")
                    .FindComponent<ComponentPieChartSegment>("pie");
    ASSERT_TRUE(pie);
    Draw();
    EXPECT_EQ(At(150, 70), ColourRed); // starts on the right and goes down
    EXPECT_EQ(At(50, 30), ColourRed);
    EXPECT_EQ(At(150, 30), Colour{0});
    EXPECT_EQ(At(195, 95), Colour{0}); // outside the ellipse

    // A negative end goes the other way round. From 0 to -90 is the top right quarter, so the two
    // points on the right swap.
    pie->pieChartAngleStart = 0;
    pie->pieChartAngleEnd = -90;
    RunFrames();
    Draw();
    EXPECT_EQ(At(150, 30), ColourRed);
    EXPECT_EQ(At(150, 70), Colour{0});
}

TEST_F(Charts, ShowValuesAsALine)
{
    auto* graph =
        ShowContents("<component type='ComponentLineGraph' Id='graph'>"
                     "<property name='GraphRangePoints' value='5'/><property name='GraphRangeTop' value='10'/>"
                     "<property name='GraphThickness' value='10'/>"
                     "<property name='DataPointsCSV' value='5; 5,0 10'/></component>")
            .FindComponent<ComponentLineGraph>("graph");
    ASSERT_TRUE(graph);
    // Spaces, commas and semicolons all separate values, and the text is written back in one form.
    EXPECT_EQ(*graph->dataPointsCsv, "5.000000, 5.000000, 0.000000, 10.000000");
    Draw();
    // Five points are 25 pixels apart, and the four values take the last four places, from x 25 to
    // 100. Going from 5 to 0 the line passes x 62 at y 75, and going up to 10 it passes x 87 at y
    // 50.
    EXPECT_EQ(At(10, 50), Colour{0}); // room for one more value
    EXPECT_EQ(At(45, 50), ColourWhite);
    EXPECT_EQ(At(62, 75), ColourWhite);
    EXPECT_EQ(At(87, 50), ColourWhite);
    EXPECT_EQ(At(62, 40), Colour{0});

    graph->graphRangePoints = 2;
    graph->graphColour = ColourGreen;
    RunFrames();
    Draw();
    // Values that no longer fit are removed from the end of the list.
    EXPECT_EQ(*graph->dataPointsCsv, "5.000000, 5.000000");
    EXPECT_EQ(At(80, 50), ColourGreen);
}

TEST_F(Charts, CanHaveMoreTrianglesThanABatch)
{
    constexpr int Values = 12000;
    std::string line;
    for (int i = 0; i < Values; ++i)
        line += "5 ";
    auto* graph = ShowContents("<component type='ComponentLineGraph' Id='graph'><property name='GraphRangeTop' "
                               "value='10'/><property name='GraphThickness' value='10'/></component>")
                      .FindComponent<ComponentLineGraph>("graph");
    graph->graphRangePoints = Values;
    graph->dataPointsCsv = AsciiString(line);
    for (const Colour colour : {ColourRed, ColourGreen})
    {
        graph->graphColour = colour;
        RunFrames();
        Draw();
        // Looks near both ends, as a line that was cut off would lack one of them. The second
        // colour shows that the picture is new.
        EXPECT_EQ(At(10, 50), colour);
        EXPECT_EQ(At(90, 50), colour);
    }
}
}
