#pragma once

#include "game/profile/parts/ProfileFields.h"

namespace Tavrel
{
// Lifetime counters; no reset but a new game clears them.
class PlayStatistics
{
public:
    PlayStatistics();
    void ListFields(ProfileFields<PlayStatistics>& fields);

    void SetDays(int newDay, int newAutoIncrementDay)
    {
        day = newDay;
        autoIncrementDay = newAutoIncrementDay;
    }

    int playedRaces = 0;
    int powerupsUsed = 0;
    int wowsUsed = 0;
    int enemiesDefeated = 0;
    int revivedTimes = 0;
    int totalPurchases = 0;
    int racesAtXpLevelUp = 0; // playedRaces at the last level-up

    int day = 0;
    int autoIncrementDay = 0;
    int gameSessions = 0;
    AsciiString installVersion; // version of the program that started this game
};
}
