/*
 * Decides when to ask for a rating and remembers which prompts were shown. CountRatingRequest and
 * SetAppRated shape the answer of IsRatingDue, which also looks at story progress. Notification
 * prompts are counted and timed by the profile's clock.
 */
#include "game/profile/parts/PlayerPrompts.h"

#include "game/defs/MetaTables.h"

namespace Tavrel
{
void PlayerPrompts::ListFields(ProfileFields<PlayerPrompts>& fields)
{
    fields.Add("num_rate_app_requests", &PlayerPrompts::ratingRequests, Merge::Larger);
    fields.Add("app_rated", &PlayerPrompts::isAppRated, Merge::Larger);
    fields.Add("popup_early_access_shown", &PlayerPrompts::isEarlyAccessPopupShown, Merge::Local);
    fields.Add("allow_notifications", &PlayerPrompts::allowsNotifications, Merge::OfLongerPlayed);
    fields.Add("notification_prompt_times_shown", &PlayerPrompts::notificationPrompts, Merge::Local);
    fields.Add("notification_prompt_last_time_shown", &PlayerPrompts::notificationPromptTime, Merge::Local);
    fields.Add("remember_upgrade_play_counter", &PlayerPrompts::upgradeReminderPlays, Merge::Local);
    fields.Add("remember_upgrade_shown", &PlayerPrompts::isUpgradeReminderShown, Merge::LargerOfLongerPlayed);
}

bool PlayerPrompts::IsRatingDue() const
{
    // One counted request is enough to stop this, whether or not the player rated.
    return !isAppRated && ratingRequests == 0 && story->labIndex >= GetMetaTables()->rateUsStoryLab;
}

void PlayerPrompts::CountRatingRequest()
{
    ++ratingRequests;
    profile->RequestSave();
}

void PlayerPrompts::SetAppRated(bool isRated)
{
    isAppRated = isRated;
    profile->RequestSave();
}

void PlayerPrompts::SetEarlyAccessPopupShown(bool isShown)
{
    isEarlyAccessPopupShown = isShown;
    profile->RequestSave();
}

int64_t PlayerPrompts::HoursSinceNotificationPrompt() const
{
    // Division drops the started hour: 7199 seconds give 1. Before the first prompt the stored
    // time is 0, so the result is the whole clock value in hours.
    return (profile->Now() - notificationPromptTime) / SecondsPerHour;
}

// Doesn't request a save, unlike the setters above.
void PlayerPrompts::MarkNotificationPrompt()
{
    ++notificationPrompts;
    notificationPromptTime = profile->Now();
}
}
