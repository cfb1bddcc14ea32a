/*
 * Runs a popup that sells the next level of an upgrade: it compares two levels, shows what is
 * missing and plays the sale. Derived popups supply the subject, the values and the payment.
 * StartSale pays at once, but the layout keeps the old numbers until events of the animation call
 * the Show methods; the end of step 2 brings the buttons back. isSelling marks that time, and
 * makes the bar and the offer move instead of jump.
 */
#include "game/screens/gear/UpgradePopup.h"

#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
// The triggers count from 1, and a power-up without a row gets the first.
AsciiString GetRarityTrigger(const DefPowerup* powerup)
{
    const PowerupMeta* row = GetMetaTables()->FindPowerup(powerup);
    return Format("powerup_set_rarity_{0}", row ? int(row->rarity) + 1 : 1);
}

// The order of the tests matters: parts are asked before coins, so upgrade_filled means enough
// parts but too few coins.
AsciiString GetStateTrigger(const char* kind, const Upgrade& upgrade)
{
    const char* state = !upgrade.IsOwned()    ? "locked"
                        : upgrade.IsHighest() ? "max"
                        : !upgrade.HasParts() ? "upgrade_unavailable"
                        : upgrade.hasCoins    ? "upgrade_available"
                                              : "upgrade_filled";
    return Format("{0}_set_{1}", kind, state);
}

// Rounded down, so that 199 of 200 gives 99 and not a full bar; 250 of 200 is capped at 100. If
// nothing is needed, the bar is full.
float GetPercent(float amount, int needed)
{
    return needed > 0 ? std::floor(std::min(amount * 100 / float(needed), 100.0f)) : 100;
}

float GetPercent(const Upgrade& upgrade)
{
    return upgrade.IsHighest() ? 100 : GetPercent(float(upgrade.parts), upgrade.partsNeeded);
}

void ShowMissingCoins(const char* key, int price)
{
    const int missing = price - GetProfile()->wallet.Get(Currency::Coins);
    Screens().ShowMessage(Format(GetGameText(key), FormatThousands(missing)));
}

void UpgradePopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    // Cleared first, so that ShowBar and ShowOffer set their state without animation.
    isSelling = false;
    OnLanguageChanged();
    ShowOffer();
}

void UpgradePopup::OnLanguageChanged()
{
    ShowSubject();
    ShowLevel();
    ShowSeconds();
    ShowKudos();
    ShowCoins();
}

// During a sale just the target is set, and OnUpdateRunning moves the bar there. Otherwise both
// values become equal, which leaves it nothing to do.
void UpgradePopup::ShowBar(float percent)
{
    barTarget = percent;
    if (!isSelling)
        layout["powerup_bar_fill"].SetPercentageSize({barShown = percent, 0});
}

void UpgradePopup::OnUpdateRunning(float seconds, float)
{
    constexpr float PercentInSecond = 300;
    if (barShown == barTarget)
        return;
    // With a frame of 0.1 seconds the step is 30, so a bar on its way from 40 to 100 stops at 70
    // first. The clamp prevents overshooting and works downwards too.
    const float step = PercentInSecond * seconds;
    barShown += std::clamp(barTarget - barShown, -step, step);
    layout["powerup_bar_fill"].SetPercentageSize({barShown, 0});
}

void UpgradePopup::OnBack()
{
    if (!isSelling)
        ScreenBase::OnBack();
}

void UpgradePopup::ShowPrice()
{
    const Upgrade upgrade = GetUpgrade();
    if (upgrade.IsHighest())
        return; // there is none, and the last one may still be on its way out
    layout["buy_cost_value"].SetText(FormatThousands(upgrade.price));
    layout.FireTrigger(upgrade.IsAffordable() ? "buy_enable" : "buy_disable");
}

