/*
 * Takes the game from its first frame to its end. startGameView has to come first, since
 * initialising asks the GPU view for its size; the first drawn frame then initialises the game,
 * and frames repeat the held touches to the hub before the game runs. Pausing is tracked even
 * before the start, but the game hears of it only once it is initialised.
 */
#include "engine/platform/ios/TavrelViewController.h"

#include "engine/core/FileRoots.h"
#include "engine/core/Hash.h"
#include "engine/core/Log.h"
#include "engine/core/MainThreadQueue.h"
#include "engine/core/Random.h"
#include "engine/core/WorkerPool.h"
#include "engine/platform/ios/AppEventHub.h"
#include "engine/render/IRenderer.h"
#include "engine/render/MetalRenderer.h"
#include "platform/app/Folders.h"
#include "platform/app/Picture.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
TavrelViewController::TavrelViewController(App::Application& running, std::unique_ptr<TavrelGame> newGame)
    : application(running), ownGame(std::move(newGame))
{
}

TavrelViewController::~TavrelViewController()
{
    // The game goes first, so that the folders are still mounted while it is destroyed.
    ownGame.reset();
    FileSystem::GetInstance().UnmountAll(); // settings could be changed until now
}

bool TavrelViewController::startGameView()
{
    std::string problem;
    gpuDevice = application.GetOptions().isPainted ? Gpu::Device::Create(application.GetWindow(), problem)
                                                   : Gpu::Device::CreateRecording();
    if (!gpuDevice)
    {
        Log("Metal is not supported");
        App::Application::ShowMessage(application.GetOptions(), problem);
        return false;
    }
    gpuView = std::make_unique<Gpu::View>(*gpuDevice, application.GetWindow());
    MetalRenderer::instance().setup_view(*gpuView);
    return true;
}

bool TavrelViewController::initialiseGame()
{
    const App::Options& options = application.GetOptions();
    // Needed before Init, because giveUp stops it if Init fails.
    frames.emplace(options.HasFixedSteps(), options.HasWorkers());
    GetWorkerPool().SetDelay(std::chrono::milliseconds(options.workerDelay.value_or(0)));
    // Fixed steps without a seed start from 0, so that runs can be repeated. Without either, the
    // generator is left as it is.
    if (options.seed || options.HasFixedSteps())
        Random::GetGlobal().Seed(options.seed.value_or(0));
    mountFolders();
    // Names a root that mountFolders has just mounted, so the order matters.
    deviceSettings.emplace(HashName("documents"));
    deviceProperties.emplace();
    resetNativeResolution();
    setGameSafeArea();
    // After a failure isInitialised stays false, so destroyGame leaves out Shutdown.
    if (!game()->Init() || !game()->PostInit())
        return false;
    isInitialised = true;
    return true;
}

void TavrelViewController::mountFolders()
{
    const App::Folders folders = App::Folders::Find(application.GetOptions());
    const AsciiString documents(folders.documents.string());
    const AsciiString caches(folders.caches.string());
    game()->SetPaths(AsciiString(folders.bundle.string()), documents, caches + "/game/");

    // The game unmounts everything before it mounts its own roots, so these come last. Callers have to name them.
    FileSystem& files = FileSystem::GetInstance();
    files.Mount(MakeFolderRoot(documents, false), "documents", FileSystem::Hidden);
    files.Mount(MakeFolderRoot(caches + "/engine/", false), "engine", FileSystem::Hidden);
}

void TavrelViewController::drawInMTKView(bool isSeen)
{
    if (gpuView)
        gpuView->isSeen = isSeen; // the update asks for it, too
    // destroyGame has freed frames together with the game, so a late frame has to end here.
    if (!game())
        return;
    if (!isInitialised && !initialiseGame())
        return giveUp();
    updateActiveTouches();
    frames->SetRefreshRate(application.GetWindow().RefreshRate());
    frames->BeginFrame(*game());
    // Asked after BeginFrame, as the answer may change there. Without a picture from the game, the
    // frame counts as unseen.
    if (gpuView)
        gpuView->isSeen = isSeen && game()->HasPicture();
    frames->RunFrame(*game());
    if (!frames->IsRunning())
        application.Quit();
}

