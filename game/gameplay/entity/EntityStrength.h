#pragma once

namespace Tavrel
{
class DefDamage;
class DefHealth;
class GameEntity;
class GameplayWorld;
enum class EntityKind;

// Health and damage of entities. The hero's side depends on what the player owns; everything else depends on the
// laboratory, and gets stronger on the way to its boss.
float GetHeroHealth(const GameplayWorld& world);
float GetEnemyHealth(GameplayWorld& world, const DefHealth& health);
float GetHitStrength(const GameEntity& attacker, const DefDamage* damage); // null: the default damage
}
