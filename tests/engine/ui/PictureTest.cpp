/*
 * Draws screens into a picture and checks single pixels, the number of draws or the buffers used.
 * A test builds its screen, lets RunFrames carry changes into the components, calls Draw, which
 * returns how many draws it took, and reads colours with At. A change made after a frame needs
 * another RunFrames and Draw before it can be seen. Many tests compare a second drawing with the
 * first, because unchanged parts are kept between frames and must be renewed at the right moment.
 * The galleries at the end load whole screens from the project's folders and check them at chosen
 * places.
 */
#include "engine/core/Format.h"
#include "engine/core/MathHelpers.h"
#include "engine/entity/DataSource.h"
#include "engine/render/TextureAtlas.h"
#include "engine/render/TextureWriter.h"
#include "engine/ui/components/ComponentPolygon.h"
#include "engine/ui/components/ComponentScreen.h"
#include "engine/ui/components/ComponentText.h"
#include "engine/ui/components/ComponentTexture.h"
#include "engine/ui/core/DrawLevels.h"
#include "engine/ui/text/FontSystem.h"
#include "tests/engine/ui/InterfacePicture.h"

#include <limits>
#include <thread>

namespace Tavrel
{
TEST_F(InterfacePicture, ShowsAScreenFromItsFile)
{
    ShowContents(
        "<component type='ComponentQuad' Id='back'><property name='width' value='800'/>"
        "  <property name='height' value='600'/><property name='colour' value='40,40,80'/>"
        "  <property name='colourBottomLeft' value='255,0,0'/></component>"
        "<component type='ComponentWindow' Id='window'><property name='position' value='50,50,0'/>"
        "  <property name='width' value='300'/><property name='height' value='200'/>"
        "  <property name='texture' value='frame.png'/>"
        "  <component type='ComponentQuad' Id='sticking out'><property name='position' value='250,150,0'/>"
        "    <property name='colour' value='0,255,0'/></component></component>"
        "<component type='ComponentClipper' Id='clipper'><property name='position' value='400,50,0'/>"
        "  <property name='width' value='200'/><property name='height' value='200'/>"
        "  <component type='ComponentClippingBounds' Id='clippingBounds'><property name='width' value='200'/>"
        "    <property name='height' value='200'/><property name='clippingHullShape' value='ellipse'/></component>"
        "  <component type='ComponentTexture' Id='picture'><property name='width' value='200'/>"
        "    <property name='height' value='200'/><property name='texture' value='p.png'/>"
        "    <property name='texCoordSize' value='4,4'/></component></component>"
        "<component type='ComponentFlow' Id='flow'><property name='position' value='50,350,0'/>"
        "  <property name='width' value='700'/><property name='height' value='200'/>"
        "  <property name='contentAlignment' value='0.5,0.5'/>"
        "  <component type='ComponentSprite' Id='a'><property name='texture' value='s.png'/>"
        "    <property name='spriteSheetColumns' value='2'/><property name='spriteSheetRows' value='2'/>"
        "    <property name='spriteSheetFrameCount' value='-1'/><property name='spriteSheetCurrentFrame' value='3'/>"
        "  </component>"
        "  <component type='ComponentQuad' Id='b'><property name='rotation' value='0,0,30'/></component>"
        "  <component type='ComponentButton' Id='c'><property name='texture' value='b.png'/>"
        "    <property name='width' value='200'/><property name='colourBoost' value='0.5,0,0,0'/></component>"
        "</component>");
    Draw();
    // The red of the bottom left corner doesn't reach this far to the top right, so the blue is
    // that of the plain colour.
    EXPECT_EQ(At(700, 10).Blue(), 80);
    // The green quad covers 300 to 400 across and 200 to 300 down, but its window ends at 350 and
    // 250. This point is inside both.
    EXPECT_EQ(At(320, 220), ColourGreen);
    EXPECT_NE(At(360, 220), ColourGreen); // clipped by the window
}

TEST_F(InterfacePicture, DrawsAgainWhatHasntChanged)
{
    std::string boxes;
    // Ten columns 60 apart with boxes 50 wide, and ten rows only 10 apart, so the rows overlap.
    // Box 23 lies at 180,20.
    for (int i = 0; i < 100; ++i)
        boxes += "<component type='ComponentQuad' Id='q" + std::to_string(i) +
                 "'><property name='width' value='50'/>"
                 "<property name='position' value='" +
                 std::to_string(i % 10 * 60) + "," + std::to_string(i / 10 * 10) + ",0'/></component>";
    ComponentScreen& screen = ShowContents(boxes);
    // A hundred boxes without textures have to be joined into very few draws.
    EXPECT_LE(Draw(), 2u);
    EXPECT_EQ(At(25, 0), ColourWhite);
    static_cast<ComponentVisual*>(screen.FindChild("q0"))->colour = ColourRed;
    RunFrames();
    EXPECT_LE(Draw(), 2u);
    // At a height of 5 only the first row is there, as the second starts at 10. So this pixel
    // belongs to q0 and the next one, at 85, to q1, which must keep its colour.
    EXPECT_EQ(At(25, 5), ColourRed);
    EXPECT_EQ(At(85, 5), ColourWhite);

    // After some frames without changes, the buffers are reused: nothing is rebuilt or uploaded again.
    const auto drawAgain = [this]
    {
        RunFrames();
        Draw();
        // Collects the vertex buffer of every draw in order. Equal lists mean that the same
        // buffers were drawn again.
        std::vector<const Gpu::Buffer*> buffers;
        for (const Gpu::Pass& pass : passes)
            for (const Gpu::DrawState& state : pass.states)
                buffers.push_back(state.vertices);
        return buffers;
    };
    for (int i = 0; i < 10; ++i)
        drawAgain();
    const auto buffers = drawAgain();
    // Two empty lists would be equal as well, and the comparison below would prove nothing.
    EXPECT_FALSE(buffers.empty());
    for (int i = 0; i < 5; ++i)
        EXPECT_EQ(drawAgain(), buffers);
}

// A component that only moves isn't redrawn. Its vertices are moved; their order and clipping must stay correct.
TEST_F(InterfacePicture, ShowsWhatHasMovedAsIfDrawnAnew)
{
    // The parts are 100 wide but only 70 and 80 apart, so they overlap and a wrong order shows.
    // Textured and plain ones are mixed, and every second one clips its child, which sticks out at
    // 60,40.
    std::string parts;
    for (int i = 0; i < 24; ++i)
        parts += Format("<component type='{0}'><property name='position' value='{1},{2},0'/><property name='colour' "
                        "value='{3},{4},200'/><property name='texture' value='p.png'/><property name='clipsChildren' "
                        "value='{5}'/><component type='ComponentQuad'><property name='position' value='60,40,0'/>"
                        "<property name='colour' value='0,{3},{4}'/></component></component>",
                        i % 3 ? "ComponentQuad" : "ComponentTexture", i % 6 * 70, i / 6 * 80, i * 10, 255 - i * 10,
                        i % 2 ? "true" : "false")
                     .View();
    ComponentScreen& screen = ShowContents("<component type='ComponentVisual' Id='panel'><property name='width' "
                                           "value='500'/><property name='height' value='400'/>" +
                                           parts + "</component>");
    // Holds the panel, its parts and their children, so that parents and children move
    // independently. The cast is valid because the XML has only visual components.
    std::vector<ComponentVisual*> moving;
    for (Component* next = screen.GetFirstChild(); next; next = next->GetNextInTree(&screen))
        moving.push_back(static_cast<ComponentVisual*>(next));
    // A fixed start makes every run move the parts in the same way, so a failing round can be
    // repeated.
    uint32_t chance = 1;
    const auto step = [&chance](int range)
    {
        // The multiplication may overflow, which is well defined for unsigned numbers. The upper
        // eight bits are used, as the lower ones of such a sequence repeat soon. With range 1, a
        // value of 10 gives 10 % 3 - 1, which is 0.
        chance = chance * 1664525 + 1013904223;
        return float(int(chance >> 24) % (2 * range + 1) - range);
    };
    for (int round = 0; round < 12; ++round)
    {
        // Every third round moves all parts, the others about a third of them, so moved and
        // resting parts get mixed. The sideways range goes through 1, 9, 17 and 25.
        for (ComponentVisual* part : moving)
            if (round % 3 == 0 || step(1) > 0)
                part->position = *part->position + Vector3{step(round % 4 * 8 + 1), step(3), 0};
        RunFrames();
        Draw();
        const std::vector<std::byte> moved = picture->ReadPixels();
        // Hiding the screen for one drawn frame makes it start afresh when it returns. The
        // positions stay the same, so both pictures should match.
        screen.SetEnabled(false);
        RunFrames();
        Draw();
        screen.SetEnabled(true);
        RunFrames(2);
        Draw();
        const std::vector<std::byte> drawn = picture->ReadPixels();
        int differences = 0; // pixels on the edge between two texels may differ
        // Goes through the picture pixel by pixel, four bytes each, and counts a pixel once
        // however many of its bytes differ.
        for (size_t i = 0; i < drawn.size(); i += 4)
            differences += !std::equal(&drawn[i], &drawn[i] + 4, &moved[i]);
        EXPECT_LT(differences, 60) << round;
    }
}

TEST_F(InterfacePicture, ShowsWhatHasChangedWhileItWasHidden)
{
    ComponentScreen& screen = ShowContents("<component type='ComponentQuad' Id='box'/>");
    // Draws the box in white first, so that there is an old state which could wrongly come back.
    Draw();
    screen.SetEnabled(false);
    RunFrames();
    Draw();
    // The colour changes while no frame draws the box. The change must not get lost until the
    // screen is shown again.
    static_cast<ComponentVisual*>(screen.FindChild("box"))->colour = ColourRed;
    screen.SetEnabled(true);
    RunFrames();
    Draw();
    EXPECT_EQ(At(50, 50), ColourRed);
}

TEST_F(InterfacePicture, FadesPicturesWithoutBlendingInFullColour)
{
    ComponentScreen& screen =
        ShowContents("<component type='ComponentTexture' Id='sky'><property name='texture' value='p.png'/>"
                     "<property name='blendMode' value='none'/></component>");
    Draw();
    const Colour before = At(50, 50);
    // With blend mode 'none' the alpha of 128 must have no effect, neither as transparency nor by
    // darkening the colour.
    static_cast<ComponentVisual*>(screen.FindChild("sky"))->colour = Colour::FromBytes(255, 255, 255, 128);
    RunFrames();
    Draw();
    EXPECT_EQ(At(50, 50), before);
}

TEST_F(InterfacePicture, ClearsALayerWithItsLastScreen)
{
    ShowContents("<component type='ComponentQuad' Id='box'/>");
    Draw();
    // If the box had never been visible, the last check would pass without meaning.
    ASSERT_EQ(At(50, 50), ColourWhite);
    manager.RemoveScreenByName("shown");
    RunFrames();
    // Nothing is left to draw, but the layer must still be cleared, or the box would stay in the
    // picture.
    EXPECT_EQ(Draw(), 0u);
    EXPECT_NE(At(50, 50), ColourWhite);
}

TEST_F(InterfacePicture, ShowsDrawingsAndLayers)
{
    // Without a provider, textures are loaded by name from the files added here.
    manager.GetTextures().provider = {};
    AddFile("half.svg", "<svg viewBox='0 0 10 10'><rect x='0' y='0' width='5' height='10' fill='#ff0000'/></svg>");
    // Makes the layer a texture that others can show as '@menu', instead of a part of the final
    // picture.
    manager.GetLayers().Find(1)->isRenderTarget = true;
    AddScreen("inner",
              "<component type='ComponentTexture' Id='drawing'><property name='texture' value='half.svg'/>"
              "<property name='position' value='400,300,0'/></component>"
              "<component type='ComponentRenderTarget' Id='shown'><property name='position' value='400,300,0'/>"
              "<property name='renderTargetLayerName' value='menu'/></component>");
    Show("inner");
    AddScreen("outer", "<component type='ComponentTexture' Id='layer'><property name='texture' value='@menu'/>"
                       "<property name='layerName' value='top'/></component>");
    Show("outer");
    Draw();
    RunFrames();
    Draw();
    EXPECT_EQ(At(425, 350), Colour{0}); // the layer itself isn't visible there
    // The texture '@menu' shows the area of the render target, which starts at 400,300. So this is
    // the place 425,350 of the inner screen, in the red left half of the drawing. The next check
    // falls into its empty right half.
    EXPECT_EQ(At(25, 50), ColourRed);
    EXPECT_EQ(At(75, 50), Colour{0});
}
TEST_F(InterfacePicture, ReplacesAPictureFromAnAtlas)
{
    manager.GetTextures().provider = {};
    AddFile("red.svg", "<svg viewBox='0 0 10 10'><rect x='0' y='0' width='10' height='10' fill='#ff0000'/></svg>");
    // The name has two parts, the atlas and the picture in it. This test adds no such atlas, so
    // the component starts without its picture.
    ComponentScreen& screen = ShowContents("<component type='ComponentTexture' Id='a'>"
                                           "  <property name='texture' value='some.atlas#coin'/></component>");
    // The new name is a file of its own. Nothing of the earlier atlas may get in its way.
    screen.FindComponent<ComponentTexture>("a")->texture = "red.svg";
    RunFrames();
    Draw();
    EXPECT_EQ(At(50, 50), ColourRed);
}

TEST_F(InterfacePicture, LoadsPicturesAgainForAFinerScreen)
{
    UITextures& textures = manager.GetTextures();
    textures.SetDownScale(2);
    // Counts how often the textures ask for a picture, which shows whether one was loaded again.
    int loaded = 0;
    textures.provider = [&](const AsciiString&)
    {
        ++loaded;
        return renderer.MakeTexture(1, 1, {0xFFFFFFFF});
    };
    ShowContents("<component type='ComponentTexture' Id='picture'><property name='texture' value='p.png'/></component>"
                 "<component type='ComponentPolygon' Id='shape'><property name='texture' value='q.png'/></component>");
    // One for each of the two components.
    EXPECT_EQ(loaded, 2);
    GetRenderer().SetViewport({0, 0, 1600, 1200});
    RunFrames(2);
    // With a down scale of 2, the larger viewport alone is no reason to load anything again.
    EXPECT_EQ(loaded, 2);
    textures.SetDownScale(1);
    GetRenderer().SetViewport({0, 0, 2400, 1800});
    RunFrames(2);
    // After the change to full scale, both pictures are fetched once more, that of the polygon
    // included. Scale and viewport change together here, so the test doesn't tell which of them
    // has set it off.
    EXPECT_EQ(loaded, 4);
}

TEST_F(InterfacePicture, RepeatsPicturesInTheirOwnSizeOnCoarseScreens)
{
    UITextures& textures = manager.GetTextures();
    textures.provider = {};
    textures.SetDownScale(2);
    const AllocatedTextureImage tile(PixelFormatRgba8, 64, 32);
    files->Add("tile.tex", TextureWriter::WriteTex3Format(tile));
    ComponentScreen& screen =
        ShowContents("<component type='ComponentTexture' Id='tiled'><property name='texture' value='tile.tex'/>"
                     "<property name='width' value='160'/><property name='autoTilingEnabled' value='true'/>"
                     "</component>");
    // The tile is 64 by 32 and the component 160 by 100, so 160 / 64 gives 2.5 and 100 / 32 gives
    // 3.125 repeats. With the halved size of the loaded texture it would be twice as many.
    EXPECT_EQ(screen.FindChild("tiled")->GetTexCoordRect(), (Rectangle{0, 0, 2.5f, 3.125f}));
    textures.SetDownScale(1);
}

TEST_F(InterfacePicture, ShowsFilesThatTheAtlasLacks)
{
    manager.GetTextures().provider = {};
    const auto atlas = MakeSmart<TextureAtlas>(64, 64, 0, TextureAtlas::Format::Rgba8);
    // Four bytes for each of the 8 by 8 pixels. The key must be made from the same name that
    // follows the '#' in the texture property.
    atlas->AddImage(std::vector<std::byte>(8 * 8 * 4), 8, 8, AtlasKey::FromName("star.tex"));
    files->Add("menu.atlas", atlas->Save(std::vector<AsciiString>(1)));
    files->Add("coin.tex", TextureWriter::WriteTex3Format(AllocatedTextureImage(PixelFormatRgba8, 64, 32)));
    AddFile("half.svg", "<svg viewBox='0 0 10 10'><rect x='0' y='0' width='5' height='10' fill='#ff0000'/></svg>");
    ComponentScreen& screen = ShowContents("<component type='ComponentTexture' Id='icon'>"
                                           "<property name='texture' value='menu.atlas#star.tex'/></component>");
    auto& icon = static_cast<ComponentTexture&>(*screen.FindChild("icon"));
    // The size is that of the picture, not the 64 by 64 of the atlas around it.
    EXPECT_EQ(icon.GetHandler().GetSize(), (Vector2{8, 8}));
    // This name isn't in the atlas that the icon has used so far, so the file itself has to be
    // loaded, and the size changes with it.
    icon.texture = AsciiString("coin.tex");
    RunFrames();
    EXPECT_EQ(icon.GetHandler().GetSize(), (Vector2{64, 32}));
    icon.texture = AsciiString("half.svg");
    RunFrames();
    Draw();
    // The icon is 100 wide and the drawing is red in its left half.
    EXPECT_EQ(At(20, 50), ColourRed);
}

TEST_F(InterfacePicture, MergesDrawsWhereTheOrderIsFree)
{
    std::string rows;
    // Pictures and plain quads take turns, so in strict order no two neighbours can share a draw.
    for (int i = 0; i < 10; ++i)
        rows += Format("<component type='ComponentTexture' Id='row'><property name='position' value='0,{0},0'/>"
                       "<property name='texture' value='p.png'/></component><component type='ComponentQuad' Id='line'>"
                       "<property name='position' value='0,{0},0'/></component>",
                       i * 50)
                    .View();
    // All rows get the same texture object. Were a new one made for every request, the pictures
    // couldn't be merged.
    const SmartPtr<Texture2D> texture = renderer.MakeTexture(1, 1, {0xFFFFFFFF});
    manager.GetTextures().provider = [&](const AsciiString&) { return texture; };
    ComponentScreen& screen = ShowContents(
        "<component type='ComponentVisual' Id='list'><property name='height' value='600'/>" + rows + "</component>");
    EXPECT_EQ(Draw(), 20u);
    // Allows the children of the list to be drawn in another order, even though rows 50 apart
    // overlap here. All pictures then fit into one draw and all quads into another.
    static_cast<ComponentVisual*>(screen.FindChild("list"))->strictSortChildren = false;
    RunFrames();
    EXPECT_EQ(Draw(), 2u);
}

// A script or a damaged file can give a component any position.
TEST(DrawLevels, AcceptsPlacesThatAreNoNumbers)
{
    constexpr float None = std::numeric_limits<float>::quiet_NaN();
    constexpr float Far = std::numeric_limits<float>::infinity();
    DrawLevels levels;
    levels.Begin({0, 0, 800, 600}, 4);
    // Comparisons with such a number are false, and it has no valid integer form, so code that
    // sorts places into cells must handle it apart.
    levels.Place({None, None, None, None}, 0, true);
    levels.Place({-Far, 10, Far, 20}, 1, true);
    // The box overlaps the endless strip between 10 and 20 and must lie above it, on level 1. The
    // place without numbers doesn't push it any higher.
    EXPECT_EQ(levels.Place({0, 0, 50, 50}, 2, true), 1);
}

TEST_F(InterfacePicture, FillsHollowOutlines)
{
    struct Arrow : ComponentPolygon
    {
        void BuildPolygonPoints(std::vector<Vertex>& points) override
        {
            // An arrow head pointing right, with the fourth point drawn in to the middle.
            // Triangles that all start at the first point would also fill the hollow.
            for (const Vector2 point : {Vector2{0, 0}, {100, 50}, {0, 100}, {50, 50}})
            {
                points.emplace_back().position = {point.x, point.y, 0};
                points.back().colour = ColourWhite.ToFloats();
            }
        }
    };
    // The component is made in code, so the screen itself is empty and gets it as a child.
    ShowContents("").AddChild(GameCore::MakeEntity<Arrow>());
    RunFrames(2);
    Draw();
    EXPECT_EQ(At(70, 50), ColourWhite);
    EXPECT_EQ(At(30, 20), ColourWhite);
    EXPECT_EQ(At(30, 80), ColourWhite);
    EXPECT_EQ(At(30, 50), Colour{0}); // the notch
}

// All components of the library on two screens. To look at them, run with PICTURE=file.png
class Gallery : public InterfacePicture
{
protected:
    // The file system is shared by the whole process, so the destructor has to remove the folder
    // under the same name.
    Gallery() { FileSystem::GetInstance().Mount(MakeFolderRoot(PROJECT_FOLDER "/content/art", true), "art", 50); }
    ~Gallery() override { FileSystem::GetInstance().Unmount("art"); }

