#pragma once

#include "game/screens/base/ScreenId.h"

namespace Tavrel
{
struct GameModesRequest
{
    ScreenId lobby; // opens at once
};
}
