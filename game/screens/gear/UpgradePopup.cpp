#include "game/screens/gear/UpgradePopup.h"

#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
void ShowMissingCoins(const char* key, int price)
{
    const int missing = price - GetProfile()->wallet.Get(Currency::Coins);
    Screens().ShowMessage(Format(GetGameText(key), FormatThousands(missing)));
}

void UpgradePopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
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
    const Terms terms = GetTerms();
    if (terms.isHighest)
        return; // there is none, and the last one may still be on its way out
    layout["buy_cost_value"].SetText(FormatThousands(terms.price));
    layout.FireTrigger(terms.hasOthers && terms.hasCoins ? "buy_enable" : "buy_disable");
}

// Whether there is a next level, and what the player still needs for it
void UpgradePopup::ShowOffer()
{
    const Terms terms = GetTerms();
    const char* state = terms.isHighest ? "max" : terms.hasOthers ? "enable" : "disable";
    if (!isSelling)
        layout.FireTrigger(Format("upgrade_{0}", state));
    else
        layout.FireTrigger(
            Format(terms.isHighest ? "play_anim_upgrade_to_{0}" : "play_anim_upgrade_to_upgrade_{0}", state));
    ShowPrice();

    if (terms.isHighest || (terms.hasOthers && terms.hasCoins))
        layout.FireTrigger("message_disable");
    else if (terms.hasOthers)
        layout.FireTrigger("message_coins_enable");
    else
        layout.FireTrigger(Format(terms.hasCoins ? "message_{0}_enable" : "message_coins_{0}_enable", names.missing));
}

// Compares this level with the next one.

void UpgradePopup::ShowValue(const char* name, const char* unit, const AsciiString& current, const AsciiString& next)
{
    layout[Format("{0}_{1}_current", names.value, name)].SetTextByKey(unit, current);
    layout[Format("{0}_{1}_next", names.value, name)].SetTextByKey(unit, next);
}

void UpgradePopup::ShowLevel()
{
    const Terms terms = GetTerms();
    ShowValue("level", "LVL", Format("{0}", terms.level + 1), Format("{0}", terms.level + 2));
    if (terms.isHighest)
        layout.FireTrigger("hide_level_next");
    ShowPrice();
}

void UpgradePopup::ShowSeconds()
{
    const int level = GetTerms().level;
    ShowValue("time", "UNIT_SECOND", FormatTenths(GetValues(level).seconds),
              FormatTenths(GetValues(level + 1).seconds));
}

void UpgradePopup::ShowBonus(const char* name, float Values::*bonus)
{
    const int level = GetTerms().level;
    const auto inPercent = [&](int ofLevel)
    { return Format("{0}", int(std::lround(GetValues(ofLevel).*bonus * 100))); };
    ShowValue(name, "UNIT_PLUS_PERCENTAGE", inPercent(level), inPercent(level + 1));
}

void UpgradePopup::ShowKudos() { ShowBonus("kudos", &Values::kudos); }
void UpgradePopup::ShowCoins() { ShowBonus("coins", &Values::coins); }

// The sale

void UpgradePopup::StartSale()
{
    const Terms terms = GetTerms();
    if (isSelling || terms.isHighest || !terms.hasOthers || !terms.hasCoins)
        return;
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
        SetFastMode(false);
        layout.FireTrigger("buttons_show");
        layout.FireTrigger("enable_popup_inputs");
    }
    else if (event.Is("skip_pressed") && isSelling && CanSkipAnimation())
        SetFastMode(true);
    else if (event.Is("buy_pressed_locked") && GetTerms().hasOthers && !GetTerms().hasCoins)
        ShowMissingCoins(names.coinsMessage, GetTerms().price);
}
}
