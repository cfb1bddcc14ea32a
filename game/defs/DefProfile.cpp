/*
 * Maps the JSON of a starting profile to DefProfile, and the settings beside the profiles to
 * DefProfilesList. The file groups values into nested objects that the class keeps flat, so the
 * lambdas passed to json.Object fill members of the profile itself. The four lists of owned things
 * share one template, StartLevel, whose key for the record depends on its type.
 */
#include "game/defs/DefProfile.h"

#include "game/defs/DefLab.h"

namespace Tavrel
{
template <typename T>
void DefProfile::StartLevel<T>::Bind(JsonSerializer& json)
{
    constexpr bool IsBuilding = std::is_same_v<T, DefFactoryBuilding>;
    // The key follows from T at compile time: StartLevel<DefWowMoment> uses "wow_moment". Badges
    // are the fallback, so a new record type needs its own case here or it will share "badge".
    constexpr const char* Key = IsBuilding                        ? "factory_building"
                                : std::is_same_v<T, DefPowerup>   ? "powerup"
                                : std::is_same_v<T, DefWowMoment> ? "wow_moment"
                                                                  : "badge";
    json.Field(Key, record);
    json.Field("upgrade", level);
    // Other types skip the key, so their isUnlocked stays true.
    if constexpr (IsBuilding)
        json.Field("unlocked", isUnlocked);
}

void DefProfile::Bind(JsonSerializer& json)
{
    json.Field("num_unlocked_jetpacks", numUnlockedJetpacks);
    json.Field("num_purchased_jetpacks", numPurchasedJetpacks);
    json.Field("selected_jetpack", selectedJetpack);
    json.Object("jetpack_upgrade",
                [this](JsonSerializer& upgrade)
                {
                    upgrade.Field("health_level", healthLevel);
                    upgrade.Field("cannon_level", cannonLevel);
                });
    // Each list lies two levels deep: powerups is the list "powerups" inside the object
    // "powerup_upgrades".
    const auto progress = [&json](const char* key, const char* listKey, auto& list)
    { json.Object(key, [&](JsonSerializer& inner) { inner.List(listKey, list); }); };
    progress("powerup_upgrades", "powerups", powerups);
    progress("wow_moment_upgrades", "wow_moments", wowMoments);
    progress("badge_upgrades", "badges", badges);
    progress("factory_building_upgrades", "factory_buildings", factoryBuildings);
    json.Object("currencies",
                [this](JsonSerializer& currencies)
                {
                    currencies.Field("coins", coins);
                    currencies.Field("hc", hc);
                    currencies.Field("xp", xp);
                });
    json.Field("energy", energy);
    json.Field("story_lab_idx", storyLabIndex);
    json.Field("kudos", kudos);
    json.Field("checkpoint", checkpoint);
    json.Field("save_allowed", isSaveAllowed);
    json.Field("factory_event_discovery", hasDiscoveredFactoryEvent);
    json.References("achieved_checkpoints", achievedCheckpoints, "checkpoint");
}

int DefProfile::GetStoryLabIndex() const { return std::clamp(storyLabIndex, 0, GetDefs<DefLab>().GetStoryLabCount()); }

void DefProfilesList::BindSettings(JsonSerializer& json)
{
    json.Field("start_profile", startProfile);
    json.Field("appclip_profile", appClipProfile);
    json.Unused({"support_full_profile"});
}
}
