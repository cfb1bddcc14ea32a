#pragma once

namespace Tavrel
{
enum class Leaderboard
{
    Endless,
    Week, // endless runs of this week
    BossRush,
    Event,
    Story
};

struct LeaderboardRequest
{
    Leaderboard board = Leaderboard::Endless; // opens with this one
};
}
