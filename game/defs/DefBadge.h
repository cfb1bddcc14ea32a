#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
class Random;

// Worn by the hero; makes every run a little easier in one way.
class DefBadge : public DefRecord
{
public:
    enum class Type
    {
        Magnet,
        Gemology,
        Resistance,
        ExtraHealth,
        ExtraDamage,
        CriticalDamage,
        FireRate,
        InitialCoins
    };
    enum class StatMode // the numbers that the screens show
    {
        Value,
        Shown
    };
    static constexpr int MaxLevel = 9;

    static const DefBadge* FindFirst(Type type); // null when there is none

    void Bind(JsonSerializer& json) override;
    float GetValue(int level) const;                  // what counts in a run, without its spread
    float DrawValue(int level, Random& random) const; // with its spread, never below 0
    float GetShownValue(int level) const;             // what the screens say

    Type type = Type::Magnet;
    AsciiString name; // keys of the text tables
    AsciiString description;
    Picture icon;
    float min = 0; // at level 0
    float max = 0; // at the highest
    float spread = 0;
    StatMode statMode = StatMode::Value;
    float shownMin = 0;
    float shownMax = 0;
    EntityEffectAttachment effect;
    DamageElement resistance = DamageElement::Basic;
    std::vector<DefRef<DefEntity>> gems; // one of them takes a coin's place
    DefRef<DefEntity> criticalEntity;
};
}
