/*
 * Builds the texts that tell which jetpack and how many upgrades a laboratory asks for. The two
 * public descriptions only choose a text key, by whether the jetpack is unlocked, selected or in
 * need of upgrades; Describe then decides whether there is anything to say and fills in the
 * values.
 */
#include "game/screens/base/LabRequirement.h"

#include "game/defs/DefLab.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/screens/base/Element.h"
#include "game/screens/menu/LevelSections.h"

namespace Tavrel
{
namespace
{
AsciiString Describe(const DefLab& lab, const char* text)
{
    constexpr int New = 2; // a new jetpack shows one upgrade of health, and one of attack
    const JetpackProgress& own = GetProfile()->jetpacks;
    const int upgrades = own.GetHealthLevel() + own.GetCannonLevel();
    const DefJetpack* required = lab.requiredJetpack.Get();
    if (!required || lab.IsEnough(own.GetSelectedIndex(), upgrades))
        return {};
    // With 14 upgrades required and 2 owned, the values are 16 and 4, as both sides count the two
    // of a new jetpack.
    return Format(GetGameText(text), GetGameText(lab.bossName), GetGameText(required->name),
                  lab.requiredJetpackUpgrades + New, upgrades + New,
                  GetXpLevelFor(GetDefs<DefJetpack>().IndexOf(required)));
}

bool IsJetpackUnlocked(const DefLab& lab)
{
    // Jetpacks unlock in the order of their table: with 3 unlocked, indices 0 to 2 pass.
    return GetDefs<DefJetpack>().IndexOf(lab.requiredJetpack.Get()) < GetProfile()->jetpacks.GetNumUnlocked();
}
}

AsciiString DescribeRequirement(const DefLab& lab)
{
    const bool needsUpgrades = lab.requiredJetpackUpgrades > 0;
    return Describe(lab, !IsJetpackUnlocked(lab) ? "LAB_FEARS_LATER"
                         : needsUpgrades         ? "LAB_FEARS"
                                                 : "LAB_NEEDS_JETPACK");
}

// Without the jetpack, nothing is said about its upgrades: the player would take them for those of the one that he has.
AsciiString DescribeRequirementBriefly(const DefLab& lab)
{
    const bool hasJetpack = GetProfile()->jetpacks.GetSelected() == lab.requiredJetpack.Get();
    return Describe(lab, hasJetpack ? "LAB_NEEDS" : IsJetpackUnlocked(lab) ? "LAB_NEEDS_JETPACK" : "LAB_NEEDS_LATER");
}

int GetXpLevelFor(int jetpack)
{
    // The ids count from 1, the index from 0: index 0 asks for jetpack_1.
    return GetOpeningLevel(RewardType::Jetpack, Format("jetpack_{0}", jetpack + 1).View());
}
}
