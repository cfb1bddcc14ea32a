/*
 * Shows how far the player has come in the boss rush, hands out the gifts for beaten rounds and
 * starts the run. Refresh draws everything from the profile, on entry, after a change of language
 * and after a claim; the screen keeps no state of its own. A gift's button carries its round as
 * user data only while the gift is ready, and OnEvent ignores a press without it, so ClaimGift
 * isn't reached from the other buttons.
 */
#include "engine/platform/ios/OpenUrl.h"
#include "game/defs/DefBossRush.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/BossRushProgress.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/Gifts.h"
#include "game/screens/modes/LobbyRun.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// Three rounds of twelve bosses, with a gift for each round that the player has beaten
class BossRushScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override;
    void OnLanguageChanged() override { Refresh(); }
    void OnEvent(const ScreenEvent& event) override;

    void Refresh();
    void ShowRound(int round);
    void ShowGift(int round);
    void ShowBest();
    void ShowLeaderboardNews();
    void ClaimGift(int round);
};

const RegisterScreen<BossRushScreen> registration(CanvasBossRush);

constexpr int Rounds = 3;
constexpr int BossesInRound = 12;

int CountBosses() { return int(GetDefs<DefBossRushBoss>().GetCount()); }
// A stored score above the number of bosses counts as all of them.
int CountBeaten() { return std::min(GetProfile()->bossRush.bestScore, CountBosses()); }

void BossRushScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    ShowHero(layout["spine_telmo"]);
    ShowEventBackground();
    Refresh();
}

void BossRushScreen::Refresh()
{
    for (int round = 0; round < Rounds; ++round)
    {
        ShowRound(round);
        ShowGift(round);
    }
    ShowBest();
    ShowLeaderboardNews();
    layout.FireTrigger("set_challenge_disable");
}

void BossRushScreen::ShowRound(int round)
{
    const auto& bosses = GetDefs<DefBossRushBoss>();
    const AsciiString list = Format("swipie_enemies_{0}", round + 1);
    const int first = round * BossesInRound;
    // With 17 beaten, the first round shows 12/12 and the second 5/12; the third gets 17 - 24 =
    // -7, which is clamped to 0/12.
    const int beaten = std::clamp(CountBeaten() - first, 0, BossesInRound);
    layout[Format("text_round_{0}", round + 1)].SetTextByKey("BR_ROUND", round + 1);
    layout[Format("text_count_{0}", round + 1)].SetText(Format("{0}/{1}", beaten, BossesInRound));
    // With exactly 12 beaten, the second round is already reached although it shows 0/12.
    layout[Format("round_{0}", round + 1)].FireTrigger(CountBeaten() < first ? "set_ahead" : "set_reached");
    layout[list].ClearPages();
    for (int i = 0; i < BossesInRound; ++i)
    {
        const Element page = layout[list].AddPage();
        // A round keeps its twelve pages even if fewer bosses are defined; the pages left over
        // have no picture.
        if (first + i < CountBosses())
            page["enemy_icon"].SetPicture(bosses[size_t(first + i)].icon);
        page.FireTrigger(i < beaten ? "set_enable" : "set_disable");
    }
}

// With a picture of what it brings. Players who have it all get coins.
void BossRushScreen::ShowGift(int round)
{
    const Element button = layout[Format("button_reward_{0}", round + 1)];
    const bool isClaimed = GetProfile()->bossRush.rewardsClaimed[size_t(round)];
    const bool isReady = GetProfile()->bossRush.IsRewardAvailable(round);
    button.SetUserData(isReady ? Format("{0}", round) : AsciiString());
    button.FireTrigger(isClaimed ? "set_claimed" : isReady ? "set_claim" : "set_disabled");
    const LookReward& looks = GetDefs<DefBossRushBoss>().rewards[size_t(round)];
    // Before the claim, the button shows the same list that ClaimGift gives; afterwards it shows
    // the looks that belong to the round. Only the first entry is pictured, and an empty list
    // leaves the icon as it was.
    const std::vector<Reward> contents = isClaimed ? ListLooks(looks) : ListPresents(looks);
    if (!contents.empty())
        button["reward_icon"].SetPicture(DescribeReward(contents.front()).icon);
}

// The time only counts once all bosses are beaten.
void BossRushScreen::ShowBest()
{
    const int time = GetProfile()->bossRush.bestTime;
    const bool hasTime = CountBeaten() == CountBosses() && time > 0;
    layout["score_enemies"].SetText(Format("{0}/{1}", CountBeaten(), CountBosses()));
    layout.FireTrigger(hasTime ? "best_time_enable" : "best_time_disable");
    if (hasTime)
        layout["value_time"].SetText(FormatRaceTime(time));
}

void BossRushScreen::ShowLeaderboardNews()
{
    layout["button_leaderboard"].FireTrigger(GetProfile()->bossRush.isLeaderboardDiscovered ? "notification_disable"
                                                                                            : "notification_enable");
}

void BossRushScreen::OnEvent(const ScreenEvent& event)
{
    if (event.Is("play_pressed"))
        StartLobbyRun({.kind = RunKind::BossRush});
    else if (event.Is("reward_pressed") && !event.userData.IsEmpty())
        ClaimGift(event.userData.ToInt());
    else if (event.Is("leaderboard_pressed"))
    {
        // Must be set before ShowLeaderboardNews, which reads it to take the notification away.
        GetProfile()->bossRush.isLeaderboardDiscovered = true;
        GetProfile()->RequestSave();
        ShowLeaderboardNews();
        ShowLeaderboard(Leaderboard::BossRush);
    }
    else if (event.Is("challenge_pressed"))
        OpenURL(GetPlayTogetherPage("bossrush"));
}

void BossRushScreen::ClaimGift(int round)
{
    if (!GetProfile()->bossRush.IsRewardAvailable(round))
        return;
    // Marked as claimed before the gift is given, so that the availability check above stands
    // between the player and a second one. Refresh comes last and draws the button from the new
    // state.
    GetProfile()->bossRush.SetRewardClaimed(round);
    GetProfile()->RequestSave();
    GiveRewards(ListPresents(GetDefs<DefBossRushBoss>().rewards[size_t(round)]), RewardSource::BossRush);
    Refresh();
}
}
}
