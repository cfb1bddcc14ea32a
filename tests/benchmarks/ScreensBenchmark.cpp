#include "engine/core/FileRoots.h"
#include "engine/core/Format.h"
#include "engine/entity/ComponentDeletion.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/ComponentDefinitionWriter.h"
#include "engine/ui/files/ScreenFileWriter.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"
#include "tests/support/TestDevice.h"

#include <benchmark/benchmark.h>
#include <malloc.h>

using namespace Tavrel;

namespace
{
// 1,000 boxes, four levels deep, each at a place of its own; every second cell holds a text.
class Screen
{
public:
    Screen()
    {
        Open(0, 0, 1280, 720);
        for (int panel = 0; panel < 111; ++panel)
        {
            Open(panel % 12 * 106, panel / 12 * 72, 104, 70);
            for (int row = 0; row < 2; ++row)
            {
                Open(1, 1 + 34 * row, 100, 33);
                for (int cell = 0; cell < 3; ++cell)
                {
                    Open(1 + 33 * cell, 1, 32, 29);
                    if (count % 2 == 0)
                        AddText();
                    Close();
                }
                Close();
            }
            Close();
        }
        Close();
        xml = "<screen Id='s'><workspace><width>1280</width><height>720</height></workspace>" + xml + "</screen>";
    }

    std::span<const std::byte> GetBytes() const { return std::as_bytes(std::span(xml)); }

private:
    void Open(int left, int top, int width, int height)
    {
        xml += Format("<component type='ComponentQuad' Id='box{0}'><property name='position' value='{1},{2}'/>"
                      "<property name='width' value='{3}'/><property name='height' value='{4}'/>"
                      "<property name='colour' value='{5},90,200,255'/>",
                      count, left, top, width, height, count % 256);
        ++count;
    }
    void AddText()
    {
        if (ComponentTypeRegistry::GetInstance().Find("ComponentText"))
            xml +=
                Format("<component type='ComponentText'><property name='text' value='Item {0}'/></component>", count);
    }
    void Close() { xml += "</component>"; }

    std::string xml;
    int count = 0;
};

// The interface without a display, with the definitions of all component types.
struct Interface
{
    Interface()
    {
        auto memory = MakeMemoryRoot();
        for (const ComponentTypeDescriptor* type : GetComponentTypes())
        {
            const std::string text = ToText(MakeComponentDefinition(*type));
            const std::span bytes = std::as_bytes(std::span(text));
            memory->Add(Format("ui/components/{0}.xml", type->GetName().ToLower()), {bytes.begin(), bytes.end()});
        }
        FileSystem::GetInstance().Mount(std::move(memory), "benchmark", 0);
        VelloUIProjectConfiguration project;
        project.layers = {{.name = "menu", .number = 1, .isDefault = true}};
        project.defaultLayer = 1;
        manager.emplace(project, "~base");
        compiled = ScreenFileWriter::Write(*ComponentInstantiationDefinition::ReadScreen(screen.GetBytes(), "s.xml"));
    }
    ~Interface()
    {
        manager.reset();
        FileSystem::GetInstance().Unmount("benchmark");
    }

    TestDevice device;
    std::optional<UserInterfaceManager> manager;
    Screen screen;
    FileBytes compiled;
};

void ReadScreenXml(benchmark::State& state)
{
    const Interface interface;
    for (auto _ : state)
        benchmark::DoNotOptimize(ComponentInstantiationDefinition::ReadScreen(interface.screen.GetBytes(), "s.xml"));
}
BENCHMARK(ReadScreenXml)->Unit(benchmark::kMicrosecond);

void ReadCompiledScreen(benchmark::State& state)
{
    const Interface interface;
    for (auto _ : state)
        benchmark::DoNotOptimize(ComponentInstantiationDefinition::ReadScreen(interface.compiled, "s.uiscreen"));
}
BENCHMARK(ReadCompiledScreen)->Unit(benchmark::kMicrosecond);

// From the file's bytes to components that are part of the running tree
void LoadCompiledScreen(benchmark::State& state)
{
    const Interface interface;
    UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    for (auto _ : state)
    {
        const size_t before = mallinfo2().uordblks;
        const auto description = ComponentInstantiationDefinition::ReadScreen(interface.compiled, "s.uiscreen");
        const size_t read = mallinfo2().uordblks;
        const SmartPtr<Component> screen = manager.Instantiate(*description);
        manager.GetRoot()->AddChild(screen);
        screen->Load(true);
        const double count = double(description->CountComponents());
        state.counters["bytes/component"] = double(mallinfo2().uordblks - read) / count;
        state.counters["bytes/description"] = double(read - before) / count;

        state.PauseTiming();
        ComponentDeletion::DeleteNow(screen.Get());
        ComponentDeletion::FlushUnloads();
        state.ResumeTiming();
    }
}
BENCHMARK(LoadCompiledScreen)->Unit(benchmark::kMicrosecond);
}
