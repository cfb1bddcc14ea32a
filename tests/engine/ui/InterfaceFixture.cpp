/*
 * Sets up a complete interface for a test and drives it by hand. The files live in a memory root
 * that is mounted before the manager is built and unmounted after it is gone. Screens are written
 * there as text and loaded through the manager as usual; time passes only when RunFrames is
 * called, so a test decides how many frames lie between two checks.
 */
#include "tests/engine/ui/InterfaceFixture.h"

#include "engine/core/Format.h"
#include "engine/core/MainThreadQueue.h"
#include "engine/core/Timing.h"
#include "engine/render/IRenderer.h"
#include "engine/ui/files/ComponentDefinitionWriter.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"

namespace Tavrel
{
namespace
{
constexpr const char* Root = "interfacetest";

MemoryRoot* MountFiles()
{
    // The file system takes over the root, so the plain pointer is fetched before the move. It is
    // for use only while the root is mounted.
    auto memory = MakeMemoryRoot();
    MemoryRoot* files = memory.get();
    FileSystem::GetInstance().Mount(std::move(memory), "interface test", 100);
    return files;
}

VelloUIProjectConfiguration MakeProject()
{
    VelloUIProjectConfiguration project;
    project.rootPath = Root;
    project.workspaceWidth = 800;
    project.workspaceHeight = 600;
    project.layers = {{.name = "menu", .number = 1, .isDefault = true}, {.name = "top", .number = 2}};
    project.socialOverlayLayers = {{.name = "notices", .number = 2}};
    project.defaultLayer = 1;
    project.skuDefinitions = {{"~base", {}}, {"~4_3_tablet", "~base"}};
    // The viewport has the same size as the workspace, so a unit in a screen file is one pixel. It
    // is set before the manager is constructed, as this function provides its argument.
    GetRenderer().SetViewport({0, 0, 800, 600});
    return project;
}
}

InterfaceFixture::InterfaceFixture()
    : files(MountFiles()), interface(std::in_place, MakeProject(), "~base"), manager(*interface)
{
    // Definitions are generated from the registered types, so a new component type needs no file
    // here. They have to be in place before a test shows its first screen.
    for (const ComponentTypeDescriptor* type : GetComponentTypes())
        AddFile(Format("{0}/components/{1}.xml", Root, type->GetName().ToLower()),
                ToText(MakeComponentDefinition(*type)));
}

InterfaceFixture::~InterfaceFixture()
{
    // Members would otherwise be destroyed after this body, when the files are already unmounted.
    // The manager reference must not be used from here on.
    interface.reset();
    FileSystem::GetInstance().Unmount("interface test");
}

void InterfaceFixture::AddFile(const AsciiString& path, std::string_view text)
{
    const auto* first = reinterpret_cast<const std::byte*>(text.data());
    files->Add(path, {first, first + text.size()});
}

void InterfaceFixture::AddScreen(const AsciiString& name, std::string_view contents, std::string_view attributes)
{
    const AsciiString path = Format("{0}/screens/{1}.uiscreen", Root, name);
    AddFile(path, Format("<screen Id='{0}' {1}><property name='inputEnabled' value='true'/>{2}</screen>", name,
                         attributes, contents));
    manager.OnFileChanged(path); // it may replace an earlier one
}

ComponentScreen& InterfaceFixture::Show(const AsciiString& name)
{
    ComponentScreen* screen = manager.LoadAndShowScreen(name);
    EXPECT_TRUE(screen) << name.CString();
    RunFrames(2);
    return *screen;
}

ComponentScreen& InterfaceFixture::ShowContents(std::string_view contents)
{
    // The name is the same in each call, so a second call replaces the file of the first.
    AddScreen("shown", contents);
    return Show("shown");
}

void InterfaceFixture::RunFrames(int count)
{
    constexpr double Frame = 1.0 / 60;
    for (int i = 0; i < count; ++i)
    {
        // The clock moves first, so that Update sees the new time. Work that Update queues for the
        // main thread still runs in the same frame, but after it, so the components can react to
        // it in the next one.
        Timing::GetInstance().Tick(Frame);
        manager.Update(float(Frame));
        MainThreadQueue::GetInstance().RunPending();
    }
}

void InterfaceFixture::Touch(UIInputEvent::Kind kind, Vector2 position, uint32_t finger)
{
    UIInputEvent event;
    event.kind = kind;
    event.touchId = finger;
    event.position = position;
    manager.HandleInputEvent(event);
}
}
