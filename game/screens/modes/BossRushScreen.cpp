#include "engine/platform/ios/OpenUrl.h"
#include "game/defs/DefBossRush.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/Gifts.h"
#include "game/screens/modes/LobbyRun.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// The bosses in three rounds of twelve, with a gift for each round that the player has beaten.
class BossRushScreen final : public ScreenBase
{
public:
    BossRushScreen() : ScreenBase(CanvasBossRush) {}
    void OnBack() override {} // the bar on top leads back
    AsciiString GetTitleKey() const override { return "BR_TITLE"; }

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
int CountBeaten() { return std::min(GetProfile()->bossRush.bestScore, CountBosses()); }

void BossRushScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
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
    FireTrigger("set_challenge_disable");
}

void BossRushScreen::ShowRound(int round)
{
    const auto& bosses = GetDefs<DefBossRushBoss>();
    const AsciiString list = Format("swipie_enemies_{0}", round + 1);
    const int first = round * BossesInRound;
    const int beaten = std::clamp(CountBeaten() - first, 0, BossesInRound);
    SetTextByKey(Format("text_round_{0}", round + 1), "BR_ROUND", round + 1);
    SetText(Format("text_count_{0}", round + 1), Format("{0}/{1}", beaten, BossesInRound));
    ClearPages(list);
    for (int i = 0; i < BossesInRound; ++i)
    {
        const AsciiString page = AddPage(list);
        if (first + i < CountBosses())
            SetTexture(JoinElementPath(page, "enemy_icon"), bosses[size_t(first + i)].icon.texture,
                       bosses[size_t(first + i)].icon.atlas);
        FireTrigger(JoinElementPath(page, i < beaten ? "set_enable" : "set_disable"));
    }
}

void BossRushScreen::ShowGift(int round)
{
    const AsciiString button = Format("button_reward_{0}", round + 1);
    const bool isClaimed = GetProfile()->bossRush.rewardsClaimed[size_t(round)];
    const bool isReady = GetProfile()->bossRush.IsRewardAvailable(round);
    SetUserData(button, isReady ? Format("{0}", round) : AsciiString());
    FireTrigger(JoinElementPath(button, isClaimed ? "set_claimed" : isReady ? "set_claim" : "set_disabled"));
}

// Only who has beaten all of them flies for a time.
void BossRushScreen::ShowBest()
{
    const int time = GetProfile()->bossRush.bestTime;
    const bool hasTime = CountBeaten() == CountBosses() && time > 0;
    SetText("score_enemies", Format("{0}/{1}", CountBeaten(), CountBosses()));
    FireTrigger(hasTime ? "best_time_enable" : "best_time_disable");
    if (hasTime)
        SetText("value_time", FormatRaceTime(time));
}

void BossRushScreen::ShowLeaderboardNews()
{
    FireTrigger(JoinElementPath("button_leaderboard", GetProfile()->bossRush.isLeaderboardDiscovered
                                                          ? "notification_disable"
                                                          : "notification_enable"));
}

void BossRushScreen::OnEvent(const ScreenEvent& event)
{
    if (event.Is("play_pressed"))
        StartLobbyRun({.kind = RunKind::BossRush});
    else if (event.Is("reward_pressed") && !event.userData.IsEmpty())
        ClaimGift(event.userData.ToInt());
    else if (event.Is("leaderboard_pressed"))
    {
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
    GetProfile()->bossRush.SetRewardClaimed(round);
    GetProfile()->RequestSave();
    GiveRewards(ListLooks(GetDefs<DefBossRushBoss>().rewards[size_t(round)]), RewardSource::BossRush);
    Refresh();
}
}
}
