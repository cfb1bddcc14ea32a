#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Guid.h"
#include "engine/core/Singleton.h"
#include "platform/services/GameService.h"

namespace Tavrel
{
// The game service that ranks players. Nothing is reported until it has recognised the player. On this machine it is a
// file, "game_service.json", in which each saved game counts as a player.
class GameCenterServices : public Singleton<GameCenterServices>
{
public:
    explicit GameCenterServices(const std::filesystem::path& folder); // of the file

    void AuthenticateLocalPlayer(); // answers in the next frame
    bool IsAuthenticationFinished() const { return isFinished; }
    bool IsLocalPlayerAuthenticated() const { return isAuthenticated; }

    // The service's own button, which some devices lay over the menus. Where there is none, the game shows its own.
    void ShowAccessPoint(bool isShown) { isAccessPointShown = isShown; }
    bool IsAccessPointActive() const { return hasAccessPoint && isAccessPointShown; }
    bool hasAccessPoint = false;

    // At the end of runs, for the game that is being played
    void ReportEndlessScore(int score); // to the boards of all time and of this week
    void ReportClipScore(int score);
    void ReportBossRushTime(int hundredths); // that all bosses together have taken
    void ReportEventScore(int score, const AsciiString& board);
    void ReportAchievement(const AsciiString& id);

    int GetWeeklyScore(const Guid& game) const; // by its local guid

private:
    using Ranking = Services::GameService::Ranking;
    void Report(const char* board, int score, Ranking ranking = Ranking::Highest);

    Services::GameService service;
    bool isFinished = false;
    bool isAuthenticated = false;
    bool isAccessPointShown = false;
};
} // namespace Tavrel
