#include "game/services/GameCenterServices.h"

#include "engine/core/MainThreadQueue.h"
#include "engine/core/Timing.h"

namespace Tavrel
{
GameCenterServices::GameCenterServices(const std::filesystem::path& folder) : service(folder / "game_service.json") {}

void GameCenterServices::AuthenticateLocalPlayer()
{
    isFinished = false;
    MainThreadQueue::GetInstance().Post(
        []
        {
            if (GameCenterServices* services = FindInstance())
                services->isFinished = services->isAuthenticated = true; // this device's own player
        });
}

void GameCenterServices::Report(const char* board, int score, bool isWeekly)
{
    if (isAuthenticated)
        service.SubmitScore(board, score, Timing::GetWallClockSeconds(), isWeekly);
}

void GameCenterServices::ReportEndlessScore(int score)
{
    Report("zv2.endless_general", score);
    Report("zv2.endless_weekly", score, true);
}

void GameCenterServices::ReportClipScore(int score) { Report("zv2.appclip.endless_general", score); }

void GameCenterServices::ReportBossRushScore(int score)
{
    if (score > 0)
        Report("zv2.bossRush", score);
}

void GameCenterServices::ReportEventScore(int score, const AsciiString& board)
{
    if (score > 0 && !board.IsEmpty())
        Report(board.CString(), score);
}

void GameCenterServices::ReportAchievement(const AsciiString& id)
{
    if (isAuthenticated)
        service.ReportAchievement(std::string(id.View()));
}

std::vector<GameCenterServices::Score> GameCenterServices::GetScores() const
{
    std::vector<Score> scores;
    for (const auto& [board, score] : service.GetScores())
        scores.push_back({AsciiString(board), score.best, score.time});
    return scores;
}

std::vector<AsciiString> GameCenterServices::GetAchievements() const
{
    std::vector<AsciiString> achievements;
    for (const std::string& id : service.GetAchievements())
        achievements.emplace_back(id);
    return achievements;
}
} // namespace Tavrel
