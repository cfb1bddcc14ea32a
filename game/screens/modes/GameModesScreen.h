#pragma once

#include "game/screens/base/ScreenId.h"

namespace Tavrel
{
struct GameModesRequest
{
    ScreenId lobby; // the mode to go on to at once
};
}
