#pragma once

#include "engine/platform/ios/DeviceProperties.h"
#include "engine/platform/ios/FrameDriver.h"
#include "engine/platform/ios/TavrelGame.h"
#include "engine/platform/ios/UserDeviceSettings.h"
#include "platform/app/Application.h"
#include "platform/gpu/View.h"

#include <memory>
#include <optional>
#include <vector>

namespace Tavrel
{
// Owns the game and the view that it is drawn into, starts the game with the first frame, and runs all frames.
class TavrelViewController : public OptionalSingleton<TavrelViewController>
{
public:
    TavrelViewController(App::Application& application, std::unique_ptr<TavrelGame> game);
    ~TavrelViewController();

    static TavrelViewController* mainInstance() { return GetInstance(); }

    bool startGameView(); // false, with a message for the player, without a usable graphics driver
    void drawInMTKView(bool isSeen);
    void giveUp(); // ends the program because of missing files, with a message for the player
    void destroyGame();

    TavrelGame* game() const { return ownGame.get(); } // none after destroyGame
    bool isGameInitialised() const { return isInitialised; }
    Gpu::View& view() { return *gpuView; }
    const std::vector<App::Controller>& controllers() const { return application.GetControllers(); }

    void keepScreenOn(bool isWanted) { application.KeepScreenOn(isWanted); } // while the player only watches, or flies

    // Repeated calls do nothing: the game is paused once, then resumed once.
    void resignActive();
    void becameActive();
    bool isPaused() const { return paused; }

    void didLayoutSubviews();           // the window's size has changed
    void setHingeClosed(bool isClosed); // for folding displays: keeps both sides clear when closed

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
    std::optional<UserDeviceSettings> deviceSettings; // from the first frame on
    std::optional<DeviceProperties> deviceProperties;
    std::unique_ptr<TavrelGame> ownGame;
    std::optional<FrameDriver> frames;
    std::shared_ptr<Gpu::Device> gpuDevice;
    std::unique_ptr<Gpu::View> gpuView;
    std::vector<ActiveTouch> activeTouches;
    uint32_t lastTouchIdentity = 0;
    bool isHingeClosed = false;
    bool isInitialised = false;
    bool paused = false;
};
}