    // Copies a screen from the project's folder to where Show looks for it. ASSERT_TRUE requires a
    // function without a result, and when it fails, it ends only this helper, not the calling
    // test.
    void ShowGallery(const char* name)
    {
        manager.GetTextures().provider = {};
        const auto folder = MakeFolderRoot(PROJECT_FOLDER "/tests/content/ui/screens", true);
        const auto file = folder->Load(Format("{0}.uiscreen", name));
        ASSERT_TRUE(file);
        AddFile(Format("interfacetest/screens/{0}.uiscreen", name), AsText(*file));
        Show(name);
    }
};

TEST_F(Gallery, ShowsButtonsPicturesAndLayouts)
{
    {
        // The braces end the edits before the screen is built. The first entry is plain text
        // without the fields that the second one has.
        VelloUI::DataSourceEdit bars = VelloUI::DataSource::GetOrCreate("gallery")->Edit().Child("bars");
        bars.Append("no bar");
        VelloUI::DataSourceEdit bar = bars.Append(Json::objectValue);
        bar.Child("length").Set(250);
        bar.Child("colour").Set("60,200,255,255");
    }
    ShowGallery("gallery");
    const ComponentScreen& screen = *manager.FindScreen("gallery");
    Press({300, 240}); // keeps a button pressed
    // The same proportions as 800 by 600, then a narrower and a wider screen. The button stays
    // pressed through all of them.
    for (const auto& [width, height] : {std::pair{1200, 900}, {700, 900}, {1334, 617}})
    {
        Resize(width, height);
        EXPECT_LE(Draw(), 50u);
        const Rectangle frame = screen.FindChild("frame")->GetScreenRect();
        // The smaller ratio fits the whole frame into the screen. For 700 by 900 it is 0.875,
        // which gives 700 by 525 with equal bands above and below.
        const float scale = std::min(float(width) / 800, float(height) / 600);
        EXPECT_TRUE(NearlyEqual(frame.Size(), Vector2{800, 600} * scale, 0.5f));
        EXPECT_TRUE(NearlyEqual(frame.Centre(), Vector2{float(width), float(height)} / 2, 0.5f));
        struct Case
        {
            const char* component;
            Colour colour;
        };
        for (const Case& c : {Case{"bar", Colour::FromBytes(60, 200, 255)}, // bound to data
                              {"flow 2", Colour::FromBytes(160, 120, 160)},
                              {"anchored", Colour::FromBytes(60, 120, 255)},
                              {"polygon", Colour::FromBytes(255, 200, 60)}})
        {
            // The place is looked up for every size, since the layout has moved the components.
            const Vector2 centre = screen.FindDescendant(c.component)->GetScreenRect().Centre();
            EXPECT_EQ(At(int(centre.x), int(centre.y)), c.colour) << c.component << " in " << width << " x " << height;
        }
    }
    // Gives the picture its usual size back.
    Resize(800, 600);
}

TEST_F(Gallery, ShowsWidgets)
{
    ShowGallery("gallery_widgets");
    // Gives the widgets time to settle before they are drawn.
    RunFrames(40);
    Draw();
    EXPECT_EQ(At(45, 100), Colour::FromBytes(20, 24, 48)); // the meter, above its level
    // Further down the same meter is filled, which shows as a strong green.
    EXPECT_GT(At(45, 200).Green(), 190);
    EXPECT_EQ(At(456, 96), At(640, 96)); // no glow without the focus
}

// All components with pages, with a list filled by data
TEST_F(InterfacePicture, ShowsTheGalleryOfPages)
{
    FileSystem& system = FileSystem::GetInstance();
    system.Mount(MakeFolderRoot(PROJECT_FOLDER "/content", true), "fonts", 50);
    system.Mount(MakeFolderRoot(PROJECT_FOLDER "/content/art", true), "art", 50);
    manager.GetTextures().provider = {};
    // Takes the real text styles from the mounted content and puts them where the test's screens
    // look for styles. One that can't be loaded is left out.
    for (const AsciiString style : {"text", "title"})
        if (const auto text = system.Load("ui/styles/" + style + ".uistyle"))
            AddFile("interfacetest/styles/" + style + ".uistyle", AsText(*text));
    FontSystem::GetInstance().GetFamily({}).defaultFont = "fonts/dosis.otf";
    for (const auto& [name, price, isSold] :
         {std::tuple{"hat", 20, false}, {"lamp", 90, true}, {"cape", 30, false}, {"kite", 25, false}})
    {
        Json::Value entry;
        entry["name"] = name;
        entry["price"] = price;
        entry["isSold"] = isSold;
        VelloUI::DataSource::GetOrCreate("gallery_pages")->Edit().Child("goods").Append(entry);
    }
    const ComponentScreen& screen = ShowGallery("gallery_pages");
    RunFrames(30);
    EXPECT_LE(Draw(), 60u);
    std::string names;
    // A page that is missing is skipped, so the comparison below fails with a shorter list instead
    // of reading through null.
    for (const char* page : {"@prices[0].name", "@prices[1].name", "@prices[2].name"})
        if (const auto* text = screen.FindComponent<ComponentText>(page))
            names += text->GetText() + " ";
    // The lamp is sold and left out. The others come by falling price: 30, 25 and 20.
    EXPECT_EQ(names, "cape kite hat ");
    // The screen goes first, with a frame to let go of it, and only then the folders its pictures
    // and font came from.
    manager.RemoveScreenByName("gallery_pages");
    RunFrames();
    system.Unmount("art");
    system.Unmount("fonts");
}
}
