#pragma once

#include "engine/core/AsciiString.h"
#include "engine/platform/ios/NotificationInfo.h"
#include "game/defs/DefAppCommand.h"

namespace Tavrel
{
class GameplayController;
class MissionsService;

// Starts and moves what the game has to do with the world outside, and tells it of the game: of runs and missions, and
// of a player who leaves and comes back.
class GameServices
{
public:
    GameServices();
    ~GameServices();
    GameServices(const GameServices&) = delete;
    GameServices& operator=(const GameServices&) = delete;

    void BeginGame(GameplayController& gameplay, MissionsService& missions); // whenever the game's data has come up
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

    bool isUserTold = false; // that the cloud account is another player's
};
}
