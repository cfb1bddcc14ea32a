#pragma once

#include "engine/platform/ios/ServiceRegistry.h"
#include "game/app/GameServices.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/particles/ParticleSystem.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/world/GameInput.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/profile/AdState.h"
#include "game/profile/GameRestart.h"
#include "game/profile/ICloudSave.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/SaveTrouble.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/services/AnalyticsEventQueue.h"
#include "game/services/AnalyticsRecorder.h"
#include "game/services/GameCenterServices.h"
#include "game/services/Inbox.h"
#include "game/services/InstalledContent.h"
#include "game/services/PatchDownload.h"
#include "game/services/PushNotifications.h"
#include "game/services/StorePurchases.h"

// All long-lived objects of the game, in the order in which they are created. They are destroyed in reverse order, so
// each can use those above it, even in its constructor and destructor. Other code uses the GetInstance functions of
// their classes.
namespace Tavrel
{
// From the program's start to its end: everything that connects the game with the device and the internet
struct ProgramObjects
{
    explicit ProgramObjects(const std::filesystem::path& saveFolder);

    GameRestart restart;
    InstalledContent installedContent;
    ServiceRegistry registry;
    PlayersCloud cloud;
    GameCenterServices gameCenter;
    PushNotifications notifications;
    DeviceStore store;
    AnalyticsRecorder analytics;
    AnalyticsEventQueue analyticsEvents;
    PatchQuery patchQuery;
    PatchDownload patchDownload;
    Inbox inbox;
    GameServices services;
};

// The game itself. After a change of the save slot, or a new patch, all of it and the interface are created again.
struct GameObjects
{
    GameObjects();

    GameInput input;
    GameSoundManager sound;
    ParticleSystem particles;
    AdState ads;
    SaveTroubles saveTroubles;
    PlayedGame playedGame;
    MissionsService missions;
    GameplayController gameplay;
    ScreenFlow flow;
    GameScreenManager screens;
};
}
