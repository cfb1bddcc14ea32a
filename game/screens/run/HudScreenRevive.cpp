#include "game/defs/DefLab.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/PlayStatistics.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/run/HudScreen.h"

#include <algorithm>
#include <cmath>

// The hero is down. For some gems he flies on, if the player decides within a few seconds. Scripts can make that free,
// without a time limit.
namespace Tavrel
{
namespace
{
constexpr float CountdownTime = 6;
}

bool HudScreen::MayRevive() const
{
    const GameplayWorld* world = GetWorld();
    const JetpackHero* hero = GetHero();
    return hero && hero->IsDead() && world->IsInLab();
}

int HudScreen::GetRevivePrice() const
{
    const MetaTables& tables = *GetMetaTables();
    if (isOfferFree)
        return 0;
    if (GetWorld()->GetKind() == RunKind::Endless)
        return tables.endlessReviveCost;
    return tables.GetReviveCost(GetHero() ? GetHero()->GetReviveCount() : 0);
}

void HudScreen::BeginRevive()
{
    phase = Phase::Down;
    controls.Release();
    if (clip.isOn)
        return ShowClipEnd();
    const MetaTables& tables = *GetMetaTables();
    const int limit = GetWorld()->GetKind() == RunKind::Endless ? tables.endlessMaxRevives : tables.maxRevives;
    if (revivesUsed >= limit && !isReviveFree)
        return EndRun(DefAppCommand::EndReason::Die);

    isOfferFree = isReviveFree; // later changes by scripts don't affect this offer
    reviveTime = CountdownTime;
    isRevivePaid = false;
    shown.reviveSecond = {};
    shown.reviveTime = {};
    shown.gems = {};
    layout.FireTrigger(isOfferFree ? "disable_revive_time" : "enable_revive_time");
    layout["revive_cost"].SetText(Format("{0}", GetRevivePrice()));
    ShowGems();
    // New players get help and don't have to decide yet. But without enough gems, giving up is the only way on.
    const bool canPay = GetProfile()->wallet.Get(Currency::HC) >= GetRevivePrice();
    layout.FireTrigger(GetProfile()->isOnboardingFinished || !canPay ? "show_button_all" : "show_button_gems");
    layout.FireTrigger("message_revive_in");
    SetFocusTarget(layout[canPay ? "button_revive_gems" : "button_revive_ads"]);
    layout.FireTrigger("event_collect.disable");
    layout.FireTrigger("disable_player_endless");
    EnablePause(false);
}

void HudScreen::EndRevive() { reviveTime = 0; }

void HudScreen::UpdateRevive(float seconds)
{
    if (clip.isOver)
        return; // its own page waits for the player
    const JetpackHero* hero = GetHero();
    if (!hero || !hero->IsDead())
    {
        phase = Phase::Flying;
        layout.FireTrigger("message_revive_out");
        layout.FireTrigger("event_collect.enable");
        if (GetWorld()->GetKind() == RunKind::Endless)
            layout.FireTrigger("enable_player_endless");
        return EnablePause(true);
    }
    ShowGems();
    if (isRevivePaid || Screens().IsOpenOrPending(PopupInfo))
        return;
    if (!isOfferFree)
        reviveTime = std::max(reviveTime - seconds, 0.0f);
    if (const int second = int(std::ceil(reviveTime)); shown.reviveSecond.Set(second))
    {
        const DefLabsList& settings = GetDefs<DefLab>();
        if (second < int(CountdownTime))
            GameSoundManager::GetInstance()->PlaySoundDef(
                (second > 0 ? settings.reviveTimerTickDown : settings.reviveTimeUp).Get());
        layout["revive_time"].SetText(Format("{0}", second));
        layout.FireTrigger("play_revive_second");
    }
    if (shown.reviveTime.Set(reviveTime))
        layout["revive_ring"].SetAnimationTime("revive_ring", reviveTime);
    if (reviveTime <= 0)
        EndRun(DefAppCommand::EndReason::Die);
}

// Pressing twice costs only once.
void HudScreen::Revive()
{
    PlayerProfile& profile = *GetProfile();
    JetpackHero* hero = GetHero();
    const int price = GetRevivePrice();
    if (phase != Phase::Down || isRevivePaid || !hero || !hero->IsDead() || profile.wallet.Get(Currency::HC) < price)
        return;
    isRevivePaid = true;
    ++revivesUsed;
    if (price > 0)
        profile.wallet.Spend(Currency::HC, price, SpendReason::Revive);
    ++profile.statistics.revivedTimes;
    profile.RequestSave();
    hero->RequestRevive();
}

void HudScreen::ShowGems()
{
    const int gems = GetProfile()->wallet.Get(Currency::HC);
    if (!shown.gems.Set(gems))
        return;
    layout["user_hc_value"].SetText(FormatThousands(gems));
    if (isRevivePaid)
        return; // too soon for another offer
    const bool canPay = gems >= GetRevivePrice();
    layout.FireTrigger(canPay ? "button_revive_gems.revive_enable" : "button_revive_gems.revive_disable");
    const bool canGiveUp = GetProfile()->isOnboardingFinished;
    layout["revive_hint"].SetText(GetGameText(isOfferFree ? "REVIVE_HINT_FREE"
                                              : !canPay   ? "REVIVE_HINT_POOR"
                                              : canGiveUp ? "REVIVE_HINT"
                                                          : "REVIVE_HINT_TIME"));
}
}
