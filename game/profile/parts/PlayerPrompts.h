/*
 * Holds the state of the rating, early access, notification and upgrade prompts. The public fields
 * are changed directly and so request no save, while the private ones go through methods.
 */
#pragma once

#include "game/profile/parts/ProfileContext.h"
#include "game/profile/parts/StoryProgress.h"

namespace Tavrel
{
// Questions and reminders for the player, and the answers.
class PlayerPrompts
{
public:
    PlayerPrompts(ProfileContext& profile, const StoryProgress& story) : profile(profile), story(story) {}
    void ListFields(ProfileFields<PlayerPrompts>& fields);

    bool IsRatingDue() const;
    void CountRatingRequest();      // saves
    void SetAppRated(bool isRated); // saves

    void SetEarlyAccessPopupShown(bool isShown); // saves

    int64_t HoursSinceNotificationPrompt() const;
    void MarkNotificationPrompt();

    bool allowsNotifications = false;
    int upgradeReminderPlays = 0; // lost runs in a row
    bool isUpgradeReminderShown = false;

private:
    Neighbour<ProfileContext> profile;
    // Read only, for the lab index that IsRatingDue compares.
    Neighbour<const StoryProgress> story;
    int ratingRequests = 0;
    bool isAppRated = false;
    bool isEarlyAccessPopupShown = false;
    int notificationPrompts = 0;
    // 0 until the first prompt.
    int64_t notificationPromptTime = 0;
};
}
