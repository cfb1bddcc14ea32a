#pragma once

#include "game/defs/DefAppCommand.h"

namespace Tavrel
{
class GameplayController;
class MissionsService;

// Reports runs, missions, rewards and purchases to the analytics. Menus report what happens in them themselves.
class AnalyticsReports
{
public:
    AnalyticsReports();
    AnalyticsReports(const AnalyticsReports&) = delete;
    AnalyticsReports& operator=(const AnalyticsReports&) = delete;

    void BeginGame(GameplayController& gameplay, MissionsService& missions); // after GameObjects were created

private:
    void OnRunStarted();
    void OnRunEnded(DefAppCommand::EndReason reason);
};
}
