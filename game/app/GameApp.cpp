#include "game/app/GameApp.h"

#include "engine/core/FileRoots.h"
#include "engine/core/Log.h"
#include "engine/core/Timing.h"
#include "engine/render/IRenderer.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/StringTable.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"
#include "engine/ui/input/InputManager.h"
#include "game/app/GameInput.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/GameSoundManager.h"
#include "game/screens/GameScreenManager.h"

namespace Tavrel
{
namespace
{
constexpr const char* ProjectFile = "xml/dtm_velloui.xml";
constexpr float FixedStep = 1.0f / 60;

GameApp* instance = nullptr;

bool IsTablet() { return GetRenderer().GetDeviceClass() == IRenderer::Tablet; }
}

GameApp& GameApp::GetInstance() { return *instance; }

GameApp::GameApp(const AsciiString& singleScreen) : singleScreen(singleScreen) { instance = this; }

GameApp::~GameApp() { instance = nullptr; }

void GameApp::SetPaths(const AsciiString& bundle, const AsciiString& documents, const AsciiString&)
{
    FileSystem& files = FileSystem::GetInstance();
    files.UnmountAll();
    files.Mount(MakeFolderRoot(bundle, true), "base", 1);

    savePath = documents + "/" + AsciiString(GetName()).ReplaceChar(' ', '_') + "/";
    files.Mount(MakeFolderRoot(savePath, false), "save", 2);
    if (files.Exists("assets.zip"))
        files.Mount(MakeZipRoot(bundle + "/assets.zip"), "fileZip", 4);
}

bool GameApp::Init()
{
    if (!FileSystem::GetInstance().Exists(ProjectFile))
    {
        Log("{0}: the game can't start without this file; is its bundle there?", ProjectFile);
        return false;
    }
    appDataGuid = ReadDataGuid();
    CheckAndMountPatch();
    return GetRenderer().Initialise();
}

bool GameApp::PostInit()
{
    VelloUIProjectConfiguration project;
    if (VelloUIProjectConfiguration::LoadFromFile(ProjectFile, project) != VelloUIProjectConfiguration::Result::Loaded)
    {
        Log("{0}: the interface's project can't be read", ProjectFile);
        return false;
    }
    UserInterfaceManager::GetInstance().Initialise(project, IsTablet() ? "~4_3_tablet" : "~base");
    GameInput::Create();
    CreateGameData();
    if (singleScreen.IsEmpty())
        screens->Start();
    else if (!UserInterfaceManager::GetInstance().LoadAndShowScreen(singleScreen))
        return false;
    return true;
}

void GameApp::CreateGameData()
{
    CreateDefDatabase();
    CreateMetaTables();
    GameSoundManager::Create();
    flow = std::make_unique<ScreenFlow>();
    screens = std::make_unique<GameScreenManager>();
}

void GameApp::DestroyGameData()
{
    screens.reset();
    flow->ProcessFrame(); // the screens have asked for their layouts to be unloaded
    flow.reset();
    GameSoundManager::Destroy();
    DestroyMetaTables();
    DestroyDefDatabase();
}

void GameApp::Restart()
{
    isRestartRequested = false;
    ++restartCount;
    DestroyGameData();
    CheckAndMountPatch();
    CreateGameData();
    screens->Start();
}

void GameApp::Update(float seconds)
{
    if (isRestartRequested)
        Restart();
    nowSeconds = Timing::GetWallClockSeconds();
    UpdateInput(seconds);
    FileSystem::GetInstance().Update(seconds);
    GameSoundManager::GetInstance()->Update({}, FixedStep);

    UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    screens->Update(seconds);
    interface.Update(seconds);
    flow->ProcessFrame();
    screens->ProcessEvents();
}

void GameApp::Render() { UserInterfaceManager::GetInstance().DrawAllLayers(); }

void GameApp::Shutdown()
{
    DestroyGameData();
    GameInput::Destroy();
    UserInterfaceManager::GetInstance().Shutdown();
}

void GameApp::UpdateInput(float seconds)
{
    InputManager::GetInstance().Update(seconds);
    GameInput& input = *GameInput::GetInstance();
    input.Update(screens->IsOpenOrPending(HudGame));
    if (input.WasPressed(GameInputButton::Skip) || input.WasPressed(GameInputButton::Pause))
        screens->HandleBackKey();
}
}
