#pragma once

namespace Tavrel
{
constexpr int MaxUpgradeLevel = 9; // of badges, power-ups, rides and buildings; their levels count from 0
}
