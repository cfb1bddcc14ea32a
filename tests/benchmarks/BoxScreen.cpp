/*
 * Builds a fixed test screen of 1,000 nested boxes and runs frames of the interface on it under a
 * CPU clock. The constructor starts the graphics, fills a file root in memory with component
 * definitions, styles and a font, mounts it and then creates the manager. AddScreen puts further
 * screens into the same root, Show loads one by name, and RunFrame advances and draws one frame
 * and leaves its cost in frameSeconds. The destructor removes the manager first and the files
 * after it.
 */
#include "tests/benchmarks/BoxScreen.h"

#include "engine/core/Format.h"
#include "engine/core/Timing.h"
#include "engine/render/IRenderer.h"
#include "engine/ui/components/ComponentQuad.h"
#include "engine/ui/files/ComponentDefinitionWriter.h"
#include "engine/ui/files/ScreenFileWriter.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"
#include "tests/benchmarks/Graphics.h"

#include <benchmark/benchmark.h>

#include <ctime>

using namespace Tavrel;

namespace
{
constexpr Vector2 ScreenSize{1280, 720};

// A rectangle with a border of one pixel inside its edge
class BorderedBox : public ComponentQuad
{
public:
    void Render(DrawList& list) override
    {
        const Rectangle area = GetLocalRect();
        auto border = MakeQuad(area);
        for (Vertex& corner : border)
            corner.colour = {0, 0, 0, 255};
        // The full rectangle goes first in black and the smaller one over it, so that only the
        // outer pixel stays visible as the border. A cell of 32 x 29 leaves 30 x 27 for the
        // inside.
        RenderShape(list, border, {});
        RenderShape(list, MakeQuad({area.left + 1, area.top + 1, area.right - 1, area.bottom - 1}), {});
    }
};
const RegisterComponentType<BorderedBox, ComponentQuad> registration("BorderedBox");

class Writer
{
public:
    std::string Write()
    {
        Open("sheet", 0, 0, int(ScreenSize.x), int(ScreenSize.y));
        for (int panel = 0; panel < 111; ++panel)
        {
            // Twelve panels fill a line: panel 13 stands at 106,72. The last line starts at 9 * 72
            // = 648 and ends at 718, within the screen's height of 720.
            Open("panel", panel % 12 * 106, panel / 12 * 72, 104, 70);
            for (int row = 0; row < 2; ++row)
            {
                Open("row", 1, 1 + 34 * row, 100, 33);
                for (int cell = 0; cell < 3; ++cell)
                {
                    Open("cell", 1 + 33 * cell, 1, 32, 29);
                    // Open has already raised count, so count - 1 is the number of this cell, and
                    // the texts go to cells with odd numbers. In the first panel these are 3, 5, 7
                    // and 9, in the second only 13 and 17, which makes 334 texts in all.
                    if (count % 2 == 0) // boxes are counted from 0
                        xml += Format("<component type='ComponentText' style='label'><property name='text' "
                                      "value='Item {0}'/><property name='width' value='32'/><property name='height' "
                                      "value='29'/></component>",
                                      count - 1);
                    Close();
                }
                Close();
            }
            Close();
        }
        Close();
        // This empties the member and count isn't set back, so a Writer serves for one call.
        return std::move(xml);
    }

private:
    void Open(const char* style, int left, int top, int width, int height)
    {
        xml += Format("<component type='BorderedBox' style='{0}'><property name='position' value='{1},{2},0'/>"
                      "<property name='width' value='{3}'/><property name='height' value='{4}'/>",
                      style, left, top, width, height);
        ++count;
    }
    void Close() { xml += "</component>"; }

    std::string xml;
    int count = 0;
};
}

