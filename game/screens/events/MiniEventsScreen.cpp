#include "game/defs/DefGameMode.h"
#include "game/defs/DefMission.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/MenuRequest.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/events/EventActions.h"
#include "game/screens/modes/LobbyRun.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// A small event: three missions with a reward each, a fourth reward behind a popup of its own, and a game to play.
class MiniEventsScreen final : public ScreenBase
{
public:
    MiniEventsScreen() : ScreenBase(CanvasMiniEvents) {}
    void OnBack() override {} // the bar on top leads back
    AsciiString GetTitleKey() const override { return "SCREEN_TITLE_MINIEVENT"; }

private:
    void OnEnterRunning() override;
    void OnExitRunning() override { GetProfile()->seasons.TouchCurrent(); }
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override;
    void OnEvent(const ScreenEvent& event) override;

    void ShowEvent();
    void ShowMissions();
    void AddMission(int index);
    void ShowBonus();
    void ShowGame();
    void PressMission(int index);

    const DefEvent* event = nullptr;
    int64_t shownTime = -1;
    bool isPopupOpen = false; // the one with the fourth reward
};

const RegisterScreen<MiniEventsScreen> registration(CanvasMiniEvents);

constexpr int Missions = 3;
constexpr size_t BonusReward = 3;
constexpr Colour DoneColour = Colour::FromBytes(47, 196, 107);
constexpr Colour OpenColour = Colour::FromBytes(43, 36, 80);

GameScreenManager& Screens() { return GameScreenManager::GetInstance(); }

const DefEvent* FindMiniEvent()
{
    const DefEvent* event = GetProfile()->seasons.GetCurrent();
    return event && event->type == DefEvent::Type::MiniEvent ? event : nullptr;
}

int GetEnergyCost(const DefGameMode* mode)
{
    const ArcadeGameModeMeta* row = GetMetaTables()->FindArcadeGameMode(mode);
    return row ? row->energyCost : GetMetaTables()->energy.runCost;
}

void MiniEventsScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    BringBackMenu();
    ShowEventBackground();
    event = FindMiniEvent();
    isPopupOpen = false;
    ShowEvent();
}

void MiniEventsScreen::OnLanguageChanged() { ShowEvent(); }

void MiniEventsScreen::OnUpdateRunning(float, float)
{
    if (const DefEvent* current = FindMiniEvent(); current != event)
    {
        event = current;
        ShowEvent();
    }
    if (!event)
        return Screens().GoTo(CanvasMain);
    if (const int64_t now = GetProfile()->Now(); now != shownTime)
    {
        shownTime = now;
        SetText("event_timer", FormatDuration(std::max<int64_t>(event->GetPeriod(now).end - now, 0)));
    }
    if (isPopupOpen && !Screens().IsOpenOrPending(PopupCrossPromotion))
    {
        isPopupOpen = false;
        ShowBonus();
    }
}

void MiniEventsScreen::ShowEvent()
{
    shownTime = -1;
    if (!event)
        return;
    SetTextByKey("event_title", event->name);
    SetTextByKey("event_desc", event->description);
    SetTexture("event_img", event->icons.background.texture, event->icons.background.atlas);
    ShowMissions();
    ShowBonus();
    ShowGame();
}

// Missions

void MiniEventsScreen::ShowMissions()
{
    ClearPages("swipie_missions");
    for (int i = 0; i < Missions; ++i)
        AddMission(i);
}

void MiniEventsScreen::AddMission(int index)
{
    const DefSeasonMission* mission = event->GetDayMission(index);
    if (!mission)
        return;
    const DefEventReward& reward = event->rewards[size_t(index)];
    const SeasonMissionProgress progress = GetProfile()->seasons.GetMission(event, index);
    const AsciiString row = AddPage("swipie_missions");
    const auto in = [&row](const char* name) { return JoinElementPath(row, name); };
    const int target = mission->progressRequired;
    const int done = std::clamp(progress.progress, 0, std::max(target, 0));
    SetUserData(row, Format("{0}", index));
    SetTextByKey(in("description"), mission->description, mission->time != 0 ? mission->time : target);
    SetText(in("value_missions"), Format("{0}/{1}", done, target));
    SetAnimationTime(in("mission_bar"), "bar_fill", float(done) / float(std::max(target, 1)));
    for (const char* icon : {"reward_icon", "claim_icon"})
        SetTexture(in(icon), reward.icon.texture, reward.icon.atlas);
    for (const char* value : {"value_currency", "claim_value"})
        SetText(in(value), DescribeAmount(reward));
    FireTrigger(in(progress.state == SeasonMissionProgress::State::Completed ? "set_mission_claim"
                   : progress.state == SeasonMissionProgress::State::Claimed ? "set_mission_done"
                                                                             : "set_mission_unfinished"));
}

void MiniEventsScreen::PressMission(int index)
{
    PlayerProfile& profile = *GetProfile();
    if (index < 0 || index >= Missions ||
        profile.seasons.GetMission(event, index).state != SeasonMissionProgress::State::Completed)
        return;
    GameSoundManager::GetInstance()->PlaySound("uiEventMissionClaimed");
    profile.seasons.ClaimMission(event, index);
    profile.RequestSave();
    GrantEventReward(*event, size_t(index));
    ShowMissions();
    ShowBonus();
}

// The reward for a look at another game, or for all missions
void MiniEventsScreen::ShowBonus()
{
    const PlayerProfile& profile = *GetProfile();
    const DefEventReward& reward = event->rewards[BonusReward];
    int finished = 0;
    for (int i = 0; i < Missions; ++i)
    {
        const bool isDone = profile.seasons.GetMission(event, i).state != SeasonMissionProgress::State::Uncompleted;
        SetColour(Format("done_{0}", i + 1), isDone ? DoneColour : OpenColour);
        finished += isDone;
    }
    const bool isForVisit = reward.unlockMethod == DefEventReward::UnlockMethod::VisitUrl;
    const bool isClaimed = profile.seasons.IsRewardClaimed(event, BonusReward);
    const bool isReady = isForVisit || finished == Missions;
    SetTextByKey("gift_text", event->xpromo.title);
    SetTexture("gift_icon", reward.icon.texture, reward.icon.atlas);
    FireTrigger(isReady ? "set_bonus_open" : "set_bonus_locked");
    FireTrigger(JoinElementPath("bonus_dot", isReady && !isClaimed ? "notification_enable" : "notification_disable"));
}

// The game of the event

void MiniEventsScreen::ShowGame()
{
    SetText("event_best", FormatThousands(GetProfile()->arcade.GetScore(event->gameMode.Get())));
    SetText("value_energy", Format("{0}", GetEnergyCost(event->gameMode.Get())));
}

void MiniEventsScreen::OnEvent(const ScreenEvent& screenEvent)
{
    if (!event)
        return;
    if (screenEvent.Is("mission_pressed"))
        PressMission(screenEvent.inheritedUserData.ToInt());
    else if (screenEvent.Is("reward_pressed"))
    {
        MenuRequest::GetInstance().promotion = event;
        isPopupOpen = true;
        Screens().OpenOrTell(PopupCrossPromotion);
    }
    else if (screenEvent.Is("play_pressed"))
        StartLobbyRun({.gameMode = event->gameMode.Get(), .isMiniEvent = true}, GetEnergyCost(event->gameMode.Get()));
    else if (screenEvent.Is("leaderboard_pressed"))
        ShowLeaderboard(Leaderboard::Endless);
}
}
}
