#include "game/gameplay/hero/HeroWeapon.h"

#include "game/gameplay/hero/JetpackHero.h"

namespace Tavrel
{
void HeroWeapon::Update(float) {}
}
