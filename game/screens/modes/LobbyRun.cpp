/*
 * Common steps around a run: checking and paying for its start, finding the way back to the right
 * lobby, and restoring the menu afterwards. Nothing is stored here; the functions work on the
 * profile, the run control and the screen manager. OpenLobby reaches the four mode lobbies through
 * GameModesScreen by means of its request, so that screen lies beneath them.
 */
#include "game/screens/modes/LobbyRun.h"

#include "engine/platform/ios/ServiceRegistry.h"
#include "engine/ui/input/InputManager.h"
#include "game/defs/DefGameMode.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/world/RunControl.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Energy.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/modes/GameModesScreen.h"
#include "game/screens/shop/ShopRequests.h"

namespace Tavrel
{
bool StartLobbyRun(const RunRequest& request, int energy)
{
    RunControl* runs = RunControl::GetInstance();
    // Keeps a second tap from paying and starting twice, so it has to come before any energy is
    // touched.
    if (!runs || runs->IsStarting() || runs->IsRunning() || InputManager::GetInstance().IsHammering())
        return false;
    if (GetProfile()->energy.Get() < energy)
    {
        OfferEnergy(energy);
        return false;
    }
    // The price was checked above, so having exactly enough is fine: with 5 left and a cost of 5,
    // the run starts and 0 remain. Runs with a game mode are booked under the arcade's reason,
    // challenges included.
    if (energy > 0)
        GetProfile()->energy.Spend(energy, request.gameMode ? SpendReason::StartRunArcade : SpendReason::StartRun);
    runs->StartRun(request);
    return true;
}

void OpenLobby(const RunRequest& request)
{
    GameScreenManager& screens = GameScreenManager::GetInstance();
    const DefGameMode* mode = request.gameMode;
    // The game mode is tested along with the kind, so a run with a mode goes to that mode's lobby
    // even if its kind is Story.
    if (!mode && request.kind == RunKind::Story)
        return screens.Open(CanvasMain);
    if (request.isMiniEvent)
        return screens.Open(CanvasMiniEvents);
    // A game mode decides first, then the kind; what remains after the story, mini events and
    // endless counts as boss rush.
    const ScreenId lobby = mode                               ? (mode->IsChallenge() ? CanvasChallenges : CanvasArcade)
                           : request.kind == RunKind::Endless ? CanvasEndless
                                                              : CanvasBossRush;
    screens.Open(CanvasGameModes, GameModesRequest{lobby});
}

void BringBackMenu()
{
    GameScreenManager& screens = GameScreenManager::GetInstance();
    // Bars that are open or on their way are left alone, so calling this on each entry doesn't
    // open them twice.
    for (const ScreenId bar : {BarMain, BarMessage})
        if (!screens.IsOpenOrPending(bar))
            screens.Open(bar);
    GameSoundManager::GetInstance()->ContinueMusic("musMainMenu");
}

void OfferEnergy(int needed) { Screens().Open(PopupShopDirect, ShopDirectRequest{ShopCategory::Energy, needed}); }

void ShowLeaderboard(Leaderboard board) { Screens().Open(PopupLeaderboards, LeaderboardRequest{board}); }

std::string GetPlayTogetherPage(const char* mode)
{
    return GetRemoteConfigString("play_together_page").CString() + std::string(mode);
}
}
