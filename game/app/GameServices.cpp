/*
 * Connects the game to the device and its online services. The constructor sets them up and
 * subscribes to the app's events, Update drives them while the game runs, and the destructor
 * unsubscribes. Links come as opened URLs or in a notification's "deep_link"; FollowLink takes a
 * bare name from either and checks it before it opens a screen. Opened URLs are delivered only in
 * BeginGame, after the configuration has been read. When a run ends, its results go to Game
 * Center.
 */
#include "game/app/GameServices.h"

#include "engine/core/Log.h"
#include "engine/platform/ios/AppEventHub.h"
#include "engine/platform/ios/CloudKeyStore.h"
#include "engine/platform/ios/OpenUrl.h"
#include "engine/platform/ios/OpenedUrl.h"
#include "engine/platform/ios/ServiceRegistry.h"
#include "engine/platform/ios/ServiceSettings.h"
#include "engine/platform/ios/TavrelAppDelegate.h"
#include "game/defs/DefEvent.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/RunResults.h"
#include "game/profile/GameRestart.h"
#include "game/profile/ICloudSave.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/InfoPopup.h"
#include "game/services/Achievements.h"
#include "game/services/AnalyticsEventQueue.h"
#include "game/services/GameCenterServices.h"
#include "game/services/PushNotifications.h"
#include "game/services/StorePurchases.h"

#include <json/value.h>

