#include "platform/services/GameService.h"

namespace Services
{
namespace
{
// The first of January 1970 was a Thursday.
int64_t GetWeek(int64_t time) { return (time / 86400 + 3) / 7; }
}

GameService::GameService(std::filesystem::path path) : file(std::move(path))
{
    const Json::Value saved = file.Load();
    if (!saved.isObject())
        return;
    if (const Json::Value& boards = saved["scores"]; boards.isObject())
        for (const std::string& board : boards.getMemberNames())
            if (const Json::Value& score = boards[board]; score.isObject() && score["best"].isInt())
                scores[board] = {score["best"].asInt(), score["time"].isInt64() ? score["time"].asInt64() : 0};
    if (saved["achievements"].isArray())
        for (const Json::Value& id : saved["achievements"])
            if (id.isString())
                achievements.insert(id.asString());
}

void GameService::SubmitScore(const std::string& board, int score, int64_t now, bool isWeekly)
{
    const auto [entry, isNew] = scores.try_emplace(board);
    const bool isOver = isWeekly && GetWeek(entry->second.time) != GetWeek(now);
    if (!isNew && !isOver && score <= entry->second.best)
        return;
    entry->second = {score, now};
    Write();
}

void GameService::ReportAchievement(const std::string& id)
{
    if (achievements.insert(id).second)
        Write();
}

void GameService::Write()
{
    Json::Value saved(Json::objectValue);
    for (const auto& [board, score] : scores)
    {
        saved["scores"][board]["best"] = score.best;
        saved["scores"][board]["time"] = Json::Int64(score.time);
    }
    for (const std::string& id : achievements)
        saved["achievements"].append(id);
    file.Save(saved);
}
}
