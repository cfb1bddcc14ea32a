/*
 * Works out in the constructor which level a building has, what its next level is, and whether the
 * player meets that level's experience and price.
 */
#include "game/screens/factory/BuildingUpgrade.h"

#include "game/defs/MaxUpgradeLevel.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/Wallet.h"

namespace Tavrel
{
BuildingUpgrade::BuildingUpgrade(const DefFactoryBuilding* building)
    : meta(GetMetaTables()->FindFactoryBuilding(building)), level(GetProfile()->factory.GetLevel(building))
{
    if (!meta || level < 0)
        return;
    now = meta->GetLevel(level);
    // At MaxUpgradeLevel next stays null, and both flags keep their default of false.
    next = level < MaxUpgradeLevel ? meta->GetLevel(level + 1) : nullptr;
    if (!next)
        return;
    hasLevel = GetProfile()->experience.GetLevel() >= next->xpLevel;
    hasMoney = GetProfile()->wallet.Get(next->isPaidWithHC ? Currency::HC : Currency::Coins) >= next->price;
}
}
