#pragma once

#include "engine/core/AsciiString.h"

namespace Tavrel
{
struct TipsRequest
{
    AsciiString group = "info_powerups"; // one of the layout's groups
};
}
