/*
 * Works out how far a power-up is from its next level, as a snapshot of tables and profile that
 * doesn't follow later changes, and gives cards their rarity trigger and bar percentage.
 */
#include "game/screens/gear/PowerupUpgrade.h"

#include "engine/core/Format.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/MaxUpgradeLevel.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/Wallet.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
PowerupUpgrade::PowerupUpgrade(const DefPowerup* powerup)
    : meta(GetMetaTables()->FindPowerup(powerup)), level(GetProfile()->powerups.GetLevel(powerup)),
      cards(GetProfile()->powerups.GetCards(powerup))
{
    // A power-up without a table row keeps the defaults: no cards needed, price 0 and hasCoins
    // false.
    if (!meta)
        return;
    cardsNeeded = GetMetaTables()->GetDuplicatesNeeded(*meta, level);
    price = GetMetaTables()->GetPowerupUpgradeCost(*meta, level);
    hasCoins = GetProfile()->wallet.Get(Currency::Coins) >= price;
}

bool PowerupUpgrade::IsHighest() const { return level >= MaxUpgradeLevel; }

float PowerupUpgrade::GetPercent() const { return IsHighest() ? 100 : Tavrel::GetPercent(float(cards), cardsNeeded); }

AsciiString GetRarityTrigger(const PowerupMeta* powerup)
{
    return Format("powerup_set_rarity_{0}", powerup ? int(powerup->rarity) + 1 : 1);
}

float GetPercent(float amount, int needed)
{
    // Rounded down, so 299 of 300 cards give 99 and the bar isn't full too early. If none are
    // needed the result is 0, without a division.
    return needed > 0 ? std::floor(std::min(amount * 100 / float(needed), 100.0f)) : 0;
}
}
