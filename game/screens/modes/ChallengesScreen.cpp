/*
 * Lets the player choose a set and one of its five challenges, starts it, and afterwards gives
 * rewards and plays dialogues. OnEnterRunning moves the choice on to something unbeaten, redraws
 * and gives rewards; OnUpdateRunning then waits until no reward or dialogue is open and plays the
 * dialogues one by one. The choice lives in set and challenge, and the Show methods draw it.
 * Progress is kept in the profile, with flags that stop a reward or a dialogue from coming twice.
 */
#include "game/defs/DefChallengeSet.h"
#include "game/defs/DefCollection.h"
#include "game/defs/DefDialogue.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefSkin.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/ChallengeProgress.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/Gifts.h"
#include "game/screens/events/EventActions.h"
#include "game/screens/modes/LobbyRun.h"
#include "game/screens/story/DialoguePopup.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Tavrel
{
namespace
{
// Short flights with odd rules, in sets of five. The player gets the reward for a set when he comes back here.
class ChallengesScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override { Refresh(); }
    void OnEvent(const ScreenEvent& event) override;

    void Refresh();
    void ShowSet();
    void ShowReward(const LookReward& reward);
    void ShowChallenges();
    void ChooseSet(int set);
    void ChooseChallenge(int challenge);
    void ShowChosen();
    const DefGameMode* GetChosen() const;
    void GiveReward();
    std::pair<const DefDialogue*, int> TakeNextDialogue() const;

    // -1 until the first entry. Kept between visits, so that the player finds the set he left
    // unless it's beaten.
    int set = -1;
    int challenge = 0;          // index in the set
    std::vector<Element> tabs;  // of the sets
    std::vector<Element> cards; // of the set's challenges
    // Set once TakeNextDialogue finds nothing, so that the progress isn't searched at every
    // update. Each entry clears it.
    bool areDialoguesHeard = false;
};

const RegisterScreen<ChallengesScreen> registration(CanvasChallenges);

constexpr int PerSet = int(DefChallengeSet::ChallengesPerSet);

const DefChallengeSet* GetSet(int set) { return GetDefs<DefChallengeSet>().GetNearest(set); }

// The player must be past the set's lab: with a storyLabIndex of 3, a labIndex of 3 isn't enough,
// but 4 is. With any prestige, the lab no longer matters, but the set must still be enabled.
bool IsOpen(const DefChallengeSet& set)
{
    const PlayerProfile& profile = *GetProfile();
    return set.isEnabled && (set.storyLabIndex < profile.story.labIndex || profile.story.GetPrestige() > 0);
}

bool IsBeaten(int set) { return GetProfile()->challenges.CountSetCompleted(set) == PerSet; }

// The first one that isn't beaten; if all are, the former one
int FindNextChallenge(int set, int former)
{
    // Challenges are numbered through all sets: index 3 in set 2 is 2 * 5 + 3 = 13.
    for (int i = 0; i < PerSet; ++i)
        if (!GetProfile()->challenges.IsCompleted(set * PerSet + i))
            return i;
    return former;
}

// Passes over closed sets. If no open set is left to beat, the former one stays, or 0 instead of
// the -1 of a first visit. That one may be closed, so ShowChosen checks again before it enables
// play.
int FindNextSet(int former)
{
    const auto& sets = GetDefs<DefChallengeSet>();
    for (int i = 0; i < int(sets.GetCount()); ++i)
        if (IsOpen(sets[size_t(i)]) && !IsBeaten(i))
            return i;
    return std::max(former, 0);
}

void ChallengesScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    ShowEventBackground();
    const bool isNextSet = set < 0 || IsBeaten(set);
    if (isNextSet)
        set = FindNextSet(set);
    if (isNextSet || GetProfile()->challenges.IsCompleted(set * PerSet + challenge)) // others can be tried again
        challenge = FindNextChallenge(set, challenge);
    Refresh();
    GiveReward();
    areDialoguesHeard = false;
}

// After the rewards, a dialogue congratulates on each challenge and set that was beaten.
void ChallengesScreen::OnUpdateRunning(float, float)
{
    const GameScreenManager& screens = GameScreenManager::GetInstance();
    if (areDialoguesHeard || screens.IsOpenOrPending(PopupReward) || screens.IsOpenOrPending(PopupDialogue))
        return;
    // Takes one dialogue per call; the check above holds the next one back until this one is
    // closed. The call that finds none ends the series, but its set is still used to move the
    // player on.
    const auto [next, itsSet] = TakeNextDialogue();
    areDialoguesHeard = !next;
    if (itsSet != set)
        ChooseSet(itsSet);
    if (next)
        DialoguePopup::Play(*next);
}

