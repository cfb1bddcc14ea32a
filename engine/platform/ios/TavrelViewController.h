#pragma once

#include "engine/platform/ios/TavrelGame.h"
#include "platform/app/Application.h"
#include "platform/gpu/View.h"

#include <memory>
#include <vector>

namespace Tavrel
{
// Owns the view that the game is drawn into, brings engine and game up with the first frame, and runs every frame.
class TavrelViewController
{
public:
    explicit TavrelViewController(App::Application& application);
    ~TavrelViewController();

    static TavrelViewController* mainInstance();

    bool startGameView(); // false, after a line in the log, without a usable graphics driver
    void drawInMTKView(bool isSeen);
    void destroyGame();

    TavrelGame* game() const { return GetGameInstance(); }
    bool isGameInitialised() const { return isInitialised; }
    Gpu::View& view() { return *gpuView; }
    const std::vector<App::Controller>& controllers() const { return application.GetControllers(); }

    // Any number of calls pauses the game once, and resumes it only after that.
    void resignActive();
    void becameActive();
    bool isPaused() const { return paused; }

    void didLayoutSubviews();           // the window has another size
    void setHingeClosed(bool isClosed); // of a display that folds: both sides are kept clear then

    void touchesBegan(const App::Touch& touch);
    void touchesMoved(const App::Touch& touch);
    void touchesEnded(const App::Touch& touch);

    bool writeScreenshot(const std::filesystem::path& file) const;

private:
    struct ActiveTouch
    {
        App::Touch touch;
        uint32_t identity;
    };

    bool initialiseGame();
    void mountFolders();
    void resetNativeResolution();
    void setGameSafeArea();
    void updateActiveTouches();

    App::Application& application;
    std::shared_ptr<Gpu::Device> gpuDevice;
    std::unique_ptr<Gpu::View> gpuView;
    std::vector<ActiveTouch> activeTouches;
    uint32_t lastTouchIdentity = 0;
    bool isHingeClosed = false;
    bool isInitialised = false;
    bool paused = false;
};
}
