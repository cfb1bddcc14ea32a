/*
 * Gathers the names of changed files until the compiler's last file arrives, then hands the whole
 * set to the interface and to the background of the world, if there is one. Changes outside a few
 * folders also ask for a restart, which waits until no run is starting or being played. The same
 * object draws the heat map and answers the function keys, for which it is subscribed to the key
 * event from its constructor to its destructor. It uses the interface in its destructor, so it has
 * to be destroyed first.
 */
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
#include "game/profile/GameRestart.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// Components only know the atlas, not its pages "NAME_0.tex".
AsciiString GetAtlasOf(const std::string& page)
{
    // "ui/menu_0.tex" becomes "ui/menu.atlas". Without an underscore the position is npos and
    // substr takes the whole name, which is harmless because isPage then rejects it. An empty
    // result means that the file stands for itself.
    const size_t number = page.rfind('_');
    const AsciiString atlas = AsciiString(std::string_view(page).substr(0, number)) + ".atlas";
    const bool isPage = number != page.npos && page.ends_with(".tex");
    return isPage && FileSystem::GetInstance().Exists(atlas) ? atlas : AsciiString();
}

// Bundles only list what the other files have.
bool IsShownAtOnce(std::string_view file)
{
    constexpr std::string_view Folders[] = {"art/", "backgrounds/", "bundles/", "ui/prefabs/", "ui/styles/"};
    return std::ranges::any_of(Folders, [file](std::string_view folder) { return file.starts_with(folder); });
}
}

void DevelopmentTools::Prepare(VelloUIProjectConfiguration& project)
{
    // A project with heat maps of its own keeps them, and its save path too.
    if (!project.heatMaps.empty())
        return;
    project.heatMapsEnabled = true;
    project.heatMaps = {{"touches", 256, 128, true}};
    project.saveFilePath = "touches.heatmaps";
}

DevelopmentTools::DevelopmentTools(const AsciiString& bundle) : bundle(bundle.CString())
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
// them. The file "guid" is always the last one. A run that is being played keeps its records.
void DevelopmentTools::Update()
{
    // A set, so a file that is written several times during one compilation is handled once.
    changedFiles.merge(bundle.TakeChanges());
    // Takes "guid" out of the set, so it isn't shown as content itself. The exchange leaves an
    // empty set for the next compilation.
    if (changedFiles.erase("guid") > 0)
        ShowChanges(std::exchange(changedFiles, {}));
    const GameplayController* run = GameplayController::GetInstance();
    // The flag stays set during a run, so the restart follows as soon as the run is over. It is
    // only requested here: the restart destroys this object, so GameApp does it at the start of a
    // later frame.
    if (needsRestart && !(run && (run->IsStarting() || run->IsRunning())))
    {
        needsRestart = false;
        Log("The game begins again with the new content");
        GameRestart::GetInstance().Request();
    }
}

void DevelopmentTools::ShowChanges(const std::set<std::string>& files)
{
    GameplayWorld* world = GameplayController::FindWorld();
    // Pages of one atlas, such as "menu_0.tex" and "menu_1.tex", end up as one entry and are
    // loaded again once.
    std::set<AsciiString> shown;
    for (const std::string& file : files)
    {
        const AsciiString atlas = GetAtlasOf(file);
        shown.insert(atlas.IsEmpty() ? AsciiString(file) : atlas);
        const bool isShownAtOnce = IsShownAtOnce(file);
        // One such file is enough, and later files can't take the flag back.
        needsRestart |= !isShownAtOnce;
        Log(isShownAtOnce || !world ? "{0} has changed" : "{0} has changed, and acts from the next run on", file);
    }
    for (const AsciiString& file : shown)
    {
        UserInterfaceManager::GetInstance().OnFileChanged(file); // comes first because it also clears the old textures
        if (world)
            world->GetBackground().OnFileChanged(file);
    }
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
    // Releasing a key must not count, or it would undo the switch that pressing it has made.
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
