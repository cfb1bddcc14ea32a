#pragma once

#include "game/screens/base/ScreenEvent.h"
#include "game/screens/base/ScreenId.h"

namespace Tavrel
{
// For analytics: which screens the player opens, and which buttons he tries
void CountVisit(ScreenId screen);
void CountPress(ScreenId screen, const ScreenEvent& event);
}
