#include "engine/ui/components/ComponentPieChartSegment.h"
#include "tests/engine/ui/InterfacePicture.h"

namespace Tavrel
{
using Charts = InterfacePicture;

TEST_F(Charts, ShowASliceOfAPie)
{
    auto* pie = ShowContents("<component type='ComponentPieChartSegment' Id='pie'>"
                             "<property name='originFromCenter' value='true'/>"
                             "<property name='position' value='100,50,0'/><property name='width' value='200'/>"
                             "<property name='colour' value='255,0,0,255'/></component>")
                    .FindComponent<ComponentPieChartSegment>("pie");
    ASSERT_TRUE(pie);
    Draw();
    EXPECT_EQ(At(150, 70), ColourRed); // from the right downwards
    EXPECT_EQ(At(50, 30), ColourRed);
    EXPECT_EQ(At(150, 30), Colour(0));
    EXPECT_EQ(At(195, 95), Colour(0)); // outside the ellipse

    pie->pieChartAngleStart = 0;
    pie->pieChartAngleEnd = -90;
    RunFrames();
    Draw();
    EXPECT_EQ(At(150, 30), ColourRed);
    EXPECT_EQ(At(150, 70), Colour(0));
}
}
