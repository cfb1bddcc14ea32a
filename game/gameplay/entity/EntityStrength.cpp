/*
 * Computes health and damage from the player's loadout on the hero's side, and from the laboratory
 * and the state of the waves for enemies. GetHitStrength chooses by the attacker's kind; whatever
 * is neither a Run entity nor on the hero's side hits with 1. GetLabFactor is the shared base for
 * enemies, and only its health value follows the laboratory's progress. No result is stored here,
 * so each one holds for the moment of the call.
 */
#include "game/gameplay/entity/EntityStrength.h"

#include "game/defs/DefAmount.h"
#include "game/defs/DefBadge.h"
#include "game/defs/DefJetpack.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/HeroUpgrades.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/BossRush.h"
#include "game/gameplay/waves/WaveDifficulty.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/RunScore.h"

#include <cmath>

namespace Tavrel
{
namespace
{
enum class Enemies
{
    Health, // grows on the way to the boss
    Damage  // doesn't, because players learn what a touch costs
};

// The laboratory's factor for its enemies. During rides, it only depends on the player's jetpack.
float GetLabFactor(GameplayWorld& world, Enemies value)
{
    const DefLab* lab = world.GetLab();
    const WaveDirector& waves = world.GetWaves();
    if (!lab)
        return value == Enemies::Health ? waves.GetBossRush().GetEnemyHealthFactor() : 1;
    const bool isEndless = world.GetKind() == RunKind::Endless;
    // Health and damage get the same factor here, and an upgrade level below 1 counts as 1.
    if (waves.GetWowMoment())
        return lab->GetImprovementFactor(std::max(lab->GetUpgradeLevel(isEndless), 1),
                                         world.GetLoadout().GetJetpackIndex() + 1);

    const WaveDifficulty& difficulty = waves.GetDifficulty();
    const DifficultyControl& settings = difficulty.GetSettings();
    const float progress = value == Enemies::Health ? float(world.GetScore().GetLabProgress()) / 100 : 0;
    // Progress moves the percentage from the low value to the high one: 80 and 120 give 100 half
    // way. Damage stays at the low one, because its progress is 0.
    const float rise = float(settings.enemiesMultiplierLowPercent) * (1 - progress) +
                       float(settings.enemiesMultiplierLowPercentMax) * progress;
    const float mercy = 1 - float(difficulty.GetReviveReduction()) / 100;
    // For players who put off the boss, and for endless runs, which it ends sooner or later
    const float late = std::pow(1.05f, float(difficulty.GetWavesBeyondLimit()));
    // With an improvement of 10, 150 percent, a rise of 100, mercy of 0.8 and no late waves, this
    // is 10 * 1.5 * 1 * 0.8 = 12.
    return float(lab->enemyImprovement) * float(settings.enemiesMultiplierPercent) / 100 * rise / 100 * mercy * late;
}

float GetHeroAttack(GameplayWorld& world, EntityKind kind)
{
    const Loadout& loadout = world.GetLoadout();
    if (!loadout.jetpack)
        return 1;
    const float factor = kind == EntityKind::HeroSpecial ? 1 : world.GetPowerups().GetAttackFactor();
    // Badge and upgrade add up before they multiply: 20 and 10 percent make 130 percent, not 132.
    float percent = 100 + loadout.GetBadgeValue(DefBadge::Type::ExtraDamage);
    if (JetpackHero* hero = world.GetHeroController())
        if (const DefUpgrade::Level* upgrade = hero->GetUpgrades().GetSettings(DefUpgrade::Type::AttackIncrease))
            percent += upgrade->increment;
    return GetDefs<DefJetpack>().GetAttack(*loadout.jetpack, loadout.cannonLevel) * factor * percent / 100;
}
}

float GetHeroHealth(const GameplayWorld& world)
{
    const Loadout& loadout = world.GetLoadout();
    if (!loadout.jetpack)
        return 1;
    return GetDefs<DefJetpack>().GetHealth(*loadout.jetpack, loadout.healthLevel) *
           (1 + loadout.GetBadgeValue(DefBadge::Type::ExtraHealth) / 100);
}

float GetEnemyHealth(GameplayWorld& world, const DefHealth& health)
{
    // At least 1, so that a small factor can't create an enemy without health.
    return std::max(float(health.amount) * GetLabFactor(world, Enemies::Health), 1.0f);
}

float GetHitStrength(const GameEntity& attacker, const DefDamage* damage)
{
    GameplayWorld& world = attacker.GetWorld();
    if (attacker.GetKind() == EntityKind::Run)
        return damage ? float(damage->amount) * GetLabFactor(world, Enemies::Damage) : 1;
    if (!IsHeroSide(attacker.GetKind()))
        return 1;

    float strength = GetHeroAttack(world, attacker.GetKind());
    // The minimum of 1 keeps weak enemies from weakening the attack.
    if (attacker.growsWithEnemies)
        strength *= std::max(GetLabFactor(world, Enemies::Health), 1.0f);
    const DefBadge* badge = DefBadge::FindFirst(DefBadge::Type::CriticalDamage);
    if (attacker.GetKind() == EntityKind::Hero && badge && badge->criticalEntity == attacker.GetDefinition())
        strength *= 1 + world.GetLoadout().GetValue(*badge) / 100;
    return strength;
}
}
