#pragma once

#include "game/defs/DefMission.h"

namespace Tavrel
{
// What a mission asks for. Players who know the arcade also read when its games don't count.
AsciiString DescribeMission(const DefMission& mission, int amount);
AsciiString DescribeMission(const DefSeasonMission& mission);
}
