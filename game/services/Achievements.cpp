/*
 * Turns the player's profile into progress numbers and unlocks trophies by them.
 * GetAchievementProgress works out its number from the profile at each call and stores nothing.
 * CheckTrophies compares it with the amount of each trophy's achievement, records in the profile
 * what is newly reached, asks for a save and reports the unlocked trophies to Game Center. A
 * trophy isn't locked again here, even if its number falls later.
 */
#include "game/services/Achievements.h"

#include "game/defs/DefCollection.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/MaxUpgradeLevel.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/ArcadeRecords.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/DailyMissions.h"
#include "game/profile/parts/EndlessRecords.h"
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/PlayStatistics.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/Research.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/profile/parts/WowMoments.h"
#include "game/services/GameCenterServices.h"

namespace Tavrel
{
namespace
{
using Type = DefAchievement::Type;

// The result of the test is added up, so true counts as 1 and false as 0. It is asked about every
// definition of the type, whether the player owns it or not.
template <typename Record, typename Test>
int Count(Test test)
{
    int count = 0;
    for (const Record& record : GetDefs<Record>())
        count += test(record);
    return count;
}

// False if the tables have no levels for it
template <typename Meta>
bool IsAtHighestLevel(const Meta* meta, int level)
{
    // Levels count from 0: with 5 levels in the table, level 4 is the highest, since 4 + 1 reaches
    // 5. A level of -1 never passes, because an empty table is ruled out first.
    return meta && !meta->levels.empty() && level + 1 >= int(meta->levels.size());
}

int CountLegendary(const PlayerProfile& profile)
{
    int count = 0;
    // Goes through the meta tables because the rarity is there. Level 0 counts as owned.
    for (const PowerupMeta& powerup : GetMetaTables()->powerups)
        count += powerup.rarity == PowerupRarity::Legendary && profile.powerups.GetLevel(powerup.powerup.Get()) >= 0;
    return count;
}
}

int GetAchievementProgress(const DefAchievement& achievement)
{
    PlayerProfile& profile = *GetProfile();
    switch (achievement.type)
    {
    case Type::ArcadeFtux:
    case Type::GameModePlay: return profile.arcade.GetTotalPlays();
    // The comparison becomes 1 or 0, so an achievement of this type needs an amount of 1. With a
    // storyLabIndex of 2, it is reached once labIndex is 3.
    case Type::CompleteLab: return profile.story.labIndex > achievement.storyLabIndex;
    case Type::DefeatEnemy: return profile.statistics.enemiesDefeated;
    case Type::PickCoins: return profile.wallet.GetLifetime(Currency::Coins).reality;
    case Type::SpendCoins: return profile.wallet.GetSpent(Currency::Coins);
    case Type::PickGems: return profile.wallet.GetLifetime(Currency::HC).reality;
    // Both currencies weigh the same: 300 coins and 20 HC make 320.
    case Type::SpendCurrency: return profile.wallet.GetSpent(Currency::Coins) + profile.wallet.GetSpent(Currency::HC);
    case Type::UsePowerup: return profile.statistics.powerupsUsed;
    case Type::UseWow: return profile.statistics.wowsUsed;
    case Type::Resurrect: return profile.statistics.revivedTimes;
    case Type::CompleteMission: return profile.missions.totalCompleted;
    case Type::UnlockFactoryBuilding:
        return Count<DefFactoryBuilding>([&](const DefFactoryBuilding& building)
                                         { return profile.factory.GetLevel(&building) >= 0; });
    case Type::MaxLevelFactoryBuilding:
        return Count<DefFactoryBuilding>(
            [&](const DefFactoryBuilding& building) {
                return IsAtHighestLevel(GetMetaTables()->FindFactoryBuilding(&building),
                                        profile.factory.GetLevel(&building));
            });
    case Type::CompleteFactoryQuest: return profile.factory.quests.timesDone;
    case Type::CompleteFactoryEvent: return profile.factory.events.timesDone;
    case Type::PlayGacha: return profile.research.GetPlays();
    case Type::CollectPowerup: return profile.powerups.CountUnlocked();
    case Type::CollectLegendaryPowerup: return CountLegendary(profile);
    // Powerups and badges are measured against one constant, while buildings and wow moments have
    // their highest level in the tables.
    case Type::MaxLevelPowerup:
        return Count<DefPowerup>([&](const DefPowerup& powerup)
                                 { return profile.powerups.GetLevel(&powerup) >= MaxUpgradeLevel; });
    case Type::CollectJetpackSkin: return profile.wardrobe.CountJetpackSkins();
    case Type::CollectHeroSkin: return profile.wardrobe.CountHeroSkins();
    case Type::TryBadge: return profile.badges.CountTried();
    case Type::MaxLevelBadge:
        return Count<DefBadge>([&](const DefBadge& badge)
                               { return profile.badges.GetLevel(&badge) >= MaxUpgradeLevel; });
    case Type::TryWow: return profile.wowMoments.GetUses(achievement.wowMoment.Get());
    case Type::MaxLevelWow:
        return Count<DefWowMoment>(
            [&](const DefWowMoment& moment) {
                return IsAtHighestLevel(GetMetaTables()->FindWowMoment(&moment), profile.wowMoments.GetLevel(&moment));
            });
    case Type::GameModePlayVariety:
        return Count<DefGameMode>([&](const DefGameMode& mode) { return profile.arcade.GetPlays(&mode) > 0; });
    // Gives a number of modes, not a score. With a record of 1000, scores of 1200, 900 and 1000
    // give 2, and the amount says how many modes are needed.
    case Type::GameModeRecord:
        return Count<DefGameMode>([&](const DefGameMode& mode)
                                  { return profile.arcade.GetScore(&mode) >= achievement.record; });
    case Type::EndlessPlay: return profile.endless.played;
    case Type::EndlessDefeatPinata: return profile.endless.defeatedPinatas;
    case Type::EndlessDefeatElite: return profile.endless.defeatedElites;
    case Type::EndlessDefeatMiniboss: return profile.endless.defeatedMinibosses;
    case Type::EndlessDefeatBoss: return profile.endless.defeatedBosses;
    }
    return 0; // unknown to this version of the program
}

void CheckTrophies()
{
    PlayerProfile& profile = *GetProfile();
    bool isAnyNew = false;
    for (const DefTrophy& trophy : GetDefs<DefTrophy>())
    {
        const DefAchievement* achievement = trophy.achievement.Get();
        // An amount of 0 would be reached by everybody at once, so such achievements are left out.
        // Progress comes last, since some types go through whole tables for it.
        if (!achievement || achievement->amount <= 0 || profile.identity.trophies.IsUnlocked(&trophy) ||
            GetAchievementProgress(*achievement) < achievement->amount)
            continue;
        profile.identity.trophies.Set(&trophy, true);
        // If one call unlocks several, the last in the order of the definitions stays here.
        profile.identity.newTrophy = &trophy;
        isAnyNew = true;
    }
    if (!isAnyNew)
        return;
    // One request covers all trophies of this call.
    profile.RequestSave();
    // Reached only after something new was unlocked, so trophies from other devices are reported
    // along with the next new one.
    if (!IsAppClip())
        for (const DefTrophy& trophy : GetDefs<DefTrophy>())
            if (profile.identity.trophies.IsUnlocked(&trophy)) // some were earned on other devices
                GameCenterServices::GetInstance().ReportAchievement(trophy.GetId());
}
}
