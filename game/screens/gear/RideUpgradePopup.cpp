/*
 * Puts one ride into the shared upgrade popup: UpgradePopup runs the screen and the sale, and asks
 * here for the texts, the bonus values and the payment itself. The ride comes from the request,
 * and its progress is read from the profile on each call, so after Buy the same methods give the
 * new level.
 */
#include "game/defs/DefWowMoment.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/Wallet.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/profile/parts/WowMoments.h"
#include "game/screens/base/GameScreenManager.h"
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
    Upgrade GetUpgrade() const override { return GetProfile()->wowMoments.GetUpgrade(GetRide()); }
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
    // UpgradePopup calls this again right after Buy, so the parts and the bar then show the
    // progress towards the following level.
    const Upgrade upgrade = GetUpgrade();
    if (const DefWowSkin* look = GetProfile()->wardrobe.GetWowSkin(ride))
    {
        layout["wow_name"].SetText(look->name);
        layout["wow_icon"].SetPicture(look->icon);
    }
    layout["wow_description"].SetText(ride->description);
    layout["wow_level"].SetText(Format("{0}/{1}", upgrade.parts, upgrade.partsNeeded));
    ShowBar(GetPercent(upgrade));
}

// Levels count from 0, so the first one has no extra kudos or coins. With a factor of 0.05, level
// 2 gives 0.1, shown as 10 percent.
UpgradePopup::Values RideUpgradePopup::GetValues(int level) const
{
    const DefWowMoment* ride = GetRide();
    if (!ride)
        return {};
    return {ride->GetDuration(level), ride->extraKudosFactor * float(level), ride->extraCoinsFactor * float(level)};
}

// StartSale has already checked IsAffordable. The upgrade is copied before paying, so the price,
// the parts and the new level come from the state before the sale.
void RideUpgradePopup::Buy()
{
    PlayerProfile& profile = *GetProfile();
    const DefWowMoment* ride = GetRide();
    const Upgrade upgrade = GetUpgrade();
    profile.wallet.Spend(Currency::Coins, upgrade.price, SpendReason::UpgradeWowMoment);
    profile.materials.SpendBlueprints(upgrade.partsNeeded);
    profile.wowMoments.SetLevel(ride, upgrade.level + 1);
    GetAnalytics().SendUpgrade("wow_upgrade", ride->GetId(), upgrade.level + 1);
    profile.RequestSave();
    MissionsService::GetInstance()->ReportEvent(MissionType::UpgradeWowMoment);
}
}
}
