#pragma once

#include "engine/core/AsciiString.h"

namespace Tavrel
{
struct TipsRequest
{
    AsciiString group = "info_powerups"; // of the popup's layout
};
}
