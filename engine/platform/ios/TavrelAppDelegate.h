#pragma once

#include "engine/platform/ios/NotificationInfo.h"
#include "engine/platform/ios/TavrelViewController.h"

#include <deque>

namespace Tavrel
{
// Hears what the device tells the program and hands it to the view controller, the event hub and the keyboard.
class TavrelAppDelegate final : public App::Delegate, public OptionalSingleton<TavrelAppDelegate>
{
public:
    TavrelAppDelegate(App::Application& running, std::unique_ptr<TavrelGame> game);

    static TavrelAppDelegate* sharedInstance() { return GetInstance(); } // none in tools and most tests

    App::Application& application() const { return app; }
    TavrelViewController& viewController() { return controller; }

    bool didFinishLaunching(); // false when the program can't run here

    // A link for the program, with who sent it. False when a listener refused it.
    bool openURL(const AsciiString& url, const AsciiString& source = {});
    bool isGameLoopTest() const { return isGameLoop; } // opened by an automatic test of the whole game

    // The player tapped a notification. The game hears of it as soon as it has started.
    void didReceiveNotification(const Json::Value& payload);

    void BecameActive() override { controller.becameActive(); }
    void ResignedActive() override { controller.resignActive(); }
    void EnteredBackground() override;
    void EnteringForeground() override;
    void Terminating() override;
    void Resized() override { controller.didLayoutSubviews(); }
    void DrawFrame() override;
    void Waiting() override;
    void PictureWanted(const std::filesystem::path& file) override { wantedPicture = file; }
    void Touched(App::TouchPhase phase, const App::Touch& touch) override;
    void KeyChanged(App::Key key, bool isDown, bool isRepeat) override;
    void TextEntered(std::string_view text) override;
    void TextComposed(std::string_view text, int selectionStart, int selectionLength) override;

private:
    void FlushPendingNotifications();
    void WritePicture(const std::filesystem::path& file);

    App::Application& app;
    TavrelViewController controller;
    std::deque<NotificationInfo> pendingNotifications;
    std::filesystem::path wantedPicture; // of the next frame; empty for none
    bool isGameLoop = false;
};
}
