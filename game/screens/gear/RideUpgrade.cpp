/*
 * Reads the price of a ride's next level and the player's means into a snapshot, and works out
 * which level opens a look. Later payments don't change a snapshot, so it must be made anew after
 * them.
 */
#include "game/screens/gear/RideUpgrade.h"

#include "game/defs/DefWowMoment.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/Wallet.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/profile/parts/WowMoments.h"
#include "game/screens/gear/PowerupUpgrade.h"

#include <algorithm>

namespace Tavrel
{
// A ride not owned yet has a level below 0, so its price is that of level 0. hasCoins compares
// with price, which must therefore be declared before it.
RideUpgrade::RideUpgrade(const DefWowMoment* moment)
    : meta(GetMetaTables()->FindWowMoment(moment)), level(GetProfile()->wowMoments.GetLevel(moment)),
      blueprints(GetProfile()->materials.GetBlueprints()),
      blueprintsNeeded(meta ? meta->GetXpNeeded(std::max(level, 0)) : 0),
      price(meta ? meta->GetCost(std::max(level, 0)) : 0), hasCoins(GetProfile()->wallet.Get(Currency::Coins) >= price)
{
}

float RideUpgrade::GetPercent() const
{
    return IsHighest() || blueprintsNeeded < 1 ? 100 : Tavrel::GetPercent(float(blueprints), blueprintsNeeded);
}

// Counts the earlier released looks of the same ride: none gives level 0, one gives 3, two give 7.
int GetLevelOfLook(const DefWowSkin& skin)
{
    constexpr int LevelsBetweenLooks = 4;
    int place = 0;
    for (const DefWowSkin& other : GetDefs<DefWowSkin>())
    {
        if (&other == &skin)
            break;
        place += other.wowMoment == skin.wowMoment.Get() && other.isReleased;
    }
    return place == 0 ? 0 : place * LevelsBetweenLooks - 1;
}

bool IsLookOpen(const DefWowSkin& skin)
{
    const PlayerProfile& profile = *GetProfile();
    return profile.wardrobe.IsUnlocked(&skin) ||
           profile.wowMoments.GetLevel(skin.wowMoment.Get()) >= GetLevelOfLook(skin);
}
}
