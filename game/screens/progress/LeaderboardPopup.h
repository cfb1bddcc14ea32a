#pragma once

namespace Tavrel
{
enum class Leaderboard
{
    Endless,
    Week, // of endless runs
    BossRush,
    Event,
    Story
};

struct LeaderboardRequest
{
    Leaderboard board = Leaderboard::Endless; // opens with this one
};
}
