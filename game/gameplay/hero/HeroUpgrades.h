#pragma once

#include "game/defs/DefUpgrade.h"

namespace Tavrel
{
class JetpackHero;

// The improvements that the player chooses during a run; they end with it.
class HeroUpgrades
{
public:
    explicit HeroUpgrades(JetpackHero& hero) : hero(hero) { levels.fill(-1); }

    void Update(float seconds);                                    // once a step in flight
    bool IsDue();                                                  // true once for each part of the way to the boss
    void DrawChoices();                                            // for the display to show
    void Force(const std::array<DefRef<DefUpgrade>, 3>& upgrades); // at the next choice
    const DefUpgrade* GetChoice(int index) const;                  // null when there was nothing to draw
    void Take(const DefUpgrade& upgrade);                          // one level more
    void ApplyAll();                                               // anew, after a revive
    void DismissCompanions();                                      // they don't follow into the final boost

    int GetLevel(DefUpgrade::Type type) const { return levels[size_t(type)]; } // -1: not taken
    const DefUpgrade::Level* GetSettings(DefUpgrade::Type type) const;         // of the level taken, or null

private:
    static constexpr size_t TypeCount = size_t(DefUpgrade::Type::Panel) + 1;
    void Apply(DefUpgrade::Type type);
    void RaiseHealth();
    void ReplaceCompanion(DefUpgrade::Type type);

    JetpackHero& hero;
    std::array<int, TypeCount> levels;
    std::array<float, TypeCount> timers{};
    std::array<int, TypeCount> companions{}; // their serials
    std::array<DefRef<DefUpgrade>, 3> choices;
    bool areChoicesForced = false;
    int lastDueCount = 0;
    float baseHealth = 0; // the most that he has without an upgrade
};
}
