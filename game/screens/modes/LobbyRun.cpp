#include "game/screens/modes/LobbyRun.h"

#include "engine/platform/ios/SettingDefaults.h"
#include "game/gameplay/world/RunControl.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/shop/ShopRequest.h"

namespace Tavrel
{
void StartLobbyRun(const RunRequest& request, int energy)
{
    RunControl* runs = RunControl::GetInstance();
    if (!runs || runs->IsStarting() || runs->IsRunning())
        return;
    if (GetProfile()->GetEnergy() < energy)
        return OfferEnergy(energy);
    if (energy > 0)
        GetProfile()->SpendEnergy(energy);
    runs->StartRun(request);
}

void OfferEnergy(int needed)
{
    ShopRequest& request = ShopRequest::GetInstance();
    request.missing = ShopCategory::Energy;
    request.price = needed;
    GameScreenManager::GetInstance().Open(PopupShopDirect);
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
