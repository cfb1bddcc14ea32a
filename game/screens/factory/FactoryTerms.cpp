/*
 * Computes a building's current and next level with the conditions for buying it, and answers two
 * lookups: the id of the running quest and the player level that unlocks a building.
 */
#include "game/screens/factory/FactoryTerms.h"

#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/FactoryQuests.h"
#include "game/profile/parts/Wallet.h"

namespace Tavrel
{
BuildingTerms::BuildingTerms(const DefFactoryBuilding* building)
    : meta(GetMetaTables()->FindFactoryBuilding(building)), level(GetProfile()->factory.GetLevel(building))
{
    if (!meta || level < 0)
        return;
    now = meta->GetLevel(level);
    // Level 8 still has a next level, 9. At 9 next stays null and both flags stay false.
    next = level < HighestLevel ? meta->GetLevel(level + 1) : nullptr;
    if (!next)
        return;
    hasLevel = GetProfile()->experience.GetLevel() >= next->xpLevel;
    hasMoney = GetProfile()->wallet.Get(next->isPaidWithHC ? Currency::HC : Currency::Coins) >= next->price;
}

AsciiString GetRunningQuestId()
{
    const FactoryQuestSlot* running = GetProfile()->factory.quests.GetRunning();
    return running && running->quest ? running->quest->GetId() : AsciiString();
}

int GetXpLevelFor(const DefFactoryBuilding& building)
{
    const XpLevelMeta* level = GetMetaTables()->FindXpLevelWithReward(RewardType::Building, building.GetId().View(), 0);
    // The row's level counts from 0, so a reward in row 4 gives 5. That leaves 0 free to mean that
    // no level unlocks the building.
    return level ? level->level + 1 : 0;
}
}
