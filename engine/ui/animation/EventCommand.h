#pragma once

#include "engine/entity/IDString.h"

#include <vector>

namespace Tavrel::VelloUI
{
// One statement of a script: the function's name and its arguments as text.
struct EventCommand
{
    EventCommandId name;
    std::vector<DefaultId> parameters;
};
}
