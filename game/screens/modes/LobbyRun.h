#pragma once

#include "game/gameplay/world/RunRequest.h"
#include "game/screens/base/MenuRequest.h"

#include <string>

namespace Tavrel
{
// What the lobbies of the modes have in common.

void StartLobbyRun(const RunRequest& request, int energy = 0); // that it costs; who hasn't enough is told so

void ShowLeaderboard(Leaderboard board);
std::string GetPlayTogetherPage(const char* mode); // on which friends challenge each other
}
