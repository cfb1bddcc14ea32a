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
#include "game/defs/MetaTables.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/waves/WaveDifficulty.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunResults.h"
#include "game/gameplay/world/RunScore.h"
#include "game/profile/GameRestart.h"
#include "game/profile/ICloudSave.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/profile/parts/DailyMissions.h"
#include "game/profile/parts/PlayStatistics.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/InfoPopup.h"
#include "game/screens/scripts/GameCommandRunner.h"
#include "game/services/Achievements.h"
#include "game/services/AnalyticsEventQueue.h"
#include "game/services/AnalyticsRecorder.h"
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
    const ScreenRow* row = FindScreenRow(id);
    return row && row->kind == ScreenKind::Canvas && row->isRemembered && id != HudGame;
}

const PowerupMeta* FindPowerup(const AsciiString& id)
{
    for (const PowerupMeta& powerup : GetMetaTables()->powerups)
        if (powerup.powerup && powerup.powerup->GetId() == id)
            return &powerup;
    return nullptr;
}

AsciiString GetRewardSet(const DefGameMode& mode)
{
    const ArcadeGameModeMeta* row = GetMetaTables()->FindArcadeGameMode(&mode);
    return row && row->rewardSet >= 0 ? GetMetaTables()->arcadeRewardSets[size_t(row->rewardSet)].name : AsciiString();
}

std::optional<RunFigures> GetRunFigures()
{
    const GameplayController* gameplay = GameplayController::GetInstance();
    GameplayWorld* world = gameplay ? gameplay->GetWorld() : nullptr;
    if (!world)
        return {};
    const RunScore& score = world->GetScore();
    RunFigures figures;
    figures.lab = world->GetLab();
    figures.difficulty = world->GetWaves().GetDifficulty().GetTier();
    figures.kudos = score.GetPoints();
    figures.revives = world->GetHeroController() ? world->GetHeroController()->GetReviveCount() : 0;
    figures.reviveCost = GetMetaTables()->GetReviveCost(figures.revives);
    figures.coins = score.GetCoins();
    figures.xp = score.GetPickups(RunScore::Pickup::Experience);
    figures.hc = score.GetPickups(RunScore::Pickup::HardCurrency);
    figures.seconds = world->GetRunTime();
    return figures;
}
}

GameServices::GameServices()
{
    if (const auto addresses = ServiceConfiguration::Addresses::FromSettings(); addresses.AreSet())
        ServiceRegistry::GetInstance().InstallConfiguration(addresses);
    ServiceRegistry::GetInstance().Register(
        std::make_unique<CloudKeyStore>(GetServiceSetting("cloud_folder").CString()));
    if (!IsAppClip())
        ICloudSave::GetInstance().SignIn();
    GameCenterServices::GetInstance().AuthenticateLocalPlayer();
    GetAnalytics().getRun = GetRunFigures;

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
    hub.enteredBackground.Remove({this, &GameServices::OnMinimised});
    hub.enteringForeground.Remove({this, &GameServices::OnRestored});
    hub.waiting.Remove({this, &GameServices::OnWaiting});
    hub.notification.Remove({this, &GameServices::OnNotification});
    OpenedUrl::GetInstance().RemoveListener({this, &GameServices::OnUrl});
}

void GameServices::BeginGame(GameplayController& gameplay, MissionsService& missions)
{
    AnalyticsRecorder& analytics = GetAnalytics();
    PlayerProfile& profile = *GetProfile();
    profile.onTransaction.Add(
        [&analytics](const Transaction& transaction)
        {
            analytics.SendTransaction(transaction);
            if (transaction.reason == NameOf(SpendReason::Revive))
                analytics.SendRevive(ReviveDecision::HC);
        });
    analytics.SetDayClock(profile.statistics.day, profile.statistics.autoIncrementDay);
    gameplay.onStarted.Add({this, &GameServices::OnRunStarted});
    gameplay.onEnded.Add({this, &GameServices::OnRunEnded});

    const auto getSlot = [](DefMission::Difficulty difficulty) -> const MissionSlot&
    { return MissionsService::GetMissions().slots[size_t(difficulty)]; };
    missions.onClaimed.Add([&analytics, getSlot](DefMission::Difficulty difficulty)
                           { analytics.SendMissionClaimed(getSlot(difficulty), difficulty); });
    missions.onRefreshed.Add([&analytics, getSlot](DefMission::Difficulty difficulty)
                             { analytics.SendMissionRefresh(getSlot(difficulty), difficulty); });
    RewardQueue::GetInstance()->onGranted.Add(
        [&analytics](const GrantedReward& reward)
        {
            if (reward.type != RewardType::Powerup)
                analytics.SendUnlocked(reward.type, reward.id);
            else if (const PowerupMeta* powerup = FindPowerup(reward.id); powerup && reward.isNew)
                analytics.SendPowerupUnlocked(*powerup);
        });
    RewardQueue::GetInstance()->onLevelReached.Add([&analytics](int level) { analytics.SendXpLevelUp(level); });
    GameCommandRunner::GetInstance()->onAnalytics.Add([&analytics](const AsciiString& name)
                                                      { analytics.SendNamedEvent(name); });
    if (ServiceConfiguration* configuration = ServiceRegistry::GetInstance().GetConfiguration())
        configuration->FinishReading(); // the link may lead to an address in it
    OpenedUrl::GetInstance().Deliver();
}

