#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Singleton.h"
#include "platform/services/GameService.h"

#include <vector>

namespace Tavrel
{
// The game service that knows the player: who he is decides whether scores and
// achievements can be reported. On this machine it keeps them in
// "game_service.json", and the game itself shows them.
class GameCenterServices : public Singleton<GameCenterServices>
{
public:
    explicit GameCenterServices(const std::filesystem::path& folder); // where it keeps what it knows

    void AuthenticateLocalPlayer(); // answers a frame later at the earliest
    bool IsAuthenticationFinished() const { return isFinished; }
    bool IsLocalPlayerAuthenticated() const { return isAuthenticated; }

    // The service's own button, which some devices lay over the menus. Where
    // there is none, the game shows its own.
    void ShowAccessPoint(bool isShown) { isAccessPointShown = isShown; }
    bool IsAccessPointActive() const { return hasAccessPoint && isAccessPointShown; }
    bool hasAccessPoint = false;

    // At the end of runs; nothing unless the player is known.
    void ReportEndlessScore(int score); // for good, and for this week
    void ReportClipScore(int score);
    void ReportBossRushScore(int score);
    void ReportEventScore(int score, const AsciiString& board);
    void ReportAchievement(const AsciiString& id);

    struct Score
    {
        AsciiString board;
        int best = 0;
        int64_t time = 0; // in seconds since 1970
    };
    std::vector<Score> GetScores() const;
    std::vector<AsciiString> GetAchievements() const;

private:
    void Report(const char* board, int score, bool isWeekly = false);

    Services::GameService service;
    bool isFinished = false;
    bool isAuthenticated = false;
    bool isAccessPointShown = false;
};
} // namespace Tavrel
