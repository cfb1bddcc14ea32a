#include "tests/support/PlayerProgress.h"

#include "game/defs/DefCollection.h"
#include "game/defs/DefFactory.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefWowMoment.h"
#include "game/profile/PlayerProfile.h"

using namespace Tavrel;

void OpenEverything(PlayerProfile& profile)
{
    profile.isOnboardingFinished = true;
    profile.facts.storyLabIndex = GetDefs<DefLab>().GetStoryLabCount();
    for (size_t i = 0; i < GameSectionCount; ++i)
        profile.SetSectionUnlocked(GameSection(i), true);
    for (const DefWowMoment& ride : GetDefs<DefWowMoment>())
        profile.SetWowMomentLevel(&ride, 0);
    for (const DefFactoryBuilding& building : GetDefs<DefFactoryBuilding>())
        profile.SetFactoryBuildingUnlocked(&building, true);
    profile.AddCurrency(Currency::Coins, 100000, EarnReason::LevelRewards);
    profile.AddStickies(500);
    profile.AddBlueprints(500);
}
