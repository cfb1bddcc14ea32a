#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Guid.h"
#include "engine/core/Singleton.h"
#include "platform/services/GameService.h"

namespace Tavrel
{
// The game service that ranks players. Nothing is reported until the player is signed in. On this machine the service
// is a file, "game_service.json", in which each saved game counts as a player.
class GameCenterServices : public Singleton<GameCenterServices>
{
public:
    explicit GameCenterServices(const std::filesystem::path& folder); // folder for the file

    void AuthenticateLocalPlayer(); // answers in the next frame
    bool IsAuthenticationFinished() const { return isFinished; }
    bool IsLocalPlayerAuthenticated() const { return isAuthenticated; }

    // The service's own button, which some devices show over the menus. On others, the game shows its own button.
    void ShowAccessPoint(bool isShown) { isAccessPointShown = isShown; }
    bool IsAccessPointActive() const { return hasAccessPoint && isAccessPointShown; }
    bool hasAccessPoint = false;

    // Call these at the end of runs, for the current game
    void ReportEndlessScore(int score); // for the all-time and weekly boards
    void ReportClipScore(int score);
    void ReportBossRushTime(int hundredths); // total time for all bosses
    void ReportEventScore(int score, const AsciiString& board);
    void ReportAchievement(const AsciiString& id);

    int GetWeeklyScore(const Guid& game) const; // the game's local guid

private:
    using Ranking = Services::GameService::Ranking;
    void Report(const char* board, int score, Ranking ranking = Ranking::Highest);

    Services::GameService service;
    bool isFinished = false;
    bool isAuthenticated = false;
    bool isAccessPointShown = false;
};
}
