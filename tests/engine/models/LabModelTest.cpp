/*
 * Imports a small glTF figure and altered copies of it, then draws it, plays its clips and
 * scripts, and feeds the importer broken text. Files live in a root in memory that the fixture
 * mounts, so a test can add a changed file under a new name and import it like a real one. Import
 * takes the name without its extension and gives a null pointer on refusal. Where messages are
 * expected, the log goes to a counting or silent sink, and the former sink is put back afterwards.
 */
#include "engine/core/FileRoots.h"
#include "engine/core/Log.h"
#include "engine/models/LabModelInstance.h"
#include "engine/render/Texture2DRenderTarget.h"
#include "engine/render/TextureLibrary.h"
#include "engine/render/TextureWriter.h"
#include "engine/render/decoders/ImageDecoders.h"
#include "platform/gpu/Resources.h"
#include "tests/engine/render/RendererFixture.h"
#include "tests/support/AllocationCounter.h"
#include "tests/support/PictureDifference.h"

using namespace Tavrel;

namespace
{
class LabModelTest : public RendererFixture
{
protected:
    LabModelTest()
    {
        auto memory = MakeMemoryRoot();
        // Taken before the move, as the file system owns the root from then on; the pointer holds
        // until the destructor unmounts it.
        files = memory.get();
        FileSystem::GetInstance().Mount(std::move(memory), "lab model test", 100);
        for (const char* name : {"figure.gltf", "figure.bin", "figure.png", "two colours.png"})
            files->Add(name, *MakeFolderRoot(PROJECT_FOLDER "/tests/engine/models/figure", true)->Load(name));
    }
    ~LabModelTest() override { FileSystem::GetInstance().Unmount("lab model test"); }

    void AddText(const AsciiString& path, std::string_view text)
    {
        const auto bytes = std::as_bytes(std::span(text));
        files->Add(path, {bytes.begin(), bytes.end()});
    }
    std::string ReadFigure() const
    {
        const FileBytes bytes = *files->Load("figure.gltf");
        return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
    }

    MemoryRoot* files;
};

// Changes the first match alone. A missing match fails the test, since otherwise an edited figure
// would quietly be tested unchanged.
std::string Replace(std::string text, std::string_view from, std::string_view to)
{
    const size_t place = text.find(from);
    EXPECT_NE(place, text.npos) << from;
    return place == text.npos ? text : text.replace(place, from.size(), to);
}

int lineCount = 0;
void CountLine(std::string_view) { ++lineCount; }
}

// The picture next to the file shows its tenth frame, rendered by the modelling program.
TEST_F(LabModelTest, LooksAsInTheModellingProgram)
{
    const SmartPtr<LabModel> model = LabModel::Import("figure");
    ASSERT_TRUE(model);
    for (const AsciiString& name : model->GetTextureNames())
        model->SetTexture(name, GetTextureLibrary().LoadTextureByPath(name));
    LabModelInstance figure(model);
    figure.Start();
    figure.Update(10.0f / 24);
    ModelCamera camera;
    ASSERT_TRUE(figure.GetCamera(camera));
    camera.aspect = 2;

    Texture2DRenderTarget picture(256, 128);
    ModelRenderer renderer;
    DrawFrame(
        [&]
        {
            ASSERT_TRUE(picture.BeginCapture({}));
            renderer.Begin(camera, {}, 0);
            figure.Draw(renderer);
            renderer.End();
            picture.EndCapture(nullptr);
        });
    std::vector<std::byte> pixels = picture.GetGpuTexture()->ReadPixels();
    // Makes the alpha byte of each four-byte pixel opaque, so that the cleared background doesn't
    // count as a difference.
    for (size_t i = 3; i < pixels.size(); i += 4)
        pixels[i] = std::byte(255); // the background
    const FileBytes file = *files->Load("figure.png");
    const std::unique_ptr<TextureImage> expected = DecodeImage(file);
    ASSERT_TRUE(expected);
    const PictureDifference difference = ComparePictures(expected->GetImage(0, 0), pixels, 256);
    EXPECT_LT(difference.mean, 1.5) << "edges are smooth there and not here";
    EXPECT_LT(difference.worst, 30);
}