namespace Tavrel
{
namespace
{
constexpr std::string_view LinkScheme = "quillmere://";
constexpr const char* OtherGame = "plumvex"; // by the same makers

// Anybody can send links, so they only open screens that the menus open.
bool IsLinkTarget(ScreenId id)
{
    // A name without a row is refused, and so are kinds of screen other than Canvas. HudGame is
    // excluded by its id, so a link can't open it whatever its row says.
    const ScreenRow* row = FindScreenRow(id);
    return row && row->kind == ScreenKind::Canvas && row->isRemembered && id != HudGame;
}
}

GameServices::GameServices()
{
    // Without addresses in the settings no configuration is installed here, so BeginGame has to
    // check for null.
    if (const auto addresses = ServiceConfiguration::Addresses::FromSettings(); addresses.AreSet())
        ServiceRegistry::GetInstance().InstallConfiguration(addresses);
    ServiceRegistry::GetInstance().Register(
        std::make_unique<CloudKeyStore>(GetServiceSetting("cloud_folder").CString()));
    // An App Clip doesn't sign in to the cloud save here, but it does go on to Game Center.
    if (!IsAppClip())
        ICloudSave::GetInstance().SignIn();
    GameCenterServices::GetInstance().AuthenticateLocalPlayer();

    AppEventHub& hub = GetAppEventHub();
    hub.enteredBackground.Add({this, &GameServices::OnMinimised});
    hub.enteringForeground.Add({this, &GameServices::OnRestored});
    hub.waiting.Add({this, &GameServices::OnWaiting});
    hub.notification.Add({this, &GameServices::OnNotification});
    OpenedUrl::GetInstance().AddListener({this, &GameServices::OnUrl});
}

GameServices::~GameServices()
{
    AppEventHub& hub = GetAppEventHub();
    // Each Add of the constructor has its Remove here, with the same object and method. A handler
    // left behind would later be called on a destroyed object.
    hub.enteredBackground.Remove({this, &GameServices::OnMinimised});
    hub.enteringForeground.Remove({this, &GameServices::OnRestored});
    hub.waiting.Remove({this, &GameServices::OnWaiting});
    hub.notification.Remove({this, &GameServices::OnNotification});
    OpenedUrl::GetInstance().RemoveListener({this, &GameServices::OnUrl});
}

void GameServices::BeginGame(GameplayController& gameplay, MissionsService& missions)
{
    analytics.BeginGame(gameplay, missions);
    gameplay.onEnded.Add({this, &GameServices::OnRunEnded});
    if (ServiceConfiguration* configuration = ServiceRegistry::GetInstance().GetConfiguration())
        configuration->FinishReading(); // the link may lead to an address in it
    // Has to stay after FinishReading, because delivery can lead to OnUrl and on to FollowLink,
    // which reads the remote configuration.
    OpenedUrl::GetInstance().Deliver();
}

void GameServices::Update(float seconds, int64_t now)
{
    ServiceRegistry::GetInstance().Update(seconds, now);
    StorePurchases::GetInstance().Update(GetProfile()->IsSaved());
    // The names are collected afresh in each update, so a controller that is gone drops out of the
    // list. An empty list is passed on as well.
    std::vector<std::string> controllers;
    for (const App::Controller& controller : TavrelViewController::mainInstance()->controllers())
        controllers.push_back(controller.name);
    AnalyticsEventQueue::GetInstance().OnControllersChanged(controllers);
    // Asked in each update, since another account can sign in at any time while the game runs.
    FollowCloudUser();
}

// The player

void GameServices::OnPlayerLeaves() { PushNotifications::GetInstance().Schedule(); }

void GameServices::OnPlayerReturns() { PushNotifications::GetInstance().Cancel(); }

// This one and OnRestored are called by the event hub, while OnPlayerLeaves and OnPlayerReturns
// are public and left to the owner of this object.
void GameServices::OnMinimised() { PushNotifications::GetInstance().Minimised(); }

void GameServices::OnRestored() { PushNotifications::GetInstance().Restored(); }

// If the player has clicked a notification, brings the window to the front and handles it.
void GameServices::OnWaiting()
{
    // The event also comes when nothing was clicked; then the window stays where it is.
    const auto opened = PushNotifications::GetInstance().TakeOpened();
    if (!opened)
        return;
    // Begins as an empty object, so that a notification without any extras is still passed on as
    // an object and not as a JSON null.
    Json::Value payload(Json::objectValue);
    for (const auto& [key, value] : *opened)
        payload[key] = value;
    TavrelAppDelegate& program = *TavrelAppDelegate::sharedInstance();
    program.application().GetWindow().BringBack();
    program.didReceiveNotification(payload);
}

// If another player has signed in, his profile is loaded and the game restarts with it.
void GameServices::FollowCloudUser()
{
    GameScreenManager& screens = GameScreenManager::GetInstance();
    // Update comes here again and again while the user counts as changed. Without the checks of
    // the popup, the same question would be asked in each update.
    if (!GetProfile()->HasCloudUserChanged() || screens.IsOpenOrPending(PopupInfo) ||
        screens.IsClosedOrClosing(PopupInfo))
        return;
    // There is one button and the answer isn't looked at, so the player can delay the restart but
    // not refuse it.
    InfoPopup::Ask({.title = GetGameText("ICLOUD_USER_CONFLICT_TITLE"),
                    .message = GetGameText("ICLOUD_USER_CONFLICT_DESC"),
                    .button1 = {GetGameText("OK_BTN")}},
                   [](InfoPopup::Answer) { GameRestart::GetInstance().Request(); });
}

// Links

void GameServices::OnNotification(const NotificationInfo& notification)
{
    // The value is the bare name of a screen, without the scheme, because FollowLink compares it
    // as a whole. Notifications without this key need nothing here.
    if (const auto link = notification.extras.find("deep_link"); link != notification.extras.end())
        FollowLink(AsciiString(link->second));
}

// The menu follows links to events and friends' challenges itself. The plain "play" only starts the game.
void GameServices::OnUrl(const AsciiString& url)
{
    std::string_view link = url.View();
    if (!link.starts_with(LinkScheme))
        return Log("The game doesn't open links that begin with \"{0}:\"", link.substr(0, link.find(':')));
    link.remove_prefix(LinkScheme.size());
    const std::string_view place = link.substr(0, link.find_first_of("/?#"));
    // "play?id=7" has the place "play" too, so the question mark is looked for in the full link.
    // It opens the main screen, whereas "play" alone opens nothing.
    if (place == "event" || link.starts_with("play?"))
        GameScreenManager::GetInstance().OpenWhenAllowed(CanvasMain.GetLayoutName());
    else if (place != "play")
        FollowLink(AsciiString(place));
}

void GameServices::FollowLink(const AsciiString& link)
{
    if (link == OtherGame)
    {
        // The address comes from the remote configuration and not from the link. While it is
        // empty, the link does nothing.
        if (const AsciiString page = GetRemoteConfigString("store_page_plumvex"); !page.IsEmpty())
            OpenURL(std::string(page.View()));
    }
    else if (IsLinkTarget(FindScreenId(link)))
        GameScreenManager::GetInstance().OpenWhenAllowed(link);
    else
        Log("Links can't open the screen \"{0}\"", link);
}

// Runs

void GameServices::OnRunEnded(DefAppCommand::EndReason)
{
    // The reason for the end isn't used, so a run is reported however it ended.
    const RunRequest& run = GameplayController::GetInstance()->GetRequest();
    const RunResults& results = RunResults::GetInstance();
    GameCenterServices& scores = GameCenterServices::GetInstance();
    // Stays null for a run that isn't a mini event, and also if the results hold no event; then no
    // event score is sent.
    const DefEvent* event = run.isMiniEvent ? results.event.Get() : nullptr;
    // Only a better score is sent: with a previous best of 500, a score of 500 isn't reported but
    // 501 is.
    if (event && results.score > results.previousBestScore)
        scores.ReportEventScore(results.score, event->leaderboardId);
    // Doesn't depend on the event above, so one run can report both. Endless runs are ranked by
    // kudos, not by the score.
    if (run.kind == RunKind::Endless)
        scores.ReportEndlessScore(results.kudos);
    else if (run.kind == RunKind::BossRush)
        scores.ReportBossRushTime(results.bossRushTime);
    CheckTrophies();
}
}