// With the set that it's about. When there is none left, the player goes on with the set he hasn't finished.
std::pair<const DefDialogue*, int> ChallengesScreen::TakeNextDialogue() const
{
    PlayerProfile& profile = *GetProfile();
    ChallengeProgress& progress = profile.challenges;
    // Marks a dialogue as shown when it's taken, not when it ends. Where none is defined, nothing
    // is marked, so one that is added later can still be played.
    const auto take = [&profile](bool isBeaten, bool& isShown, const DefDialogue* dialogue)
    {
        if (!isBeaten || isShown || !dialogue)
            return false;
        isShown = true;
        profile.RequestSave();
        return true;
    };
    const auto& sets = GetDefs<DefChallengeSet>();
    // Stays within both lists, as the definitions and the profile may hold different numbers of
    // sets.
    for (size_t i = 0; i < std::min(sets.GetCount(), progress.sets.size()); ++i)
    {
        for (size_t k = 0; k < DefChallengeSet::ChallengesPerSet; ++k)
            if (ChallengeProgress::Challenge& beaten = progress.challenges[i * DefChallengeSet::ChallengesPerSet + k];
                take(beaten.isCompleted, beaten.isDialogueShown, sets[i].dialogues[k].Get()))
                return {sets[i].dialogues[k].Get(), int(i)};
        // Reached only when none of the set's challenges has a dialogue waiting, so the set's own
        // comes last.
        if (take(IsBeaten(int(i)), progress.sets[i].isDialogueShown, sets[i].setDialogue.Get()))
            return {sets[i].setDialogue.Get(), int(i)};
    }
    return {nullptr, IsBeaten(set) ? FindNextSet(set) : set};
}

void ChallengesScreen::Refresh()
{
    const auto& sets = GetDefs<DefChallengeSet>();
    tabs = ShowTabs(
        layout["swipie_sets"], int(sets.GetCount()), set, [&sets](int i) { return IsOpen(sets[size_t(i)]); },
        [&sets](int i) { return GetGameText(sets[size_t(i)].name); });
    ShowSet();
    ShowChallenges();
    ShowChosen();
}

// Sets

void ChallengesScreen::ShowSet()
{
    const DefChallengeSet* shown = GetSet(set);
    if (!shown)
        return;
    const int beaten = GetProfile()->challenges.CountSetCompleted(set);
    layout["set_name"].SetTextByKey(shown->name);
    layout["set_picture"].SetTexture(Format("{0}.tex", set + 1), "art/textures/velloui/atlas_challenge.atlas");
    layout["set_value"].SetText(Format("{0}/{1}", beaten, PerSet));
    // With 3 of 5 beaten, the bar's animation is put at 0.6.
    layout["set_bar"].SetAnimationTime("bar_fill", float(beaten) / float(PerSet));
    ShowReward(shown->reward);
}

void ChallengesScreen::ShowReward(const LookReward& reward)
{
    const std::vector<Reward> looks = ListLooks(reward);
    for (size_t i = 0; i < 2; ++i)
    {
        const Element element = layout[Format("reward_{0}", i + 1)];
        element.FireTrigger(i < looks.size() ? "set_reward_some" : "set_reward_none");
        if (i >= looks.size())
            continue;
        const RewardLook look = DescribeReward(looks[i]);
        element["reward_icon"].SetPicture(look.icon);
        element.FireTrigger(look.type == RewardType::SkinJetpack ? "set_reward_jetpack" : "set_reward_face");
        // Follows the set's claim flag, not whether the player has this look from elsewhere.
        element.FireTrigger(GetProfile()->challenges.sets[size_t(set)].isRewardClaimed ? "set_reward_owned"
                                                                                       : "set_reward_open");
    }
}

void ChallengesScreen::GiveReward()
{
    PlayerProfile& profile = *GetProfile();
    auto& sets = profile.challenges.sets;
    // Goes through all sets and not just the chosen one, so a set that was beaten without its
    // reward being given gets it at the next entry.
    for (int i = 0; i < int(std::min(GetDefs<DefChallengeSet>().GetCount(), sets.size())); ++i)
    {
        if (sets[size_t(i)].isRewardClaimed || !IsBeaten(i))
            continue;
        // Set before the gift is given, so that the set is skipped from now on. ShowSet comes
        // after it because the owned mark depends on this flag.
        sets[size_t(i)].isRewardClaimed = true;
        profile.RequestSave();
        GiveRewards(ListPresents(GetSet(i)->reward), RewardSource::Event);
        ShowSet();
    }
}

