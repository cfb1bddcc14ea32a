/*
 * Runs the HUD's side of the revive offer. BeginRevive sets the page up once, UpdateRevive
 * refreshes it until the offer is over, and Revive takes the payment. The offer itself lives in
 * the RunRevival of the GameplayController; the HUD remembers in "shown" what it last displayed,
 * so that texts, sounds and triggers go out when a value changes and not on every update.
 */
#include "engine/platform/ios/AppEventHub.h"
#include "game/defs/DefLab.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/PlayStatistics.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/run/HudScreen.h"

#include <cmath>

// The hero is down. For some gems he flies on, if the player decides within a few seconds. Scripts can make that free,
// without a time limit.
namespace Tavrel
{
RunRevival& HudScreen::GetRevival() { return GameplayController::GetInstance()->GetRevival(); }

void HudScreen::SetReviveFree(bool isFree) { GetRevival().isNextFree = isFree; }

bool HudScreen::IsDown() const
{
    // Without a clip, the offer decides. With one, a finished run or a dead hero counts as down.
    if (!clip.isOn)
        return GetRevival().IsOffered();
    return GetWorld()->GetOutcome() != RunOutcome::Running || (GetHero() && GetHero()->IsDead());
}

void HudScreen::BeginRevive()
{
    phase = Phase::Down;
    controls.Release();
    if (clip.isOn)
        return ShowClipEnd();
    const RunRevival& revival = GetRevival();
    // Forgetting the last values makes the first Set of each return true. Otherwise a second
    // revival with the same number of gems would leave the button and hint as they were.
    shown.reviveSecond = {};
    shown.reviveTime = {};
    shown.gems = {};
    layout.FireTrigger(revival.IsFree() ? "disable_revive_time" : "enable_revive_time");
    layout["revive_cost"].SetText(Format("{0}", revival.GetPrice()));
    ShowGems();
    // New players get help and don't have to decide yet. But without enough gems, giving up is the only way on.
    const bool canPay = GetProfile()->wallet.Get(Currency::HC) >= revival.GetPrice();
    layout.FireTrigger(GetProfile()->isOnboardingFinished || !canPay ? "show_button_all" : "show_button_gems");
    layout.FireTrigger("message_revive_in");
    ShowReviveTime();
    if (revival.IsFree())
        SetFocusTarget(layout["button_revive_gems"]); // which otherwise needs a direction: nobody pays by tapping on
    layout.FireTrigger("event_collect.disable");
    layout.FireTrigger("disable_player_endless");
    EnablePause(false);
}

void HudScreen::UpdateRevive()
{
    if (clip.isOver)
        return; // its own page waits for the player
    RunRevival& revival = GetRevival();
    // The offer is over, so this undoes what BeginRevive switched off. It had disabled both panels
    // whatever the run, so here each comes back only where it belongs: the event counter with a
    // current season, the player panel in endless runs.
    if (!revival.IsOffered())
    {
        phase = Phase::Flying;
        layout.FireTrigger("message_revive_out");
        if (GetProfile()->seasons.GetCurrent())
            layout.FireTrigger("event_collect.enable");
        if (GetWorld()->GetKind() == RunKind::Endless)
            layout.FireTrigger("enable_player_endless");
        return EnablePause(true);
    }
    ShowGems();
    // Set anew on each update, so closing the popup or returning to the app lifts the hold without
    // further code. While held or accepted, the displayed time stands still.
    revival.isHeld = Screens().IsOpenOrPending(PopupInfo) || !GetAppEventHub().isActive;
    if (!revival.IsAccepted() && !revival.isHeld)
        ShowReviveTime();
}

void HudScreen::ShowReviveTime()
{
    const float timeLeft = GetRevival().GetTimeLeft();
    // Rounded up, so 2.3 seconds left show as 3, and 0 appears only when the time is used up.
    if (const int second = int(std::ceil(timeLeft)); shown.reviveSecond.Set(second))
    {
        const DefLabsList& settings = GetDefs<DefLab>();
        // The full time at the start makes no sound. Lower seconds tick, and 0 plays the time-up
        // sound instead.
        if (second < int(RunRevival::Time))
            GameSoundManager::GetInstance()->PlaySoundDef(
                (second > 0 ? settings.reviveTimerTickDown : settings.reviveTimeUp).Get());
        layout["revive_time"].SetText(Format("{0}", second));
        layout.FireTrigger("play_revive_second");
    }
    // The ring follows the exact time, so it moves between the whole seconds too.
    if (shown.reviveTime.Set(timeLeft))
        layout["revive_ring"].SetAnimationTime("revive_ring", timeLeft);
}

// Pressing twice costs only once.
void HudScreen::Revive()
{
    PlayerProfile& profile = *GetProfile();
    RunRevival& revival = GetRevival();
    const int price = revival.GetPrice();
    if (!revival.IsOffered() || revival.IsAccepted() || profile.wallet.Get(Currency::HC) < price)
        return;
    // The price was read before this call, so the amount spent is the one that was checked against
    // the wallet.
    revival.Accept(*GetWorld());
    // A price of 0 books no spending, but the revival still counts in the statistics and is saved.
    if (price > 0)
        profile.wallet.Spend(Currency::HC, price, SpendReason::Revive);
    ++profile.statistics.revivedTimes;
    profile.RequestSave();
}

void HudScreen::ShowGems()
{
    const int gems = GetProfile()->wallet.Get(Currency::HC);
    if (!shown.gems.Set(gems))
        return;
    layout["user_hc_value"].SetText(FormatThousands(gems));
    const RunRevival& revival = GetRevival();
    // Paying changes the number of gems, which brings us here again. The number is updated, but
    // the button and hint stay.
    if (revival.IsAccepted())
        return; // too soon for another offer
    const bool canPay = gems >= revival.GetPrice();
    layout.FireTrigger(canPay ? "button_revive_gems.revive_enable" : "button_revive_gems.revive_disable");
    const bool canGiveUp = GetProfile()->isOnboardingFinished;
    // The order matters: a free revival comes before the question of gems. With a price of 10 and
    // 8 gems the hint is the poor one, whether or not the player may give up.
    layout["revive_hint"].SetText(GetGameText(revival.IsFree() ? "REVIVE_HINT_FREE"
                                              : !canPay        ? "REVIVE_HINT_POOR"
                                              : canGiveUp      ? "REVIVE_HINT"
                                                               : "REVIVE_HINT_TIME"));
}
}
