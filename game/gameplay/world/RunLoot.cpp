#include "game/gameplay/world/RunLoot.h"

#include "game/gameplay/world/GameplayWorld.h"

namespace Tavrel
{
void RunLoot::Reset() { pending.clear(); }
void RunLoot::Update() {}
void RunLoot::Drop(Vector2, const DefLoot&) {}
void RunLoot::DropWhenGone(const GameEntity&, const DefLoot&) {}
}