void ChallengesScreen::ChooseSet(int chosen)
{
    const DefChallengeSet* next = GetSet(chosen);
    if (!next)
        return;
    // A closed set leaves the choice and the layout as they are; the player is only told which lab
    // he has to get past.
    if (!IsOpen(*next))
    {
        const DefLab* lab = GetDefs<DefLab>().GetStoryLab(next->storyLabIndex);
        return Screens().ShowMessage(
            Format(GetGameText("CHALLENGE_UNLOCK"), lab ? GetGameText(lab->name) : AsciiString()));
    }
    // Passes the old index to ChangeTab and stores the new one in the same step. This has to come
    // before the calls below, which read the new set.
    ChangeTab(tabs, size_t(std::exchange(set, chosen)), size_t(chosen));
    challenge = FindNextChallenge(set, 0);
    ShowSet();
    ShowChallenges();
    ShowChosen();
}

// Challenges

void ChallengesScreen::ShowChallenges()
{
    layout["swipie_challenges"].ClearPages();
    cards.clear();
    const DefChallengeSet* shown = GetSet(set);
    for (int i = 0; shown && i < PerSet; ++i)
    {
        const DefGameMode* mode = shown->challenges[size_t(i)].Get();
        if (!mode)
            continue;
        const Element card = layout["swipie_challenges"].AddPage();
        card.SetUserData(Format("{0}", i));
        card["challenge_icon"].SetPicture(mode->ui.icon);
        card["challenge_name"].SetTextByKey(mode->ui.title);
        // Counted from one, so the card with index 0 gets the odd colour.
        card.FireTrigger(i % 2 == 0 ? "set_colour_odd" : "set_colour_even");
        card.FireTrigger(GetProfile()->challenges.IsCompleted(set * PerSet + i) ? "set_done" : "set_open");
        cards.push_back(card);
    }
}

void ChallengesScreen::ChooseChallenge(int chosen)
{
    // Keeps GetChosen within the set's five challenges, whatever number the event brings: 7
    // becomes 4.
    challenge = std::clamp(chosen, 0, PerSet - 1);
    ShowChosen();
}

const DefGameMode* ChallengesScreen::GetChosen() const
{
    const DefChallengeSet* shown = GetSet(set);
    return shown ? shown->challenges[size_t(challenge)].Get() : nullptr;
}

void ChallengesScreen::ShowChosen()
{
    for (size_t i = 0; i < cards.size(); ++i)
        cards[i].FireTrigger(int(i) == challenge ? "set_chosen" : "set_not_chosen");
    const DefGameMode* mode = GetChosen();
    const DefChallengeSet* shown = GetSet(set);
    // Fired before the return below, so that play is also disabled when there is no challenge to
    // show.
    layout.FireTrigger(mode && shown && IsOpen(*shown) ? "play_enable" : "play_disable");
    if (!mode)
        return;
    const ChallengeModeMeta& pay = GetMetaTables()->challengeMode;
    const DefLab* lab = GetDefs<DefLab>().GetStoryLab(GetProfile()->story.labIndex);
    // The pay grows with the factor of the player's current lab, not the set's. A goldFactor of
    // 0.5, a lab factor of 1.5 and 25 gold make 18.75, which is shown as 19.
    const float coins = pay.goldFactor * GetMetaTables()->GetLabFactor(lab) * float(pay.gold);
    layout["chosen_name"].SetTextByKey(mode->ui.title);
    layout["challenge_desc"].SetTextByKey(mode->ui.description);
    layout["time_value"].SetTextByKey("UNIT_SECOND", int(mode->score.duration));
    layout["coins_value"].SetText(Format("{0}", int(std::ceil(coins))));
    layout["xp_value"].SetText(Format("{0}", int(std::ceil(pay.xpFactor * float(GetMetaTables()->GetLabBase(lab))))));
}

// Moving the focus to a card chooses it just as a press does. A press on the locked play button
// chooses the current set again, which brings up the message about its lab if the set is closed.
void ChallengesScreen::OnEvent(const ScreenEvent& event)
{
    if (event.Is("set_pressed"))
        ChooseSet(event.inheritedUserData.ToInt());
    else if (event.Is("challenge_pressed") || event.Is("challenge_focus"))
        ChooseChallenge(event.inheritedUserData.ToInt());
    else if (event.Is("play_pressed") && GetChosen())
        StartLobbyRun({.gameMode = GetChosen()});
    else if (event.Is("play_pressed_locked"))
        ChooseSet(set);
}
}
}
