/*
 * Shows the current event with its points bar, reward list and mission list, all read from the
 * profile's seasons. ShowEvent builds everything; after that OnUpdateRunning drives the screen: it
 * follows a change of event, opens new missions, refreshes the times, moves the bar, and waits for
 * the reward popup to go before it rebuilds the rewards or starts a dialogue. Presses change the
 * profile first and then rebuild the lists from it. StartBar has to run before ShowRewards, since
 * it sets the level by which rewards count as reached.
 */
#include "game/defs/DefDialogue.h"
#include "game/defs/DefMission.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Seasons.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/MissionText.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/events/EventActions.h"
#include "game/screens/story/DialoguePopup.h"

#include <algorithm>
#include <utility>

namespace Tavrel
{
namespace
{
// The current event: its points, fifteen rewards along the way, and missions, with a new one twice a day
class EventsScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    // A row whose mission hasn't opened yet. ShowMissions drops these together with the rows they
    // point into.
    struct LockedMission
    {
        Element text;     // shows the countdown
        int64_t time = 0; // seconds since 1970
    };

    void OnEnterRunning() override;
    void OnExitRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override;
    void OnEvent(const ScreenEvent& event) override;

    void ShowEvent();
    void ShowTimes();
    void ShowSupply();
    void ShowNews();

    void StartBar();
    void MoveBar(float seconds);
    void ShowBar();
    void StopBarSound();

    void ShowRewards();
    void AddReward(int index);
    void PressReward(int index);
    void ShowClaims();
    // level is the index of the reward being worked towards: at level 3, rewards 0 to 2 are
    // reached. isComplete is needed for the last one, which has no level after it.
    bool IsReached(int index) const { return index < level || isComplete; }

    void ShowMissions();
    void FillMission(const Element& row, int index);
    void PressMission(int index);

    const DefEvent* event = nullptr;
    const DefDialogue* dialogue = nullptr; // starts as soon as no rewards are shown
    // Set to -1 to have the next update write all times again, even within the same second.
    int64_t shownTime = -1;

    int level = 0;
    bool isComplete = false;
    std::array<Element, MetaTables::SeasonTiers> rewardButtons;
    int nextReward = 0; // to claim or to reach
    // Set by PressReward; ShowClaims clears it once it has rebuilt the list.
    bool hasClaimed = false;
    float barStart = 0; // points
    float barShown = 0;
    int barTarget = 0;
    // -1 before the first ShowBar, which then sets the numbers without the bounce and sound of a
    // level gained.
    int barLevel = -1; // the last level shown
    bool isBarMoving = false;
    // Handle of the running sound, 0 if there is none.
    int barSound = 0;

    std::vector<Element> missionRows; // from top to bottom
    // As of the last ShowMissions. An update that finds another number in the profile rebuilds the
    // list.
    int openMissions = 0;
    std::vector<LockedMission> lockedMissions;
};

const RegisterScreen<EventsScreen> registration(CanvasEvents);

constexpr int LastLevel = int(MetaTables::SeasonTiers) - 1;
constexpr int Missions = std::tuple_size_v<decltype(DefEvent::days)>;
// Only shown on the rows; ClaimMission isn't given this number.
constexpr int PointsOfMission = 525;
constexpr int64_t TimeBetweenMissions = 12 * 3600;
constexpr float BarTime = 2; // however far the bar has to go

// A mission without an icon of its own borrows that of the first daily mission with the same
// description. Null if there is none, and the row then keeps its picture.
const Picture* FindPicture(const DefSeasonMission& mission)
{
    if (!mission.icon.texture.IsEmpty())
        return &mission.icon;
    for (const DefMission& daily : GetDefs<DefMission>())
        if (daily.description == mission.description)
            return &daily.icon;
    return nullptr;
}

void EventsScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    event = GetProfile()->seasons.GetCurrent();
    ShowEvent();
}

void EventsScreen::OnExitRunning()
{
    // Nothing moves the bar once the screen is left, so nothing else would end its sound. A bar
    // stopped on its way hasn't stored its points and starts from the old ones next time.
    StopBarSound();
    GetProfile()->seasons.TouchCurrent();
}

void EventsScreen::OnLanguageChanged()
{
    shownTime = -1;
    if (event)
        ShowEvent();
}

void EventsScreen::OnUpdateRunning(float seconds, float)
{
    PlayerProfile& profile = *GetProfile();
    // The event can end or change while the screen is open. This comes first because all the steps
    // below use the event.
    if (const DefEvent* current = profile.seasons.GetCurrent(); current != event)
    {
        event = current;
        ShowEvent();
    }
    if (!event || event->type == DefEvent::Type::MiniEvent)
        return Screens().GoTo(CanvasMain);
    // When the next mission opens, its row has to change from locked to playable.
    if (profile.seasons.GetDay(event) != openMissions)
        ShowMissions();
    if (profile.Now() != shownTime)
        ShowTimes();
    MoveBar(seconds);
    ShowClaims();
    // The pointer is cleared as the dialogue starts, so the next update doesn't start it again.
    if (dialogue && !Screens().IsOpenOrPending(PopupReward))
        DialoguePopup::Play(*std::exchange(dialogue, nullptr));
}

