/*
 * Shows a skeleton figure on a test screen through markup, runs frames and checks its events, the
 * places of its parts and the pixels it leaves. The skeleton files are added first because the
 * markup names them, and three frames then pass before the figure counts as loaded. A new file or
 * colour is likewise followed by more frames before its result is checked.
 */
#include "game/gameplay/skeleton/ComponentSpine.h"

#include "engine/render/TextureImage.h"
#include "engine/render/TextureWriter.h"
#include "tests/engine/ui/InterfacePicture.h"
#include "tests/support/SkeletonFiles.h"

#include <algorithm>

using namespace Tavrel;

namespace
{
constexpr std::string_view Figure = R"(
bones
    root
    arm root at 10 0
slots
    body root
skin default
    body = body
animation wave 0.5
    arm turn 0: 0, 0.5: 90
)";
}

class ComponentSpineTest : public InterfaceFixture
{
};

using ComponentSpinePicture = InterfacePicture;

TEST_F(ComponentSpineTest, PlaysWhenItIsToldAndTellsTheEnd)
{
    ASSERT_TRUE(AddSkeletonFiles(*files, "figure", Figure));
    ComponentScreen& screen = ShowContents("<component Id='figure' type='ComponentSpine'>"
                                           "<property name='spineFile' value='figure'/>"
                                           "<property name='animation' value='wave'/></component>");
    auto* figure = screen.FindComponent<ComponentSpine>("figure");
    ASSERT_NE(figure, nullptr);
    RunFrames(3); // until it is its turn to load
    int started = 0, ended = 0;
    // The handlers are added after the load, so the start that came with it goes uncounted and the
    // single start expected below is the one that play causes.
    figure->animationStartedEvent.Add([&](Component&, const AsciiString&) { ++started; });
    figure->animationEndedEvent.Add([&](Component&, const AsciiString&) { ++ended; });

    RunFrames(60); // with a time scale of 0 it doesn't move
    EXPECT_EQ(ended, 0);
    // At double speed the half-second wave lasts a quarter of a second, so its end has to fall
    // after the tenth frame and by the twentieth.
    figure->timeScale = 2;
    RunFrames(10);
    EXPECT_EQ(ended, 0);
    RunFrames(10);
    EXPECT_EQ(ended, 1);

    // Setting play works as a trigger: it starts the animation again and reads back as false at
    // once.
    figure->play = true;
    EXPECT_FALSE(figure->play);
    RunFrames(20);
    EXPECT_EQ(started, 1);
    EXPECT_EQ(ended, 2);

    Vector2 offset;
    EXPECT_TRUE(figure->FindSkeletonPart("arm", offset));
    // The arm lies 10 units from the root and the figure is shown at 0.64 of its size, which gives
    // 6.4.
    EXPECT_FLOAT_EQ(offset.x, 6.4f);
    figure->spineFile = "nobody";
    RunFrames();
    EXPECT_FALSE(figure->FindSkeletonPart("arm", offset));
}

TEST_F(ComponentSpineTest, NeverShowsTheFigureThatWasReplacedWhileItWasHidden)
{
    ASSERT_TRUE(AddSkeletonFiles(*files, "figure", Figure));
    ASSERT_TRUE(AddSkeletonFiles(*files, "other", Figure));
    ComponentScreen& screen = ShowContents("<component Id='figure' type='ComponentSpine'>"
                                           "<property name='spineFile' value='figure'/></component>");
    auto* figure = screen.FindComponent<ComponentSpine>("figure");
    ASSERT_NE(figure, nullptr);
    const auto isDrawn = [figure]
    {
        DrawList list;
        figure->Render(list);
        return !list.IsEmpty();
    };
    RunFrames(3); // until it is its turn to load
    EXPECT_TRUE(isDrawn());

    figure->visible = false;
    figure->spineFile = "other";
    figure->visible = true;
    // No frame has run since the change, so drawing here must give nothing rather than the former
    // figure.
    EXPECT_FALSE(isDrawn());
    RunFrames(3);
    EXPECT_TRUE(isDrawn());
}

TEST_F(ComponentSpinePicture, HidesWhatIsBehindOtherPartsAlsoWhileItFades)
{
    ASSERT_TRUE(AddSkeletonFiles(*files, "figure", R"(
bones
    root
slots
    back root = part colour 1 0 0 1
    front root = part colour 0 1 0 1
skin default
    back part = part
    front part = part
)"));
    // An opaque white page leaves the slot colours as they are, so red can come only from the back
    // part and green only from the front one.
    AllocatedTextureImage page(PixelFormatRgba8, 8, 8);
    std::ranges::fill(page.GetPixels(), std::byte(0xFF));
    files->Add("page.tex", TextureWriter::WriteTex3Format(page));
    ComponentScreen& screen = ShowContents("<component Id='figure' type='ComponentSpine'>"
                                           "<property name='width' value='800'/><property name='height' value='600'/>"
                                           "<property name='spineFile' value='figure'/></component>");
    RunFrames(3); // until it is its turn to load
    // At alpha 128, blending both parts one after the other would leave red at about 64: 128 from
    // the back part, halved by the front one. The fade has to apply to the finished figure for red
    // to stay 0.
    for (const int alpha : {255, 128})
    {
        screen.FindComponent<ComponentSpine>("figure")->colour = Colour::FromBytes(255, 255, 255, uint8_t(alpha));
        RunFrames();
        Draw();
        EXPECT_EQ(At(400, 300).Red(), 0);
        EXPECT_NEAR(At(400, 300).Green(), alpha, 2);
    }
}
