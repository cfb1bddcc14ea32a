/*
 * Decides when an event may reach the game. Mouse, memory and background events are dropped until
 * the view controller has initialised the game, while notifications are queued and delivered after
 * a frame. Links go to the hub at once, even before the start, and a wanted picture is kept until
 * the next frame is drawn.
 */
#include "engine/platform/ios/TavrelAppDelegate.h"

#include "engine/core/Log.h"
#include "engine/platform/ios/AppEventHub.h"
#include "engine/platform/ios/KeyboardIPhone.h"

#include <utility>

namespace Tavrel
{
TavrelAppDelegate::TavrelAppDelegate(App::Application& running, std::unique_ptr<TavrelGame> game)
    : app(running), controller(running, std::move(game))
{
}

bool TavrelAppDelegate::didFinishLaunching()
{
    // Scripted runs begin in the menu, where everything can be reached, unless a link says otherwise.
    isGameLoop = app.GetOptions().HasFixedSteps();
    if (const std::string& url = app.GetOptions().openedUrl; !url.empty())
    {
        // The link decides alone from here on: openURL sets the flag again if it starts with
        // "firebase-game-loop:".
        isGameLoop = false;
        openURL(AsciiString(url));
    }
    return controller.startGameView();
}

bool TavrelAppDelegate::openURL(const AsciiString& url, const AsciiString& source)
{
    AppEventHub& hub = GetAppEventHub();
    // Listeners can set this flag while openUrl runs, so it is cleared before and read after.
    hub.isUrlRefused = false;
    hub.openUrl(url, source);
    // Once set, it stays set, whatever links follow.
    isGameLoop |= url.StartsWith("firebase-game-loop:");
    openedUrl.SetOpenedUrl(url);
    return !hub.isUrlRefused;
}

void TavrelAppDelegate::didReceiveNotification(const Json::Value& payload)
{
    // The paused state is noted on arrival, because delivery may have to wait for the first frame.
    ReadNotificationPayload(payload, controller.isPaused(), pendingNotifications.emplace_back());
    if (controller.isGameInitialised())
        FlushPendingNotifications();
}

void TavrelAppDelegate::FlushPendingNotifications()
{
    while (!pendingNotifications.empty())
    {
        // Taken out of the queue before the call, so a listener that causes another flush doesn't
        // get it twice.
        const NotificationInfo info = std::move(pendingNotifications.front());
        pendingNotifications.pop_front();
        GetAppEventHub().notification(info);
    }
}

void TavrelAppDelegate::EnteredBackground()
{
    if (controller.isGameInitialised())
        GetAppEventHub().enteredBackground();
}

void TavrelAppDelegate::EnteringForeground()
{
    if (controller.isGameInitialised())
        GetAppEventHub().enteringForeground();
}

void TavrelAppDelegate::MemoryRunsLow()
{
    if (controller.isGameInitialised())
        GetAppEventHub().memoryWarning(1);
}

void TavrelAppDelegate::WritePicture(const std::filesystem::path& file)
{
    if (controller.writeScreenshot(file))
        return;
    Log("{0} can't be written", file.string());
    app.Quit(1);
}

void TavrelAppDelegate::Terminating()
{
    if (const std::filesystem::path& screenshot = app.GetOptions().screenshot; !screenshot.empty())
        WritePicture(screenshot);
    Log("terminating");
    controller.destroyGame();
}

// The game gets waiting notifications after its first frame, when it listens.
void TavrelAppDelegate::DrawFrame()
{
    // A wanted picture makes the frame count as seen even if it otherwise wouldn't, so that there
    // is something to write.
    controller.drawInMTKView(app.IsFrameSeen() || !wantedPicture.empty());
    if (!wantedPicture.empty())
        WritePicture(std::exchange(wantedPicture, {}));
    if (controller.isGameInitialised())
        FlushPendingNotifications();
}

void TavrelAppDelegate::Waiting()
{
    if (controller.isGameInitialised())
        GetAppEventHub().waiting();
}

void TavrelAppDelegate::Touched(App::TouchPhase phase, const App::Touch& touch)
{
    switch (phase)
    {
    case App::TouchPhase::Began: controller.touchesBegan(touch); break;
    case App::TouchPhase::Moved: controller.touchesMoved(touch); break;
    // A cancelled touch ends like a lifted one; otherwise it would be reported as held in later
    // frames.
    case App::TouchPhase::Ended:
    case App::TouchPhase::Cancelled: controller.touchesEnded(touch); break;
    }
}

void TavrelAppDelegate::MouseMoved(float x, float y)
{
    if (controller.isGameInitialised())
        GetAppEventHub().mouseMoved(x, y);
}

void TavrelAppDelegate::WheelTurned(float x, float y, int right, int down)
{
    if (controller.isGameInitialised())
        GetAppEventHub().wheelTurned(x, y, right, down);
}

void TavrelAppDelegate::KeyChanged(App::Key key, bool isDown, bool isRepeat)
{
    // The keyboard is asked first, about repeats too, and a key it takes stays hidden from the
    // hub. Releases go past it, so the hub can get one without its press.
    if (isDown && KeyboardIPhone::GetInstance().HandleKey(key))
        return;
    if (!isRepeat)
        GetAppEventHub().keyChanged(key, isDown);
}

void TavrelAppDelegate::TextEntered(std::string_view text) { KeyboardIPhone::GetInstance().InsertText(text); }

void TavrelAppDelegate::TextComposed(std::string_view text, int selectionStart, int selectionLength)
{
    // Compose takes a start and an end: 2 with a length of 3 gives 2 and 5.
    KeyboardIPhone::GetInstance().Compose(text, {selectionStart, selectionStart + selectionLength});
}
}