// Whether there is a next level, and what the player still needs for it
void UpgradePopup::ShowOffer()
{
    const Upgrade upgrade = GetUpgrade();
    const char* state = upgrade.IsHighest() ? "max" : upgrade.HasParts() ? "enable" : "disable";
    // At rest this gives upgrade_max or upgrade_enable, for example; during a sale,
    // play_anim_upgrade_to_max or play_anim_upgrade_to_upgrade_enable.
    if (!isSelling)
        layout.FireTrigger(Format("upgrade_{0}", state));
    else
        layout.FireTrigger(
            Format(upgrade.IsHighest() ? "play_anim_upgrade_to_{0}" : "play_anim_upgrade_to_upgrade_{0}", state));
    ShowPrice();

    if (upgrade.IsHighest() || upgrade.IsAffordable())
        layout.FireTrigger("message_disable");
    else if (upgrade.HasParts())
        layout.FireTrigger("message_coins_enable");
    else
        layout.FireTrigger(Format(upgrade.hasCoins ? "message_{0}_enable" : "message_coins_{0}_enable", names.missing));
}

// Compares this level with the next one.

void UpgradePopup::ShowValue(const char* name, const char* unit, const AsciiString& current, const AsciiString& next)
{
    layout[Format("{0}_{1}_current", names.value, name)].SetTextByKey(unit, current);
    layout[Format("{0}_{1}_next", names.value, name)].SetTextByKey(unit, next);
}

// Levels count from 0 but are shown from 1: level 3 reads 4, and the next one 5.
void UpgradePopup::ShowLevel()
{
    const Upgrade upgrade = GetUpgrade();
    ShowValue("level", "LVL", Format("{0}", upgrade.level + 1), Format("{0}", upgrade.level + 2));
    if (upgrade.IsHighest())
        layout.FireTrigger("hide_level_next");
    ShowPrice();
}

// GetValues is also asked for the level after the highest, so derived popups must be able to
// answer for it.
void UpgradePopup::ShowSeconds()
{
    const int level = GetUpgrade().level;
    ShowValue("time", "UNIT_SECOND", FormatTenths(GetValues(level).seconds),
              FormatTenths(GetValues(level + 1).seconds));
}

void UpgradePopup::ShowBonus(const char* name, float Values::*bonus)
{
    const int level = GetUpgrade().level;
    const auto inPercent = [&](int ofLevel)
    { return Format("{0}", int(std::lround(GetValues(ofLevel).*bonus * 100))); };
    ShowValue(name, "UNIT_PLUS_PERCENTAGE", inPercent(level), inPercent(level + 1));
}

void UpgradePopup::ShowKudos() { ShowBonus("kudos", &Values::kudos); }
void UpgradePopup::ShowCoins() { ShowBonus("coins", &Values::coins); }

// The sale

void UpgradePopup::StartSale()
{
    if (isSelling || !GetUpgrade().IsAffordable())
        return;
    // Set before ShowSubject, so that the bar glides to its new value, and a second press is
    // refused from here on. Buy comes before ShowSubject, which reads the new level.
    isSelling = true;
    Buy();
    ShowSubject();
    layout.FireTrigger("play_anim_upgrade_all");
    layout.FireTrigger("disable_popup_inputs");
    layout.FireTrigger("buttons_hide");
}

void UpgradePopup::OnEvent(const ScreenEvent& event)
{
    constexpr std::pair<const char*, void (UpgradePopup::*)()> Steps[] = {
        {"buy_pressed", &UpgradePopup::StartSale},
        {"anim_event_level_up", &UpgradePopup::ShowLevel},
        {"anim_event_time_up", &UpgradePopup::ShowSeconds},
        {"anim_event_kudos_up", &UpgradePopup::ShowKudos},
        {"anim_event_money_up", &UpgradePopup::ShowCoins},
        {"anim_event_upgrade_step_1_finish", &UpgradePopup::ShowOffer},
    };
    for (const auto& [name, step] : Steps)
        if (event.Is(name))
            return (this->*step)();

    if (event.Is("anim_event_upgrade_step_2_finish"))
    {
        isSelling = false;
        // Without this, a skip would carry over into the animations after this sale.
        SetFastMode(false);
        layout.FireTrigger("buttons_show");
        layout.FireTrigger("enable_popup_inputs");
    }
    else if (event.Is("skip_pressed") && isSelling && CanSkipAnimation())
        SetFastMode(true);
    else if (event.Is("buy_pressed_locked") && GetUpgrade().HasParts() && !GetUpgrade().hasCoins)
        ShowMissingCoins(names.coinsMessage, GetUpgrade().price);
}
}
