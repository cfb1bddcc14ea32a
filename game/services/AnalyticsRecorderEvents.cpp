/*
 * Builds the recorder's events from the profile and the current run, and passes them to Send,
 * directly or through SendWithCurrencies. Functions that read the profile need one to exist.
 * Values of a run come from getRun, and -1 stands in for most of them when there is no run. Start
 * and end events are tied together by state: the start functions set runStart, from which the end
 * functions take the duration, and SendEndRun leaves the energy and the time for the next run's
 * event.
 */
#include "engine/core/Format.h"
#include "engine/platform/ios/ServiceRegistry.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefSkin.h"
#include "game/defs/MetaTables.h"
#include "game/profile/parts/ArcadeRecords.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/DailyMissions.h"
#include "game/profile/parts/Energy.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/LoginCalendar.h"
#include "game/profile/parts/PlayStatistics.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/Research.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/profile/parts/WowMoments.h"
#include "game/services/AnalyticsRecorder.h"

#include <algorithm>

// One function for each event. Its own parameters come first, then the shared ones.

namespace Tavrel
{
namespace
{
// A missing record gives the text in none, so the parameter is still present in the event.
template <typename Record>
AsciiString IdOf(const Record* record, const char* none = "")
{
    return record ? record->GetId() : AsciiString(none);
}

// A number equal to the count of story labs lies behind the last one: with 5 labs, number 5 gives
// "Coming Soon Lab". The check for a count above 0 keeps an empty list from giving that name for
// number 0. Other numbers without a lab give an empty text.
AsciiString GetStoryLabId(int number)
{
    const DefLabsList& labs = GetDefs<DefLab>();
    return labs.GetStoryLabCount() > 0 && number == labs.GetStoryLabCount() ? AsciiString("Coming Soon Lab")
                                                                            : IdOf(labs.GetStoryLab(number));
}

// Some reasons have another name in the event for a new level.
AsciiString GetLevelUpReason(const AsciiString& earned)
{
    // Reasons are compared by name because SendTransaction keeps the last one as text. A reason
    // without a row, or an empty one, is returned unchanged.
    constexpr struct
    {
        EarnReason earned;
        const char* level;
    } Rows[] = {{EarnReason::EndRace, "results"},
                {EarnReason::EndArcade, "results"},
                {EarnReason::EndBossRush, "results"},
                {EarnReason::LevelRewards, "xp_road"},
                {EarnReason::AdResults, "watch_ad"},
                {EarnReason::AdShop, "purchase_ad"},
                {EarnReason::PurchaseWithHC, "purchase_hc"},
                {EarnReason::MissionComplete, "mission"},
                {EarnReason::DailyLoginClaim, "daily_login"},
                {EarnReason::DebugReason, "command_seq"}};
    for (const auto& row : Rows)
        if (earned == NameOf(row.earned))
            return row.level;
    return earned;
}

int GetNow() { return int(GetProfile()->Now()); }
}

// Groups

void AnalyticsRecorder::AddProgress(AnalyticsEvent& event) const
{
    const PlayerProfile& profile = *GetProfile();
    const AsciiString lab = GetStoryLabId(profile.story.labIndex);
    // Uses the same lab ids as CountLabRun; a lab without a counted run has no entry and is
    // reported as 0.
    const auto runs = playedRuns.find(lab);
    event.Add("xp_level", profile.experience.GetLevel())
        .Add("story_lab_num", profile.story.labIndex)
        .Add("story_lab_id", lab)
        .Add("lifetime_played_races", profile.statistics.playedRaces)
        .Add("lifetime_played_all_arcades", profile.arcade.GetTotalPlays())
        .Add("lab_played_races", runs == playedRuns.end() ? 0 : runs->second)
        .Add("jetpack_id", IdOf(profile.jetpacks.GetSelected(), "no_jetpack"))
        .Add("jetpack_upgrades", profile.jetpacks.GetHealthLevel() + profile.jetpacks.GetCannonLevel())
        .Add("jetpack_num_unlocked", profile.jetpacks.GetNumUnlocked())
        .Add("jetpack_num_purchased", profile.jetpacks.GetNumPurchased());
}

// Adds six amounts and the ten parameters of AddProgress, so an event can have nine of its own
// before it exceeds the 25 that Send keeps. It extends the caller's event, so call it once, after
// the event's own parameters are added.
void AnalyticsRecorder::SendWithCurrencies(AnalyticsEvent& event)
{
    PlayerProfile& profile = *GetProfile();
    event.Add("current_coins", profile.wallet.Get(Currency::Coins))
        .Add("current_xp", profile.wallet.Get(Currency::XP))
        .Add("current_hc", profile.wallet.Get(Currency::HC))
        .Add("lifetime_coins", profile.wallet.GetLifetime(Currency::Coins).reality)
        .Add("lifetime_xp", profile.wallet.GetLifetime(Currency::XP).reality)
        .Add("lifetime_hc", profile.wallet.GetLifetime(Currency::HC).reality);
    AddProgress(event);
    Send(event);
}

// A difficulty of -1 means that getRun returned no run.
void AnalyticsRecorder::AddDifficulty(AnalyticsEvent& event) const
{
    const std::optional<RunFigures> run = GetRun();
    event.Add("difficulty", run ? run->difficulty : -1);
}

void AnalyticsRecorder::AddKudos(AnalyticsEvent& event) const
{
    const std::optional<RunFigures> run = GetRun();
    const int kudos = run ? run->kudos : -1;
    // Only a run in a laboratory has a requirement; others report -1 here and 0 percent below.
    const int required = run && run->lab ? run->lab->bossKudos : -1;
    // With 60 required, 45 kudos give 75 percent and 90 are held at 100; fractions are cut off, so
    // 2 of 3 give 66. The product is computed in 64 bits because it would exceed an int from about
    // 21.5 million kudos. Without a run, the result is -1.
    const int percent = !run           ? -1
                        : required > 0 ? int(std::clamp<int64_t>(int64_t(kudos) * 100 / required, 0, 100))
                                       : 0;
    event.Add("kudos_run", kudos)
        .Add("kudos_required", required)
        .Add("kudos_ongoing_perc", percent)
        .Add("kudos_best", GetProfile()->jetpacks.GetKudos());
}

// Outside of runs

void AnalyticsRecorder::SendExperiment()
{
    AnalyticsEvent event("set_experiment");
    for (const char* name : {"experiment_name", "ota_group"})
        event.Add(name, GetRemoteConfigString(name));
    Send(event);
}

void AnalyticsRecorder::SendDiscovery(const AsciiString& screen, const AsciiString& argument)
{
    // Raised before the event is built, so the first visit to a screen is reported as 1. The new
    // count is saved below and continues after a restart.
    const int count = ++discoveries[screen];
    Send(AnalyticsEvent("discovery").Add("screen", screen).Add("count", count).Add("arg", argument));
    SaveState();
}

void AnalyticsRecorder::SendTransaction(const Transaction& transaction)
{
    // A currency name of one character is a material. Materials share one event and are told apart
    // by material_type, while the others have their own event, such as "transaction_xp".
    const bool isMaterial = transaction.currency.size() == 1;
    // SendXpLevelUp reports this reason, so the transaction that earned the experience must be
    // sent before the new level. Spending leaves the reason as it is.
    if (transaction.currency == "xp" && !transaction.isSpent)
        lastXpReason = AsciiString(transaction.reason);
    AnalyticsEvent event(isMaterial ? "transaction_material"
                                    : ("transaction_" + std::string(transaction.currency)).c_str());
    event.Add("transaction_type", AsciiString(transaction.isSpent ? "spend" : "add"))
        .Add("reason", AsciiString(transaction.reason));
    if (isMaterial)
        event.Add("material_type", AsciiString(transaction.currency));
    event.Add("amount", transaction.amount);
    SendWithCurrencies(event);
}

void AnalyticsRecorder::SendPurchase(const AsciiString& product, std::string_view shopSource)
{
    // Counted before Send, because Send refreshes the total_purchases property, which should
    // include this purchase.
    ++GetProfile()->statistics.totalPurchases;
    Send(AnalyticsEvent("iap").Add("sku", product).Add("shopSource", AsciiString(shopSource)));
}

void AnalyticsRecorder::SendMissionClaimed(const MissionSlot& slot, DefMission::Difficulty difficulty)
{
    AnalyticsEvent event("mission_claimed");
    // An empty slot still reports id and type, both as empty texts.
    event.Add("id", IdOf(slot.mission.Get()))
        .Add("type", slot.mission ? AsciiString(NameOf(slot.mission->type)) : AsciiString())
        .Add("difficulty_mission", difficulty)
        .Add("runs_to_complete", slot.runsToComplete)
        .Add("runs_claim_forgotten", slot.runsClaimForgotten);
    SendWithCurrencies(event);
}

void AnalyticsRecorder::SendMissionRefresh(const MissionSlot& slot, DefMission::Difficulty difficulty)
{
    constexpr int FirstDays = 3;
    constexpr const char* States[] = {"in_progress", "completed", "claimed", ""};
    AnalyticsEvent event("mission_refresh");
    event.Add("id", IdOf(slot.mission.Get()))
        .Add("type", slot.mission ? AsciiString(NameOf(slot.mission->type)) : AsciiString())
        .Add("difficulty_mission", difficulty)
        .Add("state", AsciiString(States[std::min(size_t(slot.state), std::size(States) - 1)]))
        .Add("first_time", GetProfile()->missions.day < FirstDays);
    SendWithCurrencies(event);
}

void AnalyticsRecorder::SendDailyReward(RewardType type, int amount)
{
    AnalyticsEvent event("daily_reward_claimed");
    // Read from the calendar as it stands at the call, so a caller that advances the calendar
    // first changes the day that is reported.
    event.Add("reward_day", GetProfile()->calendar.GetLogin().day)
        .Add("reward_type", type)
        .Add("reward_amount", amount)
        .Add("times_until_claimed", GetProfile()->calendar.GetLogin().timesUntilClaimed);
    SendWithCurrencies(event);
}

void AnalyticsRecorder::SendUnlocked(RewardType type, const AsciiString& id)
{
    // Types without a row here send nothing.
    constexpr struct
    {
        RewardType type;
        const char* event;
    } Rows[] = {{RewardType::Wow, "wow_unlocked"},
                {RewardType::Badge, "badge_unlocked"},
                {RewardType::SkinHero, "skin_hero_unlocked"},
                {RewardType::SkinJetpack, "skin_jetpack_unlocked"},
                {RewardType::Building, "building_unlocked"},
                {RewardType::Jetpack, "unlocked_jetpack"}};
    for (const auto& row : Rows)
    {
        if (row.type != type)
            continue;
        AnalyticsEvent event(row.event);
        // A jetpack ignores the id argument and takes the last one unlocked: with 4 unlocked, it
        // asks for index 3. The profile must therefore already count the new jetpack.
        if (type == RewardType::Jetpack)
            event.Add("new_jetpack_id",
                      IdOf(GetDefs<DefJetpack>().GetNearest(GetProfile()->jetpacks.GetNumUnlocked() - 1)));
        else
            event.Add("id", id);
        if (type == RewardType::Wow)
            event.Add("xp_level", GetProfile()->experience.GetLevel());
        SendWithCurrencies(event);
    }
}

void AnalyticsRecorder::SendPowerupUnlocked(const PowerupMeta& powerup)
{
    AnalyticsEvent event("powerup_unlocked");
    // The play counter is one above the stored number: 6 stored plays are reported as 7.
    event.Add("id", IdOf(powerup.powerup.Get()))
        .Add("rarity", powerup.rarity)
        .Add("gacha_play_counter", GetProfile()->research.GetPlays() + 1)
        .Add("current_gacha_tokens", GetProfile()->research.GetTokens());
    SendWithCurrencies(event);
}

void AnalyticsRecorder::SendPowerupUpgrade(const PowerupMeta& powerup, int level)
{
    AnalyticsEvent event("powerup_upgrade");
    event.Add("id", IdOf(powerup.powerup.Get())).Add("rarity", powerup.rarity).Add("new_level", level);
    SendWithCurrencies(event);
}

void AnalyticsRecorder::SendUpgrade(const char* name, const AsciiString& id, int level)
{
    AnalyticsEvent event(name);
    event.Add("id", id).Add("new_level", level);
    SendWithCurrencies(event);
}

void AnalyticsRecorder::SendBuildingCollect(const AsciiString& id, int level, const AsciiString& quest,
                                            bool isStorageFull)
{
    AnalyticsEvent event("building_collect");
    event.Add("id", id).Add("level", level).Add("quest_id", quest).Add("storage_full", isStorageFull);
    SendWithCurrencies(event);
}

void AnalyticsRecorder::SendQuestActivated(const AsciiString& quest)
{
    AnalyticsEvent event("quest_activated");
    event.Add("quest_id", quest);
    // Quest and factory events carry the progress but no currency amounts, so they go to Send
    // directly.
    AddProgress(event);
    Send(event);
}

void AnalyticsRecorder::SendFactoryEvent(const char* name, const AsciiString& id)
{
    AnalyticsEvent event(name);
    event.Add("event_id", id);
    AddProgress(event);
    Send(event);
}

void AnalyticsRecorder::SendPurchasedJetpack(int index)
{
    AnalyticsEvent event("purchased_jetpack");
    event.Add("new_jetpack_id", IdOf(GetDefs<DefJetpack>().GetNearest(index)));
    SendWithCurrencies(event);
}

void AnalyticsRecorder::SendXpLevelUp(int level)
{
    AnalyticsEvent event("xp_level_up");
    // Reports the runs since the previous level: 42 played now and 37 at the last level give 5.
    // The reason is empty if no experience has been earned since the game started, as it is not
    // saved.
    event.Add("xp_new_level", level)
        .Add("num_runs_xp", GetProfile()->statistics.playedRaces - GetProfile()->statistics.racesAtXpLevelUp)
        .Add("reason", GetLevelUpReason(lastXpReason));
    // Must follow the difference above, which would otherwise be 0 each time.
    GetProfile()->statistics.racesAtXpLevelUp = GetProfile()->statistics.playedRaces;
    SendWithCurrencies(event);
}

void AnalyticsRecorder::SendVideo(const VideoReward& reward, InterstitialPlacement placement)
{
    AnalyticsEvent event("rewarded_ad");
    event.Add("accepted", reward.isAccepted)
        .Add("coins", reward.coins)
        .Add("xp", reward.xp)
        .Add("hc", reward.hc)
        .Add("tokens", reward.tokens)
        .Add("energy", reward.energy)
        .Add("placement", placement);
    SendWithCurrencies(event);
}

void AnalyticsRecorder::SendInterstitial(InterstitialPlacement placement, bool isShown)
{
    AnalyticsEvent event("interstitial_ad");
    event.Add("placement", placement).Add("success", isShown);
    SendWithCurrencies(event);
}

// Runs

void AnalyticsRecorder::SendStartRun()
{
    // The getRun function should already return the new run, or the difficulty is reported as -1.
    const PlayerProfile& profile = *GetProfile();
    AnalyticsEvent event("start_run");
    event.Add("available_core", profile.jetpacks.CanBuyNext())
        .Add("available_health", profile.jetpacks.GetHealthUpgrade().hasCoins)
        .Add("available_attack", profile.jetpacks.GetCannonUpgrade().hasCoins)
        .Add("available_powerup", profile.powerups.CanUpgradeAny())
        .Add("available_garage", profile.wowMoments.CanUpgradeAny())
        .Add("current_energy", profile.energy.Get())
        .Add("current_gacha_tokens", profile.research.GetTokens());
    AddDifficulty(event);
    SendWithCurrencies(event);
    // The starting point for the duration in SendEndRun. It is not saved, so it holds only while
    // the game runs.
    runStart = profile.Now();
    SendRunDetails("start_run");
}

// Runs outside the story have no laboratory and are not counted.
void AnalyticsRecorder::CountLabRun()
{
    if (const std::optional<RunFigures> run = GetRun(); run && run->lab)
        ++playedRuns[run->lab->GetId()];
}

void AnalyticsRecorder::SendEndRun(RunEndReason reason, int xp)
{
    // Comes first so that lab_played_races, added by AddProgress below, includes the run that ends
    // here. A run that the player quits does not count.
    if (reason != RunEndReason::Quit)
        CountLabRun();
    const PlayerProfile& profile = *GetProfile();
    // The run must still be available from getRun when it ends; otherwise its coins, hc, revives
    // and flight time are all reported as -1.
    const std::optional<RunFigures> run = GetRun();
    // A time of 0 means that no run has ended yet, so there is no stored energy and the maximum is
    // reported instead.
    if (lastRunTime == 0)
        lastEnergy = profile.energy.GetMax();
    AnalyticsEvent event("end_run");
    // "time" is clock time since SendStartRun, while "time_running" is the duration of the flight.
    // "time_runs_diff" goes from end to end and so includes this run: an end at 1000 and one at
    // 1300 give 300. With the shared groups, the event has 24 parameters, which leaves room for
    // one more.
    event.Add("reason", reason)
        .Add("revive_times", run ? run->revives : -1)
        .Add("collected_coins", run ? run->coins : -1)
        .Add("collected_xp", xp)
        .Add("collected_hc", run ? run->hc : -1)
        .Add("last_energy_count", lastEnergy)
        .Add("time", int(profile.Now() - runStart))
        .Add("time_running", run ? int(run->seconds) : -1)
        .Add("time_runs_diff", lastRunTime == 0 ? 0 : GetNow() - lastRunTime);
    AddDifficulty(event);
    AddKudos(event);
    AddProgress(event);
    Send(event);
    // Replaced only after the event is sent, since the event still needs the values of the
    // previous run. SaveState then keeps the new ones for the next start of the game.
    lastRunTime = GetNow();
    lastEnergy = profile.energy.Get();
    SaveState();
    SendRunDetails("end_run");
}

// Sends two events after the main one: "end_run" gives "end_run_badges" and "end_run_skins". The
// badge names are joined into one text, which Send cuts after 99 characters, so a long list loses
// its end.
void AnalyticsRecorder::SendRunDetails(const char* moment)
{
    const PlayerProfile& profile = *GetProfile();
    AsciiString badges;
    profile.badges.AppendEquippedNames(badges);
    AnalyticsEvent event((std::string(moment) + "_badges").c_str());
    event.Add("current_energy", profile.energy.Get())
        .Add("available_badge", profile.badges.CanUpgradeAny())
        .Add("num_badges_equipped", profile.badges.CountEquipped())
        .Add("num_badges_slots_unlocked", profile.badges.CountUnlockedSlots())
        .Add("num_badges_unlocked", profile.badges.CountUnlocked())
        .Add("badges_equipped_ids", badges);
    AddProgress(event);
    Send(event);
    SendSkins(AsciiString(moment) + "_skins");
}

void AnalyticsRecorder::SendSkins(const AsciiString& name)
{
    const PlayerProfile& profile = *GetProfile();
    AnalyticsEvent event(name.View());
    event.Add("current_energy", profile.energy.Get())
        .Add("skin_hero_equipped", IdOf(profile.wardrobe.GetHeroSkin()))
        .Add("skin_jetpack_equipped", IdOf(profile.wardrobe.GetJetpackSkin()));
    AddProgress(event);
    Send(event);
}

void AnalyticsRecorder::SendRevive(ReviveDecision decision)
{
    const std::optional<RunFigures> run = GetRun();
    const int cost = run ? run->reviveCost : -1;
    AnalyticsEvent event("revive");
    // The wallet is read at the call, so paying beforehand affects enough_hc: with 10 hc and a
    // price of 6, payment leaves 4 and the result is false.
    event.Add("decision", decision)
        .Add("revive_cost", cost)
        .Add("enough_hc", GetProfile()->wallet.Get(Currency::HC) >= cost);
    AddDifficulty(event);
    AddKudos(event);
    AddProgress(event);
    Send(event);
    // Each decision also counts as an answer to the offered advertisement. Timeout and HC are
    // reported as not accepted, and the reward amounts keep their default of 0.
    SendVideo({.isAccepted = decision == ReviveDecision::Ad}, InterstitialPlacement::Revive);
}

void AnalyticsRecorder::SendStartArcade(const DefGameMode& mode)
{
    AnalyticsEvent event("start_arcade");
    event.Add("start_arcade_id", mode.GetId())
        .Add("start_arcade_lifetime_played", GetProfile()->arcade.GetPlays(&mode));
    AddProgress(event);
    Send(event);
    // The same field as for runs, so an arcade game and a run must not overlap, or the later start
    // replaces the earlier one.
    runStart = GetProfile()->Now();
    SendSkins("start_arcade_skins");
}

void AnalyticsRecorder::SendEndArcade(const DefGameMode& mode, const ArcadeFigures& figures)
{
    // The order follows the indices of figures.materials, which holds six values. A seventh name
    // here would make the loop below read past its end.
    constexpr const char* Materials[] = {"end_arcade_collected_mat_a", "end_arcade_collected_mat_b",
                                         "end_arcade_collected_mat_c", "end_arcade_collected_mat_d",
                                         "end_arcade_collected_mat_e", "end_arcade_collected_mat_f"};
    AnalyticsEvent event("end_arcade");
    event.Add("end_arcade_id", mode.GetId())
        .Add("end_arcade_reward_set_id", figures.rewardSet)
        .Add("end_arcade_reason", figures.reason)
        .Add("end_arcade_score", figures.score)
        .Add("end_arcade_collected_coins", figures.coins)
        .Add("end_arcade_collected_xp", figures.xp);
    for (size_t i = 0; i < std::size(Materials); ++i)
        event.Add(Materials[i], figures.materials[i]);
    // Counted from SendStartArcade, whereas the next value is the duration measured by the game.
    // After AddProgress the event has 24 parameters, again one below the limit.
    event.Add("end_arcade_time", int(GetProfile()->Now() - runStart))
        .Add("end_arcade_time_running", int(figures.seconds));
    AddProgress(event);
    Send(event);
    SendSkins("end_arcade_skins");
}
}
