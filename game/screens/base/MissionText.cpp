/*
 * Fills an amount into a mission's description, and wraps the result in a hint if the arcade is
 * unlocked but doesn't count for it.
 */
#include "game/screens/base/MissionText.h"

#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/GameSections.h"
#include "game/screens/base/Element.h"

namespace Tavrel
{
namespace
{
AsciiString Describe(const AsciiString& key, int amount, bool countsInArcade)
{
    // The finished text becomes {0} of the hint, so a translation can put its words on either
    // side.
    const AsciiString text = Format(GetGameText(key), amount);
    const bool needsHint = !countsInArcade && GetProfile()->sections.IsUnlocked(GameSection::Arcade);
    return needsHint ? Format(GetGameText("MISSION_NOT_IN_ARCADE", "{0}"), text) : text;
}
}

AsciiString DescribeMission(const DefMission& mission, int amount)
{
    return Describe(mission.description, amount, mission.CountsInArcade());
}

AsciiString DescribeMission(const DefSeasonMission& mission)
{
    // A time of 0 means the mission has none, and the required progress is the amount.
    const int amount = mission.time != 0 ? mission.time : mission.progressRequired;
    return Describe(mission.description, amount, mission.CountsInArcade());
}
}
