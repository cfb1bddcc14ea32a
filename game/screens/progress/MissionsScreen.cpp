/*
 * Shows the three mission slots and leads the player through a claim. While no claim runs, the
 * updates redraw the rows when the service reports a change. A claim locks the input and then
 * advances in the updates, but only while neither the reward popup nor the wheel is open: after
 * the rewards comes the wheel, if a level-up is waiting, and then the experience bar, level by
 * level. FinishClaim() ends the sequence, unlocks the input and shows the new missions; leaving
 * the screen early goes through it too.
 */
#include "game/defs/DefEvent.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/DailyMissions.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/Seasons.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/MissionText.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/events/EventActions.h"
#include "game/screens/menu/MainBarScreen.h"

#include <algorithm>
#include <utility>

namespace Tavrel
{
namespace
{
// The day's three missions and their rewards. After a claim, the player first sees all that it brings step by step: the
// rewards, the experience on the bar, and each new level. Then a new mission takes its place.
class MissionsScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    // The steps of a claim. ShowingRewards lasts until the bar starts, so it includes the wheel.
    enum class Claim
    {
        None,
        ShowingRewards,
        ShowingLevels
    };

    void OnEnterRunning() override;
    void OnExitRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override { ShowMissions(); }
    void OnEvent(const ScreenEvent& event) override;

    void ShowMissions();
    void ShowMission(int slot);
    void ShowRewards(int slot);
    void ShowState(int slot);

    void ClaimMission(int slot);
    void ShowNextLevel(MainBarScreen& bar, float seconds);
    void FinishClaim();
    void AllowInput(bool isAllowed);

    std::array<Element, 3> rows; // by mission
    Claim claim = Claim::None;
    int claimedSlot = 0;
    bool wasWheelShown = false; // the wheel shows the first new level
    float levelDelay = 0;
};

const RegisterScreen<MissionsScreen> registration(CanvasMission);

constexpr float LevelDelay = 0.5f; // seconds between two levels, and before the first one

struct RewardElement
{
    RewardType type;
    const char* name;
};
// ShowRewards() goes through this table for each mission, so a reward of a type that is not listed
// here does not appear in the row.
constexpr RewardElement RewardElements[] = {
    {RewardType::Gold, "reward_currency_coins"},
    {RewardType::HC, "reward_currency_gems"},
    {RewardType::XP, "reward_currency_xp"},
    {RewardType::Energy, "reward_currency_energy"},
    {RewardType::GachaToken, "reward_currency_gacha_token"},
    {RewardType::Blueprint, "reward_currency_blueprints"},
};

// Indexed by the value of MissionSlot::State, so the order must match that enum.
constexpr const char* StateTriggers[] = {"set_mission_in_progress", "set_mission_completed", "set_mission_claimed"};

void MissionsScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    ShowHero(layout["spine_telmo"]);
    GetProfile()->sections.SetDiscovered(GameSection::Missions, true);
    // The result is not needed, since the rows are about to be filled with the current missions
    // anyway.
    MissionsService::GetInstance()->TakeNewDayFlag();
    ShowEventBackground();
    layout["swipie_missions"].ClearPages();
    // The rows are created only here. Later calls of ShowMissions() just change their contents, so
    // the pages must exist before the first one.
    for (Element& row : rows)
    {
        row = layout["swipie_missions"].AddPage();
        row.FireTrigger("set_transition_in");
    }
    ShowMissions();
}

void MissionsScreen::OnExitRunning()
{
    // Without this, the input lock and the blocked navigation of the bar would outlast the screen.
    if (claim != Claim::None)
        FinishClaim();
    MissionsService::GetInstance()->TakeNewDayFlag();
}

void MissionsScreen::ShowMissions()
{
    // Takes the flag before drawing, so that the next update does not draw the same change a
    // second time.
    MissionsService::GetInstance()->TakeSlotsChanged();
    layout.FireTrigger(GetProfile()->seasons.GetCurrent() ? "set_seasons_open" : "set_seasons_locked");
    for (int slot = 0; slot < int(rows.size()); ++slot)
        ShowMission(slot);
}

void MissionsScreen::ShowMission(int slot)
{
    const MissionSlot& shown = MissionsService::GetMissions().slots[size_t(slot)];
    const Element& row = rows[size_t(slot)];
    ShowState(slot); // must come first: hidden elements keep their values
    row["button_claim"].SetUserData(Format("{0}", slot));
    const bool isDone = shown.state != MissionSlot::State::InProgress;
    if (const DefMission* mission = shown.mission.Get())
    {
        row["mission_name"].SetText(mission->title);
        const int amount = MissionsService::GetDescribedAmount(slot);
        // A finished mission gets its plain description with the amount filled in; only one in
        // progress goes through DescribeMission().
        row["mission_description"].SetText(isDone ? Format(GetGameText(mission->description), amount)
                                                  : DescribeMission(*mission, amount));
        row["pic"].SetPicture(mission->icon);
    }
    const int target = MissionsService::GetTarget(slot);
    // A finished mission with a stored progress of 10 and a target that is now 15 shows 15/15 and
    // a full bar.
    const int progress = isDone ? target : shown.progress; // even if an update has raised the target since
    row["bar_value"].SetText(Format("{0}/{1}", progress, target));
    // The time runs from 0 to 1 as the share that is done: 3 of 12 gives 0.25. A target of 0
    // leaves the bar empty and avoids the division.
    row["bar_fill"].SetAnimationTime("bar_fill", target > 0 ? float(progress) / float(target) : 0);
    ShowRewards(slot);
}

