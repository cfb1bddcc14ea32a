#include "game/screens/base/LabRequirement.h"

#include "game/defs/DefLab.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/screens/base/Element.h"

namespace Tavrel
{
namespace
{
AsciiString Describe(const DefLab& lab, const char* text)
{
    const JetpackProgress& own = GetProfile()->jetpacks;
    const int upgrades = own.GetHealthLevel() + own.GetCannonLevel();
    const DefJetpack* required = lab.requiredJetpack.Get();
    if (!required || lab.IsEnough(own.GetSelectedIndex(), upgrades))
        return {};
    return Format(GetGameText(text), GetGameText(lab.bossName), GetGameText(required->name),
                  lab.requiredJetpackUpgrades, upgrades);
}
}

AsciiString DescribeRequirement(const DefLab& lab) { return Describe(lab, "LAB_FEARS"); }

// Without the jetpack, nothing is said about its upgrades: the player would take them for those of the one that he has.
AsciiString DescribeRequirementBriefly(const DefLab& lab)
{
    const bool hasJetpack = GetProfile()->jetpacks.GetSelected() == lab.requiredJetpack.Get();
    return Describe(lab, hasJetpack ? "LAB_NEEDS" : "LAB_NEEDS_JETPACK");
}
}
