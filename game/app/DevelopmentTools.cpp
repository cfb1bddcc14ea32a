#include "game/app/DevelopmentTools.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/platform/ios/AppEventHub.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"
#include "engine/ui/input/TouchHeatMaps.h"
#include "game/gameplay/background/ScrollingBackground.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/GameplayWorld.h"

namespace Tavrel
{
namespace
{
// Components only know the atlas, not its pages "NAME_0.tex".
AsciiString GetAtlasOf(const std::string& page)
{
    const size_t number = page.rfind('_');
    const AsciiString atlas = AsciiString(std::string_view(page).substr(0, number)) + ".atlas";
    const bool isPage = number != page.npos && page.ends_with(".tex");
    return isPage && FileSystem::GetInstance().Exists(atlas) ? atlas : AsciiString();
}
}

void DevelopmentTools::Prepare(VelloUIProjectConfiguration& project)
{
    if (!project.heatMaps.empty())
        return;
    project.heatMapsEnabled = true;
    project.heatMaps = {{"touches", 256, 128, true}};
    project.saveFilePath = "touches.heatmaps";
}

DevelopmentTools::DevelopmentTools(const AsciiString& bundle, const AsciiString& singleScreen)
    : bundle(bundle.CString()), singleScreen(singleScreen)
{
    GetAppEventHub().keyChanged.Add({this, &DevelopmentTools::OnKeyChanged});
}

DevelopmentTools::~DevelopmentTools()
{
    GetAppEventHub().keyChanged.Remove({this, &DevelopmentTools::OnKeyChanged});
    const UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    if (const TouchHeatMaps* maps = interface.GetHeatMaps())
        maps->Save(interface.GetProjectInfo().saveFilePath); // the next session adds to it
}

// Files such as an atlas and its pictures belong together, so they are only loaded once the compiler has written all of
// them. The file "guid" is always the last one.
void DevelopmentTools::Update()
{
    changedFiles.merge(bundle.TakeChanges());
    if (changedFiles.erase("guid") == 0)
        return;
    std::set<AsciiString> files;
    for (const std::string& file : std::exchange(changedFiles, {}))
    {
        Log("{0} has changed", file);
        const AsciiString atlas = GetAtlasOf(file);
        files.insert(atlas.IsEmpty() ? AsciiString(file) : atlas);
    }
    const GameplayController* run = GameplayController::GetInstance();
    for (const AsciiString& file : files)
    {
        UserInterfaceManager::GetInstance().OnFileChanged(file); // comes first because it also clears the old textures
        if (run && run->GetWorld())
            run->GetWorld()->GetBackground().OnFileChanged(file);
    }
    if (!singleScreen.IsEmpty() && files.contains(Format("ui/screens/{0}.uiscreen", singleScreen)))
        ReloadScreen();
}

void DevelopmentTools::ReloadScreen()
{
    UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    interface.RemoveScreenByName(singleScreen);
    interface.LoadAndShowScreen(singleScreen);
}

void DevelopmentTools::Render()
{
    const UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    const TouchHeatMaps* maps = interface.GetHeatMaps();
    const Vector2 size = interface.GetScreenSize();
    if (isHeatMapShown && maps && maps->GetCurrent())
        heatMap.Draw(*maps->GetCurrent(), {0, 0, size.x, size.y});
}

void DevelopmentTools::OnKeyChanged(App::Key key, bool isDown)
{
    UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    if (!isDown)
        return;
    if (key == App::Key::F1)
        interface.SetDebuggerShown(!interface.IsDebuggerShown());
    else if (key == App::Key::F2)
        isHeatMapShown = !isHeatMapShown;
    else if (key == App::Key::F3)
        report.SetShown(!report.IsScreenEnabled());
    else if (key == App::Key::F4 && GameplayController::GetInstance())
        GameplayController::GetInstance()->LogBehaviors();
}
}
