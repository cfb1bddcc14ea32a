#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
class Random;

// A badge that the hero can wear. It makes runs a little easier in one way.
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
    enum class StatMode // how screens show its value
    {
        Value,
        Shown
    };

    static const DefBadge* FindFirst(Type type); // null without one

    void Bind(JsonSerializer& json) override;
    float GetValue(int level) const;                  // the value in a run, without the random spread
    float DrawValue(int level, Random& random) const; // with a random spread, never below 0
    int GetShownValue(int level) const;               // for screens

    Type type = Type::Magnet;
    AsciiString name; // keys in the text tables
    AsciiString description;
    Picture icon;
    float min = 0; // value at level 0
    float max = 0; // value at the highest level
    float spread = 0;
    StatMode statMode = StatMode::Value;
    float shownMin = 0;
    float shownMax = 0;
    EntityEffectAttachment effect;
    DamageElement resistance = DamageElement::Basic;
    std::vector<DefRef<DefEntity>> gems; // one of them replaces a coin
    DefRef<DefEntity> criticalEntity;
};
}
