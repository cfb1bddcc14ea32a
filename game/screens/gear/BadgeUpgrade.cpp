/*
 * Gathers the coin price and up to three material costs of a badge's next level in the
 * constructor, and compares them with what the player owns.
 */
#include "game/screens/gear/BadgeUpgrade.h"

#include "game/defs/DefBadge.h"
#include "game/defs/MaxUpgradeLevel.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/Wallet.h"

#include <algorithm>

namespace Tavrel
{
BadgeUpgrade::BadgeUpgrade(const DefBadge* badge) : level(GetProfile()->badges.GetLevel(badge))
{
    constexpr int MaxMaterials = 3;
    const PlayerProfile& profile = *GetProfile();
    const MetaTables& tables = *GetMetaTables();
    const BadgeMeta* meta = tables.FindBadge(badge);
    // Without metadata both flags stay false, so IsAffordable is false too.
    if (!meta)
        return;
    price = tables.GetBadgeCoinCost(*meta, level);
    // An index without a cost adds nothing, so materials ends up with 0 to 3 entries. With none,
    // all_of gives true and only the coins decide.
    for (int i = 0; i < MaxMaterials; ++i)
        if (const std::optional<MaterialCost> cost = tables.GetBadgeMaterialCost(*meta, level, i))
            materials.push_back(*cost);
    hasCoins = profile.wallet.Get(Currency::Coins) >= price;
    hasMaterials =
        std::all_of(materials.begin(), materials.end(),
                    [&](const MaterialCost& cost) { return profile.materials.Get(cost.material) >= cost.amount; });
}

bool BadgeUpgrade::IsHighest() const { return level >= MaxUpgradeLevel; }
}
