/*
 * Maps the parts of a player's profile to and from JSON. Each Bind states its keys once and serves
 * both directions: the serializer's mode decides whether a member is filled or written. The keys
 * are the saved format and often differ from the member names; if one is changed, older saves no
 * longer supply that value. Steps that matter for reading alone either ask IsReading first or
 * correct a value after its field was bound. Larger parts such as SeasonProgress pass arrays of
 * smaller ones to List, and those have a Bind of their own here.
 */
#include "game/profile/ProfileData.h"

#include "game/defs/DefFactory.h"
#include "game/defs/DefJetpack.h"

namespace Tavrel
{
void JetpackProgress::Bind(JsonSerializer& json)
{
    json.Field("num_unlocked", unlocked);
    json.Field("num_purchased", purchased);
    json.Field("selected_", selected);
    // Both levels sit in a nested object in the file, though they are plain members beside the
    // others in memory.
    json.Object("upgrade",
                [this](JsonSerializer& upgrade)
                {
                    upgrade.Field("health", health);
                    upgrade.Field("cannon", cannon);
                });
}

void LifetimeCurrency::Bind(JsonSerializer& json)
{
    json.Field("expectation", expectation);
    json.Field("reality", reality);
}

void BadgeSlot::Bind(JsonSerializer& json)
{
    isUnlocked |= json.IsReading(); // the first games had open slots only, and didn't say so
    // Has to follow the line above: a stored false must still win over the assumed true. When
    // writing, IsReading is false and the slot's own value goes out unchanged.
    json.Field("unlocked", isUnlocked);
    json.Field("badge_equipped", badge);
}

void FactoryQuestSlot::Bind(JsonSerializer& json)
{
    json.Field("factory_quest", quest);
    json.Field("running", isRunning);
    json.Field("time_accept", acceptTime);
}

void FactoryEventUnlock::Bind(JsonSerializer& json)
{
    json.Field("factory_event", event);
    json.Field("unlocked", isUnlocked);
}

void EnemyKills::Bind(JsonSerializer& json)
{
    json.Field("tag_id", tag);
    json.Field("amount", amount);
}

// Advertisements and offers share this record, so both kinds carry all the keys, and the type
// tells which of them mean something.
void ShopItemState::Bind(JsonSerializer& json)
{
    json.Field("id", id);
    json.Field("type", type);
    json.Field("ad_amount_available", adsLeft);
    json.Field("last_time", lastTime);
    json.Field("offer_popup_pending", isPopupPending);
    json.Field("offer_discovered", isDiscovered);
    json.Field("offer_finished", isFinished);
}

void GameModeRecord::Bind(JsonSerializer& json)
{
    json.Field("game_mode", mode);
    json.Field("score_record", score);
    json.Field("claim_time", claimTime);
    json.Field("lifetime_played", lifetimePlayed);
    // Medals are stored by name and not by position, so reordering the enum together with its
    // names leaves old saves readable.
    BindByName<Medal>(json, "medals", "id", medals,
                      [](JsonSerializer& medal, int& amount)
                      {
                          medal.Field("amount", amount);
                          // Bound first, limited second: a stored -2 becomes 0 in memory before
                          // anything counts with it.
                          amount = std::max(amount, 0);
                      });
}

void GameModePanel::Bind(JsonSerializer& json)
{
    json.Field("game_mode", mode);
    json.Field("start_time", startTime);
}

void SeasonMissionProgress::Bind(JsonSerializer& json)
{
    json.Field("progress_current", progress);
    json.Field("progress_since_last_notification", progressSinceNotification);
    json.Field("state", state);
    json.Field("notification_pending", isNotificationPending);
}

void SeasonProgress::Reward::Bind(JsonSerializer& json)
{
    isClaimed |= json.IsReading(); // nobody gets a reward twice because a file doesn't say that it was claimed
    // The stored value comes last, so an explicit false keeps the reward open to claim.
    json.Field("claimed", isClaimed);
}

void SeasonProgress::Bind(JsonSerializer& json)
{
    json.Field("event", event);
    json.Field("start_time", startTime);
    json.Field("currency_amount", currency);
    json.Field("last_total_xp_bar", shownPoints);
    json.Field("start_dialogue_shown", isStartDialogueShown);
    json.Field("last_interaction", lastInteraction);
    json.List("rewards_claimed", rewards);
    json.List("missions", missions);
}

void SpecialReward::Bind(JsonSerializer& json)
{
    json.Field("id", id);
    json.Field("type", type);
    json.Field("unlocked_by_daily_login", isFromDailyLogin);
}

void DailyLogin::Bind(JsonSerializer& json)
{
    json.Field("current_login_day", day);
    json.Field("completed_months", completedMonths);
    json.Field("last_check_time", lastCheckTime);
    json.Field("reward_claimed", isRewardClaimed);
    json.Field("times_until_claimed", timesUntilClaimed);
    json.List("special_rewards_info", specialRewards);
}

// What the menus last showed, shownProgress and hasChanged, is not part of this record.
void MissionSlot::Bind(JsonSerializer& json)
{
    json.Field("mission", mission);
    json.Field("progress_current", progress);
    json.Field("state", state);
    json.Field("runs_to_complete", runsToComplete);
    json.Field("runs_claim_forgotten", runsClaimForgotten);
}

void BossRushProgress::Bind(JsonSerializer& json)
{
    json.Field("best_time", bestTime);
    json.Field("best_score", bestScore);
    json.Field("unlocked_popup_shown", isUnlockedPopupShown);
    // These rewards are plain bools without a Bind of their own, so the key for the elements is
    // passed along.
    json.List("rewards", rewardsClaimed, "claimed");
}

void ChallengeProgress::Challenge::Bind(JsonSerializer& json)
{
    json.Field("completed", isCompleted);
    json.Field("dialogue_shown", isDialogueShown);
}

void ChallengeProgress::Set::Bind(JsonSerializer& json)
{
    json.Field("claimed", isRewardClaimed);
    json.Field("set_dialogue_shown", isDialogueShown);
}

void ChallengeProgress::Bind(JsonSerializer& json)
{
    json.List("challenges", challenges);
    // The file calls the sets "rewards"; each entry also holds whether the set's dialogue was
    // shown.
    json.List("rewards", sets);
}

void ControlTuning::Bind(JsonSerializer& json)
{
    json.Field("control_scheme", scheme);
    json.Field("finger_drag_multiplier", dragMultiplier);
    json.Field("finger_inertia_decc", inertiaDeceleration);
}

void NamedBag::Bind(JsonSerializer& json)
{
    json.Field("type", type);
    json.Field("id", id);
    json.List("elements", elements);
}
}
