#include "engine/core/FileRoots.h"
#include "engine/core/Format.h"
#include "engine/core/Timing.h"
#include "engine/render/IRenderer.h"
#include "engine/ui/components/ComponentQuad.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"
#include "tests/benchmarks/Graphics.h"
#include "tests/support/TestDevice.h"

#include <benchmark/benchmark.h>

#include <ctime>

// A screen of 1,000 boxes: 111 panels with two rows of three cells each.
namespace Tavrel
{
namespace
{
constexpr Vector2 ScreenSize{1280, 720};

void AddBox(std::string& xml, const AsciiString& id, float x, float y, float width, float height, bool hasMore)
{
    xml += Format("<component type='ComponentQuad' Id='{0}'><property name='position' value='{1},{2},0'/><property "
                  "name='width' value='{3}'/><property name='height' value='{4}'/>{5}",
                  id, x, y, width, height, hasMore ? "" : "</component>")
               .View();
}

std::string MakeScreen()
{
    std::string xml = "<screen Id='s'>";
    AddBox(xml, "root", 0, 0, ScreenSize.x, ScreenSize.y, true);
    for (int panel = 0; panel < 111; ++panel)
    {
        AddBox(xml, Format("panel{0}", panel), float(panel % 12 * 106), float(panel / 12 * 72), 104, 70, true);
        for (int row = 0; row < 2; ++row)
        {
            AddBox(xml, Format("row{0}", row), 1, float(1 + 34 * row), 100, 33, true);
            for (int cell = 0; cell < 3; ++cell)
                AddBox(xml, Format("cell{0}", cell), float(1 + 33 * cell), 1, 32, 29, false);
            xml += "</component>";
        }
        xml += "</component>";
    }
    return xml + "</component></screen>";
}

double ThreadSeconds()
{
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

// The interface with nothing else, over a device that only takes commands
class Interface
{
public:
    Interface()
    {
        benchmark::DoNotOptimize(StartGraphics());
        auto files = MakeMemoryRoot();
        const auto add = [&](const AsciiString& path, std::string_view text)
        {
            const auto* first = reinterpret_cast<const std::byte*>(text.data());
            files->Add(path, {first, first + text.size()});
        };
        add("benchmark/components/componentquad.xml",
            "<componentDefinition><propertyDefinition name='position' type='vector3'/><propertyDefinition name='width' "
            "type='float'/><propertyDefinition name='height' type='float'/></componentDefinition>");
        add("benchmark/components/componentscreen.xml", "<componentDefinition/>");
        add("benchmark/screens/s.uiscreen", MakeScreen());
        FileSystem::GetInstance().Mount(std::move(files), "benchmark", 100);

        VelloUIProjectConfiguration project;
        project.rootPath = "benchmark";
        project.workspaceWidth = int(ScreenSize.x);
        project.workspaceHeight = int(ScreenSize.y);
        project.layers.emplace_back().name = "menu";
        project.layers[0].number = project.defaultLayer = 1;
        GetRenderer().SetViewport({0, 0, int(ScreenSize.x), int(ScreenSize.y)});
        manager.emplace(project, "~base");
    }
    ~Interface()
    {
        manager.reset();
        FileSystem::GetInstance().Unmount("benchmark");
    }

    std::vector<ComponentQuad*> ShowScreen()
    {
        std::vector<ComponentQuad*> boxes;
        ComponentScreen* screen = manager->LoadAndShowScreen("s");
        for (Component* box = screen->GetFirstChild(); box; box = box->GetNextInTree(screen))
            boxes.push_back(static_cast<ComponentQuad*>(box));
        RunFrame();
        RunFrame();
        return boxes;
    }
    void RunFrame()
    {
        constexpr double Frame = 1.0 / 60;
        GetRenderer().BeginFrame();
        const double start = ThreadSeconds();
        Timing::GetInstance().Tick(Frame);
        manager->Update(float(Frame));
        manager->DrawAllLayers();
        frameSeconds = ThreadSeconds() - start;
        GetRenderer().EndFrame();
        GetRenderer().Unlock();
    }

    TestDevice device;
    std::optional<UserInterfaceManager> manager;
    double frameSeconds = 0; // of the last frame, without showing the picture
};

void LoadAndClose(benchmark::State& state)
{
    Interface interface;
    for (auto _ : state)
    {
        interface.ShowScreen();
        state.PauseTiming();
        interface.manager->RemoveScreenByName("s");
        interface.RunFrame();
        state.ResumeTiming();
    }
}
BENCHMARK(LoadAndClose)->Unit(benchmark::kMillisecond);

void NothingChanges(benchmark::State& state)
{
    Interface interface;
    interface.ShowScreen();
    for (auto _ : state)
    {
        interface.RunFrame();
        state.SetIterationTime(interface.frameSeconds);
    }
}
BENCHMARK(NothingChanges)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(500);

void AllMove(benchmark::State& state)
{
    Interface interface;
    const std::vector<ComponentQuad*> boxes = interface.ShowScreen();
    std::vector<Vector3> places;
    for (const ComponentQuad* box : boxes)
        places.push_back(box->position);
    size_t frame = 0;
    for (auto _ : state)
    {
        ++frame;
        const double start = ThreadSeconds();
        for (size_t k = 0; k < boxes.size(); ++k)
            boxes[k]->position = places[k] + Vector3{float((frame + k) % 8), float((frame + 3 * k) % 8), 0};
        const double moving = ThreadSeconds() - start;
        interface.RunFrame();
        state.SetIterationTime(interface.frameSeconds + moving);
    }
}
BENCHMARK(AllMove)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(500);

void OneChangesItsColour(benchmark::State& state)
{
    Interface interface;
    const std::vector<ComponentQuad*> boxes = interface.ShowScreen();
    uint8_t red = 0;
    for (auto _ : state)
    {
        boxes[500]->colour = Colour::FromBytes(++red, 0, 0);
        interface.RunFrame();
        state.SetIterationTime(interface.frameSeconds);
    }
}
BENCHMARK(OneChangesItsColour)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(500);
}
}
