#pragma once

#include "platform/services/SavedFile.h"

#include <cstdint>
#include <map>
#include <set>

namespace Services
{
// Replaces the online service that ranks players: stores their best scores and achievements in a file.
class GameService
{
public:
    enum class Ranking
    {
        Highest,
        HighestOfWeek, // starts again every Monday
        Lowest         // a time
    };

    explicit GameService(std::filesystem::path file);

    void SubmitScore(const std::string& board, Ranking ranking, const std::string& player, int score, int64_t now);
    int GetScore(const std::string& board, Ranking ranking, const std::string& player, int64_t now) const; // 0: none

    void ReportAchievement(const std::string& id);
    const std::set<std::string>& GetAchievements() const { return achievements; }

private:
    struct Score
    {
        int best = 0;
        int64_t time = 0; // when it was reached, in seconds since 1970
    };

    void Read(const Json::Value& saved);
    Json::Value ToJson() const;
    void Write() { file.Save(ToJson()); }

    std::map<std::string, std::map<std::string, Score>> boards; // by player
    std::set<std::string> achievements;
    SavedFile file;
};
}
