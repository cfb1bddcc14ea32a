#include "game/app/GameApp.h"

#include "engine/assets/BundleManager.h"
#include "engine/core/FileRoots.h"
#include "engine/core/Log.h"
#include "engine/core/Timing.h"
#include "engine/platform/ios/TavrelViewController.h"
#include "engine/render/IRenderer.h"
#include "engine/ui/core/UITextures.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/StringTable.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"
#include "game/app/DevelopmentTools.h"
#include "game/app/GameServices.h"
#include "game/defs/ContentFaults.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/particles/ParticleSystem.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/world/GameInput.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/profile/AdState.h"
#include "game/profile/GameRestart.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/SaveSlots.h"
#include "game/profile/SaveTrouble.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/services/InstalledContent.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr const char* ProjectFile = "xml/dtm_velloui.xml";
constexpr const char* ParticleFileName = "particles/particles.ptc";
constexpr float FixedStep = 1.0f / 60;
constexpr int TabletWidth = 480; // in the units of screens, which are larger there than on phones
constexpr int TabletHeight = 360;

#ifdef NDEBUG
constexpr bool IsForPlayers = true;
#else
constexpr bool IsForPlayers = false;
#endif

GameApp* instance = nullptr;

bool IsTablet() { return GetRenderer().GetDeviceClass() == IRenderer::Tablet; }

// Pictures are made for the finest phones; coarser screens load them at half their size.
void ChoosePictureSize()
{
    constexpr int FineScreenWidth = 2000;
    UserInterfaceManager::GetInstance().GetTextures().SetDownScale(
        GetRenderer().GetViewportWidth() < FineScreenWidth ? 2 : 1);
}

// A patch that the game can't be played with.
bool SetPatchAside()
{
    if (!InstalledContent::Get().GetPatch().IsValid())
        return false;
    InstalledContent::Get().SetPatchAside();
    UserInterfaceManager::GetInstance().ReloadStringTables();
    return true;
}
}

GameApp& GameApp::GetInstance() { return *instance; }

GameApp::GameApp(const AsciiString& singleScreen) : singleScreen(singleScreen)
{
    instance = this;
    GameRestart::GetInstance().Reset();
}

GameApp::~GameApp() { instance = nullptr; }

void GameApp::SetPaths(const AsciiString& bundle, const AsciiString& documents, const AsciiString&)
{
    startTimes.Finish("");
    bundlePath = bundle;
    FileSystem& files = FileSystem::GetInstance();
    files.UnmountAll();
    files.Mount(MakeFolderRoot(bundle, true), "base", 1);

    savePath = documents + "/" + AsciiString(GetName()).ReplaceChar(' ', '_') + "/";
    files.Mount(MakeFolderRoot(savePath, false), "save", 2);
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
    InstalledContent::Get().Mount();
    SetContentFallback(SetPatchAside);
    startTimes.Finish("mount");
    services = std::make_unique<GameServices>(savePath);
    startTimes.Finish("services");
    const bool hasRenderer = GetRenderer().Initialise();
    startTimes.Finish("renderer");
    return hasRenderer;
}

bool GameApp::PostInit()
{
    VelloUIProjectConfiguration project;
    if (VelloUIProjectConfiguration::LoadFromFile(ProjectFile, project) != VelloUIProjectConfiguration::Result::Loaded)
    {
        Log("{0}: the interface's project can't be read", ProjectFile);
        return false;
    }
    if (IsTablet())
    {
        project.workspaceWidth = TabletWidth;
        project.workspaceHeight = TabletHeight;
    }
    ChoosePictureSize();
    if (!IsForPlayers)
        DevelopmentTools::Prepare(project);
    UserInterfaceManager::GetInstance().Initialise(project, IsTablet() ? "~4_3_tablet" : "~base");
    if (!IsForPlayers)
        developmentTools = std::make_unique<DevelopmentTools>(bundlePath, singleScreen);
    Bundle::BundleManager::GetInstance().Initialise();
    GameInput::Create();
    startTimes.Finish("interface");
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
    startTimes.Finish("records");
    CreateMetaTables();
    startTimes.Finish("tables");
    GameSoundManager::Create();
    startTimes.Finish("sound");
    ParticleSystem::GetInstance().OpenParticleFile(ParticleFileName);
    startTimes.Finish("particles");
    CreateAdState();
    LoadProfile();
    startTimes.Finish("profile");
    missions = std::make_unique<MissionsService>();
    gameplay = std::make_unique<GameplayController>();
    flow = std::make_unique<ScreenFlow>();
    screens = std::make_unique<GameScreenManager>();
    services->BeginGame(*gameplay, *missions);
}

