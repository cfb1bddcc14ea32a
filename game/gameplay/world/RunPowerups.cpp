#include "game/gameplay/world/RunPowerups.h"

#include "game/gameplay/world/GameplayWorld.h"

namespace Tavrel
{
void RunPowerups::Reset()
{
    active = pending = nullptr;
    time = 0;
    forcedDuration.reset();
    offered.clear();
}

void RunPowerups::Update(float) {}
}