TEST_F(LabModelTest, PlaysClipsAndScriptsWithoutAskingForMemory)
{
    // The press script holds while mood is glad. The condition x==1 fails because getVariable
    // answers any name with mood, so "never" stays out of the commands.
    std::string text = Replace(ReadFigure(), "\"name\" : \"head\",",
                               R"("name" : "head", "extras" : {"on_press mood==glad" : "wave;jump", "on_init" : "hello",
                                  "radius" : 2, "nodes" : "body;", "on_init x==1" : "never"},)");
    text = Replace(text, "\"animations\" : [\n        {",
                   R"("animations" : [ { "extras" : {"play_on" : "go", "play_mode" : "one_shot", "on_frame 12" : "half",
                      "on_finished" : "done", "on_start" : "begun"},)");
    AddText("scripted.gltf", text);
    const SmartPtr<LabModel> model = LabModel::Import("scripted");
    ASSERT_TRUE(model);
    LabModelInstance figure(model);
    AsciiString commands;
    AsciiString mood = "sad";
    figure.onCommand = [&](const AsciiString& command)
    {
        commands += command + " ";
        // Sends an event from within Update, while the figure is going through its scripts; the
        // run has to carry on to "done".
        if (command == "half")
            figure.SendEvent("nothing waits for this");
    };
    figure.getVariable = [&](const AsciiString&) { return mood; };
    const int head = model->FindNode("head");
    EXPECT_EQ(model->nodeScripts[size_t(head)].radius, 2);
    EXPECT_EQ(model->nodeScripts[size_t(head)].nodes, std::vector<AsciiString>{"body"});

    figure.Start();
    // Mood is still sad, so this press gives no command; the next one gives "wave" and "jump".
    figure.Press(head);
    mood = "glad";
    figure.Press(head);
    const Matrix44 before = figure.GetNodeMatrix(head);
    figure.Update(0.5f);
    EXPECT_EQ(figure.GetNodeMatrix(head), before) << "nobody has started the clip";
    figure.SendEvent("go");
    figure.Update(0.25f);
    EXPECT_NE(figure.GetNodeMatrix(head), before);
    // Counted once the clip is running. The ten steps lead from 0.25 to 0.35 s, short of frame 12
    // at 0.5 s, so no command makes the string grow meanwhile.
    const uint64_t allocations = CountAllocations();
    for (int i = 0; i < 10; ++i)
        figure.Update(0.01f);
    EXPECT_EQ(CountAllocations(), allocations);
    figure.Update(1);
    EXPECT_EQ(commands, "hello wave jump begun half done ");
    EXPECT_EQ(figure.GetNodeMatrix(head), before) << "after its end";

    AddText("looping.gltf", Replace(Replace(text, "one_shot", "loop"), "on_frame 12", "on_frame 0"));
    const SmartPtr<LabModel> looping = LabModel::Import("looping");
    ASSERT_TRUE(looping);
    LabModelInstance dancer(looping);
    int rounds = 0;
    dancer.onCommand = [&](const AsciiString& command) { rounds += command == "half"; };
    dancer.SendEvent("go");
    // Steps of 0.9 lengths reach 0.9, 1.8 and 2.7. Frame 0 is passed at the start and again at 1
    // and 2, which makes three rounds.
    for (int i = 0; i < 3; ++i)
        dancer.Update(looping->animations[0].duration * 0.9f);
    EXPECT_EQ(rounds, 3);
}

TEST_F(LabModelTest, ReadsNodesThatHaveMatrices)
{
    // The matrices are taken apart into a key and put together again. The second is a quarter turn
    // with scales 2, 2 and 3. The half turn has a diagonal sum of -1, where the w of a quaternion
    // is 0 and can't be divided by. The last has determinant -1, so a scale has to be negative.
    const Matrix44 matrices[] = {Matrix44::Translation({3, 4, 5}),
                                 {{0, 2, 0, 0, -2, 0, 0, 0, 0, 0, 3, 0, 0, 0, 0, 1}},
                                 {{0, 1, 0, 0, 1, 0, 0, 0, 0, 0, -1, 0, 0, 0, 0, 1}},               // half a turn
                                 {{-1, 0, 0, 0, 0, 0.6f, 0.8f, 0, 0, -0.8f, 0.6f, 0, 7, 0, 0, 1}}}; // mirrored
    for (const Matrix44& matrix : matrices)
    {
        std::string numbers;
        for (const float part : matrix.m)
            numbers += std::to_string(part) + ",";
        numbers.pop_back();
        AddText("matrix.gltf", R"({"asset":{"version":"2.0"},"nodes":[{"matrix":[)" + numbers + "]}]}");
        const SmartPtr<LabModel> model = LabModel::Import("matrix");
        ASSERT_TRUE(model);
        const Matrix44 read = model->nodeTransforms[0].key.ToMatrix();
        for (size_t i = 0; i < std::size(read.m); ++i)
            EXPECT_NEAR(read.m[i], matrix.m[i], 1e-5f) << numbers;
    }
}

