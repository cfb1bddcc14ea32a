#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/menu/LevelSections.h"
#include "game/screens/menu/MainBarScreen.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// A wheel with the last ten levels and the next one. Its rim fills up to the new level, which shows what it opens. Then
// the reward follows.
class LevelWheelPopup final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;
    void OnBack() override; // goes on to the reward

private:
    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnEvent(const ScreenEvent& event) override;

    void ShowSlice(int number, int sliceLevel);
    void ShowReward(const Element& slice, int sliceLevel);
    void ShowFill();
    void ShowNewLevel();

    int level = 1;         // the one before the new level
    int levelSlice = 1;    // its slice; the new level is on the next one
    float fillSeconds = 0; // from 0 to 1
    bool isFilling = false;
    bool isRewardDue = false;
    int waitingBundles = 0;
};

const RegisterScreen<LevelWheelPopup> registration(PopupWheel);

constexpr int Slices = 11;
constexpr int LevelsOfTurn = Slices - 1;

AsciiString GetSliceName(int slice) { return Format("wheel_slice_{0}", slice); }

// The layout's animations make a full turn in one second.
float GetMiddleOf(float slice) { return (slice - 0.5f) / float(Slices); }

int CountWaitingBundles() { return RewardQueue::GetInstance()->CountBundles(RewardSource::LevelUp); }

// One name a line. After prestige they are still open.
AsciiString ListOpenedSections(int level)
{
    AsciiString names;
    if (GetProfile()->story.GetPrestige() > 0)
        return names;
    for (const LevelSection& opened : LevelSections)
        if (opened.level == level)
            names += (names.IsEmpty() ? GetGameText(opened.name) : "\n" + GetGameText(opened.name)).View();
    return names;
}

// Null beyond the highest level
const Reward* FindReward(int level)
{
    const auto& levels = GetMetaTables()->xpLevels;
    if (level < 1 || level > int(levels.size()))
        return nullptr;
    return &levels[size_t(level - 1)].GetReward(GetProfile()->story.GetPrestige());
}
}

void LevelWheelPopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    waitingBundles = CountWaitingBundles();
    const RewardBundle* reward = RewardQueue::GetInstance()->FindFirst(RewardSource::LevelUp);
    level = std::max(reward ? reward->level - 1 : GetProfile()->experience.GetLevel(true), 1);
    levelSlice = (level - 1) % LevelsOfTurn + 1;
    fillSeconds = 0;
    isFilling = isRewardDue = false;

    layout.FireTrigger("wheel_in");
    layout["wheel_total_value"].SetText(Format("{0}", level + 1));
    for (int slice = 1; slice <= Slices; ++slice)
        ShowSlice(slice, level - levelSlice + slice);
    layout[GetSliceName(levelSlice + 1)].FireTrigger("set_wheel_slice_reward_next");
    ShowFill();
    layout["opened_names"].SetText(ListOpenedSections(level + 1));
    layout.FireTrigger("opened_hide");
    layout["wheel_fill_start"].SetAnimationTime("wheel_fill_start_rotate", 2.0f / Slices);
}

void LevelWheelPopup::ShowSlice(int number, int sliceLevel)
{
    const Element slice = layout[GetSliceName(number)];
    slice.FireTrigger("enable_wheel_slice");
    slice["wheel_slice_value"].SetText(Format("{0}", sliceLevel));
    slice.SetAnimationTime("wheel_slice_rotate", GetMiddleOf(float(number)));
    if (number > 1)
        return ShowReward(slice, sliceLevel);
    // The first slice belongs to the last turn, whose reward has been shown.
    slice["wheel_slice_reward_icon"].SetTexture({});
    slice["wheel_slice_reward_value"].SetText({});
    slice.FireTrigger("set_wheel_slice_reward_none");
}

void LevelWheelPopup::ShowReward(const Element& slice, int sliceLevel)
{
    const Reward* reward = FindReward(sliceLevel);
    const Picture icon = reward ? DescribeReward(*reward).icon : Picture();
    slice["wheel_slice_reward_icon"].SetPicture(icon);
    const bool isCounted =
        reward && reward->amount > 0 && reward->type != RewardType::BadgeSlot; // its amount is the number of slots
    slice["wheel_slice_reward_value"].SetText(isCounted ? FormatThousands(reward->amount) : AsciiString());
    slice.FireTrigger(sliceLevel <= level ? "set_wheel_slice_reward_unlocked" : "set_wheel_slice_reward_default");
}

void LevelWheelPopup::ShowFill()
{
    layout["wheel_fill"].SetAnimationTime("wheel_fill_rotate", GetMiddleOf(float(levelSlice) + fillSeconds));
}

void LevelWheelPopup::OnUpdateRunning(float seconds, float)
{
    if (isFilling && !isRewardDue) // otherwise the reward already covers it
    {
        fillSeconds = std::min(fillSeconds + seconds, 1.0f);
        isFilling = fillSeconds < 1;
        ShowFill();
        if (!isFilling)
            ShowNewLevel();
    }
    if (!isRewardDue || Screens().IsOpenOrPending(PopupReward))
        return;
    if (CountWaitingBundles() == waitingBundles)
        Screens().Open(PopupReward);
    else
        Close();
}

// A press before the wheel turns was meant for what it covers.
void LevelWheelPopup::OnBack()
{
    if (!isFilling && fillSeconds == 0)
        return;
    if (waitingBundles > 0)
        isRewardDue = true;
    else
        ScreenBase::OnBack();
}

void LevelWheelPopup::ShowNewLevel()
{
    layout[GetSliceName(levelSlice + 1)].FireTrigger("play_wheel_slice_reward_unlocked");
    if (!ListOpenedSections(level + 1).IsEmpty())
        layout.FireTrigger("opened_show");
}

void LevelWheelPopup::OnEvent(const ScreenEvent& event)
{
    if (event.Is("start_wheel_fill"))
    {
        isFilling = fillSeconds < 1;
        if (auto* bar = Screens().Find<MainBarScreen>())
            bar->AcknowledgeLevels(); // behind the wheel, which names the new level
    }
    else if (event.Is("wheel_reward_unlock_finish"))
        isRewardDue = true;
}
}