void EventsScreen::ShowEvent()
{
    if (!event)
        return;
    PlayerProfile& profile = *GetProfile();
    StartBar();
    layout["event_title"].SetText(event->name);
    layout["event_desc"].SetText(event->description);
    const std::pair<const char*, const Picture&> pictures[] = {{"event_icon", event->icons.title},
                                                               {"event_token", event->icons.token},
                                                               {"bg_event", event->icons.background},
                                                               {"pattern_event", event->icons.pattern}};
    for (const auto& [element, picture] : pictures)
        layout[element].SetPicture(picture);
    layout.FireTrigger(event->uiTriggerScreen);
    ShowRewards();
    ShowMissions();
    layout.FireTrigger("set_tab_rewards");
    ShowTimes();
    // A dialogue still waiting from an earlier event must not play in this one.
    dialogue = nullptr;
    if (!profile.seasons.IsStartDialogueShown(event))
    {
        dialogue = event->startDialogue.Get();
        // Marked as soon as it is chosen, so a later ShowEvent for the same event doesn't choose
        // it again.
        profile.seasons.SetStartDialogueShown(event, true);
    }
}

// Once a second

void EventsScreen::ShowTimes()
{
    shownTime = GetProfile()->Now();
    // Time left never shows below zero, even if the event ends before the next update notices.
    layout["event_timer"].SetText(FormatDuration(std::max<int64_t>(event->GetPeriod(shownTime).end - shownTime, 0)));
    ShowSupply();
    ShowNews();
    for (const LockedMission& mission : lockedMissions)
        if (mission.time > shownTime)
            mission.text.SetTextByKey("EVENT_MISSIONS_UNLOCK", FormatDuration(mission.time - shownTime));
}

// How much can be found now, and when there will be more
void EventsScreen::ShowSupply()
{
    Seasons::Supply supply;
    // Called for the supply it fills in; the event itself is already known.
    GetProfile()->seasons.GetCurrent(&supply);
    const int found = GetProfile()->seasons.GetCurrency(event);
    // With 40 found and 25 more to find now, this reads 40/65.
    layout["value_collect"].SetText(Format("{0}/{1}", found, found + supply.available));
    layout["more_collectibles"].SetText(
        supply.secondsUntilMore < 1
            ? AsciiString()
            : Format(GetGameText("EVENT_COLLECTIBLES_INCREASE_NEW"), FormatDuration(supply.secondsUntilMore)));
}

void EventsScreen::ShowNews()
{
    const PlayerProfile& profile = *GetProfile();
    const std::pair<const char*, bool> tabs[] = {
        {"notification_tab_rewards", profile.seasons.HasUnclaimedReward(event)},
        {"notification_tab_missions",
         profile.seasons.CountMissions(event, SeasonMissionProgress::State::Completed) > 0},
    };
    for (const auto& [tab, hasNews] : tabs)
        layout[tab].FireTrigger(hasNews ? "notification_enable" : "notification_disable");
}

// The bar runs from the points that the player saw last to those he has now.

void EventsScreen::StartBar()
{
    const PlayerProfile& profile = *GetProfile();
    barTarget = profile.seasons.GetPoints(event);
    level = profile.seasons.GetLevel(event);
    isComplete = profile.seasons.CountRewardsReached(event) > LastLevel;
    // Never starts beyond the target. If both are equal, the first MoveBar just ends the run.
    barStart = barShown = float(std::min(profile.seasons.GetShownPoints(event), barTarget));
    barLevel = -1;
    isBarMoving = true;
    StopBarSound();
    ShowBar();
}

void EventsScreen::MoveBar(float seconds)
{
    if (!isBarMoving)
        return;
    // Checked before moving, so the bar has already been drawn at its end. Only now are the points
    // stored as seen.
    if (barShown >= float(barTarget))
    {
        isBarMoving = false;
        GetProfile()->seasons.SetShownPoints(event, barTarget);
        return StopBarSound();
    }
    if (barSound == 0)
        barSound = GameSoundManager::GetInstance()->PlaySound("uiEventProgressBarLP");
    // The whole way is spread over BarTime: for 525 points, an update of 0.02 seconds moves 5.25.
    // A way of 60 would give 0.6, but at least one point is taken, so short ways end sooner.
    const float step = std::max(seconds * (float(barTarget) - barStart) / BarTime, 1.0f);
    barShown = std::min(barShown + step, float(barTarget));
    ShowBar();
}

