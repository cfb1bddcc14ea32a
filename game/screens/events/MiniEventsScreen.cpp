/*
 * Shows a mini event: its missions, the bonus with its popup, and the entry to its own game. The
 * event's state lives in the profile's seasons, and ShowEvent redraws the screen from it. Claiming
 * a mission pays its reward here, whereas the bonus is claimed in the popup. OnEvent therefore
 * notes whether it was claimed before opening the popup, and OnUpdateRunning compares once the
 * popup has gone. The update also leaves for the main screen when no mini event is running.
 */
#include "game/defs/DefGameMode.h"
#include "game/defs/DefMission.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/ArcadeRecords.h"
#include "game/profile/parts/Seasons.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/events/CrossPromotionPopup.h"
#include "game/screens/events/EventActions.h"
#include "game/screens/modes/LobbyRun.h"
#include "game/screens/story/DialoguePopup.h"

#include <algorithm>
#include <utility>

namespace Tavrel
{
namespace
{
// A small event: three missions with a reward each, a fourth reward in its own popup, and a game to play
class MiniEventsScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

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
    Element nextPresent;                   // that of a mission to claim, or the one for all three
    bool isPopupOpen = false;              // the one with the fourth reward
    // Together with the claim found afterwards, this tells a reward just taken from one taken on
    // an earlier visit.
    bool hadBonus = false;                 // before it opened
    const DefDialogue* dialogue = nullptr; // starts as soon as no rewards are shown
};

const RegisterScreen<MiniEventsScreen> registration(CanvasMiniEvents);

constexpr int Missions = 3;
constexpr size_t BonusReward = DefEvent::BonusReward;
constexpr Colour DoneColour = Colour::FromBytes(47, 196, 107);
constexpr Colour OpenColour = Colour::FromBytes(43, 36, 80);

// Null for an event of another type as well, so the screen treats it like no event and leaves.
const DefEvent* FindMiniEvent()
{
    const DefEvent* event = GetProfile()->seasons.GetCurrent();
    return event && event->type == DefEvent::Type::MiniEvent ? event : nullptr;
}

// A mode without a row of its own costs as much as an ordinary run. The same function serves the
// number on the button and the start of the game, so the two agree.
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
    // The same screen can be entered again, so a popup or dialogue left from the last time must
    // not count.
    isPopupOpen = false;
    dialogue = nullptr;
    ShowEvent();
}

void MiniEventsScreen::OnLanguageChanged() { ShowEvent(); }

void MiniEventsScreen::OnUpdateRunning(float, float)
{
    // An event may end or be replaced while the screen is open. ShowEvent skips a null one, and
    // the check after it leaves the screen before anything uses it.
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
        layout["event_timer"].SetText(FormatDuration(std::max<int64_t>(event->GetPeriod(now).end - now, 0)));
    }
    // The popup reports nothing back. Its end is noticed here, and the bonus is drawn again from
    // the profile.
    if (isPopupOpen && !Screens().IsOpenOrPending(PopupCrossPromotion))
    {
        isPopupOpen = false;
        ShowBonus();
        // Only a claim made during this popup starts the dialogue; opening it again later to visit
        // the other game doesn't.
        if (!hadBonus && GetProfile()->seasons.IsRewardClaimed(event, BonusReward))
            dialogue = event->rewards[BonusReward].dialogue.Get();
    }
    // Taking the bonus can bring up the reward popup, and the dialogue waits until that has gone.
    // Clearing the pointer makes it play once.
    if (dialogue && !Screens().IsOpenOrPending(PopupReward))
        DialoguePopup::Play(*std::exchange(dialogue, nullptr));
}

void MiniEventsScreen::ShowEvent()
{
    // Has the next update write the timer at once, not only when the second changes.
    shownTime = -1;
    if (!event)
        return;
    layout["event_title"].SetText(event->name);
    layout["event_desc"].SetText(event->description);
    layout["event_img"].SetPicture(event->icons.background);
    ShowMissions();
    ShowBonus();
    ShowGame();
}

// Missions

void MiniEventsScreen::ShowMissions()
{
    layout["swipie_missions"].ClearPages();
    // The bonus button is the fallback for the focus. AddMission replaces it with each mission
    // ready to claim, so the last of them wins. It has to be set again here, since the old rows
    // are gone.
    nextPresent = layout["button_bonus"];
    for (int i = 0; i < Missions; ++i)
        AddMission(i);
}

