#include "game/defs/DefWowMoment.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/Wallet.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/profile/parts/WowMoments.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/gear/PowerupUpgrade.h"
#include "game/screens/gear/RideUpgrade.h"
#include "game/screens/gear/UpgradePopup.h"
#include "game/services/AnalyticsRecorder.h"

namespace Tavrel
{
namespace
{
// Upgrades the ride whose card was pressed in the garage, for coins and blueprints.
class RideUpgradePopup final : public UpgradePopup
{
public:
    explicit RideUpgradePopup(ScreenId id) : UpgradePopup(id, {"wow", "level", "WOW_MESSAGE_COINS"}) {}

private:
    const DefWowMoment* GetRide() const { return GetRequest<RideUpgradeRequest>().ride; }

    void ShowSubject() override;
    Terms GetTerms() const override;
    Values GetValues(int level) const override;
    void Buy() override;
    bool CanSkipAnimation() const override { return true; }
};

const RegisterScreen<RideUpgradePopup> registration(PopupGarageUpgrade);

void RideUpgradePopup::ShowSubject()
{
    const DefWowMoment* ride = GetRide();
    if (!ride)
        return;
    const RideUpgrade upgrade(ride);
    if (const DefWowSkin* look = GetProfile()->wardrobe.GetWowSkin(ride))
    {
        layout["wow_name"].SetTextByKey(look->name);
        layout["wow_icon"].SetPicture(look->icon);
    }
    layout["wow_description"].SetTextByKey(ride->description);
    layout["wow_level"].SetText(Format("{0}/{1}", upgrade.blueprints, upgrade.blueprintsNeeded));
    ShowBar(upgrade.GetPercent());
}

UpgradePopup::Terms RideUpgradePopup::GetTerms() const
{
    const RideUpgrade upgrade(GetRide());
    return {upgrade.level, upgrade.price, upgrade.hasCoins, upgrade.HasBlueprints(),
            !upgrade.IsOwned() || upgrade.IsHighest()};
}

UpgradePopup::Values RideUpgradePopup::GetValues(int level) const
{
    const DefWowMoment* ride = GetRide();
    if (!ride)
        return {};
    return {ride->GetDuration(level), ride->extraKudosFactor * float(level), ride->extraCoinsFactor * float(level)};
}

void RideUpgradePopup::Buy()
{
    PlayerProfile& profile = *GetProfile();
    const DefWowMoment* ride = GetRide();
    const RideUpgrade upgrade(ride);
    profile.wallet.Spend(Currency::Coins, upgrade.price, SpendReason::UpgradeWowMoment);
    profile.materials.SpendBlueprints(upgrade.blueprintsNeeded);
    profile.wowMoments.SetLevel(ride, upgrade.level + 1);
    GetAnalytics().SendUpgrade("wow_upgrade", ride->GetId(), upgrade.level + 1);
    profile.RequestSave();
    MissionsService::GetInstance()->ReportEvent(MissionType::UpgradeWowMoment);
}
}
}