void EventsScreen::ShowBar()
{
    const MetaTables& tables = *GetMetaTables();
    const int points = int(barShown);
    const int shownLevel = std::clamp(tables.GetEventLevel(points), 0, LastLevel);
    const int start = tables.GetEventLevelStart(shownLevel);
    // At least 1, because the fill below is divided by it.
    const int needed = std::max(tables.GetEventLevelEnd(shownLevel) - start, 1);
    // The number shown is that of rewards reached. It equals the level's index until the last
    // level is full, which adds the final one.
    const int reached = shownLevel + (shownLevel == LastLevel && points - start >= needed);
    const int filled = std::clamp(points - start, 0, needed);
    layout["xp_value_bar"].SetText(Format("{0}/{1}", FormatThousands(filled), FormatThousands(needed)));
    layout["bar_fill"].SetAnimationTime("bar_fill", float(filled) / float(needed));
    // Everything below is for a change of level; the fill above changes with each step.
    if (reached == barLevel)
        return;
    if (barLevel >= 0)
    {
        layout.FireTrigger("set_anim_bounce");
        GameSoundManager::GetInstance()->PlaySound("uiEventLevelIncrease");
    }
    barLevel = reached;
    layout["bar_xp_value"].SetText(Format("{0}", reached));
    layout["next_level_value"].SetText(Format("{0}", std::min(reached + 1, LastLevel + 1)));
}

void EventsScreen::StopBarSound()
{
    // The handle is cleared in the same step, so calling this twice does no harm.
    if (const int sound = std::exchange(barSound, 0))
        GameSoundManager::GetInstance()->StopSound(sound);
}

// Rewards

void EventsScreen::ShowRewards()
{
    layout["swipie_xp_events"].ClearPages();
    int firstToClaim = -1;
    int firstLocked = LastLevel;
    // Runs downwards, so each variable ends up with the lowest match. At level 4 with rewards 0
    // and 1 claimed, 2 is the first to claim and 4 the first locked.
    for (int i = LastLevel; i >= 0; --i)
    {
        if (IsReached(i) && !GetProfile()->seasons.IsRewardClaimed(event, i))
            firstToClaim = i;
        if (!IsReached(i))
            firstLocked = i;
    }
    for (int i = 0; i <= LastLevel; ++i)
        AddReward(i);
    // A reward ready to claim goes before the next goal. If all are claimed, the list opens at the
    // last one.
    nextReward = firstToClaim >= 0 ? firstToClaim : firstLocked;
    layout["swipie_xp_events"].GoToPage(nextReward);
}

void EventsScreen::AddReward(int index)
{
    const DefEventReward& reward = event->rewards[size_t(index)];
    const Element row = layout["swipie_xp_events"].AddPage();
    const bool isClaimed = GetProfile()->seasons.IsRewardClaimed(event, index);
    row["xp_value"].SetText(Format("{0}", index + 1));
    row["value_currency"].SetText(DescribeAmount(reward));
    row["reward_icon"].SetPicture(reward.icon);
    // Comes back with the press and tells PressReward which row it was.
    row["button_event_reward"].SetUserData(Format("{0}", index));
    row["text_title"].SetText(reward.title.IsEmpty() ? AsciiString() : GetGameText(reward.title));
    row.FireTrigger(event->uiTriggerSwipie);
    row.FireTrigger(reward.hasBigIcon ? "set_big" : "set_small");
    row.FireTrigger(!IsReached(index) ? "set_locked" : isClaimed ? "set_done" : "set_claim");
    // The first reward not yet reached; once the event is complete there is none.
    const bool isNext = index == level && !isComplete;
    if (isNext)
        row.FireTrigger("set_next");
    row["text_claim"].SetText(isNext ? "NEXT_GOAL" : IsReached(index) && !isClaimed ? "ARCADE_CLAIM" : "");
    // Kept so that ShowClaims can move the focus to a row of the new list.
    rewardButtons[size_t(index)] = row["button_event_reward"];
}

// Takes all that are ready, so that nobody has to press one after the other.
void EventsScreen::PressReward(int index)
{
    PlayerProfile& profile = *GetProfile();
    if (index < 0 || index > LastLevel || !IsReached(index))
        return Screens().ShowMessage(GetGameText("EVENT_LOCKED_REWARD"));
    // A claimed reward does nothing, even if others are ready.
    if (profile.seasons.IsRewardClaimed(event, index))
        return;
    std::vector<size_t> ready;
    for (int i = 0; i <= LastLevel; ++i)
        if (IsReached(i) && !profile.seasons.IsRewardClaimed(event, i))
        {
            // Dialogues follow the number of claims, not the reward pressed, so the story keeps
            // its order. Count before the claim is recorded: the first claim has to find 0. If
            // three are claimed at once, the last dialogue found among them is the one that plays.
            const auto claimedBefore = size_t(profile.seasons.CountRewardsClaimed(event));
            if (const DefDialogue* next = event->rewards[claimedBefore].dialogue.Get())
                dialogue = next;
            profile.seasons.SetRewardClaimed(event, i, true);
            ready.push_back(size_t(i));
        }
    GameSoundManager::GetInstance()->PlaySound("uiEventMissionClaimed");
    profile.RequestSave();
    GrantEventRewards(*event, ready);
    // The list isn't rebuilt here, but in ShowClaims, once the reward popup is neither open nor
    // pending.
    hasClaimed = true;
}

