#pragma once

#include "game/profile/parts/ProfileFields.h"

namespace Tavrel
{
// The player's records in endless runs, and which parts are new to him.
class EndlessRecords
{
public:
    void ListFields(ProfileFields<EndlessRecords>& fields);

    int GetHighscore() const { return highscore; }
    void RaiseHighscore(int score) { highscore = std::max(highscore, score); }

    int played = 0;
    int defeatedPinatas = 0;
    int defeatedElites = 0;
    int defeatedMinibosses = 0;
    int defeatedBosses = 0;

    int lastLabChecked = 0; // for new waves
    bool isNotificationPending = false;
    bool isLeaderboardDiscovered = false;

private:
    int highscore = 0;
};
}
