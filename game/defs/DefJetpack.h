#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefDatabase.h"

namespace Tavrel
{
// A jetpack. Its price and the costs of its upgrades are in the balancing tables.
class DefJetpack : public DefRecord
{
public:
    struct Improvements
    {
        void Bind(JsonSerializer& json);

        int kudosMin = 1;
        int kudosMax = 1;
        int health = 1; // health and attack multiply the values in the list's settings
        int cannon = 1;
    };

    void Bind(JsonSerializer& json) override;

    Improvements improvements;
    AsciiString name; // keys in the text tables
    AsciiString description;
    Picture icon;
    Picture iconMain;
    DefRef<DefSprite> coreSprite;
    Colour colour{0};
    Colour colourBoost{0};
};

class DefJetpacksList : public DefList<DefJetpack>
{
public:
    static constexpr int UpgradesPerJetpack = 28; // half of them for health, half for attack

    float GetHealth(const DefJetpack& jetpack, int level) const;
    float GetAttack(const DefJetpack& jetpack, int level) const;
    float GetKudos(const DefJetpack* jetpack, int level) const; // level -1: fully upgraded

    float minLabImprovement = 0.25f; // see DefLab::GetImprovementFactor
    int capUpgrades = 0;
    float kudosFactor = 1;
    float baseHealth = 100;
    float healthPerLevel = 10;
    float baseAttack = 1;
    float attackPerLevel = 0.1f;

private:
    void BindSettings(JsonSerializer& json) override;
};
template <>
struct DefListOf<DefJetpack>
{
    using Type = DefJetpacksList;
};
}
