#include "game/defs/DefLab.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/menu/MainBarScreen.h"

#include <algorithm>
#include <cmath>

// The bar's experience: how far the player is on the way to the next level, and what that gives.
namespace Tavrel
{
namespace
{
constexpr float AnimationDelay = 0.3f;
constexpr float AnimationTime = 2;
constexpr float FillSoundTime = 1.5f;
}

// While a new level waits to be shown, the bar stays full at the one before it.
void MainBarScreen::RefreshXpBar()
{
    const PlayerProfile& profile = *GetProfile();
    const int level = std::max(profile.experience.GetLevel(true) - gainedLevels, 1);
    const int lastStep = int(GetMetaTables()->xpLevels.size()) - 1; // stays, and full, at the highest level
    const int start = profile.experience.GetThreshold(std::min(level, lastStep) - 1);
    const int way = profile.experience.GetThreshold(level) - start;
    const int gone = gainedLevels ? way : std::min(profile.experience.Get(true) - start, way);
    SetText("bar_xp_value", Format("{0}", level));
    SetText("user_currency_xp.user_currency_value", Format("{0}", level));
    SetTextByKey("xp_value", "XP_BAR", gone, way);
    SetAnimationTime("bar_fill", "bar_fill", gainedLevels ? 1.0f : profile.experience.GetLevelProgress(true) / 100);
    ShowXpReward(*GetProfile(), level);
}

void MainBarScreen::StartXpAnimation()
{
    const float pending = GetProfile()->wallet.GetUnshown(Currency::XP);
    if (!(pending > 0))
        return;
    const auto end = float(GetProfile()->experience.Get());
    xpAnimation = XpAnimation{.start = end - pending, .current = end - pending, .end = end};
    gainedLevels = 0;
    FireTrigger("play_bar_xp_zoom_in");
    FireTrigger("play_xp_glow");
}

void MainBarScreen::UpdateXpAnimation(float seconds)
{
    if (!xpAnimation || gainedLevels > 0 || GameScreenManager::GetInstance().IsOpenOrPending(PopupReward))
        return;
    XpAnimation& run = *xpAnimation;
    run.delay += seconds;
    if (run.delay < AnimationDelay)
        return;
    run.elapsed += seconds;

    PlayerProfile& profile = *GetProfile();
    const int levelBefore = profile.experience.GetLevel(true);
    const float part = std::min(run.elapsed / AnimationTime, 1.0f);
    const float reached = run.start + (run.end - run.start) * (1 - std::pow(part - 1, 4.0f));
    profile.wallet.DrainUnshown(Currency::XP, std::max(reached - run.current, 0.0f));
    run.current = std::max(reached, run.current);
    gainedLevels = profile.experience.GetLevel(true) - levelBefore;

    if (HasChanged(shownLevelUp, gainedLevels > 0))
        FireTrigger(gainedLevels > 0 ? "play_xp_reward" : "stop_xp_reward");
    SetFillSound(gainedLevels == 0 && run.elapsed < FillSoundTime);
    if (run.elapsed >= AnimationTime && gainedLevels == 0)
        FinishXpAnimation();
}

void MainBarScreen::FinishXpAnimation()
{
    GetProfile()->wallet.SetUnshown(Currency::XP, 0);
    xpAnimation.reset();
    RefreshXpBar();
    FireTrigger("play_bar_xp_zoom_out");
    FireTrigger("stop_xp_glow");
}

void MainBarScreen::AcknowledgeLevels()
{
    gainedLevels = 0;
    RefreshXpBar();
}

void MainBarScreen::SetFillSound(bool isOn)
{
    if (isOn == (fillSound != 0))
        return;
    GameSoundManager& sound = *GameSoundManager::GetInstance();
    if (fillSound)
        sound.StopSound(fillSound);
    fillSound = isOn ? sound.PlaySoundDef(GetDefs<DefLab>().resultsXpProgress.Get()) : 0;
}
}
