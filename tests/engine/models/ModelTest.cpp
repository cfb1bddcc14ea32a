/*
 * Writes small model and animation files into a root in memory and checks what the readers make of
 * them: meshes, materials, triangle orders, the order of bones, batches for drawing and frames of
 * clips. The Make functions build the files, two of them with parameters that bend a parent or
 * bone name, and the last test cuts and changes the same files byte by byte. Places of bones count
 * the scene root as 0, so the first bone in a file is 1.
 */
#include "engine/core/FileRoots.h"
#include "engine/core/Format.h"
#include "engine/models/MeshModel.h"
#include "engine/models/SkinnedModel.h"
#include "tests/engine/models/ModelWriter.h"

#include <gtest/gtest.h>

using namespace Tavrel;

namespace
{
class ModelTest : public testing::Test
{
protected:
    ModelTest()
    {
        auto memory = MakeMemoryRoot();
        files = memory.get();
        FileSystem::GetInstance().Mount(std::move(memory), "model test", 100);
    }
    ~ModelTest() override { FileSystem::GetInstance().Unmount("model test"); }

    MemoryRoot* files;
};

// Two triangles, the second one closer to the viewer
FileBytes MakeStaticFile()
{
    ModelWriter file;
    file.Text("TessarineMesh").Text("VERSION").Floats({1}).Text("Name").Text("box");
    file.Text("diffuse").Floats({255, 0, 51}).Text("opacitylevel").Floats({50}).Text("diffusetex").Text("Wood.tex");
    // Seven corners make two triangles; the last one has no partners and is left out.
    file.Text("verts").Floats({7, 0});
    for (const Vector3 corner : {Vector3{0, 0, 5}, {3, 0, 5}, {0, 3, 5}, {0, 0, 1}, {3, 0, 1}, {0, 3, 1}, {9, 9, 9}})
        file.Vertex(corner);
    file.Text("matrix0").Matrix({10, 0, 0});
    // The scroll comes out negated, an unknown name is passed over together with its value, and a
    // texture called "none" counts as no texture.
    file.Text("TavrelMat").Floats({0}).Text("f_U_uvScrollMod").Floats({0.5f}).Text("F_unknown").Floats({3});
    file.Text("s_GlossMapTex").Text("shine.tex").Text("s_ToonTex").Text("none").Text("MatEnd");
    return file.TakeBytes();
}

// A triangle that follows an arm, and one without a skin
FileBytes MakeSkinnedFile(std::string_view parentOfHand = "arm", std::string_view parentOfArm = "-sceneroot-")
{
    ModelWriter file;
    file.Text("Version").Floats({2}).Text("Name").Text("hero").Text("verts").Floats({3, 0});
    file.Vertex({0, 0, 0}).Vertex({1, 0, 0}).Vertex({0, 1, 0});
    file.Text("SKINMODIFIER").Word(3);
    // Four influences of 0.5, 0.3, 0.1 and 0.1, one more than a vertex keeps. The last is dropped
    // and its 0.1 spread over the other three, so the first becomes 0.5 + 0.1 / 3.
    file.Word(4).Word(1).Floats({0.5f}).Word(2).Floats({0.3f}).Word(2).Floats({0.1f}).Word(1).Floats({0.1f});
    // The second vertex follows the arm alone. Bone 99 doesn't exist, so the third vertex falls
    // back to the root, which explains the 0 in the bones of the batch.
    file.Word(1).Word(2).Floats({1}).Word(1).Word(99).Floats({1});
    file.Text("Name").Text("hat").Text("verts").Floats({3, 0});
    file.Vertex({0, 0, 0}).Vertex({1, 0, 0}).Vertex({0, 0, 0});
    file.Text("BONES").Floats({2});
    // The hand stands before its parent, so a reader can't rely on parents coming first.
    file.Text("hand").Text(parentOfHand).Identity().Identity();
    file.Text("arm").Text(parentOfArm).Identity().Identity();
    return file.TakeBytes();
}

// All bones in order, with their parents unless that is the root
AsciiString DescribeBones(const SkinnedModel& model)
{
    AsciiString text;
    for (const size_t place : model.GetBoneOrder())
    {
        const SkinnedModel::Bone& bone = model.GetBones()[place];
        text += bone.parent == 0 ? bone.name : Format("{0}({1})", bone.name, model.GetBones()[bone.parent].name);
        text += ' ';
    }
    return text;
}

// Two frames: the arm moves to the right and takes the hand along, which also moves up.
FileBytes MakeAnimationFile(std::string_view lastBone = "hat")
{
    ModelWriter file;
    file.Text("TessarineAnimData").Text("Version").Floats({1}).Text("Bones").Word(3).Word(0);
    file.Text("arm").Text("-sceneroot-").Text("hand").Text("arm");
    file.Text(lastBone).Text("-sceneroot-").Text("FrameCount").Word(2);
    // Places are relative to the parent: in the second frame the arm is at 5, 0, 0 and the hand 0,
    // 5, 0 from it, thus at 5, 5, 0.
    for (const float moved : {0.0f, 5.0f})
        for (const Vector3 translation : {Vector3{moved, 0, 0}, {0, moved, 0}, {}})
            file.Floats({0, 0, 0, 1, 1, 1, 1, translation.x, translation.y, translation.z});
    return file.TakeBytes();
}
}

