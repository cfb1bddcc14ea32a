#pragma once

#include "game/gameplay/world/RunRequest.h"
#include "game/screens/progress/LeaderboardPopup.h"

#include <string>

namespace Tavrel
{
// What the modes' lobbies have in common

bool StartLobbyRun(const RunRequest& request, int energy = 0); // false: too little energy, or pressed by accident
void OpenLobby(const RunRequest& request); // the lobby from which the run was started; for the story, the menu
void BringBackMenu();                      // the bars and the music that a run has switched off
void OfferEnergy(int needed);              // when there isn't enough: the shop has some, even for free

void ShowLeaderboard(Leaderboard board);
std::string GetPlayTogetherPage(const char* mode); // a web page where friends can challenge each other
}