void MissionsScreen::ShowRewards(int slot)
{
    for (const auto& [type, name] : RewardElements)
    {
        const int amount = MissionsService::GetReward(slot, type);
        const Element reward = rows[size_t(slot)][name];
        reward["currency_value"].SetText(FormatThousands(amount));
        reward.FireTrigger(amount >= 1 ? "enable_currency_reward" : "disable_currency_reward");
    }
}

void MissionsScreen::ShowState(int slot)
{
    const size_t state = size_t(MissionsService::GetMissions().slots[size_t(slot)].state);
    // A state beyond the table falls back to the last trigger, the one for claimed missions.
    rows[size_t(slot)].FireTrigger(StateTriggers[std::min(state, std::size(StateTriggers) - 1)]);
}

void MissionsScreen::OnEvent(const ScreenEvent& event)
{
    if (event.Is("claim_pressed"))
        ClaimMission(event.inheritedUserData.ToInt());
    else if (event.Is("tab_seasons_pressed") || event.Is("tab_seasons_pressed_locked"))
        OpenCurrentEvent(); // or says that there is none
}

// Claiming

void MissionsScreen::ClaimMission(int slot)
{
    // Only one claim runs at a time, because claimedSlot and the input lock serve a single one.
    // The state check turns away missions that are unfinished or already claimed.
    if (claim != Claim::None ||
        MissionsService::GetMissions().slots[size_t(slot)].state != MissionSlot::State::Completed)
        return;
    MissionsService::GetInstance()->ClaimMission(slot);
    ShowState(slot); // the next mission comes after the levels
    claim = Claim::ShowingRewards;
    wasWheelShown = false;
    claimedSlot = slot;
    // FinishClaim() takes this back, so each way out of a claim has to lead there.
    AllowInput(false);
}

// Until everything is shown, the player can only press the rewards.
void MissionsScreen::AllowInput(bool isAllowed)
{
    if (isAllowed)
        flow.ReleaseInputLock();
    else
        flow.SetInputLock(BarEffects, "button_dummy", true);
    if (MainBarScreen* bar = Screens().Find<MainBarScreen>())
        bar->SetNavigationAllowed(isAllowed);
}

void MissionsScreen::OnUpdateRunning(float seconds, float)
{
    // The flag is read only while no claim runs. During one, the claimed row stays as it is, and
    // FinishClaim() brings in the new mission.
    if (claim == Claim::None)
    {
        if (MissionsService::GetInstance()->TakeSlotsChanged())
            ShowMissions();
        return;
    }
    GameScreenManager& screens = GameScreenManager::GetInstance();
    // Holds up each step of the claim while a popup is open or about to open. The steps themselves
    // need not wait for it.
    if (screens.IsOpenOrPending(PopupReward) || screens.IsOpenOrPending(PopupWheel))
        return;
    MainBarScreen* bar = Screens().Find<MainBarScreen>();
    // Without the bar there are no levels to show, and waiting for it would keep the input locked.
    if (!bar)
        return FinishClaim();
    if (claim == Claim::ShowingLevels)
        return ShowNextLevel(*bar, seconds);
    // The exchange sets the flag whether or not a level-up is waiting, so the wheel opens at most
    // once per claim. If it opens, the first update after it closes finds the flag set and goes on
    // to the bar.
    if (!std::exchange(wasWheelShown, true) && RewardQueue::GetInstance()->CountBundles(RewardSource::LevelUp) > 0)
        return screens.Open(PopupWheel);
    bar->StartXpAnimation();
    claim = Claim::ShowingLevels;
    levelDelay = LevelDelay;
}

// The bar stops at each new level until its rewards are shown. After the last one it runs on by itself, so that the
// player can claim the next mission.
void MissionsScreen::ShowNextLevel(MainBarScreen& bar, float seconds)
{
    const Experience& experience = GetProfile()->experience;
    // The bar also counts as done once GetLevel(true) has caught up with GetLevel(), even if its
    // animation is still running.
    const bool isBarDone = bar.IsXpAnimationDone() || experience.GetLevel(true) == experience.GetLevel();
    // The bar is still on its way to the next level, so there is nothing to show yet and the delay
    // does not run down.
    if (bar.GetGainedLevels() == 0 && !isBarDone)
        return;
    const RewardBundle* reward = RewardQueue::GetInstance()->FindFirst(RewardSource::LevelUp);
    // The claim ends only when both are through: no level-up reward is left in the queue and no
    // level is left for the bar.
    if (!reward && isBarDone)
        return FinishClaim();
    // With updates of 0.2 seconds, the delay falls from 0.5 to 0.3, 0.1 and -0.1, so the third
    // update goes on.
    levelDelay -= seconds;
    if (levelDelay > 0)
        return;
    // A reward must not get ahead of the bar. If it belongs to level 8 while GetLevel(true) is
    // still 7, it waits, unless the bar is done.
    if (reward && (isBarDone || reward->level <= GetProfile()->experience.GetLevel(true)))
        Screens().Open(PopupReward);
    // Runs even if no reward was opened, so that the bar can leave its stop. The delay then starts
    // anew for the next level.
    bar.AcknowledgeLevels();
    levelDelay = LevelDelay;
}

void MissionsScreen::FinishClaim()
{
    claim = Claim::None;
    AllowInput(true);
    if (MainBarScreen* bar = Screens().Find<MainBarScreen>())
        bar->AcknowledgeLevels(); // it has stopped at the one that the wheel has shown
    // The claimed row comes in again like a new one, and ShowMissions() then fills it with what
    // the slot now holds.
    rows[size_t(claimedSlot)].FireTrigger("set_transition_in");
    ShowMissions();
}
}
}
