#pragma once

#include "game/gameplay/world/RunRequest.h"
#include "game/screens/progress/LeaderboardPopup.h"

#include <string>

namespace Tavrel
{
// What the lobbies of the modes have in common.

void StartLobbyRun(const RunRequest& request, int energy = 0); // that it costs
void OpenLobby(const RunRequest& request); // from which the run was started; the story's is the menu
void BringBackMenu();                      // its bars and its music, which a run has taken away
void OfferEnergy(int needed);              // to who hasn't enough: the shop has some, even for nothing

void ShowLeaderboard(Leaderboard board);
std::string GetPlayTogetherPage(const char* mode); // on which friends challenge each other
}
