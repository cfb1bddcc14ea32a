/*
 * Binds jetpacks to JSON and works out their health, attack and kudos at an upgrade level. A
 * jetpack holds only whole multipliers and a kudos range; the list's settings hold the base values
 * and the growth for each level, so the getters combine both.
 */
#include "game/defs/DefJetpack.h"

namespace Tavrel
{
void DefJetpack::Improvements::Bind(JsonSerializer& json)
{
    json.Field("kudos_min", kudosMin, NotNegative);
    json.Field("kudos_max", kudosMax, NotNegative);
    json.Field("health", health, NotNegative);
    json.Field("cannon", cannon, NotNegative);
}

void DefJetpack::Bind(JsonSerializer& json)
{
    json.Field("improvements", improvements);
    json.Field("name", name);
    json.Field("description", description);
    json.Field("icon", icon.texture);
    json.Field("atlas", icon.atlas);
    json.Field("icon_main", iconMain.texture);
    json.Field("atlas_main", iconMain.atlas);
    json.Field("core_sprite", coreSprite);
    // Keys that the files may contain but that have no field here.
    json.Unused({"core_skin", "core_anim_popup", "core_anim_upgrade"});
    json.Field("color", colour);
    json.Field("color_boost", colourBoost);
}

// The multiplier applies to the base and the growth alike. With the initial settings, health 2 at
// level 3 gives 2 * (100 + 3 * 10) = 260.
float DefJetpacksList::GetHealth(const DefJetpack& jetpack, int level) const
{
    return float(jetpack.improvements.health) * (baseHealth + float(level) * healthPerLevel);
}

float DefJetpacksList::GetAttack(const DefJetpack& jetpack, int level) const
{
    return float(jetpack.improvements.cannon) * (baseAttack + float(level) * attackPerLevel);
}

// Moves from kudosMin at level 0 to kudosMax at level 28. Without a jetpack the result is 1, and
// kudosFactor isn't applied.
float DefJetpacksList::GetKudos(const DefJetpack* jetpack, int level) const
{
    if (!jetpack)
        return 1;
    const int least = jetpack->improvements.kudosMin;
    // A maximum below the minimum counts as no range, so kudos never fall with the level.
    const int range = std::max(0, jetpack->improvements.kudosMax - least);
    const int reached = level < 0 ? UpgradesPerJetpack : level;
    // The division is between integers and drops the fraction, so it must come after the
    // multiplication. With a range of 1 to 8, level 10 gives 10 * 7 / 28 + 1 = 3 before the
    // factor.
    return float(reached * range / UpgradesPerJetpack + least) * kudosFactor;
}

void DefJetpacksList::BindSettings(JsonSerializer& json)
{
    json.Field("min_lab_improvement", minLabImprovement);
    json.Field("cap_upgrades", capUpgrades);
    json.Field("kudos_factor", kudosFactor, NotNegative);
    json.Field("base_health", baseHealth, NotNegative);
    json.Field("health_per_level", healthPerLevel, NotNegative);
    json.Field("base_attack", baseAttack, NotNegative);
    json.Field("attack_per_level", attackPerLevel, NotNegative);
}
}
