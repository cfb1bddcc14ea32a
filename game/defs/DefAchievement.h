/*
 * Describes an achievement as the content defines it: a type, an amount and, for a few types, one
 * setting more. Bind connects the fields with the files, and code that uses them has to look at
 * the type first.
 */
#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
class DefAchievement : public DefRecord
{
public:
    // Matched by position with the list of names beside Bind, so inserting or moving a value here
    // means the same change there.
    enum class Type
    {
        ArcadeFtux,
        CompleteLab,
        DefeatEnemy,
        PickCoins,
        SpendCoins,
        PickGems,
        SpendCurrency,
        UsePowerup,
        UseWow,
        Resurrect,
        CompleteMission,
        UnlockFactoryBuilding,
        MaxLevelFactoryBuilding,
        CompleteFactoryQuest,
        CompleteFactoryEvent,
        PlayGacha,
        CollectPowerup,
        CollectLegendaryPowerup,
        MaxLevelPowerup,
        CollectJetpackSkin,
        CollectHeroSkin,
        TryBadge,
        MaxLevelBadge,
        TryWow,
        MaxLevelWow,
        GameModePlay,
        GameModePlayVariety,
        GameModeRecord,
        EndlessPlay,
        EndlessDefeatPinata,
        EndlessDefeatElite,
        EndlessDefeatMiniboss,
        EndlessDefeatBoss
    };

    void Bind(JsonSerializer& json) override;

    Type type = Type::ArcadeFtux;
    int amount = 0;
    int storyLabIndex = 0;          // only for CompleteLab
    int record = 0;                 // only for GameModeRecord
    DefRef<DefWowMoment> wowMoment; // only for TryWow
};
}
