#pragma once

namespace Tavrel
{
class DefDamage;
class DefHealth;
class GameEntity;
class GameplayWorld;
enum class EntityKind;

// How much entities can take, and how hard they hit. The hero's side is as strong as what the player owns; everybody
// else is as strong as the laboratory wants it, and gets stronger on the way to its boss.
float GetHeroHealth(const GameplayWorld& world);
float GetEnemyHealth(GameplayWorld& world, const DefHealth& health);
float GetHitStrength(const GameEntity& attacker, const DefDamage* damage); // null: the hit has no strength of its own
}
