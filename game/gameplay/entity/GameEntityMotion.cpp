#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/world/GameplayWorld.h"

// How an entity moves by itself, whatever its controller does.
namespace Tavrel
{
void GameEntity::UpdateMotion(float) {}
void GameEntity::KeepBetweenFloorAndCeiling() {}
void GameEntity::StartRecoil() {}
}
