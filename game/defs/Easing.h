#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
float ApplyEase(Ease ease, float share); // of the way, from the share of the time; both 0 to 1
}