void GameApp::LoadProfile()
{
    ForgetSaveTroubles();
    PlayerProfile& profile = CreateProfile();
    LoadCommonProperties(profile);
    LoadSlotIndex();
    profile.Load(GetCurrentSlot(), !IsAppClip());
    GameSoundManager::GetInstance()->SetMusicOn(profile.isMusicOn);
    GameSoundManager::GetInstance()->SetEffectsOn(profile.isSfxOn);
}

void GameApp::DestroyGameData()
{
    screens.reset();
    flow->ProcessFrame(); // the screens have asked for their layouts to be unloaded
    flow.reset();
    gameplay.reset();
    missions.reset();
    DestroyProfile();
    DestroyAdState();
    GameSoundManager::Destroy();
    DestroyMetaTables();
    DestroyDefDatabase();
}

void GameApp::Restart()
{
    DestroyGameData();
    InstalledContent::Get().Mount();
    UserInterfaceManager::GetInstance().ReloadStringTables();
    CreateGameData();
    screens->Start();
}

void GameApp::Update(float seconds)
{
    if (GameRestart::GetInstance().TakeRequest())
        Restart();
    nowSeconds = Timing::GetWallClockSeconds();
    Bundle::BundleManager::GetInstance().Update();
    InputManager::GetInstance().Update(TavrelViewController::mainInstance()->controllers());
    GameInput::GetInstance()->Update(gameplay->IsRunning());
    FileSystem::GetInstance().Update(seconds);
    GameSoundManager::GetInstance()->Update(gameplay->GetListener(), FixedStep);
    ParticleSystem::GetInstance().Update(seconds);
    services->Update(seconds, nowSeconds);

    if (developmentTools)
        developmentTools->Update();

    UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    screens->Update(seconds);
    gameplay->Update(seconds);
    ChoosePictureSize(); // the window may have grown
    interface.Update(seconds);
    flow->ProcessFrame();
    screens->ProcessEvents();
    missions->Update();
    const bool isInMenu = screens->IsOpenOrPending(CanvasIntro) || screens->IsOpenOrPending(CanvasMain);
    GetProfile()->Update(seconds, nowSeconds, isInMenu);

    if (!startTimes.IsTold() && screens->IsIdleAtHome())
    {
        startTimes.Finish("title and pictures");
        startTimes.Tell();
    }
}

void GameApp::Render()
{
    gameplay->Render();
    UserInterfaceManager::GetInstance().DrawAllLayers();
    if (developmentTools)
        developmentTools->Render();
}

void GameApp::SetSafeArea(int left, int right, int top, int bottom)
{
    TavrelGame::SetSafeArea(left, right, top, bottom);
    const auto width = float(std::max(GetRenderer().GetScreenWidth(), 1));
    const auto height = float(std::max(GetRenderer().GetScreenHeight(), 1));
    UserInterfaceManager::GetInstance().SetViewportInsets(float(left) / width, float(top) / height,
                                                          float(right) / width, float(bottom) / height);
}

void GameApp::OnResignActive() { services->OnPlayerLeaves(); }

void GameApp::OnBecameActive() { services->OnPlayerReturns(); }

void GameApp::Shutdown()
{
    services->OnPlayerLeaves();
    developmentTools.reset();
    DestroyGameData();
    services.reset();
    GameInput::Destroy();
    Bundle::BundleManager::GetInstance().Shutdown();
    UserInterfaceManager::GetInstance().Shutdown();
}
}
