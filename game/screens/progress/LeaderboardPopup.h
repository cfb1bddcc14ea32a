#pragma once

namespace Tavrel
{
enum class Leaderboard
{
    Endless,
    BossRush,
    Story
};

struct LeaderboardRequest
{
    Leaderboard board = Leaderboard::Endless; // that is shown first
};
}