void GameServices::Update(float seconds, int64_t now)
{
    ServiceRegistry::GetInstance().Update(seconds, now);
    StorePurchases::GetInstance().Update(GetProfile()->IsSaved());
    std::vector<std::string> controllers;
    for (const App::Controller& controller : TavrelViewController::mainInstance()->controllers())
        controllers.push_back(controller.name);
    AnalyticsEventQueue::GetInstance().OnControllersChanged(controllers);
    FollowCloudUser();
}

// The player

void GameServices::OnPlayerLeaves() { PushNotifications::GetInstance().Schedule(); }

void GameServices::OnPlayerReturns() { PushNotifications::GetInstance().Cancel(); }

void GameServices::OnMinimised() { PushNotifications::GetInstance().Minimised(); }

void GameServices::OnRestored() { PushNotifications::GetInstance().Restored(); }

// If the player has clicked a notification, brings the window to the front and handles it.
void GameServices::OnWaiting()
{
    const auto opened = PushNotifications::GetInstance().TakeOpened();
    if (!opened)
        return;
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
    if (!GetProfile()->HasCloudUserChanged() || screens.IsOpenOrPending(PopupInfo) ||
        screens.IsClosedOrClosing(PopupInfo))
        return;
    InfoPopup::Ask({.title = GetGameText("ICLOUD_USER_CONFLICT_TITLE"),
                    .message = GetGameText("ICLOUD_USER_CONFLICT_DESC"),
                    .button1 = {GetGameText("OK_BTN")}},
                   [](InfoPopup::Answer) { GameRestart::GetInstance().Request(); });
}

// Links

void GameServices::OnNotification(const NotificationInfo& notification)
{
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
    if (place == "event" || link.starts_with("play?"))
        GameScreenManager::GetInstance().OpenWhenAllowed(CanvasMain.GetLayoutName());
    else if (place != "play")
        FollowLink(AsciiString(place));
}

void GameServices::FollowLink(const AsciiString& link)
{
    if (link == OtherGame)
    {
        if (const AsciiString page = GetRemoteConfigString("store_page_plumvex"); !page.IsEmpty())
            OpenURL(std::string(page.View()));
    }
    else if (IsLinkTarget(FindScreenId(link)))
        GameScreenManager::GetInstance().OpenWhenAllowed(link);
    else
        Log("Links can't open the screen \"{0}\"", link);
}

// Runs

void GameServices::OnRunStarted()
{
    const RunRequest& run = GameplayController::GetInstance()->GetRequest();
    if (run.gameMode)
        GetAnalytics().SendStartArcade(*run.gameMode);
    else
        GetAnalytics().SendStartRun();
}

// The statistics know one of the reasons by a misspelt name.
static AsciiString DescribeEnd(const GameplayWorld& world, RunEndReason ending)
{
    constexpr const char* Reasons[] = {"hero_die", "time_up", "last_wave_finisheed", "max_score_reached", "action"};
    const bool isLeft = world.GetOutcome() == RunOutcome::Running;
    return AsciiString(isLeft ? NameOf(ending) : Reasons[size_t(world.GetFinishReason())]);
}

void GameServices::OnRunEnded(DefAppCommand::EndReason reason)
{
    const RunRequest& run = GameplayController::GetInstance()->GetRequest();
    const RunResults& results = RunResults::GetInstance();
    const RunEndReason ending = reason == DefAppCommand::EndReason::Win   ? RunEndReason::Completed
                                : reason == DefAppCommand::EndReason::Die ? RunEndReason::Died
                                                                          : RunEndReason::Quit;
    AnalyticsRecorder& analytics = GetAnalytics();
    const GameplayWorld& world = *GameplayController::GetInstance()->GetWorld();
    if (run.gameMode)
        analytics.SendEndArcade(*run.gameMode, {.rewardSet = GetRewardSet(*run.gameMode),
                                                .reason = DescribeEnd(world, ending),
                                                .score = results.score,
                                                .coins = results.coins,
                                                .xp = results.xp,
                                                .materials = results.materials,
                                                .seconds = world.GetRunTime()});
    else
    {
        if (ending == RunEndReason::Died && run.kind != RunKind::BossRush)
            analytics.SendRevive(ReviveDecision::Timeout);
        analytics.SendEndRun(ending);
    }

    GameCenterServices& scores = GameCenterServices::GetInstance();
    const DefEvent* event = run.isMiniEvent ? results.event.Get() : nullptr;
    if (event && results.score > results.previousBestScore)
        scores.ReportEventScore(results.score, event->leaderboardId);
    if (run.kind == RunKind::Endless)
        scores.ReportEndlessScore(results.kudos);
    else if (run.kind == RunKind::BossRush)
        scores.ReportBossRushTime(results.bossRushTime);
    CheckTrophies();
}
}
