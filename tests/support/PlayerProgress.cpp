/*
 * Sets the progress of a profile directly, so that a test can reach late parts of the game without
 * playing up to them. Sections, wow moments and factory buildings are set by walking the enum or
 * the definitions, so newly defined ones are included without a change here.
 */
#include "tests/support/PlayerProgress.h"

#include "game/defs/DefCollection.h"
#include "game/defs/DefFactory.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefWowMoment.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "game/profile/parts/WowMoments.h"

using namespace Tavrel;

void OpenEverything(PlayerProfile& profile)
{
    profile.isOnboardingFinished = true;
    // The index becomes the number of story labs, which is one past the last if counted from 0.
    profile.story.labIndex = GetDefs<DefLab>().GetStoryLabCount();
    for (size_t i = 0; i < GameSectionCount; ++i)
        profile.sections.SetUnlocked(GameSection(i), true);
    for (const DefWowMoment& ride : GetDefs<DefWowMoment>())
        profile.wowMoments.SetLevel(&ride, 0);
    for (const DefFactoryBuilding& building : GetDefs<DefFactoryBuilding>())
        profile.factory.SetUnlocked(&building, true);
    profile.wallet.Add(Currency::Coins, 100000, EarnReason::LevelRewards);
    profile.materials.AddStickies(500);
    profile.materials.AddBlueprints(500);
}
