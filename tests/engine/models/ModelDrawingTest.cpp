/*
 * Draws small squares built in memory and compares single pixels. ModelWriter puts together the
 * bytes of a model, the fixture's root in memory serves them as a file, and a reader turns them
 * into a model whose instance is drawn between Begin and End of the renderer. With the fixture's
 * camera one unit at z = 0 is four pixels, so expected colours follow from plain coordinates.
 * Colours are numbers with alpha in the top byte, then red, green and blue.
 */
#include "engine/core/FileRoots.h"
#include "engine/models/MeshModelInstance.h"
#include "engine/models/SkinnedModelInstance.h"
#include "tests/engine/models/ModelWriter.h"
#include "tests/engine/render/RendererFixture.h"
#include "tests/support/AllocationCounter.h"

using namespace Tavrel;

namespace
{
constexpr uint32_t Black = 0xFF000000;
constexpr uint32_t Red = 0xFFFF0000;
constexpr uint32_t Green = 0xFF00FF00;

// A square of 2 x 2 units, facing +z
void AddSquare(ModelWriter& file, std::string_view name, std::initializer_list<float> colour, float z = 0)
{
    // At a self-illumination of 100 the colour shows as it is, though the fixture sets up no
    // lights.
    file.Text("Name").Text(name).Text("diffuse").Floats(colour).Text("selfilluminationlevel").Floats({100});
    file.Text("verts").Floats({6, 0});
    for (const Vector3 corner : {Vector3{-1, -1, z}, {1, -1, z}, {1, 1, z}, {-1, -1, z}, {1, 1, z}, {-1, 1, z}})
        file.Vertex(corner);
}

// A picture of 64 x 32 pixels that shows heights from -4 to 4, and -8 to 8 from left to right
class ModelDrawingTest : public RendererFixture
{
protected:
    ModelDrawingTest()
    {
        auto memory = MakeMemoryRoot();
        files = memory.get();
        FileSystem::GetInstance().Mount(std::move(memory), "model test", 100);
        // At distance 4 a view of 90 degrees shows 4 * tan(45°) = 4 units up and down, and twice
        // that to the sides.
        camera = {.place = ModelCamera::LookAt({0, 0, 4}, {}), .fieldOfView = 1.5707964f, .aspect = 2};
    }
    ~ModelDrawingTest() override { FileSystem::GetInstance().Unmount("model test"); }

    template <typename... Instance>
    void Draw(Instance&... instances)
    {
        DrawFrame(
            [&]
            {
                renderer.Begin(camera, lights, 0);
                (instances.Draw(renderer), ...);
                renderer.End();
            });
    }
    // 64 pixels for 16 units make 4 a unit, from the centre at 32, 16; rows count downwards, so y
    // is turned round.
    uint32_t ColourAt(float x, float y) const { return Pixel(int(32 + 4 * x), int(16 - 4 * y)); }

    MemoryRoot* files;
    ModelRenderer renderer;
    ModelCamera camera;
    ModelLights lights;
};
}

TEST_F(ModelDrawingTest, ShowsNearFacesFromTheirFront)
{
    ModelWriter file;
    AddSquare(file, "far", {255, 0, 0});
    AddSquare(file, "near", {0, 255, 0}, 1);
    file.Text("matrix0").Floats({0.5f, 0, 0, 0, 0.5f, 0, 0, 0, 1, 0, 0, 0});
    files->Add("squares.binmodel", file.TakeBytes());
    MeshModelInstance squares(MeshModel::Read("squares.binmodel"));
    squares.world = Matrix44::Translation({3, 0, 0});
    Draw(squares);
    // The matrix makes the near square span 2.5 to 3.5 at z = 1, 3 units from the camera, where
    // things appear 4/3 as large: x from 3.33 to 4.67 and y up to 0.67. Thus a height of 0.2 shows
    // green and 0.8 the red one behind.
    EXPECT_EQ(ColourAt(2.2f, 0), Red);
    EXPECT_EQ(ColourAt(3.6f, 0.2f), Green); // half as large
    EXPECT_EQ(ColourAt(3.6f, 0.8f), Red);
    EXPECT_EQ(ColourAt(0, 0), Black);

    squares.materials[1].opacity = 0.5f;
    Draw(squares);
    EXPECT_EQ(ColourAt(3.6f, 0.2f), 0xFF7F8000) << "half of both";

    // A mirror turns the order of a triangle's corners round; the face must still count as its
    // front.
    squares.world = Matrix44::Scale({-1, 1, 1}) * squares.world;
    Draw(squares);
    EXPECT_EQ(ColourAt(2.2f, 0), Red) << "mirrored";
    squares.world = Matrix44::Scale({1, 1, -1}) * squares.world;
    Draw(squares);
    EXPECT_EQ(ColourAt(3, 0), Black) << "from behind";
    squares.materials[0].isTwoSided = true;
    Draw(squares);
    EXPECT_EQ(ColourAt(3, 0), Red);
}

