#pragma once

#include "platform/services/SavedFile.h"

#include <cstdint>
#include <map>
#include <set>

namespace Services
{
// The game service of this machine: it knows one player, and keeps his best scores and his achievements in a file.
class GameService
{
public:
    struct Score
    {
        int best = 0;
        int64_t time = 0; // when it was reached, in seconds since 1970
    };

    explicit GameService(std::filesystem::path file);

    // A weekly board begins again each Monday.
    void SubmitScore(const std::string& board, int score, int64_t now, bool isWeekly = false);
    void ReportAchievement(const std::string& id);

    const std::map<std::string, Score>& GetScores() const { return scores; }
    const std::set<std::string>& GetAchievements() const { return achievements; }

private:
    void Write();

    std::map<std::string, Score> scores; // by their boards
    std::set<std::string> achievements;
    SavedFile file;
};
}