TEST_F(ModelTest, ReadsStaticModels)
{
    files->Add("box.binmodel", MakeStaticFile());
    const SmartPtr<MeshModel> model = MeshModel::Read("box.binmodel");
    ASSERT_TRUE(model);
    const MeshModel::Mesh& mesh = model->GetMeshes().at(0);
    EXPECT_EQ(mesh.name, "box");
    EXPECT_EQ(mesh.vertices[0].texCoord, (Vector2{0.5f, 0.75f}));
    EXPECT_EQ(mesh.material.diffuseColour, (Vector3{1, 0, 0.2f}));
    EXPECT_EQ(mesh.material.opacity, 0.5f);
    EXPECT_EQ(mesh.material.scrollU, -0.5f);
    EXPECT_EQ(model->GetTextureNames(), (std::vector<AsciiString>{"Wood.tex", "shine.tex"}));

    using Triangles = std::vector<MeshModel::Triangle>;
    // Both lists hold the same two triangles in opposite orders, so which one comes first depends
    // on the octant.
    EXPECT_EQ(mesh.trianglesByOctant[0], (Triangles{{0, 1, 2}, {3, 4, 5}}));
    EXPECT_EQ(mesh.trianglesByOctant[7], (Triangles{{3, 4, 5}, {0, 1, 2}}));

    // The second bake must change nothing. One bake takes x = 3 to 3 * 2 + 10 = 16; a repeated one
    // would give 42.
    for (int i = 0; i < 2; ++i)
        model->BakeNodeTransforms();
    EXPECT_EQ(mesh.vertices[1].position, (Vector3{16, 0, 10}));
    EXPECT_EQ(mesh.vertices[1].normal, Vector3::UnitZ);
    EXPECT_EQ(mesh.bounds.min, (Vector3{10, 0, 2}));
    EXPECT_EQ(mesh.loadedBounds.min, (Vector3{0, 0, 1}));
}

TEST_F(ModelTest, BindsSkinnedModelsToTheirBones)
{
    files->Add("hero.mesh", MakeSkinnedFile());
    const SmartPtr<SkinnedModel> model = SkinnedModel::Read("hero.mesh");
    ASSERT_TRUE(model);
    // Parents come before their children; hat is a bone added for the mesh that has no skin.
    EXPECT_EQ(DescribeBones(*model), "-sceneroot- arm hat hand(arm) ");
    files->Add("lost.mesh", MakeSkinnedFile("nobody"));
    EXPECT_EQ(DescribeBones(*SkinnedModel::Read("lost.mesh")), "-sceneroot- hand arm hat ");
    files->Add("circle.mesh", MakeSkinnedFile("arm", "hand"));
    // Arm and hand name each other as parent. The circle is cut at the hand, which goes to the
    // root, so ordering still ends.
    EXPECT_EQ(DescribeBones(*SkinnedModel::Read("circle.mesh")), "-sceneroot- hat hand arm(hand) ");

    const SkinnedModel::Mesh& hero = model->GetMeshes().at(0);
    ASSERT_EQ(hero.batches.size(), 1u);
    EXPECT_EQ(hero.batches[0].bones, (std::vector<uint32_t>{1, 2, 0}));
    const std::vector<BoneInfluence>& influences = hero.vertices[0].influences;
    ASSERT_EQ(influences.size(), SkinnedModel::MaxInfluences);
    EXPECT_FLOAT_EQ(influences[0].weight, 0.5f + 0.1f / 3);
    EXPECT_EQ(model->GetMeshes().at(1).indices, (std::vector<uint16_t>{0, 1, 0})) << "equal vertices are one";
}