// The list changes while the claimed rewards still cover it.
void EventsScreen::ShowClaims()
{
    if (!hasClaimed || Screens().IsOpenOrPending(PopupReward))
        return;
    hasClaimed = false;
    ShowRewards();
    SetFocusTarget(rewardButtons[size_t(nextReward)]); // the list is new
    ShowNews();
}

// Missions

void EventsScreen::ShowMissions()
{
    using State = SeasonMissionProgress::State;
    const PlayerProfile& profile = *GetProfile();
    lockedMissions.clear();
    // Has to be set before the rows are filled, as FillMission takes every index from here on as
    // locked.
    openMissions = profile.seasons.GetDay(event);
    layout["swipie_missions"].ClearPages();
    missionRows.clear();
    // One pass per state puts missions to claim on top, then unfinished ones, then claimed ones.
    // Locked missions count as unfinished and follow the open ones by their index. With four open,
    // 0 claimed and 2 completed, the order is 2, 1, 3, the locked ones, 0.
    for (const State state : {State::Completed, State::Uncompleted, State::Claimed})
        for (int i = 0; i < Missions; ++i)
            if ((i < openMissions ? profile.seasons.GetMission(event, i).state : State::Uncompleted) == state)
            {
                missionRows.push_back(layout["swipie_missions"].AddPage());
                FillMission(missionRows.back(), i);
            }
    // The new countdowns are still empty; this has ShowTimes fill them.
    shownTime = -1;
}

void EventsScreen::FillMission(const Element& row, int index)
{
    const DefSeasonMission* mission = event->GetDayMission(index);
    row["button_mission"].SetUserData(Format("{0}", index));
    row.FireTrigger(event->uiTriggerSwipie);
    if (index >= openMissions)
    {
        row.FireTrigger("set_mission_locked");
        const auto start = event->GetPeriod(GetProfile()->Now()).start;
        // Mission 0 opens with the event and each further one 12 hours later, so mission 3 opens
        // after 36 hours.
        lockedMissions.push_back({row["value_time"], start + index * TimeBetweenMissions});
        const AsciiString description = mission ? DescribeMission(*mission) : AsciiString();
        return row["description"].SetText(GetGameText("EVENT_MISSION_LOCKED", description));
    }
    ShowEventMission(row, *event, index);
    if (!mission)
        return;
    row["xp_value"].SetText(Format("{0}", PointsOfMission));
    if (const Picture* picture = FindPicture(*mission))
        row["mission_picture"].SetPicture(*picture);
}

void EventsScreen::PressMission(int index)
{
    PlayerProfile& profile = *GetProfile();
    // Rows in other states can be pressed too, but only a finished, unclaimed mission pays.
    if (profile.seasons.GetMission(event, index).state != SeasonMissionProgress::State::Completed)
        return;
    GameSoundManager::GetInstance()->PlaySound("uiEventMissionClaimed");
    profile.seasons.ClaimMission(event, index);
    // StartBar begins at the stored points. Without this a bar still moving would jump back to
    // where its run began.
    profile.seasons.SetShownPoints(event, int(barShown)); // it may still be running for the last one
    profile.RequestSave();
    // After the claim, which raises the points the bar runs to, and before ShowRewards, as a new
    // level may have unlocked a reward.
    StartBar();
    ShowRewards();
    ShowNews();
    ShowMissions();
    SetFocusTarget(missionRows.front()["button_mission"]); // the list is new
}

void EventsScreen::OnEvent(const ScreenEvent& screenEvent)
{
    if (!event)
        return;
    if (screenEvent.Is("event_reward_pressed"))
        PressReward(screenEvent.inheritedUserData.ToInt());
    else if (screenEvent.Is("mission_pressed"))
        PressMission(screenEvent.inheritedUserData.ToInt());
    else if (screenEvent.Is("rewards_pressed")) // a mission may have brought one, but hidden lists don't scroll
        layout["swipie_xp_events"].GoToPage(nextReward);
    else if (screenEvent.Is("missions_pressed"))
    {
        layout.FireTrigger("set_tab_missions");
        // Built anew, since states and their order may have changed while the other tab was open.
        ShowMissions();
    }
}
}
}
