#pragma once

#include "engine/core/AsciiString.h"
#include "engine/platform/ios/NotificationInfo.h"
#include "game/app/AnalyticsReports.h"

namespace Tavrel
{
class GameplayController;
class MissionsService;

// Starts and updates the game's services, notifies them when the player leaves or returns, and reports his scores. Also
// handles what comes from outside: links, notifications, another cloud account.
class GameServices
{
public:
    GameServices();
    ~GameServices();
    GameServices(const GameServices&) = delete;
    GameServices& operator=(const GameServices&) = delete;

    void BeginGame(GameplayController& gameplay, MissionsService& missions); // after GameObjects were created
    void Update(float seconds, int64_t now);

    void OnPlayerLeaves();
    void OnPlayerReturns();

private:
    void OnMinimised();
    void OnRestored();
    void OnWaiting();
    void OnNotification(const NotificationInfo& notification);
    void OnUrl(const AsciiString& url);
    void FollowLink(const AsciiString& link);
    void FollowCloudUser();
    void OnRunEnded(DefAppCommand::EndReason reason);

    AnalyticsReports analytics;
};
}
