/*
 * Ties the endless records to their keys in the profile and chooses how two copies of it merge.
 * Counters can't drop in a merge, while the two flags stay as they are on this device.
 */
#include "game/profile/parts/EndlessRecords.h"

namespace Tavrel
{
void EndlessRecords::ListFields(ProfileFields<EndlessRecords>& fields)
{
    // The larger value and not the sum, as both copies may contain the same runs: 40 and 55 become
    // 55.
    fields.Add("endless_mode_highscore", &EndlessRecords::highscore, Merge::Larger);
    fields.Add("endless_lifetime_played", &EndlessRecords::played, Merge::Larger);
    fields.Add("endless_defeated_pinatas", &EndlessRecords::defeatedPinatas, Merge::Larger);
    fields.Add("endless_defeated_elites", &EndlessRecords::defeatedElites, Merge::Larger);
    fields.Add("endless_defeated_minibosses", &EndlessRecords::defeatedMinibosses, Merge::Larger);
    fields.Add("endless_defeated_bosses", &EndlessRecords::defeatedBosses, Merge::Larger);
    fields.Add("endless_last_story_lab_checked", &EndlessRecords::lastLabChecked, Merge::Larger);
    fields.Add("endless_pending_notification", &EndlessRecords::isNotificationPending, Merge::Local);
    fields.Add("endless_leaderboard_discovered", &EndlessRecords::isLeaderboardDiscovered, Merge::Local);
}
}