TEST_F(LabModelTest, FindsExtraTexturesInItsFolderAlone)
{
    files->Add("shades.tex", TextureWriter::WriteTex3Format(AllocatedTextureImage(PixelFormatRgba8, 1, 1)));
    // The first name leads out of the folder: it is refused with one line in the log and its slot
    // stays empty, yet the second name keeps its own slot, Toon.
    AddText("extra.gltf", Replace(ReadFigure(), "\"name\" : \"body\",\n            \"pbr",
                                  R"("name" : "body", "extras" : {"extra_textures" : "../shades;shades"}, "pbr)"));
    const LogSink former = SetLogSink(CountLine);
    lineCount = 0;
    const SmartPtr<LabModel> model = LabModel::Import("extra");
    // Put back before the first ASSERT, which leaves the test at once when it fails.
    SetLogSink(former);
    ASSERT_TRUE(model);
    const MeshMaterial& material = model->primitives.at(0).material;
    EXPECT_EQ(material.textures[MeshMaterial::SecondDiffuse].name, "");
    EXPECT_EQ(lineCount, 1) << "for the one outside";
    EXPECT_EQ(material.textures[MeshMaterial::Toon].name, "shades.tex");
}

TEST_F(LabModelTest, RefusesDamagedAndHostileFiles)
{
    const std::string whole = ReadFigure();
    // Pairs of a text to find and its replacement, one fault a file: paths outside the folder,
    // sizes and indices beyond the data, a node that is its own ancestor, a joint that doesn't
    // exist and unclosed JSON.
    const std::pair<std::string_view, std::string_view> faults[] = {
        {"\"uri\" : \"figure.bin\"", "\"uri\" : \"../figure.bin\""},
        {"\"uri\" : \"figure.bin\"", "\"uri\" : \"/etc/passwd\""},
        {"\"byteLength\" : 28352", "\"byteLength\" : 4000000000"},
        {"\"count\" : 24", "\"count\" : 1000000"},
        {"\"bufferView\" : 1", "\"bufferView\" : 99"},
        {"\"POSITION\" : 0", "\"POSITION\" : -7"},
        {"\"name\" : \"head\",", "\"name\" : \"head\", \"children\" : [3],"}, // its own grandparent
        {"\"joints\" : [", "\"joints\" : [77, "},
        {"\"scene\" : 0,", "\"scene\" : 0, \"extras\" : ["},
    };
    const LogSink former = SetLogSink(CountLine);
    for (int number = 0; const auto& [from, to] : faults)
    {
        lineCount = 0;
        const AsciiString name = Format("fault{0}", ++number); // the log says the same thing once
        AddText(name + ".gltf", Replace(whole, from, to));
        EXPECT_FALSE(LabModel::Import(name)) << to;
        EXPECT_GT(lineCount, 0) << to;
    }
    SetLogSink(former);
}

TEST_F(LabModelTest, SurvivesEveryCutAndChange)
{
    const std::string whole = ReadFigure();
    const LogSink former = SetLogSink([](std::string_view) {});
    for (size_t i = 0; i < whole.size(); i += 97)
    {
        AddText("cut.gltf", whole.substr(0, i));
        // A cut file is no complete JSON and must be refused, even the empty one at 0.
        EXPECT_FALSE(LabModel::Import("cut"));
        for (const char other : {'9', '-', '"'})
        {
            std::string changed = whole;
            changed[i] = other;
            AddText("changed.gltf", changed);
            // A changed byte may still leave a valid file, so either result will do, but a model
            // that loads has to stand an update.
            if (const SmartPtr<LabModel> model = LabModel::Import("changed"))
                LabModelInstance(model).Update(0.1f);
        }
    }
    SetLogSink(former);
}