TEST_F(ModelDrawingTest, MovesSkinnedModelsWithoutAskingForMemory)
{
    ModelWriter file;
    file.Text("Version").Floats({2});
    AddSquare(file, "flag", {255, 0, 0});
    file.Text("SKINMODIFIER").Word(6);
    // One influence a vertex: bone 1, the pole, with weight 1. Place 0 belongs to the scene root.
    for (int i = 0; i < 6; ++i)
        file.Word(1).Word(1).Floats({1});
    AddSquare(file, "flag_lod_1", {0, 255, 0});
    file.Text("SKINMODIFIER").Word(6);
    for (int i = 0; i < 6; ++i)
        file.Word(1).Word(1).Floats({1});
    file.Text("BONES").Floats({1}).Text("pole").Text("-sceneroot-").Identity().Identity();
    files->Add("flag.mesh", file.TakeBytes());

    ModelWriter wave; // up by 2 in the second of two frames
    wave.Text("Version").Floats({1}).Text("Bones").Word(1).Word(0).Text("pole").Text("-sceneroot-");
    wave.Text("FrameCount").Word(2);
    // A frame of a bone is a rotation of four numbers, a scale of three and a place of three.
    for (const float y : {0.0f, 2.0f})
        wave.Floats({0, 0, 0, 1, 1, 1, 1, 0, y, 0});
    files->Add("wave.anim", wave.TakeBytes());

    const SmartPtr<SkinnedModel> model = SkinnedModel::Read("flag.mesh");
    ASSERT_TRUE(model);
    EXPECT_FALSE(SkinnedModelInstance::Create(model)) << "without an animation";
    ASSERT_TRUE(model->AttachAnimation(SkeletalAnimation::Read("wave.anim")));
    const SmartPtr<SkinnedModelInstance> flag = SkinnedModelInstance::Create(model);
    EXPECT_EQ(flag->GetHighestLevel(), 1);
    flag->world = Matrix44::Scale({0.9f, 0.9f, 0.9f});
    Draw(*flag);
    EXPECT_EQ(ColourAt(0, 0.2f), Green) << "small on the screen";
    // The second frame lifts the flag by 2, which the world scale makes 1.8: it now covers 0.9 to
    // 2.7, so 0.2 is empty and 2 is green.
    flag->Update(1.0f / 60);
    Draw(*flag);
    EXPECT_EQ(ColourAt(0, 0.2f), Black);
    EXPECT_EQ(ColourAt(0, 2), Green);

    camera.place = ModelCamera::LookAt({0, 2, 1.5f}, {0, 2, 0});
    Draw(*flag);
    EXPECT_EQ(ColourAt(0, 0), Red) << "near enough for the finer mesh";

    const auto drawFrame = [&]
    {
        flag->Update(1.0f / 60);
        renderer.Begin(camera, lights, 0);
        flag->Draw(renderer);
        renderer.End();
    };
    // A hundred draws in a frame of their own let buffers grow to their full size first. The
    // measured frame draws half as many and must not allocate.
    DrawFrame(
        [&]
        {
            for (int i = 0; i < 100; ++i)
                drawFrame();
        });
    DrawFrame(
        [&]
        {
            const uint64_t before = CountAllocations();
            for (int i = 0; i < 50; ++i)
                drawFrame();
            EXPECT_EQ(CountAllocations(), before);
        });
}

