#pragma once

#include "engine/platform/ios/NotificationInfo.h"
#include "engine/platform/ios/OpenedUrl.h"
#include "engine/platform/ios/TavrelViewController.h"

#include <deque>

namespace Tavrel
{
// Gets all events of window and device, and passes them to the view controller, the event hub and the keyboard.
class TavrelAppDelegate final : public App::Delegate, public OptionalSingleton<TavrelAppDelegate>
{
public:
    TavrelAppDelegate(App::Application& running, std::unique_ptr<TavrelGame> game);

    static TavrelAppDelegate* sharedInstance() { return GetInstance(); } // none in tools and most tests

    App::Application& application() const { return app; }
    TavrelViewController& viewController() { return controller; }

    bool didFinishLaunching(); // false if the program can't run here

    // A link for the program, and who has sent it. False if a listener refuses it.
    bool openURL(const AsciiString& url, const AsciiString& source = {});
    bool isGameLoopTest() const { return isGameLoop; } // opened by an automatic test of the whole game

    // The player has tapped a notification. The game is notified as soon as it has started.
    void didReceiveNotification(const Json::Value& payload);

    void BecameActive() override { controller.becameActive(); }
    void ResignedActive() override { controller.resignActive(); }
    void EnteredBackground() override;
    void EnteringForeground() override;
    void Terminating() override;
    void MemoryRunsLow() override;
    void LinkOpened(const std::string& link) override { openURL(AsciiString(link)); }
    void Resized() override { controller.didLayoutSubviews(); }
    void DrawFrame() override;
    void Waiting() override;
    void PictureWanted(const std::filesystem::path& file) override { wantedPicture = file; }
    void Touched(App::TouchPhase phase, const App::Touch& touch) override;
    void MouseMoved(float x, float y) override;
    void WheelTurned(float x, float y, int right, int down) override;
    void KeyChanged(App::Key key, bool isDown, bool isRepeat) override;
    void TextEntered(std::string_view text) override;
    void TextComposed(std::string_view text, int selectionStart, int selectionLength) override;

private:
    void FlushPendingNotifications();
    void WritePicture(const std::filesystem::path& file);

    App::Application& app;
    OpenedUrl openedUrl;
    TavrelViewController controller;
    std::deque<NotificationInfo> pendingNotifications;
    std::filesystem::path wantedPicture; // a file for the next frame; empty for none
    bool isGameLoop = false;
};
}
