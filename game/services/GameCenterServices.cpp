/*
 * Sends the current game's scores, boss times and achievements to the service, under the game's
 * local guid. AuthenticateLocalPlayer posts a task to the main thread's queue that sets both
 * flags; until it has run for the first time, the report methods drop what they are given and
 * don't keep it for later. Every score passes through Report, which adds the profile's time.
 */
#include "game/services/GameCenterServices.h"

#include "engine/core/MainThreadQueue.h"
#include "game/profile/PlayerProfile.h"

namespace Tavrel
{
namespace
{
constexpr const char* WeeklyBoard = "zv2.endless_weekly";

std::string GetPlayer(const Guid& game) { return std::string(game.ToString().View()); }
}

GameCenterServices::GameCenterServices(const std::filesystem::path& folder) : service(folder / "game_service.json") {}

void GameCenterServices::AuthenticateLocalPlayer()
{
    isFinished = false;
    MainThreadQueue::GetInstance().Post(
        []
        {
            // The task captures nothing and looks the instance up again, as it may be gone by the
            // time the queue runs.
            if (GameCenterServices* services = FindInstance())
                services->isFinished = services->isAuthenticated = true; // there is only this device's player
        });
}

void GameCenterServices::Report(const char* board, int score, Ranking ranking)
{
    if (isAuthenticated)
        service.SubmitScore(board, ranking, GetPlayer(GetProfile()->GetLocalGuid()), score, GetProfile()->Now());
}

void GameCenterServices::ReportEndlessScore(int score)
{
    Report("zv2.endless_general", score);
    Report(WeeklyBoard, score, Ranking::HighestOfWeek);
}

void GameCenterServices::ReportClipScore(int score) { Report("zv2.appclip.endless_general", score); }

void GameCenterServices::ReportBossRushTime(int hundredths) { Report("zv2.bossRush", hundredths, Ranking::Lowest); }

void GameCenterServices::ReportEventScore(int score, const AsciiString& board)
{
    if (!board.IsEmpty())
        Report(board.CString(), score);
}

void GameCenterServices::ReportAchievement(const AsciiString& id)
{
    if (isAuthenticated)
        service.ReportAchievement(std::string(id.View()));
}

int GameCenterServices::GetWeeklyScore(const Guid& game) const
{
    // Must name the same board and ranking as ReportEndlessScore, or it reads other scores than
    // those stored there.
    return service.GetScore(WeeklyBoard, Ranking::HighestOfWeek, GetPlayer(game), GetProfile()->Now());
}
}