TEST_F(ModelDrawingTest, ChoosesShadersByMaterialsAndLights)
{
    ModelWriter file;
    AddSquare(file, "square", {255, 0, 0});
    files->Add("square.binmodel", file.TakeBytes());
    MeshModelInstance square(MeshModel::Read("square.binmodel"));
    MeshMaterial& material = square.materials[0];
    const auto draw = [&]
    {
        Draw(square);
        return ColourAt(0, 0);
    };

    const SmartPtr<Texture2D> half = MakeTexture(1, 1, {0xFF808080});
    // Without light of its own the square takes its brightness from the shade texture: red 0xFF at
    // 0x80 of 0xFF gives 0x80.
    material.selfIllumination = 0;
    lights.shades = half;
    lights.shadeLevel = 1;
    EXPECT_EQ(draw(), 0xFF800000) << "in the shade";
    lights.omniCount = 1;
    lights.omnis[0] = {.place = {0, 0, 1}, .reach = 4, .colour = {1, 1, 1}};
    EXPECT_EQ(draw(), Red) << "with a lamp before it";
    lights.omniCount = 0;
    material.textures[MeshMaterial::Toon] = {"white", MakeTexture(1, 1, {~0u})};
    EXPECT_EQ(draw(), Red) << "with shades of its own";
    material.textures[MeshMaterial::Diffuse] = {"half", half};
    EXPECT_EQ(draw(), 0xFF800000) << "with a picture";
    material.rimColour = {0, 0, 1};
    material.rimScale = 1;
    EXPECT_EQ(draw() & 0xFF, 0xFFu) << "with a rim that is everywhere";
    material.rimScale = 0;

    // The shine comes from the camera's place, so its reflection off the square returns to the
    // viewer and lifts blue, which plain red lacks, with the three methods.
    lights.shinePlace = {0, 0, 4};
    material.specularLevel = 1;
    for (const char* method : {"", "mathbasedperpixel", "imagebasedperpixel_faceted"})
    {
        material.specularMethod = method;
        EXPECT_GT(draw() & 0xFF, 0xF0u) << method;
    }
    material.textures[MeshMaterial::GlossMap] = {"black", MakeTexture(1, 1, {Black})};
    EXPECT_EQ(draw() & 0xFF, 0u) << "where nothing shines";

    material.textures[MeshMaterial::Diffuse] = {"holes", MakeTexture(1, 1, {0x00FFFFFF})};
    material.hasAlphaTest = true;
    EXPECT_EQ(draw(), Black) << "through a hole";
    material.textures[MeshMaterial::SecondDiffuse] = {"half", half};
    material.hasAlphaTest = false;
    material.scrollU = 1;
    EXPECT_EQ(draw() & 0xFFFF, 0u) << "with a second picture";
    for (const ModelPass pass : {ModelPass::Depth, ModelPass::Wireframe})
    {
        DrawFrame(
            [&]
            {
                renderer.Begin(camera, lights, 0.5f);
                square.Draw(renderer);
                renderer.End(pass);
            });
        // Counts along one row of 16 pixels. The two sides and the diagonal of the wire square
        // cross it, about three red ones; the depth pass leaves no red at all.
        int redPixels = 0;
        for (int x = -8; x < 8; ++x)
            redPixels += ColourAt(float(x) / 4, 0.5f) == Red;
        EXPECT_EQ(redPixels > 0, pass == ModelPass::Wireframe);
        EXPECT_LT(redPixels, 4) << "edges alone";
    }
}

TEST(ModelVariant, NamesItsShaderDefines)
{
    MeshMaterial material;
    material.specularLevel = 0.01f;
    const auto defines = [&](const ModelLook& look)
    {
        AsciiString text;
        for (const AsciiString& define : GetVariantDefines(GetVariantKey(look)))
            text += define + " ";
        return text;
    };
    // Five lamps are cut to three. A specular level above 0, however small, brings in the define
    // for shine; the depth pass below drops both.
    EXPECT_EQ(defines({.material = material, .omniLights = 5}),
              "USE_STATIC USE_PP_LIGHTING OMNILIGHT_COUNT 3 USE_IMAGE_BASED_LIGHTING ");
    EXPECT_EQ(defines({.material = material, .pass = ModelPass::Depth, .isSkinned = true, .boneWeights = 4}),
              "USE_SKINNING BONEWEIGHTS_USED_4 MAX_BONES_TOTAL 60 USE_DEPTH_RENDERING ");
}
