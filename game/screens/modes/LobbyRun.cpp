#include "game/screens/modes/LobbyRun.h"

#include "engine/platform/ios/SettingDefaults.h"
#include "game/gameplay/world/RunControl.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"

namespace Tavrel
{
void StartLobbyRun(const RunRequest& request, int energy)
{
    RunControl* runs = RunControl::GetInstance();
    if (!runs || runs->IsStarting() || runs->IsRunning())
        return;
    if (GetProfile()->GetEnergy() < energy)
        return GameScreenManager::GetInstance().ShowMessage(ScreenBase::GetGameText("NOT_ENOUGH_ENERGY"));
    if (energy > 0)
        GetProfile()->SpendEnergy(energy);
    runs->StartRun(request);
}

void ShowLeaderboard(Leaderboard board)
{
    MenuRequest::GetInstance().leaderboard = board;
    GameScreenManager::GetInstance().OpenOrTell(PopupLeaderboards);
}

std::string GetPlayTogetherPage(const char* mode)
{
    return std::string(GetSettingDefault("play_together_page")) + mode;
}
}
