#include "game/gameplay/hero/HeroUpgrades.h"

#include "game/gameplay/hero/JetpackHero.h"

namespace Tavrel
{
void HeroUpgrades::Force(const std::array<DefRef<DefUpgrade>, 3>& upgrades)
{
    choices = upgrades;
    areChoicesForced = true;
}
}
