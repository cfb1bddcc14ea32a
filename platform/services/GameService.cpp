/*
 * Keeps one score per board and player in maps, which the constructor loads and each change writes
 * back as a whole. GetScore decides whether a stored score still counts, and SubmitScore builds on
 * it, so a board needs the same ranking in both. Zero stands for no score, which is why
 * SubmitScore refuses scores that aren't positive.
 */
#include "platform/services/GameService.h"

#include <chrono>

namespace Services
{
namespace
{
// Weeks begin on Mondays, but the first of January 1970 was a Thursday.
int64_t GetWeek(int64_t time)
{
    using namespace std::chrono;
    // The three days put Monday, 5 January 1970 (day 4) at day 7, the start of week 1, while
    // Sunday (day 3) stays in week 0. Unlike a cast, floor also rounds down before 1970. Weeks
    // change at midnight UTC.
    return floor<weeks>(seconds(time) + days(3)).count();
}
}

GameService::GameService(std::filesystem::path path) : file(std::move(path))
{
    const Json::Value saved = file.Load();
    if (saved.isObject())
        Read(saved);
    file.CheckLoaded(saved, ToJson());
}

void GameService::Read(const Json::Value& saved)
{
    // Each entry is checked by itself, so one of the wrong type doesn't cost the others. A missing
    // time becomes 0: the score then belongs to a week long past, but still counts in the other
    // rankings.
    if (const Json::Value& savedBoards = saved["scores"]; savedBoards.isObject())
        for (const std::string& board : savedBoards.getMemberNames())
            if (const Json::Value& players = savedBoards[board]; players.isObject())
                for (const std::string& player : players.getMemberNames())
                    if (const Json::Value& score = players[player]; score.isObject() && score["best"].isInt())
                        boards[board][player] = {score["best"].asInt(),
                                                 score["time"].isInt64() ? score["time"].asInt64() : 0};
    if (saved["achievements"].isArray())
        for (const Json::Value& id : saved["achievements"])
            if (id.isString())
                achievements.insert(id.asString());
}

int GameService::GetScore(const std::string& board, Ranking ranking, const std::string& player, int64_t now) const
{
    const auto players = boards.find(board);
    if (players == boards.end())
        return 0;
    const auto score = players->second.find(player);
    const bool isCurrent = score != players->second.end() &&
                           (ranking != Ranking::HighestOfWeek || GetWeek(score->second.time) == GetWeek(now));
    return isCurrent ? score->second.best : 0;
}

void GameService::SubmitScore(const std::string& board, Ranking ranking, const std::string& player, int score,
                              int64_t now)
{
    // A weekly score from an earlier week counts as 0 here, so after a 900 last week, 100 replaces
    // it. With Lowest and a best of 50, 45 replaces it and 55 doesn't. An equal score changes
    // nothing.
    const int best = GetScore(board, ranking, player, now);
    const bool isBetter = best == 0 || (ranking == Ranking::Lowest ? score < best : score > best);
    if (score <= 0 || !isBetter)
        return;
    boards[board][player] = {score, now};
    Write();
}

void GameService::ReportAchievement(const std::string& id)
{
    if (achievements.insert(id).second)
        Write();
}

Json::Value GameService::ToJson() const
{
    Json::Value saved(Json::objectValue);
    for (const auto& [board, players] : boards)
        for (const auto& [player, score] : players)
        {
            Json::Value& entry = saved["scores"][board][player];
            entry["best"] = score.best;
            entry["time"] = Json::Int64(score.time);
        }
    for (const std::string& id : achievements)
        saved["achievements"].append(id);
    return saved;
}
}
