// 50 figures with 4,000 triangles and 40 bones, each in its own pose, and the hall behind the main menu.
#include "engine/core/FileRoots.h"
#include "engine/core/Format.h"
#include "engine/models/LabModelInstance.h"
#include "engine/models/SkinnedModelInstance.h"
#include "engine/render/IRenderer.h"
#include "engine/render/TextureLibrary.h"
#include "tests/benchmarks/Graphics.h"
#include "tests/engine/models/ModelWriter.h"
#include "tests/support/AllocationCounter.h"

#include <benchmark/benchmark.h>

using namespace Tavrel;

namespace
{
constexpr uint32_t TriangleCount = 4000;
constexpr uint32_t BoneCount = 40;
constexpr uint32_t FrameCount = 60;
constexpr int FigureCount = 50;

AsciiString GetBoneName(uint32_t bone) { return bone == 0 ? "-sceneroot-" : Format("bone{0}", bone); }

// Writes a mesh and its motion to memory and reads them back with the engine's own readers, so no
// model file is needed on disk. Both files take their bone names from GetBoneName, so that the
// names agree.
SmartPtr<SkinnedModel> MakeFigure()
{
    ModelWriter mesh;
    mesh.Text("Version").Floats({2}).Text("Name").Text("figure").Text("verts").Floats({3 * TriangleCount, 0});
    for (uint32_t i = 0; i < TriangleCount; ++i)
    {
        const float height = float(i) / TriangleCount;
        mesh.Vertex({0, height, 0}).Vertex({0.1f, height, 0}).Vertex({0, height + 0.1f, 0});
    }
    mesh.Text("SKINMODIFIER").Word(3 * TriangleCount);
    for (uint32_t i = 0; i < 3 * TriangleCount; ++i)
    {
        // Spreads the triangles over the bones from bottom to top, in whole numbers: triangle 0
        // gets bone 1, triangle 2000 gets 1 + 78000 / 4000 = 20, and the last one gets 39.
        // BoneCount - 1 leaves room for bone + 1, which thus ends at 40. Both weights are a half
        // and add up to one.
        const uint32_t bone = 1 + i / 3 * (BoneCount - 1) / TriangleCount;
        mesh.Word(2).Word(bone).Floats({0.5f}).Word(bone + 1).Floats({0.5f});
    }
    ModelWriter motion;
    motion.Text("Version").Floats({1}).Text("Bones").Word(BoneCount).Word(0);
    mesh.Text("BONES").Floats({BoneCount});
    for (uint32_t i = 1; i <= BoneCount; ++i)
    {
        // Each bone hangs from the one before, in one chain of 40; bone 1 hangs from the scene
        // root, the name that GetBoneName gives for 0.
        mesh.Text(GetBoneName(i)).Text(GetBoneName(i - 1)).Identity().Identity();
        motion.Text(GetBoneName(i)).Text(GetBoneName(i - 1));
    }
    motion.Text("FrameCount").Word(FrameCount);
    // One record per bone and frame, 2,400 in all. Only the ninth value varies, from 0 to 0.099,
    // so that the records differ.
    for (uint32_t i = 0; i < FrameCount * BoneCount; ++i)
        motion.Floats({0, 0, 0, 1, 1, 1, 1, 0, float(i % 100) / 1000, 0});

    std::unique_ptr<MemoryRoot> files = MakeMemoryRoot();
    files->Add("figure.mesh", mesh.TakeBytes());
    files->Add("figure.anim", motion.TakeBytes());
    FileSystem::GetInstance().Mount(std::move(files), "figure", 100);
    SmartPtr<SkinnedModel> model = SkinnedModel::Read("figure.mesh");
    model->AttachAnimation(SkeletalAnimation::Read("figure.anim"));
    // Both files have been read by now, so the root is needed only while this function runs.
    FileSystem::GetInstance().Unmount("figure");
    return model;
}

// Draws frames and counts the memory allocations per frame.
template <typename Draw>
void Show(benchmark::State& state, const ModelCamera& camera, Draw draw)
{
    // One renderer serves all frames, so that what it has grown during the first ones is kept for
    // the measured ones.
    ModelRenderer renderer;
    const auto showFrame = [&]
    {
        GetRenderer().BeginFrame();
        renderer.Begin(camera, {}, 0);
        draw(renderer);
        renderer.End();
        GetRenderer().EndFrame();
        GetRenderer().Unlock();
    };
    constexpr int FramesToGrow = 200; // by then, all lists have their final size
    for (int i = 0; i < FramesToGrow; ++i)
        showFrame();
    const uint64_t before = CountAllocations();
    for (auto _ : state)
        showFrame();
    state.counters["allocations"] = double(CountAllocations() - before) / double(state.iterations());
}

void SkinnedFigures(benchmark::State& state)
{
    benchmark::DoNotOptimize(StartGraphics());
    const SmartPtr<SkinnedModel> model = MakeFigure();
    std::vector<SmartPtr<SkinnedModelInstance>> figures;
    for (int i = 0; i < FigureCount; ++i)
    {
        figures.push_back(SkinnedModelInstance::Create(model));
        figures.back()->world = Matrix44::Translation({float(i % 10) - 5, 0, -float(i) / 10});
        // Each figure starts 1/60 second further on than the one before, which sets their poses
        // apart.
        figures.back()->Update(float(i) / 60);
    }
    Show(state, {.place = ModelCamera::LookAt({0, 2, 8}, {})},
         [&](ModelRenderer& renderer)
         {
             for (const SmartPtr<SkinnedModelInstance>& figure : figures)
             {
                 // Belongs to the measured work: advancing the pose counts as well as drawing.
                 figure->Update(1.0f / 60);
                 figure->Draw(renderer);
             }
         });
}
BENCHMARK(SkinnedFigures)->Unit(benchmark::kMicrosecond);

void Laboratory(benchmark::State& state)
{
    benchmark::DoNotOptimize(StartGraphics());
    // StartGraphics has mounted the content folder by now. The textures are set on the model
    // before the instance is made from it.
    const SmartPtr<LabModel> model = LabModel::Import("art/3d/hall");
    for (const AsciiString& name : model->GetTextureNames())
        model->SetTexture(name, GetTextureLibrary().LoadTextureByPath(name));
    LabModelInstance hall(model);
    hall.Start();
    Show(state, {.place = Matrix44::Translation({0, 0, 4})},
         [&](ModelRenderer& renderer)
         {
             hall.Update(1.0f / 60);
             hall.Draw(renderer);
         });
}
BENCHMARK(Laboratory)->Unit(benchmark::kMicrosecond);
}
