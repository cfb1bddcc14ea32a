#pragma once

#include "engine/platform/ios/FrameDriver.h"
#include "engine/platform/ios/TavrelGame.h"
#include "platform/app/Application.h"
#include "platform/gpu/View.h"

#include <memory>
#include <optional>
#include <vector>

namespace Tavrel
{
// Owns the game and the view that it is drawn into, brings both up with the first frame, and runs every frame.
class TavrelViewController : public OptionalSingleton<TavrelViewController>
{
public:
    TavrelViewController(App::Application& application, std::unique_ptr<TavrelGame> game);

    static TavrelViewController* mainInstance() { return GetInstance(); }

    bool startGameView(); // false, after a line in the log, without a usable graphics driver
    void drawInMTKView(bool isSeen);
    void destroyGame();

    TavrelGame* game() const { return ownGame.get(); } // none after destroyGame
    bool isGameInitialised() const { return isInitialised; }
    Gpu::View& view() { return *gpuView; }
    const std::vector<App::Controller>& controllers() const { return application.GetControllers(); }

    // Any number of calls pauses the game once, and resumes it only after that.
    void resignActive();
    void becameActive();
    bool isPaused() const { return paused; }

    void didLayoutSubviews(); // the window has another size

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
    std::unique_ptr<TavrelGame> ownGame;
    std::optional<FrameDriver> frames;
    std::shared_ptr<Gpu::Device> gpuDevice;
    std::unique_ptr<Gpu::View> gpuView;
    std::vector<ActiveTouch> activeTouches;
    uint32_t lastTouchIdentity = 0;
    bool isInitialised = false;
    bool paused = false;
};
}
