#include "game/services/GameCenterServices.h"

#include "engine/core/MainThreadQueue.h"

namespace Tavrel
{
GameCenterServices& GameCenterServices::GetInstance()
{
    static GameCenterServices services;
    return services;
}

void GameCenterServices::AuthenticateLocalPlayer()
{
    isFinished = false;
    MainThreadQueue::GetInstance().Post([this] { isFinished = isAuthenticated = true; }); // this device's own player
}
}