void MiniEventsScreen::AddMission(int index)
{
    // An event may define fewer missions; a missing one gets no row.
    if (!event->GetDayMission(index))
        return;
    const DefEventReward& reward = event->rewards[size_t(index)];
    const Element row = layout["swipie_missions"].AddPage();
    if (GetProfile()->seasons.GetMission(event, index).state == SeasonMissionProgress::State::Completed)
        nextPresent = row["button_claim"];
    // Set on the row, from which the press inherits it; PressMission gets it as the index.
    row.SetUserData(Format("{0}", index));
    ShowEventMission(row, *event, index);
    for (const char* icon : {"reward_icon", "claim_icon"})
        row[icon].SetPicture(reward.icon);
    for (const char* value : {"value_currency", "claim_value"})
        row[value].SetText(DescribeAmount(reward));
}

void MiniEventsScreen::PressMission(int index)
{
    PlayerProfile& profile = *GetProfile();
    // The range is checked first, so the profile is asked only about missions this screen has.
    if (index < 0 || index >= Missions ||
        profile.seasons.GetMission(event, index).state != SeasonMissionProgress::State::Completed)
        return;
    GameSoundManager::GetInstance()->PlaySound("uiEventMissionClaimed");
    // Once claimed, the mission is no longer Completed, so a second press gives nothing.
    profile.seasons.ClaimMission(event, index);
    profile.RequestSave();
    GrantEventRewards(*event, {size_t(index)});
    // Before the focus is set, because this is what finds nextPresent in the new list.
    ShowMissions();
    SetFocusTarget(nextPresent); // the list is new
    ShowBonus();
}

// For visiting another game, or for all missions
void MiniEventsScreen::ShowBonus()
{
    const PlayerProfile& profile = *GetProfile();
    const DefEventReward& reward = event->rewards[BonusReward];
    const bool isForVisit = event->IsBonusForVisit();
    int finished = 0;
    for (int i = 0; i < Missions; ++i)
    {
        // A claimed mission still counts as done, as in the popup's own check; otherwise taking
        // its reward would lock the bonus again.
        const bool isDone = profile.seasons.GetMission(event, i).state != SeasonMissionProgress::State::Uncompleted;
        const Element dot = layout[Format("done_{0}", i + 1)];
        dot.SetColour(isDone ? DoneColour : OpenColour);
        // The dots count missions, which play no part when the bonus is for a visit.
        dot.SetProperty("visible", !isForVisit);
        finished += isDone;
    }
    const bool isClaimed = profile.seasons.IsRewardClaimed(event, BonusReward);
    // With Claimed, Completed and Uncompleted, finished is 2 and the bonus stays locked; for a
    // visit it is open from the start.
    const bool isReady = isForVisit || finished == Missions;
    layout["gift_text"].SetTextByKey(event->xpromo.title);
    layout["gift_icon"].SetPicture(reward.icon);
    layout.FireTrigger(isReady ? "set_bonus_open" : "set_bonus_locked");
    // The mark asks for a claim, so it goes away after it, although the bonus itself stays open.
    layout["bonus_dot"].FireTrigger(isReady && !isClaimed ? "notification_enable" : "notification_disable");
}

// The event's own game

void MiniEventsScreen::ShowGame()
{
    const int best = GetProfile()->arcade.GetScore(event->gameMode.Get());
    // A score of 0 counts as not played yet and shows a dash.
    layout["event_best"].SetText(best > 0 ? FormatThousands(best) : AsciiString("–"));
    layout["value_energy"].SetText(Format("{0}", GetEnergyCost(event->gameMode.Get())));
}

void MiniEventsScreen::OnEvent(const ScreenEvent& screenEvent)
{
    if (!event)
        return;
    if (screenEvent.Is("mission_pressed"))
        PressMission(screenEvent.inheritedUserData.ToInt());
    else if (screenEvent.Is("reward_pressed"))
    {
        isPopupOpen = true;
        // Has to be read before the popup opens, as the claim is made in there.
        hadBonus = GetProfile()->seasons.IsRewardClaimed(event, BonusReward);
        Screens().Open(PopupCrossPromotion, CrossPromotionRequest{event});
    }
    else if (screenEvent.Is("play_pressed"))
        StartLobbyRun({.gameMode = event->gameMode.Get(), .isMiniEvent = true}, GetEnergyCost(event->gameMode.Get()));
    else if (screenEvent.Is("leaderboard_pressed"))
        ShowLeaderboard(Leaderboard::Event);
}
}
}
