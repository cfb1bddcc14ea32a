#pragma once

#include "game/defs/DefUpgrade.h"

namespace Tavrel
{
class JetpackHero;

// The upgrades that the player has chosen during this run.
class HeroUpgrades
{
public:
    explicit HeroUpgrades(JetpackHero& hero) : hero(hero) { levels.fill(-1); }

    void Update(float seconds);                                    // once per step, in flight
    bool IsDue();                                                  // true once per section of the way to the boss
    void DrawChoices();                                            // for the display to show
    void Force(const std::array<DefRef<DefUpgrade>, 3>& upgrades); // at the next choice
    const DefUpgrade* GetChoice(int index) const;                  // null if there was nothing left to offer
    void Take(const DefUpgrade& upgrade);                          // adds a level
    void ApplyAll();                                               // again, after a revive
    void DismissCompanions();                                      // before the final boost

    int GetLevel(DefUpgrade::Type type) const { return levels[size_t(type)]; } // -1: not taken
    const DefUpgrade::Level* GetSettings(DefUpgrade::Type type) const; // of the current level; null if not taken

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
    float baseHealth = 0; // maximum health without upgrades
};
}
