/*
 * Supplies the power-up side of the shared upgrade popup: what to show, what the next level costs,
 * what each level gives and how the purchase is booked. The power-up comes from the request the
 * popup was opened with, and its upgrade state is read from the profile whenever it's needed, so
 * nothing is stored here that could go stale.
 */
#include "game/defs/DefPowerup.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/gear/UpgradePopup.h"
#include "game/services/AnalyticsRecorder.h"

namespace Tavrel
{
namespace
{
// Upgrades the power-up whose card was pressed, for coins and cards of the same power-up.
class PowerupCardPopup final : public UpgradePopup
{
public:
    explicit PowerupCardPopup(ScreenId id) : UpgradePopup(id, {"powerup", "cards", "POWERUP_MESSAGE_COINS"}) {}

private:
    const DefPowerup* GetPowerup() const { return GetRequest<PowerupUpgradeRequest>().powerup; }

    void ShowSubject() override;
    Upgrade GetUpgrade() const override { return GetProfile()->powerups.GetUpgrade(GetPowerup()); }
    Values GetValues(int level) const override;
    void Buy() override;
    bool CanSkipAnimation() const override;
};

const RegisterScreen<PowerupCardPopup> registration(PopupPowerupUpgrade);

void PowerupCardPopup::ShowSubject()
{
    // A request may come without a power-up, as null is its default. The layout is then left as it
    // is.
    const DefPowerup* powerup = GetPowerup();
    if (!powerup)
        return;
    const Upgrade upgrade = GetUpgrade();
    layout["powerup_name"].SetText(powerup->name);
    layout["powerup_description"].SetText(powerup->description);
    layout["powerup_icon"].SetPicture(powerup->icon);
    layout.FireTrigger(GetRarityTrigger(powerup));
    layout["powerup_cards"].SetText(Format("{0}/{1}", upgrade.parts, upgrade.partsNeeded));
    ShowBar(GetPercent(upgrade));
    layout.FireTrigger(upgrade.HasParts() ? "bar_set_complete" : "bar_set_incomplete");
}

UpgradePopup::Values PowerupCardPopup::GetValues(int level) const
{
    const DefPowerup* powerup = GetPowerup();
    if (!powerup)
        return {};
    // The duration is looked up per level, while the two bonuses grow in proportion to it: a
    // factor of 0.1 gives 0 at level 0 and 0.3 at level 3.
    return {powerup->GetDuration(level), powerup->extraKudosFactor * float(level),
            powerup->extraCoinsFactor * float(level)};
}

void PowerupCardPopup::Buy()
{
    PlayerProfile& profile = *GetProfile();
    const DefPowerup* powerup = GetPowerup();
    // A copy taken before anything changes. Price, cards and level all belong to the same upgrade,
    // and level + 1 means the same for the profile and for the analytics, even after SetLevel.
    // This method checks neither coins nor cards, so the upgrade has to be affordable when it's
    // called.
    const Upgrade upgrade = GetUpgrade();
    profile.wallet.Spend(Currency::Coins, upgrade.price, SpendReason::PowerupUpgrade);
    profile.powerups.RemoveCards(powerup, upgrade.partsNeeded);
    profile.powerups.SetLevel(powerup, upgrade.level + 1);
    profile.RequestSave();
    MissionsService::GetInstance()->ReportEvent(MissionType::UpgradePowerup);
    GetAnalytics().SendPowerupUpgrade(*GetMetaTables()->FindPowerup(powerup), upgrade.level + 1);
}

// The story shows the first upgrade, so the player has to see all of it.
bool PowerupCardPopup::CanSkipAnimation() const
{
    // If no checkpoint is set up, the animation can be skipped from the start.
    const DefSeqTrigger* checkpoint = GameProperties::Get().skipPowerupsCheckpoint.Get();
    return !checkpoint || GetProfile()->HasAchievedCheckpoint(checkpoint);
}
}
}
