/*
 * Builds the game in layers and drives it. SetPaths mounts the content, Init makes the objects
 * that last as long as the program, and PostInit makes the interface, the content and the game,
 * which a restart replaces. Update then runs input and services first, followed by screens,
 * gameplay, the interface and its events, and Render draws the result. A patch can fail at the
 * renderer, the project, the content or the main menu; at each of these it is set aside and the
 * work is tried again without it.
 */
#include "game/app/GameApp.h"

#include "engine/assets/BundleManager.h"
#include "engine/core/FileRoots.h"
#include "engine/core/Log.h"
#include "engine/core/Timing.h"
#include "engine/core/WorkerPool.h"
#include "engine/platform/ios/TavrelViewController.h"
#include "engine/render/IRenderer.h"
#include "engine/ui/components/ComponentTrigger.h"
#include "engine/ui/core/UITextures.h"
#include "engine/ui/core/UserInterfaceLayer.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/StringTable.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"
#include "engine/ui/text/FontSystem.h"
#include "game/app/DevelopmentTools.h"
#include "game/app/GameObjects.h"
#include "game/defs/GameContent.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/profile/PlatformShortcuts.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr const char* ProjectFile = "xml/dtm_velloui.xml";

#ifdef NDEBUG
constexpr bool IsForPlayers = true;
#else
constexpr bool IsForPlayers = false;
#endif

// Looks through everything below the menu for a trigger that sends "play_pressed". Without a menu
// the answer is false, so a patch that has lost its main menu fails as well.
bool LetsPlay(const Component* menu)
{
    for (Component* part = menu ? menu->GetFirstChild() : nullptr; part; part = part->GetNextInTree(menu))
        if (const auto* trigger = GameCore::Cast<ComponentTrigger>(part);
            trigger && trigger->triggerOut == "play_pressed")
            return true;
    return false;
}

// Pictures are made for phones with the highest resolution. Other devices load them at half the size.
void ChoosePictureSize()
{
    // A viewport of 1999 pixels gets pictures at half the size, one of 2000 gets them in full.
    constexpr int FineScreenWidth = 2000;
    UserInterfaceManager::GetInstance().GetTextures().SetDownScale(
        GetRenderer().GetViewportWidth() < FineScreenWidth ? 2 : 1);
}
}

GameApp::GameApp(const AsciiString& singleScreen) : singleScreen(singleScreen) {}

GameApp::~GameApp()
{
    // Comes before EndGame because the handler uses the game's sound. The program's objects go
    // last: they are declared before the others, and members are destroyed in reverse order.
    GetAppEventHub().memoryWarning.Remove({this, &GameApp::OnMemoryWarning});
    EndGame();
}

void GameApp::SetPaths(const AsciiString& bundle, const AsciiString& documents, const AsciiString&)
{
    startTimes.Finish("");
    bundlePath = bundle;
    FileSystem& files = FileSystem::GetInstance();
    files.UnmountAll();
    files.Mount(MakeFolderRoot(bundle, true), "base", 1);

    // The slash at the end is needed, since file names are appended to this path directly.
    savePath = documents + "/" + AsciiString(GetName()).ReplaceChar(' ', '_') + "/";
    files.Mount(MakeFolderRoot(savePath, false), "save", 2);
    // Exists can only find the archive because the bundle's folder has been mounted above. Without
    // an archive, the loose files in the bundle are used.
    if (const char* archive = IsAppClip() ? AppClipArchive : "assets.zip"; files.Exists(archive))
        files.Mount(MakeZipRoot(bundle + "/" + archive), "fileZip", 4);
}

bool GameApp::Init()
{
    if (!FileSystem::GetInstance().Exists(ProjectFile))
    {
        Log("{0}: the game can't start without this file; is its bundle there?", ProjectFile);
        return false;
    }
    program = std::make_unique<ProgramObjects>(savePath.CString());
    // Has to precede the renderer, whose shaders may come from the patch.
    program->installedContent.Mount();
    startTimes.Finish("services");
    bool hasRenderer = GetRenderer().Initialise();
    if (!hasRenderer && program->installedContent.SetPatchAside()) // its shaders were damaged
        hasRenderer = GetRenderer().Initialise();
    startTimes.Finish("renderer");
    return hasRenderer;
}

