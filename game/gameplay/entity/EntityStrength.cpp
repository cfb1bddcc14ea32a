#include "game/gameplay/entity/EntityStrength.h"

#include "game/defs/DefAmount.h"
#include "game/defs/DefBadge.h"
#include "game/defs/DefJetpack.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/HeroUpgrades.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/RunScore.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/JetpackProgress.h"

#include <cmath>

namespace Tavrel
{
namespace
{
bool DoBadgesCount(const GameplayWorld& world) { return !world.GetGameMode() && world.GetKind() != RunKind::BossRush; }
bool DoUpgradesCount(const GameplayWorld& world) { return world.IsStoryRun(); }

float GetBadgePercent(const GameplayWorld& world, DefBadge::Type type)
{
    const DefBadge* badge = DoBadgesCount(world) ? DefBadge::FindFirst(type) : nullptr;
    return badge ? GetProfile()->badges.GetValue(badge) : 0;
}

enum class Enemies
{
    Health, // grows on the way to the boss
    Damage  // doesn't, because players learn what a touch costs
};

// The laboratory's factor for its enemies. During rides, and in modes without a way to a boss, it only depends on the
// player's jetpack.
float GetLabFactor(GameplayWorld& world, Enemies value)
{
    const DefLab* lab = world.GetLab();
    if (!lab)
        return 1;
    const bool isEndless = world.GetKind() == RunKind::Endless;
    const WaveDirector& waves = world.GetWaves();
    if (world.GetGameMode() || waves.GetWowMoment() || world.GetKind() == RunKind::BossRush)
        return lab->GetImprovementFactor(std::max(lab->GetUpgradeLevel(isEndless), 1),
                                         GetProfile()->jetpacks.GetSelectedIndex() + 1);

    const DifficultyControl& difficulty = waves.GetDifficulty();
    const float progress = value == Enemies::Health ? float(world.GetScore().GetLabProgress()) / 100 : 0;
    const float rise = float(difficulty.enemiesMultiplierLowPercent) * (1 - progress) +
                       float(difficulty.enemiesMultiplierLowPercentMax) * progress;
    const float mercy = 1 - float(waves.GetReviveReduction()) / 100;
    // For players who put off the boss, and for endless runs, which it ends sooner or later
    const float late = std::pow(1.035f, float(waves.GetWavesBeyondLimit()));
    return float(lab->enemyImprovement) * float(difficulty.enemiesMultiplierPercent) / 100 * rise / 100 * mercy * late;
}

float GetHeroAttack(GameplayWorld& world, EntityKind kind)
{
    const PlayerProfile& profile = *GetProfile();
    const DefJetpack* jetpack = profile.jetpacks.GetSelected();
    if (!jetpack)
        return 1;
    const int level = DoUpgradesCount(world) ? profile.jetpacks.GetCannonLevel() : 0;
    const float factor =
        kind == EntityKind::HeroSpecial ? 1 : world.GetPowerups().GetAttackFactor(kind == EntityKind::HeroExtra);
    float percent = 100 + GetBadgePercent(world, DefBadge::Type::ExtraDamage);
    if (JetpackHero* hero = world.GetHeroController())
        if (const DefUpgrade::Level* upgrade = hero->GetUpgrades().GetSettings(DefUpgrade::Type::AttackIncrease))
            percent += upgrade->increment;
    return GetDefs<DefJetpack>().GetAttack(*jetpack, level) * factor * percent / 100;
}
}

float GetHeroHealth(const GameplayWorld& world)
{
    const PlayerProfile& profile = *GetProfile();
    const DefJetpack* jetpack = profile.jetpacks.GetSelected();
    if (!jetpack)
        return 1;
    const int level = DoUpgradesCount(world) ? profile.jetpacks.GetHealthLevel() : 0;
    return GetDefs<DefJetpack>().GetHealth(*jetpack, level) *
           (1 + GetBadgePercent(world, DefBadge::Type::ExtraHealth) / 100);
}

float GetEnemyHealth(GameplayWorld& world, const DefHealth& health)
{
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
    if (attacker.growsWithEnemies)
        strength *= std::max(GetLabFactor(world, Enemies::Health), 1.0f);
    const DefBadge* badge = DoBadgesCount(world) ? DefBadge::FindFirst(DefBadge::Type::CriticalDamage) : nullptr;
    if (attacker.GetKind() == EntityKind::Hero && badge && badge->criticalEntity == attacker.GetDefinition())
        strength *= 1 + GetProfile()->badges.GetValue(badge) / 100;
    return strength;
}
}
