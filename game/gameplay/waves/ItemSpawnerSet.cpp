#include "game/gameplay/waves/ItemSpawnerSet.h"

#include "game/gameplay/world/GameplayWorld.h"

namespace Tavrel
{
void ItemSpawnerSet::Update(float) {}
}