TEST_F(ModelTest, DrawsAtMostSixtyBonesAtOnce)
{
    // Each triangle uses three bones of its own, 90 in total. The first batch is full after 20
    // triangles, or 60 indices, and the other 10 make the second.
    constexpr int TriangleCount = 30;
    ModelWriter file;
    file.Text("Name").Text("worm").Text("verts").Floats({3 * TriangleCount, 0});
    for (int i = 0; i < 3 * TriangleCount; ++i)
        file.Vertex({float(i), 0, 0});
    file.Text("SKINMODIFIER").Word(3 * TriangleCount);
    for (uint32_t i = 0; i < 3 * TriangleCount; ++i)
        file.Word(1).Word(i).Floats({1});
    file.Text("BONES").Floats({3 * TriangleCount});
    for (int i = 0; i < 3 * TriangleCount; ++i)
        file.Text(Format("bone{0}", i)).Text("-sceneroot-").Identity().Identity();
    files->Add("worm.mesh", file.TakeBytes());
    const SkinnedModel::Mesh mesh = SkinnedModel::Read("worm.mesh")->GetMeshes().at(0);
    ASSERT_EQ(mesh.batches.size(), 2u);
    EXPECT_EQ(mesh.batches[0].bones.size(), SkinnedModel::MaxBonesInBatch);
    EXPECT_EQ(mesh.batches[1].firstIndex, 60u);
    EXPECT_EQ(mesh.batches[1].indexCount, 30u);
    // Influences hold a bone's place in the list of the batch, not in the model.
    EXPECT_EQ(mesh.vertices[mesh.indices[60]].influences[0].bone, 0u) << "its place in the second batch";
}

TEST_F(ModelTest, MovesBonesByAnimations)
{
    files->Add("hero.mesh", MakeSkinnedFile());
    files->Add("run.anim", MakeAnimationFile());
    files->Add("other.anim", MakeAnimationFile("tail"));
    const Bundle::ModelReaders& readers = Bundle::modelReaders;
    const SmartPtr<Bundle::ModelContent> content = readers.readModel("hero.mesh", {.crowdRender = true});
    ASSERT_TRUE(content);
    for (const char* name : {"run.anim", "other.anim"})
        content->AddAnimation(readers.readAnimation(name));
    content->Finish();

    const auto& model = static_cast<const SkinnedModel&>(*content);
    ASSERT_EQ(model.GetClips().size(), 1u) << "the other one has no bone for the hat";
    const SkinnedModel::Clip& clip = model.GetClips()[0];
    constexpr size_t Hand = 1;
    std::vector<Matrix44> matrices;
    // Frames outside the clip are held at its ends: -3 gives the first and 7 the second.
    model.GetSkinMatrices(clip, -3, matrices);
    EXPECT_EQ(matrices[Hand], Matrix44::Identity);
    model.GetSkinMatrices(clip, 7, matrices);
    EXPECT_EQ(matrices[Hand], Matrix44::Translation({5, 5, 0}));
    EXPECT_EQ(clip.crowdFrames[0][1][1].position, (Vector3{6, 0, 0})) << "this vertex follows the arm alone";
}

TEST_F(ModelTest, ReadsMaterialsWithoutFrames)
{
    ModelWriter file;
    file.Text("MaterialAnim").Word(2).Word(0).Text("FrameCount").Word(3);
    files->Add("still.anim", file.TakeBytes());
    const auto animation = SkeletalAnimation::Read("still.anim");
    ASSERT_TRUE(animation);
    EXPECT_EQ(animation->GetFrameCount(), 3);
}

TEST_F(ModelTest, RefusesDamagedFiles)
{
    const auto read = [&](const FileBytes& bytes)
    {
        files->Add("damaged", bytes);
        MeshModel::Read("damaged");
        SkinnedModel::Read("damaged");
        SkeletalAnimation::Read("damaged");
    };
    // Cuts the file at each length from 0 and, separately, inverts the bits of each byte, so the
    // changed byte surely differs. Results are ignored; the readers just have to return.
    for (const FileBytes& whole : {MakeStaticFile(), MakeSkinnedFile(), MakeAnimationFile()})
        for (size_t i = 0; i < whole.size(); ++i)
        {
            read({whole.begin(), whole.begin() + ptrdiff_t(i)});
            FileBytes changed = whole;
            changed[i] ^= std::byte{0xff};
            read(changed);
        }
    files->Add("static", MakeStaticFile());
    EXPECT_FALSE(SkinnedModel::Read("static"));
}