bool GameApp::PostInit()
{
    if (!BeginGame())
        return false;
    // Waits until BeginGame has succeeded, because the handler needs the game.
    GetAppEventHub().memoryWarning.Add({this, &GameApp::OnMemoryWarning});
    return ShowFirstScreen();
}

bool GameApp::ShowFirstScreen()
{
    if (!singleScreen.IsEmpty())
        return interface->LoadAndShowScreen(singleScreen);
    game->screens.Start();
    return true;
}

// Also begins a new interface, which keeps much of the content that it has read. A faulty patch is set aside on the
// way; then everything begins again without it. If the game's own content is faulty, no saved game is touched.
bool GameApp::BeginGame()
{
    hasPicture = false;
    do
    {
        // Clears what a failed round has left. In the first round at the program's start there is
        // nothing to destroy yet.
        EndGame();
        // Read again in each round, since setting a patch aside changes which files are found.
        if (!ReadProject())
            return false;
        BeginInterface();
        startTimes.Finish("interface");
        content = std::make_unique<GameContent>();
    } while (!content->IsWhole() && program->installedContent.SetPatchAside());
    // The loop also ends when the content is faulty and no patch could be set aside. GameObjects,
    // which opens the save slot, is therefore made only after this check.
    if (!content->IsWhole())
        return false;
    game = std::make_unique<GameObjects>();
    // The services outlive the game, so they are given the new gameplay and missions each time.
    program->services.BeginGame(game->gameplay, game->missions);
    startTimes.Finish("game");
    return true;
}

// Destroys in the reverse order of creation, and may be called when some or all of it is missing.
// The interface goes last because DevelopmentTools still saves its heat maps from there. The
// program and the project stay.
void GameApp::EndGame()
{
    GetWorkerPool().EndWorkers(); // they use what is destroyed here; the next interface starts new ones
    developmentTools.reset();
    game.reset();
    content.reset();
    Bundle::BundleManager::GetInstance().Shutdown();
    interface.reset();
}

// False if there has never been one that can be read.
bool GameApp::ReadProject()
{
    do
    {
        // Reads into a fresh object, so a failed attempt leaves the earlier project as it was. A
        // restart can then go on with that one, while the first start has none and fails.
        auto read = std::make_unique<VelloUIProjectConfiguration>();
        if (VelloUIProjectConfiguration::LoadFromFile(ProjectFile, *read) ==
            VelloUIProjectConfiguration::Result::Loaded)
        {
            project = std::move(read);
            return true;
        }
        Log("{0}: the interface's project can't be read", ProjectFile);
    } while (program->installedContent.SetPatchAside());
    return project != nullptr;
}

void GameApp::BeginInterface()
{
    // Has to change the project before the interface is made from it.
    if (!IsForPlayers)
        DevelopmentTools::Prepare(*project);
    interface = std::make_unique<UserInterfaceManager>(*project, GetRenderer().IsTablet() ? "~4_3_tablet" : "~base");
    const Insets& clear = GetSafeArea();
    // A new interface doesn't know the insets yet, so the stored ones are sent through the same
    // function again.
    SetSafeArea(clear.left, clear.right, clear.top, clear.bottom);
    ChoosePictureSize();
    if (!IsForPlayers)
        developmentTools = std::make_unique<DevelopmentTools>(bundlePath);
    Bundle::BundleManager::GetInstance().Initialise();
}

