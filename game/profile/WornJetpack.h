#pragma once

#include "game/defs/DefSkin.h"

namespace Tavrel
{
// How the hero's jetpack looks in a skin: the one that everybody has from the start leaves it as it is, so that a new
// jetpack is seen at once.
const DefSprite* GetWornJetpack(const DefJetpackSkin* skin);
}
