/*
 * Saves, loads and merges play counters, and records the program version when a game starts.
 * Counters merged with Larger take the higher count of the two copies, 40 and 55 giving 55, while
 * Local ones stay with this device.
 */
#include "game/profile/parts/PlayStatistics.h"

#include "engine/platform/ios/TavrelGame.h"

namespace Tavrel
{
// Without a game instance the version stays at its default.
PlayStatistics::PlayStatistics()
{
    if (const TavrelGame* game = GetGameInstance())
        installVersion = game->GetVersion();
}

void PlayStatistics::ListFields(ProfileFields<PlayStatistics>& fields)
{
    fields.Add("played_races", &PlayStatistics::playedRaces, Merge::Larger);
    fields.Add("powerups_used", &PlayStatistics::powerupsUsed, Merge::Larger);
    fields.Add("wows_used", &PlayStatistics::wowsUsed, Merge::Larger);
    fields.Add("enemies_defeated", &PlayStatistics::enemiesDefeated, Merge::Larger);
    fields.Add("revived_times", &PlayStatistics::revivedTimes, Merge::Larger);
    fields.Add("total_purchases", &PlayStatistics::totalPurchases, Merge::Local);
    fields.Add("runs_btw_xp_level_up", &PlayStatistics::racesAtXpLevelUp, Merge::Local);
    fields.Add("current_day", &PlayStatistics::day, Merge::Local);
    fields.Add("auto_increment_day", &PlayStatistics::autoIncrementDay, Merge::Local);
    fields.Add("game_session", &PlayStatistics::gameSessions, Merge::Local);
    fields.Add("install_version", &PlayStatistics::installVersion, Merge::Local);
    // A save without a version gets the running program's, taken from a freshly constructed
    // object.
    if (fields.IsReading() && installVersion.IsEmpty())
        installVersion = PlayStatistics().installVersion;
}
}