void GameApp::Update(float seconds)
{
    // Handled before anything else in the frame, so nothing below still works with objects that
    // are destroyed here. A request made later in the frame waits for the next one.
    if (program->restart.TakeRequest())
    {
        // BeginGame does this too, but the workers and the game have to be gone before the mounted
        // content changes.
        EndGame();
        program->installedContent.Mount();
        // Without a game the rest of the frame can't run, so this has to return.
        if (!BeginGame())
            return TavrelViewController::mainInstance()->giveUp();
        ShowFirstScreen();
    }
    const int64_t now = Timing::GetWallClockSeconds();
    Bundle::BundleManager::GetInstance().Update();
    InputManager::GetInstance().Update(TavrelViewController::mainInstance()->controllers());
    game->input.Update(game->gameplay.IsRunning());
    FileSystem::GetInstance().Update(seconds);
    game->sound.Update(game->gameplay.GetListener(), seconds);
    program->services.Update(seconds, now);

    const GameplayWorld* world = game->gameplay.GetWorld();
    TavrelViewController::mainInstance()->keepScreenOn(world && !world->IsPaused());

    if (developmentTools)
        developmentTools->Update();

    GameScreenManager& screens = game->screens;
    // Once true it stays so until BeginGame clears it. A single screen counts from the first
    // update.
    hasPicture |= !singleScreen.IsEmpty() || (screens.GetCanvas() && screens.GetCanvas()->IsActive());
    screens.Update(seconds);
    game->gameplay.Update(seconds);
    ChoosePictureSize(); // the window's size may have changed
    game->flow.ChangeLayouts();
    interface->Update(seconds);
    // Follows the interface's update, so events raised there can be handled in the same frame.
    game->flow.DeliverEvents();
    screens.ProcessEvents();
    game->missions.Update();
    const bool isInMenu = screens.IsOpenOrPending(CanvasIntro) || screens.IsOpenOrPending(CanvasMain);
    game->playedGame.profile.Update(seconds, now, isInMenu);

    const ScreenBase* canvas = screens.GetCanvas();
    if (!canvas || canvas->GetId() != CanvasMain)
        return;
    // Judged only once the main menu is the current canvas, after a full round of updates.
    JudgePatch();
    if (!startTimes.IsReported())
    {
        startTimes.Finish("title and pictures");
        startTimes.Report();
    }
}

// A new patch has to lead to a menu from which the player can fly. Otherwise the game begins again without it.
void GameApp::JudgePatch()
{
    InstalledContent& content = program->installedContent;
    if (!content.IsPatchOnTrial())
        return;
    if (LetsPlay(game->flow.GetLayout(CanvasMain)))
        return content.TrustPatch();
    // The restart comes with the next Update, which mounts the content anew before it begins the
    // game.
    content.SetPatchAside();
    program->restart.Request();
}

void GameApp::Render()
{
    // Goes through the layers once for each side of the world: those named "background" are drawn
    // before it, all others after it.
    const auto drawLayers = [this](bool areBelowWorld)
    {
        for (const auto& layer : interface->GetLayers())
            if ((layer->GetName() == "background") == areBelowWorld)
                interface->DrawLayer(layer->GetNumber());
    };
    drawLayers(true);
    game->gameplay.Render();
    drawLayers(false);
    if (developmentTools)
        developmentTools->Render();
}

void GameApp::SetSafeArea(int left, int right, int top, int bottom)
{
    TavrelGame::SetSafeArea(left, right, top, bottom);
    if (!interface)
        return; // PostInit passes them on
    // At least 1, so a screen size of 0 can't lead to a division by zero. The interface takes
    // shares of the screen: 60 pixels of 1200 become 0.05.
    const auto width = float(std::max(GetRenderer().GetScreenWidth(), 1));
    const auto height = float(std::max(GetRenderer().GetScreenHeight(), 1));
    interface->SetViewportInsets(float(left) / width, float(top) / height, float(right) / width,
                                 float(bottom) / height);
}

void GameApp::OnResignActive() { program->services.OnPlayerLeaves(); }

// Drops what is read or drawn again when it is needed.
void GameApp::OnMemoryWarning(int)
{
    Log("The system is short of memory: letters and unused sounds are dropped");
    FontSystem::GetInstance().RefreshFontCache();
    game->sound.FlushSoundCache();
}

void GameApp::OnBecameActive() { program->services.OnPlayerReturns(); }

void GameApp::Shutdown()
{
    // If the game could not begin, there is nothing to leave or save.
    if (!game)
        return;
    program->services.OnPlayerLeaves();
    // Comes before the save, so that what leaving changes in the profile is still written.
    game->gameplay.Leave();
    game->playedGame.profile.RequestSave(); // with the time played since the last save
    game->playedGame.profile.FinishUpload();
}
}
