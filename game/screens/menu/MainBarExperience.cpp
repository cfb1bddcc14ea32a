/*
 * Fills the experience bar with what the player has earned but not yet seen. StartXpAnimation sets
 * the range, and UpdateXpAnimation moves through it frame by frame, draining the unshown amount
 * from the wallet as it goes. At a new level it stops, because gainedLevels is above 0, until
 * AcknowledgeLevels clears that. FinishXpAnimation ends the run once the time is up and no level
 * is waiting.
 */
#include "game/defs/DefLab.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/menu/MainBarScreen.h"

#include <algorithm>
#include <cmath>

// The experience on the bar: how far it is to the next level, and what that brings
namespace Tavrel
{
namespace
{
constexpr float AnimationDelay = 0.3f;
constexpr float AnimationTime = 2;
// By then the curve has covered 1 - 0.25^4, about 99.6% of the way, so the bar hardly moves any
// more.
constexpr float FillSoundTime = 1.5f;
}

void MainBarScreen::RefreshXpBar()
{
    const int level = ShowXpBar(*GetProfile(), gainedLevels);
    layout["user_currency_xp.user_currency_value"].SetText(Format("{0}", level));
    ShowXpReward(*GetProfile(), level);
}

void MainBarScreen::StartXpAnimation()
{
    const float pending = GetProfile()->wallet.GetUnshown(Currency::XP);
    if (!(pending > 0))
        return;
    const auto end = float(GetProfile()->experience.Get());
    // The profile already has the full amount: with 500 experience, 120 of it unshown, the bar
    // runs from 380 to 500.
    xpAnimation = XpAnimation{.start = end - pending, .current = end - pending, .end = end};
    gainedLevels = 0;
    layout.FireTrigger("play_bar_xp_zoom_in");
    layout.FireTrigger("play_xp_glow");
}

void MainBarScreen::UpdateXpAnimation(float seconds)
{
    // Time stands still too while a level or a popup is waiting, so the run goes on from the same
    // point.
    if (!xpAnimation || gainedLevels > 0 || Screens().IsOpenOrPending(PopupReward) ||
        Screens().IsOpenOrPending(PopupWheel))
        return;
    XpAnimation& run = *xpAnimation;
    run.delay += seconds;
    if (run.delay < AnimationDelay)
        return;
    run.elapsed += seconds;

    PlayerProfile& profile = *GetProfile();
    // Taken before the draining below, so that the difference afterwards is what this frame has
    // gained.
    const int levelBefore = profile.experience.GetLevel(true);
    const float part = std::min(run.elapsed / AnimationTime, 1.0f);
    // Fast at first, then slowing down: after half the time, 1 - 0.5^4 = 93.75% is done, which is
    // 492.5 on the way from 380 to 500.
    float reached = run.start + (run.end - run.start) * (1 - std::pow(part - 1, 4.0f));
    if (const int nextLevel = profile.experience.GetForNextLevel(true); nextLevel > 0)
        reached = std::min(reached, float(nextLevel)); // each level has its own stop
    // Only the growth since the last frame is drained, and never a negative amount.
    profile.wallet.DrainUnshown(Currency::XP, std::max(reached - run.current, 0.0f));
    run.current = std::max(reached, run.current);
    gainedLevels = profile.experience.GetLevel(true) - levelBefore;

    if (HasChanged(shownLevelUp, gainedLevels > 0))
        layout.FireTrigger(gainedLevels > 0 ? "play_xp_reward" : "stop_xp_reward");
    SetFillSound(gainedLevels == 0 && run.elapsed < FillSoundTime);
    // Even when the time is up, levels still to come each get their stop first.
    if (run.elapsed >= AnimationTime && gainedLevels == 0)
        FinishXpAnimation();
}

void MainBarScreen::FinishXpAnimation()
{
    // Removes any remainder that the draining in fractions has left.
    GetProfile()->wallet.SetUnshown(Currency::XP, 0);
    xpAnimation.reset();
    RefreshXpBar();
    layout.FireTrigger("play_bar_xp_zoom_out");
    layout.FireTrigger("stop_xp_glow");
}

void MainBarScreen::AcknowledgeLevels()
{
    // Lets UpdateXpAnimation go on; the animation itself is kept.
    gainedLevels = 0;
    RefreshXpBar();
}

void MainBarScreen::SetFillSound(bool isOn)
{
    // Called on each frame of the run, so it acts only on a change. The handle doubles as the
    // state, with 0 for silence.
    if (isOn == (fillSound != 0))
        return;
    GameSoundManager& sound = *GameSoundManager::GetInstance();
    if (fillSound)
        sound.StopSound(fillSound);
    fillSound = isOn ? sound.PlaySoundDef(GetDefs<DefLab>().resultsXpProgress.Get()) : 0;
}
}
