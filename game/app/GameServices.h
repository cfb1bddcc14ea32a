#pragma once

#include "engine/core/AsciiString.h"
#include "engine/platform/ios/NotificationInfo.h"
#include "game/defs/DefAppCommand.h"

namespace Tavrel
{
class GameplayController;
class MissionsService;

// Starts and updates the game's services, and notifies them of runs and missions, and when the player leaves or
// returns.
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
    void OnRunStarted();
    void OnRunEnded(DefAppCommand::EndReason reason);
};
}
