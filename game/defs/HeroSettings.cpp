/*
 * Maps the hero's settings to the keys of a JSON object. The same calls read and write, depending
 * on the serializer's mode, and nested parts have a Bind of their own. Two key tables turn the
 * enumerators of HeroEvent and HeroAnim into keys by position. A key that the file lacks leaves
 * the default in place, so a misspelt key here goes unnoticed unless the serializer reads strictly
 * and reports the one that nothing has read.
 */
#include "game/defs/HeroSettings.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// In the order of HeroEvent, since Bind pairs them by index: entry 12, "on_health_drain", belongs
// to HealthDrain. Swapping two keys would exchange their effects without an error.
constexpr const char* EventKeys[] = {"on_die_basic",
                                     "on_die_electric",
                                     "on_die_fire",
                                     "on_die_ice",
                                     "on_die_poison",
                                     "on_die_toxic",
                                     "on_damage_received_basic",
                                     "on_damage_received_electric",
                                     "on_damage_received_fire",
                                     "on_damage_received_ice",
                                     "on_damage_received_poison",
                                     "on_damage_received_toxic",
                                     "on_health_drain",
                                     "on_dying_bounce",
                                     "on_dying_slide",
                                     "on_revive_start",
                                     "on_revive_completed",
                                     "on_final_prepare",
                                     "on_final_boost",
                                     "on_final_boost_end"};
// Catches an event added to one side alone; it compares the counts, not the order.
static_assert(std::size(EventKeys) == size_t(HeroEvent::Count));

// In the order of HeroAnim: "freeze" is entry 14, as is HeroAnim::Freeze. Here "final_boost" comes
// before "final_prepare", the reverse of the event keys.
constexpr const char* AnimKeys[] = {
    "run_basic",        "jump_up",         "jump_up_off",     "jump_transition", "jump_down",       "floor_trans_high",
    "floor_trans_mid",  "floor_trans_low", "hurt_basic",      "hurt_electric",   "hurt_fire",       "hurt_ice",
    "hurt_poison",      "hurt_toxic",      "freeze",          "freeze_touch",    "dead_bounce_1",   "dead_bounce_2",
    "dead_bounce_3",    "dead_slide_up",   "dead_slide_down", "dead_floor_up",   "dead_floor_down", "dead_revive_up",
    "dead_revive_down", "final_boost",     "final_prepare"};
static_assert(std::size(AnimKeys) == size_t(HeroAnim::Count));
}

void HeroSettings::Bind(JsonSerializer& json)
{
    json.Field("start_speed", startSpeed);
    json.Field("end_speed", endSpeed);
    // Works on the values just read, so it must follow both. With start_speed 4 and no end_speed,
    // the default end of 1 rises to 4.
    endSpeed = std::max(endSpeed, startSpeed);
    json.Field("motion_sickness_speed", motionSicknessSpeed);
    json.Field("incr_speed_per_wave", incrSpeedPerWave);
    json.Field("jetpack_velocity_base", jetpackVelocityBase);
    json.Field("jetpack_velocity_scalar", jetpackVelocityScalar);
    json.Field("default_weapon", defaultWeapon);
    json.Object("events",
                [this](JsonSerializer& inner)
                {
                    for (size_t i = 0; i < events.size(); ++i)
                        inner.Field(EventKeys[i], events[i]);
                });
    json.Field("anims", anims);
    json.Field("jetpack", jetpack);
    json.Field("freeze", freeze);
    // These four keys lie beside the "freeze" object, not in it, so moving them into Freeze::Bind
    // would change the file format.
    json.Field("effect_start", freezeEffectStart);
    json.Field("effect_idle", freezeEffectIdle);
    json.Field("effect_touch", freezeEffectTouch);
    json.Field("effect_break", freezeEffectBreak);
    json.Field("powerup_bar", powerupBar);
    json.Field("invulnerability_time", invulnerabilityTime);
    json.Field("footsteps", footsteps);
    json.Field("last_chance", lastChance);
}

void HeroSettings::Event::Bind(JsonSerializer& json)
{
    json.Field("gffx", gffx);
    json.Field("effect", effect);
}

void HeroSettings::Anims::Bind(JsonSerializer& json)
{
    // The names share one object with the numbers below, so a new animation key must differ from
    // those too.
    for (size_t i = 0; i < names.size(); ++i)
        json.Field(AnimKeys[i], names[i]);
    json.Field("run_speed_min_speed", runSpeedMinSpeed);
    json.Field("run_speed_min_factor", runSpeedMinFactor);
    json.Field("run_speed_max_speed", runSpeedMaxSpeed);
    json.Field("run_speed_max_factor", runSpeedMaxFactor);
    // The keys say "perc", but the numbers are fractions and aren't converted: three quarters is
    // 0.75, not 75.
    json.Field("floor_transition_high_perc", floorTransitionHighShare);
    json.Field("floor_transition_mid_perc", floorTransitionMidShare);
    json.Field("revive_delay", reviveDelay);
}

void HeroSettings::Jetpack::Bind(JsonSerializer& json)
{
    json.Field("sprite", sprite);
    json.Field("anim", anim);
    json.Field("bone", bone);
    json.Field("offset", offset);
    json.Field("ground_offset", groundOffset);
    json.Field("shadow_scale", shadowScale);
    json.Field("shadow_offset", shadowOffset);
    json.Field("layer", layer);
    json.Field("layer_depth", layerDepth);
}

void HeroSettings::Freeze::Bind(JsonSerializer& json)
{
    json.Field("freeze_time", freezeTime);
    json.Field("invincibility_time", invincibilityTime);
    // A whole percentage: the serializer cuts off decimals, so 12.5 becomes 12.
    json.Field("damage_percentage", damagePercent);
    json.Field("num_touch", touches);
}

void HeroSettings::PowerupBar::Bind(JsonSerializer& json)
{
    json.Field("sprite", sprite);
    json.Field("layer", layer);
    json.Field("bar_offset", offset);
    json.Field("bar_scale", scale);
}

void HeroSettings::InvulnerabilityTime::Bind(JsonSerializer& json)
{
    json.Field("damage_received", damageReceived);
    json.Field("powerup_pick", powerupPick);
    json.Field("powerup_lost", powerupLost);
    json.Field("vehicle_lost", vehicleLost);
    json.Field("revive", revive);
}

void HeroSettings::FootstepEvents::Bind(JsonSerializer& json)
{
    json.Field("left", left);
    json.Field("right", right);
    json.Field("landing", landing);
}

void HeroSettings::LastChance::Bind(JsonSerializer& json)
{
    // Here the percentages are whole numbers out of a hundred, unlike the shares of the floor
    // transitions.
    json.Field("enabled", isEnabled);
    json.Field("health_perc", healthPercent);
    json.Field("new_health_perc_min", newHealthPercentMin);
    json.Field("new_health_perc_max", newHealthPercentMax);
}
}
