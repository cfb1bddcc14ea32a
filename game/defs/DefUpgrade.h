#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefDatabase.h"

namespace Tavrel
{
class DefEntity;

// An upgrade that the player can choose during a run, one level at a time.
class DefUpgrade : public DefRecord
{
public:
    enum class Type
    {
        HealthIncrease,
        AttackIncrease,
        FireRateIncrease,
        HealthDrain,
        BulletsMain,
        BulletsThrough,
        BulletsSide,
        BulletsDiagonal,
        BulletsBack,
        ShieldTime,
        ShieldMove,
        ZappersMove,
        Meteors,
        Boomerang,
        Rebound,
        RocketLauncher,
        Panel
    };
    struct Level // each type uses some of the fields
    {
        void Bind(JsonSerializer& json);

        float increment = 0;
        int uiValue = 0;
        int amount = 0;
        DefRef<DefPowerup> powerup;
        DefRef<DefEntity> entity;
        float time = 5;
    };

    void Bind(JsonSerializer& json) override;

    int GetLevelValue(int level) const; // the number to show; levels are clamped
    bool MatchesTags(const DefEntity& entity) const;

    Type type = Type::HealthIncrease;
    bool isEnabled = true;
    AsciiString name; // keys in the text tables
    AsciiString valueText;
    AsciiString description;
    Picture icon;
    std::vector<Level> levels;
    std::vector<DefRef<DefEntityTag>> tagsFilter; // what it affects; empty: everything
};

class DefUpgradesList : public DefList<DefUpgrade>
{
public:
    bool isEnabled = false;
    int upgradesPerRun = 3;
    float selectionTime = 6;
    DefRef<DefWave> wave;

private:
    void BindSettings(JsonSerializer& json) override;
};
template <>
struct DefListOf<DefUpgrade>
{
    using Type = DefUpgradesList;
};
}
