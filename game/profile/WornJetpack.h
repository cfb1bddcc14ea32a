#pragma once

#include "game/defs/DefSkin.h"

namespace Tavrel
{
class DefJetpack;

// The hero's jetpack in a skin. The skin that everybody starts with shows the jetpack itself, so that a new one is seen
// at once.
const DefSprite* GetWornJetpack(const DefJetpackSkin* skin, const DefJetpack* jetpack);
const DefSprite* GetWornJetpack(const DefJetpackSkin* skin); // with the player's jetpack
}
