#include "game/services/Achievements.h"

#include "game/defs/DefCollection.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/profile/PlayerProfile.h"
#include "game/services/GameCenterServices.h"

namespace Tavrel
{
namespace
{
using Type = DefAchievement::Type;

template <typename Record, typename Test>
int Count(Test test)
{
    int count = 0;
    for (const Record& record : GetDefs<Record>())
        count += test(record);
    return count;
}

// Of what the tables have levels for
template <typename Meta>
bool IsAtHighestLevel(const Meta* meta, int level)
{
    return meta && !meta->levels.empty() && level + 1 >= int(meta->levels.size());
}

int CountLegendary(const PlayerProfile& profile)
{
    int count = 0;
    for (const PowerupMeta& powerup : GetMetaTables()->powerups)
        count += powerup.rarity == PowerupRarity::Legendary && profile.GetPowerupLevel(powerup.powerup.Get()) >= 0;
    return count;
}
}

int GetAchievementProgress(const DefAchievement& achievement)
{
    PlayerProfile& profile = *GetProfile();
    const ProfileFacts& facts = profile.facts;
    switch (achievement.type)
    {
    case Type::ArcadeFtux:
    case Type::GameModePlay: return profile.GetTotalGameModePlays();
    case Type::CompleteLab: return facts.storyLabIndex > achievement.storyLabIndex;
    case Type::DefeatEnemy: return facts.enemiesDefeated;
    case Type::PickCoins: return profile.GetLifetimeCurrency(Currency::Coins).reality;
    case Type::SpendCoins: return profile.GetSpentCurrency(Currency::Coins);
    case Type::PickGems: return profile.GetLifetimeCurrency(Currency::HC).reality;
    case Type::SpendCurrency: return profile.GetSpentCurrency(Currency::Coins) + profile.GetSpentCurrency(Currency::HC);
    case Type::UsePowerup: return facts.powerupsUsed;
    case Type::UseWow: return facts.wowsUsed;
    case Type::Resurrect: return facts.revivedTimes;
    case Type::CompleteMission: return profile.missions.totalCompleted;
    case Type::UnlockFactoryBuilding:
        return Count<DefFactoryBuilding>([&](const DefFactoryBuilding& building)
                                         { return profile.GetFactoryBuildingLevel(&building) >= 0; });
    case Type::MaxLevelFactoryBuilding:
        return Count<DefFactoryBuilding>(
            [&](const DefFactoryBuilding& building)
            {
                return IsAtHighestLevel(GetMetaTables()->FindFactoryBuilding(&building),
                                        profile.GetFactoryBuildingLevel(&building));
            });
    case Type::CompleteFactoryQuest: return facts.factoryQuestsDone;
    case Type::CompleteFactoryEvent: return facts.factoryEventsDone;
    case Type::PlayGacha: return profile.GetGachaPlays();
    case Type::CollectPowerup: return profile.CountUnlockedPowerups();
    case Type::CollectLegendaryPowerup: return CountLegendary(profile);
    case Type::MaxLevelPowerup:
        return Count<DefPowerup>([&](const DefPowerup& powerup)
                                 { return profile.GetPowerupLevel(&powerup) >= DefPowerup::MaxLevel; });
    case Type::CollectJetpackSkin: return profile.CountUnlockedJetpackSkins();
    case Type::CollectHeroSkin: return profile.CountUnlockedHeroSkins();
    case Type::TryBadge: return profile.CountTriedBadges();
    case Type::MaxLevelBadge:
        return Count<DefBadge>([&](const DefBadge& badge)
                               { return profile.GetBadgeLevel(&badge) >= DefBadge::MaxLevel; });
    case Type::TryWow: return profile.GetWowMomentUses(achievement.wowMoment.Get());
    case Type::MaxLevelWow:
        return Count<DefWowMoment>(
            [&](const DefWowMoment& moment)
            { return IsAtHighestLevel(GetMetaTables()->FindWowMoment(&moment), profile.GetWowMomentLevel(&moment)); });
    case Type::GameModePlayVariety:
        return Count<DefGameMode>([&](const DefGameMode& mode)
                                  { return profile.GetGameModeLifetimePlayed(&mode) > 0; });
    case Type::GameModeRecord:
        return Count<DefGameMode>([&](const DefGameMode& mode)
                                  { return profile.GetGameModeScore(&mode) >= achievement.record; });
    case Type::EndlessPlay: return facts.endlessPlayed;
    case Type::EndlessDefeatPinata: return facts.endlessPinatas;
    case Type::EndlessDefeatElite: return facts.endlessElites;
    case Type::EndlessDefeatMiniboss: return facts.endlessMinibosses;
    case Type::EndlessDefeatBoss: return facts.endlessBosses;
    }
    return 0; // of a kind that the content alone knows
}

void CheckTrophies()
{
    PlayerProfile& profile = *GetProfile();
    bool isAnyNew = false;
    for (const DefTrophy& trophy : GetDefs<DefTrophy>())
    {
        const DefAchievement* achievement = trophy.achievement.Get();
        if (!achievement || achievement->amount <= 0 || profile.IsTrophyUnlocked(&trophy) ||
            GetAchievementProgress(*achievement) < achievement->amount)
            continue;
        profile.SetTrophyUnlocked(&trophy, true);
        if (!IsAppClip())
            GameCenterServices::GetInstance().ReportAchievement(trophy.GetId());
        isAnyNew = true;
    }
    if (isAnyNew)
        profile.RequestSave();
}
}
