/*
 * Shows a building's current level beside the next one and sells the upgrade. The building comes
 * from the request that opened the popup, and each step asks the profile for its upgrade state
 * again. Show fills the layout and enables or disables buying; a press then leads to Buy, or to
 * ShowWhatIsMissing if the button is locked. After a purchase Show runs again, so the popup stays
 * open on the new level.
 */
#include "engine/core/Duration.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/factory/FactoryScreen.h"
#include "game/screens/gear/UpgradePopup.h"
#include "game/services/AnalyticsRecorder.h"

namespace Tavrel
{
namespace
{
// Upgrades the building whose plate was pressed, and compares its stock and speed with those of the next level.
class FactoryUpgradePopup final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override { Show(); }
    void OnEvent(const ScreenEvent& event) override;

    const DefFactoryBuilding* GetBuilding() const { return GetRequest<FactoryUpgradeRequest>().building; }
    void Show();
    void ShowLevel(const char* when, int level, const FactoryBuildingMeta::Level& values);
    void Buy();
    void ShowWhatIsMissing() const;

    // Coins when Show last ran. OnUpdateRunning redraws when the wallet differs from this.
    int shownCoins = 0;
    bool isSold = false; // already sold in this frame; the player hasn't seen the next price yet
};

const RegisterScreen<FactoryUpgradePopup> registration(PopupFactoryUpgrade);

void FactoryUpgradePopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    if (const DefFactoryBuilding* building = GetBuilding())
        GetAnalytics().SendDiscovery(AsciiString("building") + building->GetId());
    Show();
}

void FactoryUpgradePopup::OnUpdateRunning(float, float)
{
    isSold = false;
    if (GetProfile()->wallet.Get(Currency::Coins) != shownCoins)
        Show();
}

void FactoryUpgradePopup::Show()
{
    // Stored before the early return. Otherwise a building without a current level could make
    // OnUpdateRunning call Show in every frame.
    shownCoins = GetProfile()->wallet.Get(Currency::Coins);
    const DefFactoryBuilding* building = GetBuilding();
    const BuildingUpgrade upgrade = GetProfile()->factory.GetUpgrade(building);
    if (!upgrade.now)
        return;
    layout["building_name"].SetTextByKey(building->name);
    layout["building_description"].SetTextByKey(building->description);
    layout["building_icon"].SetPicture(building->icon);
    ShowLevel("current", upgrade.level, *upgrade.now);
    layout.FireTrigger(upgrade.next ? "upgrade_possible" : "upgrade_max");
    layout.FireTrigger(upgrade.next && !upgrade.hasLevel ? "needs_level_show" : "needs_level_hide");
    if (!upgrade.next)
        return;
    ShowLevel("next", upgrade.level + 1, *upgrade.next);
    layout["price_icon"].SetTexture(upgrade.next->isPaidWithHC ? "icon_gem.tex" : "icon_coin.tex");
    layout["buy_cost_value"].SetText(FormatThousands(upgrade.next->price));
    layout["needs_level"].SetTextByKey("FACTORY_NEEDS_LEVEL", upgrade.next->xpLevel);
    layout.FireTrigger(upgrade.CanBuy() ? "buy_enable" : "buy_disable");
}

// The text in when ends the element names: "current" fills building_level_current,
// building_stock_current and building_time_current. Levels count from 0, so level 0 is shown as 1.
void FactoryUpgradePopup::ShowLevel(const char* when, int level, const FactoryBuildingMeta::Level& values)
{
    layout[Format("building_level_{0}", when)].SetText(Format("{0}", level + 1));
    layout[Format("building_stock_{0}", when)].SetText(Format("{0}", values.capacity));
    layout[Format("building_time_{0}", when)].SetText(FormatDuration(HoursToSeconds(values.hours)));
}

void FactoryUpgradePopup::OnEvent(const ScreenEvent& event)
{
    if (event.Is("buy_pressed"))
        Buy();
    else if (event.Is("buy_pressed_locked"))
        ShowWhatIsMissing();
}

void FactoryUpgradePopup::Buy()
{
    PlayerProfile& profile = *GetProfile();
    const DefFactoryBuilding* building = GetBuilding();
    const BuildingUpgrade upgrade = profile.factory.GetUpgrade(building);
    // Two presses in one frame buy one level: the first sets isSold, and the second stops here
    // until OnUpdateRunning clears it. CanBuy is also false without a next level, so next can be
    // dereferenced below.
    if (isSold || !upgrade.CanBuy())
        return;
    isSold = true;
    profile.wallet.Spend(upgrade.next->isPaidWithHC ? Currency::HC : Currency::Coins, upgrade.next->price,
                         SpendReason::UpgradeFactoryBuilding);
    // The upgrade was read before the purchase, so level + 1 means the new level here and in the
    // report below.
    profile.factory.SetLevel(building, upgrade.level + 1);
    GetAnalytics().SendUpgrade("building_upgrade", building->GetId(), upgrade.level + 1);
    profile.RequestSave();
    layout.FireTrigger("play_upgrade");
    // Paying with HC leaves the coins unchanged, which OnUpdateRunning wouldn't notice, so the new
    // level has to be shown from here.
    Show();
}

void FactoryUpgradePopup::ShowWhatIsMissing() const
{
    const BuildingUpgrade upgrade = GetProfile()->factory.GetUpgrade(GetBuilding());
    if (!upgrade.next)
        return;
    // The player level comes first, because CanBuy stays false without it however much money there
    // is.
    if (!upgrade.hasLevel)
        Screens().ShowMessage(Format(GetGameText("FACTORY_NEEDS_LEVEL"), upgrade.next->xpLevel));
    else if (upgrade.next->isPaidWithHC)
        Screens().ShowMessage(GetGameText("FACTORY_ACTIVATE_MSG_GEMS"));
    else
        ShowMissingCoins("WOW_MESSAGE_COINS", upgrade.next->price);
}
}
}