void TavrelViewController::giveUp()
{
    App::Application::ShowMessage(application.GetOptions(),
                                  "Files that Quillmere needs are missing or damaged. Please install it again.");
    frames->Stop();
    application.Quit(1);
}

void TavrelViewController::destroyGame()
{
    // The frame loop goes before the game it runs. The queue is cleared once the game is gone, as
    // waiting calls may still refer to it, and the renderer stays up until the game has been
    // destroyed.
    frames.reset();
    if (isInitialised)
        game()->Shutdown();
    isInitialised = false;
    ownGame.reset();
    MainThreadQueue::GetInstance().Clear();
    GetRenderer().Shutdown();
}

void TavrelViewController::resignActive()
{
    if (paused)
        return;
    paused = true;
    GetAppEventHub().isActive = false;
    // Before the start just the flags change, so that isActive is already right when the game
    // begins.
    if (!isInitialised)
        return;
    game()->OnResignActive();
    GetAppEventHub().resignedActive();
}

void TavrelViewController::becameActive()
{
    if (!paused)
        return;
    paused = false;
    GetAppEventHub().isActive = true;
    if (!isInitialised)
        return;
    game()->OnBecameActive();
    GetAppEventHub().becameActive();
}

void TavrelViewController::didLayoutSubviews()
{
    resetNativeResolution();
    setGameSafeArea();
}

void TavrelViewController::resetNativeResolution()
{
    IRenderer& renderer = GetRenderer();
    renderer.SetDeviceClass(application.GetOptions().isTablet ? IRenderer::Tablet : IRenderer::Phone);
    // An empty size, as a minimised window may have, leaves the last one in use.
    if (const Gpu::Size size = gpuView->PixelSize(); !size.IsEmpty())
        renderer.SetScreenSize(size.width, size.height);
}

void TavrelViewController::setHingeClosed(bool isClosed)
{
    isHingeClosed = isClosed;
    setGameSafeArea();
}

// Windows on a desktop have no rounded corners and no camera, but --insets can simulate them.
void TavrelViewController::setGameSafeArea()
{
    if (!game())
        return;
    App::Options::Insets insets = application.GetOptions().insets;
    // Both sides get three quarters of the larger inset: 40 and 20 become 30 and 30.
    if (isHingeClosed)
        insets.left = insets.right = 0.75f * std::max(insets.left, insets.right);
    // Rounded up, so that a border is never too narrow: 20.5 at scale 1.5 is 30.75 and gives 31
    // pixels.
    const auto toPixels = [scale = application.GetWindow().ContentScale()](float inset)
    { return int(std::ceil(inset * scale)); };
    game()->SetSafeArea(toPixels(insets.left), toPixels(insets.right), toPixels(insets.top), toPixels(insets.bottom));
}

void TavrelViewController::touchesBegan(const App::Touch& touch)
{
    // The hub gets a running number instead of touch.id, so a later touch with the same id still
    // counts as a new one.
    activeTouches.push_back({touch, ++lastTouchIdentity});
    GetAppEventHub().touched(lastTouchIdentity, true, touch.x, touch.y);
}

// The next frame reports it, with all other touches.
void TavrelViewController::touchesMoved(const App::Touch& touch)
{
    for (ActiveTouch& active : activeTouches)
        if (active.touch.id == touch.id)
            active.touch = touch;
}

void TavrelViewController::touchesEnded(const App::Touch& touch)
{
    const auto active = std::find_if(activeTouches.begin(), activeTouches.end(),
                                     [&](const ActiveTouch& other) { return other.touch.id == touch.id; });
    if (active == activeTouches.end())
        return;
    // Copied, because erase invalidates the iterator.
    const uint32_t identity = active->identity;
    activeTouches.erase(active);
    GetAppEventHub().touched(identity, false, touch.x, touch.y);
}

void TavrelViewController::updateActiveTouches()
{
    // Held touches are repeated each frame, even if they rest. Several moves between two frames
    // arrive as one, with the last position.
    for (const ActiveTouch& active : activeTouches)
        GetAppEventHub().touched(active.identity, true, active.touch.x, active.touch.y);
}

bool TavrelViewController::writeScreenshot(const std::filesystem::path& file) const
{
    const std::shared_ptr<Gpu::Texture>& picture = gpuView->Picture();
    return picture && App::WritePicture(file, picture->Width(), picture->Height(), picture->ReadPixels());
}
}
