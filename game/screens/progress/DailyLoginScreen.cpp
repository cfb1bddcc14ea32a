/*
 * Shows the login rewards in rows of seven days and pays out the one for the current day. Both the
 * display and the claim swap a skin that the player owns for a replacement, but only the display
 * makes an exception for skins won here. A claim queues the reward, records it in the calendar and
 * opens the reward popup. The cells keep their old look until an update notices that this popup
 * has closed. The updates also ask the calendar for a new day, which rebuilds the whole list.
 */
#include "game/defs/DefSkin.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/LoginCalendar.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/services/AnalyticsRecorder.h"

#include <utility>

namespace Tavrel
{
namespace
{
// A reward for each day on which the player comes back. If he owns a day's skin already, he gets something else.
class DailyLoginScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override { Fill(); }
    void OnEvent(const ScreenEvent& event) override;

    void Fill();
    void FillDay(const Element& cell, int day);
    void ShowButton();
    void Claim();

    Element today; // its cell
    // What the last update saw. OnUpdateRunning() compares it with the present state to notice the
    // moment when the popup closes.
    bool areRewardsOpen = false;
};

const RegisterScreen<DailyLoginScreen> registration(PopupDailyLogin);

constexpr int DaysInRow = 7;

const char* GetSkinKey(const Reward& skin)
{
    return skin.type == RewardType::SkinHero ? "SKINS_HERO_SKIN_NAME" : "SKINS_JETPACK_SKIN_NAME";
}

// False for each reward that is not a skin, so callers can pass any reward without a check of
// their own.
bool IsOwnedSkin(const Reward& reward)
{
    const PlayerProfile& profile = *GetProfile();
    return reward.type == RewardType::SkinHero
               ? profile.wardrobe.IsUnlocked(GetDefs<DefHeroSkin>().FindById(reward.id.View()))
               : reward.type == RewardType::SkinJetpack &&
                     profile.wardrobe.IsUnlocked(GetDefs<DefJetpackSkin>().FindById(reward.id.View()));
}

// A day without an entry in the table of replacements pays 2000 gold. The id stays empty in both
// cases.
Reward GetReplacement(int day)
{
    const DailyLoginReplacement* replacement = GetMetaTables()->FindDailyLoginReplacement(day);
    return replacement ? Reward{replacement->type, {}, replacement->amount} : Reward{RewardType::Gold, {}, 2000};
}

// A skin that the player got from this calendar stays visible on its day.
Reward GetShownReward(int day)
{
    const Reward& reward = GetMetaTables()->dailyLoginRewards[size_t(day)];
    // Claim() notes each skin that it gives. Without the second test, such a skin would turn into
    // its replacement as soon as the player owned it.
    const bool isReplaced = IsOwnedSkin(reward) && !GetProfile()->calendar.HasSpecialReward(reward.id, reward.type);
    return isReplaced ? GetReplacement(day) : reward;
}

// An amount of 1 or more is shown as a number. A reward without one shows its value text, or its
// title if that text is empty.
AsciiString GetValueText(const Reward& reward, const RewardLook& look)
{
    return reward.amount >= 1 ? FormatThousands(reward.amount)
                              : GetGameText(look.value.IsEmpty() ? look.title : look.value);
}
}

void DailyLoginScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    ShowHero(layout["spine_telmo"]);
    Fill();
}

// After a claim, the screen changes while the reward still covers it.
void DailyLoginScreen::OnUpdateRunning(float, float)
{
    // A pending popup counts as open, so the time between the request and its appearance is not
    // mistaken for its closing.
    const bool wereRewardsOpen = std::exchange(areRewardsOpen, Screens().IsOpenOrPending(PopupReward));
    // A new day goes first, because Fill() renews all cells and the button and so includes what
    // the other branch does.
    if (GetProfile()->calendar.AdvanceDay())
        Fill();
    else if (wereRewardsOpen && !areRewardsOpen)
    {
        FillDay(today, GetProfile()->calendar.GetLogin().day);
        ShowButton();
    }
}

void DailyLoginScreen::Fill()
{
    // Fill() also runs after a change of language, when the old rows are still there.
    layout["swipie_daily_row"].ClearPages();
    Element row;
    for (int day = 0; day < int(GetMetaTables()->dailyLoginRewards.size()); ++day)
    {
        // Days count from 0, so days 0, 7 and 14 each start a row.
        if (day % DaysInRow == 0)
            row = layout["swipie_daily_row"].AddPage();
        const Element cell = row["swipie_daily_column"].AddPage();
        FillDay(cell, day);
        if (day == GetProfile()->calendar.GetLogin().day)
            today = cell;
    }
    ShowButton();
}

void DailyLoginScreen::ShowButton()
{
    layout.FireTrigger(GetProfile()->calendar.GetLogin().isRewardClaimed ? "set_button_claimed" : "set_button_pending");
}

void DailyLoginScreen::FillDay(const Element& cell, int day)
{
    const Reward reward = GetShownReward(day);
    const RewardLook look = DescribeReward(reward);
    const DailyLogin& login = GetProfile()->calendar.GetLogin();
    const bool isSpecial = IsSkin(reward.type);

    // Place and label count from 1: day 8 stands at place 8 % 7 + 1 = 2 and is labelled 9.
    cell.FireTrigger(Format("set_place_{0}", day % DaysInRow + 1));
    cell["day_value"].SetTextByKey("LOGIN_DAILY_DAY", day + 1);
    cell["reward_icon"].SetPicture(look.icon);
    cell["skin_name"].SetText(isSpecial ? GetSkinKey(reward) : "");
    cell["reward_value"].SetText(GetValueText(reward, look));
    cell.FireTrigger(isSpecial ? "set_type_special" : "set_type_default");
    // The claimed flag adds 1 to the limit. With login day 4, days 0 to 3 are completed before the
    // claim, and days 0 to 4 after it. The order of the cases matters: a skin looks premium only
    // while its day is still to come.
    cell.FireTrigger(day < login.day + login.isRewardClaimed ? "set_reward_completed"
                     : day == login.day                      ? "set_reward_to_claim"
                     : isSpecial                             ? "set_reward_premium"
                                                             : "set_reward_next");
}

void DailyLoginScreen::OnEvent(const ScreenEvent& event)
{
    if (event.Is("claim_pressed"))
        Claim();
}

void DailyLoginScreen::Claim()
{
    PlayerProfile& profile = *GetProfile();
    const std::vector<Reward>& rewards = GetMetaTables()->dailyLoginRewards;
    const int day = profile.calendar.GetLogin().day;
    // Stops a second press on the same day, and a day beyond the end of the table, which would
    // have no reward to read.
    if (profile.calendar.GetLogin().isRewardClaimed || size_t(day) >= rewards.size())
        return;
    // Here any owned skin is replaced, even one from this calendar, since the player would gain
    // nothing from a second copy.
    const Reward reward = IsOwnedSkin(rewards[size_t(day)]) ? GetReplacement(day) : rewards[size_t(day)];
    RewardQueue& queue = *RewardQueue::GetInstance();
    queue.AddReward(queue.AddBundle(RewardSource::DailyLogin), reward);
    if (IsSkin(reward.type))
        profile.calendar.AddSpecialReward(reward.id, reward.type);
    profile.calendar.ClaimReward();
    GetAnalytics().SendDailyReward(reward.type, reward.amount);
    // Nothing is redrawn here. OnUpdateRunning() refreshes today's cell and the button once this
    // popup has closed.
    Screens().Open(PopupReward);
}
}
