/*
 * Keeps a level per upgrade type and carries out the types that need action here. IsDue says when
 * to offer a choice, DrawChoices picks three, and Take raises a level and passes the type to
 * Apply. Update spawns the timed ones, while the weapon reads its own types through GetSettings.
 * The arrays are indexed by type.
 */
#include "game/gameplay/hero/HeroUpgrades.h"

#include "engine/core/Random.h"
#include "game/defs/DefSkin.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/world/RunScore.h"

#include <algorithm>
#include <numeric>

namespace Tavrel
{
namespace
{
using Type = DefUpgrade::Type;

constexpr Type TimedTypes[] = {Type::ShieldTime, Type::Meteors, Type::Boomerang, Type::Rebound, Type::Panel};
constexpr Type Companions[] = {Type::RocketLauncher, Type::ZappersMove};

const DefUpgrade* Find(Type type)
{
    for (const DefUpgrade& upgrade : GetDefs<DefUpgrade>())
        if (upgrade.type == type)
            return &upgrade;
    return nullptr;
}
}

// A level beyond the last one falls back to the last. Null also covers a type without a definition
// or without levels, so callers must check.
const DefUpgrade::Level* HeroUpgrades::GetSettings(Type type) const
{
    const int level = GetLevel(type);
    const DefUpgrade* const upgrade = level < 0 ? nullptr : Find(type);
    return upgrade && !upgrade->levels.empty() ? &upgrade->levels[std::min(size_t(level), upgrade->levels.size() - 1)]
                                               : nullptr;
}

// The choice

bool HeroUpgrades::IsDue()
{
    constexpr int LastShare = 90; // percent of the way to the boss, where the last one comes
    const DefUpgradesList& upgrades = GetDefs<DefUpgrade>();
    // Integer division: 4 upgrades a run give sections of 22 percent. More than 90 would give 0,
    // which must not reach the division below.
    const int step = upgrades.isEnabled && upgrades.upgradesPerRun > 0 ? LastShare / upgrades.upgradesPerRun : 0;
    if (step == 0)
        return false;
    const int count = hero.GetWorld().GetScore().GetLabProgress() / step;
    // Starting from TypeCount cancels the -1 of each type not taken. Two types at levels 0 and 1
    // make 3 upgrades taken.
    const int taken = std::accumulate(levels.begin(), levels.end(), int(TypeCount));
    // The exchange comes first, so the section is noted even when the answer is no, and is not
    // reported again in the next step.
    return count != std::exchange(lastDueCount, count) && count > taken;
}

void HeroUpgrades::Force(const std::array<DefRef<DefUpgrade>, 3>& upgrades)
{
    choices = upgrades;
    areChoicesForced = true;
}

void HeroUpgrades::DrawChoices()
{
    if (std::exchange(areChoicesForced, false))
        return;
    std::vector<const DefUpgrade*> candidates;
    for (const DefUpgrade& upgrade : GetDefs<DefUpgrade>())
        if (upgrade.isEnabled && GetLevel(upgrade.type) < int(upgrade.levels.size()) - 1)
            candidates.push_back(&upgrade);
    choices = {};
    if (candidates.empty())
        return;
    for (size_t i = 0; i < choices.size(); ++i)
    {
        size_t drawn = Random::GetGlobal().NextBelow(uint32_t(candidates.size()));
        const auto isChosen = [&] { return std::count(choices.begin(), choices.begin() + i, candidates[drawn]) > 0; };
        // With three or more candidates, a repeat moves on to the next free one. With fewer,
        // repeats are allowed, or the loop might never end.
        while (candidates.size() >= choices.size() && isChosen())
            drawn = (drawn + 1) % candidates.size();
        choices[i] = candidates[drawn];
    }
}

const DefUpgrade* HeroUpgrades::GetChoice(int index) const
{
    return choices[size_t(std::clamp(index, 0, int(choices.size()) - 1))].Get();
}

// Applying them. Most types are only read by others, such as the weapon.

void HeroUpgrades::Take(const DefUpgrade& upgrade)
{
    int& level = levels[size_t(upgrade.type)];
    level = std::min(level + 1, int(upgrade.levels.size()) - 1);
    Apply(upgrade.type);
    if (hero.GetSkin())
        hero.GetEntity().attachments.Play(hero.GetSkin()->effect);
}

void HeroUpgrades::ApplyAll()
{
    for (const DefUpgrade& upgrade : GetDefs<DefUpgrade>())
        if (GetLevel(upgrade.type) >= 0)
            Apply(upgrade.type);
}

void HeroUpgrades::Apply(Type type)
{
    if (std::find(std::begin(Companions), std::end(Companions), type) != std::end(Companions))
        ReplaceCompanion(type);
    else if (type == Type::HealthIncrease)
        RaiseHealth();
}

void HeroUpgrades::ReplaceCompanion(Type type)
{
    // A level may bring a different entity, so the old companion goes before the new one is
    // spawned. Serial 0 means none.
    int& companion = companions[size_t(type)];
    if (GameEntity* old = hero.GetWorld().Find(companion))
        old->Remove();
    const DefUpgrade::Level* const settings = GetSettings(type);
    GameEntity* const spawned =
        settings ? hero.GetEntity().SpawnChild(settings->entity.Get(), EntityKind::HeroExtra) : nullptr;
    companion = spawned ? spawned->GetSerial() : 0;
}

void HeroUpgrades::RaiseHealth()
{
    GameEntity& entity = hero.GetEntity();
    if (baseHealth == 0)
        baseHealth = entity.GetMaxHealth();
    const DefUpgrade::Level* const settings = GetSettings(Type::HealthIncrease);
    // Reckoned from the base and not from the present maximum, so repeated calls do not add up.
    // With a base of 100, increments of 20 and then 50 give 120 and 150, and the second gain is
    // 30.
    const float raised = baseHealth * (1 + (settings ? settings->increment : 0) / 100);
    const float gain = raised - entity.GetMaxHealth();
    entity.SetMaxHealth(raised);
    entity.AddHealth(gain);
}

void HeroUpgrades::Update(float seconds)
{
    if (!GetDefs<DefUpgrade>().isEnabled)
        return;
    for (const Type type : TimedTypes)
    {
        const DefUpgrade::Level* const settings = GetSettings(type);
        float& left = timers[size_t(type)];
        // The timer of a type not taken stays at 0, so a new upgrade spawns its entity in the
        // first step after it is taken.
        if (!settings || (left -= seconds) > 0)
            continue;
        left = settings->time;
        hero.GetEntity().SpawnChild(settings->entity.Get(), EntityKind::HeroExtra);
    }
}

void HeroUpgrades::DismissCompanions()
{
    // The levels stay, so ApplyAll would bring the companions back.
    for (const Type type : Companions)
        if (GameEntity* companion = hero.GetWorld().Find(std::exchange(companions[size_t(type)], 0)))
            companion->Remove();
}
}