BoxScreen::BoxScreen()
{
    benchmark::DoNotOptimize(StartGraphics());
    auto memory = MakeMemoryRoot();
    // Kept because the root itself moves into Mount below, while AddScreen still adds files
    // afterwards.
    files = memory.get();
    const auto add = [this](const AsciiString& path, std::string_view text)
    {
        const std::span bytes = std::as_bytes(std::span(text));
        files->Add(path, {bytes.begin(), bytes.end()});
    };
    for (const ComponentTypeDescriptor* type : GetComponentTypes())
        add(Format("benchmark/components/{0}.xml", type->GetName().ToLower()), ToText(MakeComponentDefinition(*type)));
    for (const auto& [style, colour] :
         {std::pair{"sheet", "20,20,40"}, {"panel", "60,60,90"}, {"row", "90,120,150"}, {"cell", "200,200,220"}})
        add(Format("benchmark/styles/{0}.uistyle", style),
            Format("<component type='BorderedBox'><property name='colour' value='{0},255'/><property "
                   "name='clipsChildren' value='false'/></component>",
                   colour));
    add("benchmark/styles/label.uistyle",
        "<component type='ComponentText'><property name='fontName' value='dejavusans.ttf'/><property name='fontSize' "
        "value='10'/><property name='confineToWidth' value='false'/><property name='alignment' value='TopLeft'/>"
        "<property name='clipsChildren' value='false'/><property name='strokeSize' value='0'/><property "
        "name='softShadowSize' value='0'/></component>");
    if (auto font = MakeFolderRoot("/usr/share/fonts/truetype/dejavu", true)->Load("DejaVuSans.ttf"))
        files->Add("dejavusans.ttf", std::move(*font));
    FileSystem::GetInstance().Mount(std::move(memory), "benchmark", 100);

    VelloUIProjectConfiguration project;
    project.rootPath = "benchmark";
    project.workspaceWidth = int(ScreenSize.x);
    project.workspaceHeight = int(ScreenSize.y);
    project.layers = {{.name = "menu", .number = 1, .isDefault = true}};
    project.defaultLayer = 1;
    GetRenderer().SetViewport({0, 0, int(ScreenSize.x), int(ScreenSize.y)});
    manager.emplace(project, "~base");
    AddScreen("boxes", Writer().Write());
    file = *files->Load("benchmark/screens/boxes.uiscreen");
}

BoxScreen::~BoxScreen()
{
    // Members are destroyed only after this body, so without the reset the manager would outlive
    // the mounted files.
    manager.reset();
    FileSystem::GetInstance().Unmount("benchmark");
}

void BoxScreen::AddScreen(const AsciiString& name, std::string_view contents)
{
    // The contents are bare component elements without an outer screen element. They must be
    // readable as a screen, since the result of reading is dereferenced at once.
    const std::string xml = std::string("<screen>").append(contents) + "</screen>";
    const auto read = ComponentInstantiationDefinition::ReadScreen(std::as_bytes(std::span(xml)), name);
    files->Add(Format("benchmark/screens/{0}.uiscreen", name), ScreenFileWriter::Write(*read));
}

ComponentScreen& BoxScreen::Show(const AsciiString& name)
{
    ComponentScreen& screen = *manager->LoadAndShowScreen(name);
    RunFrame();
    RunFrame();
    return screen;
}

void BoxScreen::Close(const AsciiString& name)
{
    manager->RemoveScreenByName(name);
    RunFrame();
}

void BoxScreen::RunFrame()
{
    constexpr double Frame = 1.0 / 60;
    GetRenderer().BeginFrame();
    // The clock covers the tick, the update and the drawing of the layers; beginning, ending and
    // unlocking the renderer's frame stay outside it. The step is fixed, so a slow frame doesn't
    // advance the interface any further than a fast one.
    const double start = ThreadSeconds();
    Timing::GetInstance().Tick(Frame);
    manager->Update(float(Frame));
    manager->DrawAllLayers();
    frameSeconds = ThreadSeconds() - start;
    GetRenderer().EndFrame();
    GetRenderer().Unlock();
}

double BoxScreen::ThreadSeconds()
{
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}
