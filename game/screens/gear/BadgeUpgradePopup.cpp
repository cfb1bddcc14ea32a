/*
 * Shows a badge's current and next values with the price of the upgrade, and carries out the
 * purchase. The badge comes from the request that opened the popup, and its price and flags are
 * worked out again for each display and press. Buy takes the payment, raises the level and asks
 * for a save before it redraws the popup and the badge list. A press on the locked button explains
 * what is missing instead.
 */
#include "game/defs/DefBadge.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/gear/BadgesScreen.h"
#include "game/screens/gear/UpgradePopup.h"
#include "game/services/AnalyticsRecorder.h"

namespace Tavrel
{
namespace
{
// Upgrades the badge whose card was pressed, for coins and materials.
class BadgeUpgradePopup final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override;
    void OnLanguageChanged() override { ShowBadge(); }
    void OnEvent(const ScreenEvent& event) override;

    const DefBadge* GetBadge() const { return GetRequest<BadgeUpgradeRequest>().badge; }
    void ShowBadge();
    void Buy();
};

const RegisterScreen<BadgeUpgradePopup> registration(PopupBadgeUpgrade);

void BadgeUpgradePopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    ShowBadge();
}

void BadgeUpgradePopup::ShowBadge()
{
    const DefBadge* badge = GetBadge();
    if (!badge)
        return;
    const BadgeUpgrade upgrade = GetProfile()->badges.GetUpgrade(badge);
    layout["badge_name"].SetTextByKey(badge->name);
    layout["badge_icon"].SetPicture(badge->icon);
    // Levels count from 0, so level 0 is shown as 1. The badge's values take the stored level,
    // without this shift.
    layout["badge_level"].SetTextByKey("LEVEL", upgrade.level + 1);
    layout["badge_description"].SetTextByKey(badge->description, badge->GetShownValue(upgrade.level));
    layout["badge_value_current"].SetText(Format("{0}", badge->GetShownValue(upgrade.level)));
    layout["badge_value_next"].SetText(Format("{0}", badge->GetShownValue(upgrade.level + 1)));
    ShowBadgePrice(layout, upgrade);
    // The layout has a separate price element in each of the two buttons. Both are filled, so the
    // price is right whichever of them is visible.
    for (const char* button : {"buy", "too_dear"})
        layout[button]["buy_cost_value"].SetText(FormatThousands(upgrade.price));
    // The highest level is tested first, so upgrade_max fires there whatever the player can
    // afford.
    layout.FireTrigger(upgrade.IsHighest() ? "upgrade_max" : upgrade.IsAffordable() ? "buy_enable" : "buy_disable");
}

void BadgeUpgradePopup::Buy()
{
    const DefBadge* badge = GetBadge();
    const BadgeUpgrade upgrade = GetProfile()->badges.GetUpgrade(badge);
    if (!upgrade.IsAffordable())
        return;
    PlayerProfile& profile = *GetProfile();
    profile.wallet.Spend(Currency::Coins, upgrade.price, SpendReason::BadgeUpgrade);
    for (const MaterialCost& cost : upgrade.GetMaterials())
        profile.materials.Spend(cost.material, cost.amount, SpendReason::BadgeUpgrade);
    // The upgrade was read before the payment, so level + 1 is the new stored level: 0 becomes 1,
    // which ShowBadge then displays as 2.
    profile.badges.SetLevel(badge, upgrade.level + 1);
    profile.RequestSave();
    GetAnalytics().SendUpgrade("badge_upgrade", badge->GetId(), upgrade.level + 1);
    GameSoundManager::GetInstance()->PlaySound("uiBadgeUnlock");
    layout.FireTrigger("play_upgrade");
    ShowBadge();
    BadgesScreen::GetOpen()->RefreshList();
}

void BadgeUpgradePopup::OnEvent(const ScreenEvent& event)
{
    if (event.Is("buy_pressed"))
        Buy();
    else if (event.Is("buy_pressed_locked"))
    {
        const BadgeUpgrade upgrade = GetProfile()->badges.GetUpgrade(GetBadge());
        // The locked button means that coins or materials are short, so a player with enough coins
        // must lack materials. If both are short, the coins are named first.
        if (upgrade.hasCoins)
            Screens().ShowMessage(GetGameText("BADGE_MESSAGE_MATERIALS"));
        else
            ShowMissingCoins("POWERUP_MESSAGE_COINS", upgrade.price);
        GameSoundManager::GetInstance()->PlaySound("uiNeedCurrency");
    }
}
}
}
