#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"

#include <algorithm>
#include <vector>

namespace Tavrel
{
namespace
{
// All levels along a road, with their rewards. The player gets these when he reaches the level; the road shows how far
// he is, and follows the bar on top while experience runs into it.
class XpRoadScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override { Show(); }

    void Show();
    void GoToNextStop(bool isAnimated);
    void AddStops();
    void ShowStop(int index, int level);

    Element start;              // the page before the first stop, where the road's fill begins
    std::vector<Element> stops; // one page per level
    bool isComplete = false;
    int shownXp = -1;
    int shownPrestige = -1;
};

const RegisterScreen<XpRoadScreen> registration(CanvasXpRoad);

constexpr float FirstStop = 150; // distance from the start, in the layout's units
constexpr float StopDistance = 100;

// Rewards with a name, which need more room than an amount
bool IsBig(RewardType type)
{
    constexpr RewardType Big[] = {RewardType::Jetpack,   RewardType::Wow,        RewardType::Badge,
                                  RewardType::BadgeSlot, RewardType::Section,    RewardType::Building,
                                  RewardType::SkinHero,  RewardType::SkinJetpack};
    return std::find(std::begin(Big), std::end(Big), type) != std::end(Big);
}
}

void XpRoadScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    ShowEventBackground();
    if (stops.empty())
    {
        layout["swipie_xproad"].SetProperty("visible", false);
        layout["swipie_xproad"].ClearPages();
        start = layout["swipie_xproad"].AddPage();
        start.FireTrigger("set_start");
    }
    ShowHero(start["spine_telmo"]);
    Show();
    GoToNextStop(false);
    GetProfile()->sections.SetDiscovered(GameSection::XpRoad, true);
}

void XpRoadScreen::OnUpdateRunning(float, float)
{
    if (!isComplete)
        AddStops();
    if (GetProfile()->experience.Get(true) != shownXp || GetProfile()->story.GetPrestige() != shownPrestige)
    {
        Show();
        GoToNextStop(true);
    }
}

// Adds some per frame, since all at once would hold up the game. The road appears when the last ones are in their
// places, which takes them a frame.
void XpRoadScreen::AddStops()
{
    isComplete = stops.size() == GetMetaTables()->xpLevels.size();
    layout["swipie_xproad"].SetProperty("visible", isComplete);
    constexpr size_t StopsPerFrame = 15;
    const size_t end = std::min(stops.size() + StopsPerFrame, GetMetaTables()->xpLevels.size());
    const int level = GetProfile()->experience.GetLevel(true);
    while (stops.size() < end)
    {
        stops.push_back(layout["swipie_xproad"].AddPage());
        ShowStop(int(stops.size()) - 1, level);
    }
    GoToNextStop(false);
}

void XpRoadScreen::Show()
{
    shownXp = GetProfile()->experience.Get(true);
    shownPrestige = GetProfile()->story.GetPrestige();
    const int level = ShowXpBar(*GetProfile());
    const float part =
        level < int(GetMetaTables()->xpLevels.size()) ? GetProfile()->experience.GetLevelProgress(true) / 100 : 0;
    start["road_fill"].SetWidth(FirstStop + StopDistance * (float(level - 1) + part));
    for (int i = 0; i < int(stops.size()); ++i)
        ShowStop(i, level);
}

// At once on entering: what the road passes on its way could take the focus of keys, and hold the road there.
void XpRoadScreen::GoToNextStop(bool isAnimated)
{
    const size_t next = size_t(GetProfile()->experience.GetLevel(true)) + 1;
    if (stops.size() == GetMetaTables()->xpLevels.size())
        layout["swipie_xproad"].GoToPage(stops[std::min(next, stops.size() - 1)], isAnimated);
}

void XpRoadScreen::ShowStop(int index, int level)
{
    const Reward& reward = GetMetaTables()->xpLevels[size_t(index)].GetReward(GetProfile()->story.GetPrestige());
    const RewardLook look = DescribeReward(reward);
    const Element& stop = stops[size_t(index)];
    const bool isBig = IsBig(reward.type);
    const bool hasOwnName = !look.value.IsEmpty() && reward.type != RewardType::BadgeSlot; // besides "New badge!"
    const Element card = stop[isBig ? "reward_big" : "reward_small"];

    stop.FireTrigger(isBig ? "set_big" : "set_small");
    if (isBig)
    {
        card["reward_title"].SetText(hasOwnName ? look.value : look.title);
        const bool isForSale = reward.type == RewardType::Jetpack && index >= level;
        card["reward_note"].SetText(isForSale ? "JETPACK_FOR_SALE" : ""); // the level doesn't give it
    }
    else
    {
        card["reward_value"].SetText(reward.amount < 1 ? AsciiString()
                                                       : Format("×{0}", FormatThousands(reward.amount)));
        card["reward_name"].SetText(reward.amount < 1 ? GetGameText(look.title) : AsciiString());
    }
    card["reward_icon"].SetPicture(look.icon);
    card["lvl_value"].SetText(Format("{0}", index + 1));
    card.FireTrigger(index < level ? "set_done" : index == level ? "set_unlocked" : "set_locked");
}
}
