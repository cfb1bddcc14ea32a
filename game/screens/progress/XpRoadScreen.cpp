#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"

#include <algorithm>
#include <vector>

namespace Tavrel
{
namespace
{
// All levels of experience along a road, each with what it gives. Rewards are given when a level is reached; the road
// shows where the player stands, and follows the bar on top while new experience runs into it.
class XpRoadScreen final : public ScreenBase
{
public:
    XpRoadScreen() : ScreenBase(CanvasXpRoad) {}
    void OnBack() override {} // the bar on top leads back
    AsciiString GetTitleKey() const override { return "SCREEN_TITLE_XPROAD"; }

private:
    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override { Show(); }

    void Show();
    void ShowProgress(int level);
    void BuildRoad();
    void ShowStop(int index, int level);

    AsciiString start;              // the page before the first stop; the road that was covered begins there
    std::vector<AsciiString> stops; // a page for each level
    int shownXp = -1;
    int shownPrestige = -1;
};

const RegisterScreen<XpRoadScreen> registration(CanvasXpRoad);

constexpr float FirstStop = 150; // in the layout, from the start
constexpr float StopDistance = 100;

// These have a name, and need more room than an amount.
bool IsBig(RewardType type)
{
    constexpr RewardType Big[] = {RewardType::Jetpack,   RewardType::Wow,        RewardType::Badge,
                                  RewardType::BadgeSlot, RewardType::Section,    RewardType::Building,
                                  RewardType::SkinHero,  RewardType::SkinJetpack};
    return std::find(std::begin(Big), std::end(Big), type) != std::end(Big);
}

const Reward& GetReward(const XpLevelMeta& level)
{
    const auto& [normal, forPrestige] = level.rewards;
    return GetProfile()->story.GetPrestige() > 0 && forPrestige.amount > 0 ? forPrestige : normal;
}
}

void XpRoadScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    ShowEventBackground();
    if (stops.empty())
        BuildRoad();
    Show();
    GetProfile()->sections.SetDiscovered(GameSection::XpRoad, true);
}

void XpRoadScreen::OnUpdateRunning(float, float)
{
    if (GetProfile()->experience.Get(true) != shownXp || GetProfile()->story.GetPrestige() != shownPrestige)
        Show();
}

void XpRoadScreen::BuildRoad()
{
    ClearPages("swipie_xproad");
    start = AddPage("swipie_xproad");
    FireTrigger(JoinElementPath(start, "set_start"));
    for (size_t i = 0; i < GetMetaTables()->xpLevels.size(); ++i)
        stops.push_back(AddPage("swipie_xproad"));
}

void XpRoadScreen::Show()
{
    shownXp = GetProfile()->experience.Get(true);
    shownPrestige = GetProfile()->story.GetPrestige();
    const int level = GetProfile()->experience.GetLevel(true);
    ShowProgress(level);
    for (int i = 0; i < int(stops.size()); ++i)
        ShowStop(i, level);
    if (!stops.empty())
        GoToPage("swipie_xproad", stops[std::min(size_t(level) + 1, stops.size() - 1)]);
}

// At the highest level the bar is full.
void XpRoadScreen::ShowProgress(int level)
{
    const PlayerProfile& profile = *GetProfile();
    const int highest = int(stops.size());
    const int from = level > 0 ? profile.experience.GetThreshold(std::min(level, highest - 1) - 1) : 0;
    const int way = profile.experience.GetThreshold(level) - from;
    const float part = profile.experience.GetLevelProgress(true) / 100;
    SetText("bar_xp_value", Format("{0}", level));
    SetTextByKey("xp_value", "XP_BAR", level < highest ? shownXp - from : way, way);
    SetAnimationTime("bar_fill", "bar_fill", part);

    const float stopsPassed = float(level - 1) + (level < highest ? part : 0);
    SetWidth(JoinElementPath(start, "road_fill"), FirstStop + StopDistance * std::max(stopsPassed, 0.0f));
}

void XpRoadScreen::ShowStop(int index, int level)
{
    const Reward& reward = GetReward(GetMetaTables()->xpLevels[size_t(index)]);
    const RewardLook look = DescribeReward(reward);
    const AsciiString& stop = stops[size_t(index)];
    const bool isBig = IsBig(reward.type);
    const bool hasOwnName = !look.value.IsEmpty() && reward.type != RewardType::BadgeSlot; // beside "New badge!"
    const AsciiString card = JoinElementPath(stop, isBig ? "reward_big" : "reward_small");
    const auto in = [&card](const char* element) { return JoinElementPath(card, element); };

    FireTrigger(JoinElementPath(stop, isBig ? "set_big" : "set_small"));
    if (reward.type == RewardType::Jetpack) // whose price is still to be paid
        SetText(in("reward_title"), Format(GetGameText("JETPACK_FOR_SALE"), GetGameText(look.value)));
    else if (isBig)
        SetText(in("reward_title"), GetGameText(hasOwnName ? look.value : look.title));
    else
    {
        SetText(in("reward_value"), reward.amount < 1 ? AsciiString() : Format("x{0}", reward.amount));
        SetText(in("reward_name"), reward.amount < 1 ? GetGameText(look.title) : AsciiString());
    }
    SetTexture(in("reward_icon"), look.icon.texture, look.icon.atlas);
    SetText(in("lvl_value"), Format("{0}", index + 1));
    FireTrigger(in(index < level ? "set_done" : index == level ? "set_unlocked" : "set_locked"));
}
}
