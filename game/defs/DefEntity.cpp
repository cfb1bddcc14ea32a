/*
 * Ties the words and keys of entity files to the structures in memory. DefEntity::Bind is the
 * entry: it binds the entity's own values and hands the sprite, effects, world, physics,
 * collision, damage and freeze settings to their own Bind. Order counts in two places, where an
 * older flag is looked up after the field that it overrides.
 */
#include "game/defs/DefEntity.h"

namespace Tavrel
{
// The tables below list the file's words in the order of each enum's values. MakeNames gets no
// enumerators, so a value inserted in the header needs its word at the same place here, or the
// later words shift to the wrong values.
template <>
inline constexpr auto NamesOf<DefBBox::DamageType> = MakeNames("hurt", "invulnerable", "recover");
template <>
inline constexpr auto NamesOf<EntitySprite::ShadowType> = MakeNames("none", "ground", "linked");
// The file's word for Emitter is "emisor". Files that use it depend on this spelling.
template <>
inline constexpr auto NamesOf<EntityEffects::Collision::Spawner> = MakeNames("emisor", "receiver");
template <>
inline constexpr auto NamesOf<EntityEffects::Collision::When> = MakeNames("collide", "damage_emitted",
                                                                          "first_collision",
                                                                          "damage_emitted_not_received");
template <>
inline constexpr auto NamesOf<EntityPhysics::AutoOrientation> = MakeNames("disabled", "enabled", "inverse");
template <>
inline constexpr auto NamesOf<EntityCollision::OnBorder> = MakeNames("none", "die", "enable_physics");
template <>
inline constexpr auto NamesOf<EntityCollision::Clamp> = MakeNames("none", "ceiling", "ground", "both");
template <>
inline constexpr auto NamesOf<EntityDamage::DieWhen> = MakeNames("never", "emit", "emit_and_damage");
template <>
inline constexpr auto NamesOf<EntityDamage::Emit::CooldownType> = MakeNames("default", "custom");
template <>
inline constexpr auto NamesOf<DefEntity::HealthBarType> = MakeNames("regular", "elite");

void DefBBox::Bind(JsonSerializer& json)
{
    json.Field("offset", offset);
    json.Field("size", size);
    json.Field("damage_type", damageType);
    json.Field("damage_percentage", damagePercent, NotNegative);
    // Keeps the percentage within 0 to 100, so a box can weaken a hit but not strengthen it: 150
    // becomes 100, and 40 stays 40.
    damagePercent = std::clamp(damagePercent, 0, 100);
    // Must come after damage_type, because the flag wins: a box with "recover" and this flag ends
    // as Invulnerable.
    if (json.HasFlag("invulnerable")) // an older way to say it
        damageType = DamageType::Invulnerable;
    json.Field("overwrite_col_groups", overwritesGroups);
    json.References("col_groups_own", ownGroups, "group");
    json.Field("material", material);
}

// A context holds only ids. The boxes themselves are bound in EntityCollision, so several contexts
// can name the same box.
void DefBBoxContext::Bind(JsonSerializer& json) { json.List("bboxes", boxes, "bbox"); }

void EntitySprite::Bind(JsonSerializer& json)
{
    json.Field("def", sprite);
    json.Field("render_layer", renderLayer);
    json.Field("render_layer_depth", renderLayerDepth);
    json.Field("flip", isFlipped);
    json.Field("offset", offset);
    json.Field("scale", scale);
    json.Field("bbox_size", bboxSize);
    json.Field("default_anim", defaultAnim);
    json.Field("blink", blink);
    json.Field("shadow_type", shadowType);
    // The key ends in 2, unlike the member's name, and has to stay that way to match the files.
    json.Field("shadow_size2", shadowSize);
    json.Field("shadow_offset", shadowOffset);
    json.Field("shadow_bone", shadowBone);
    json.Field("recoil_amount", recoilAmount);
    json.Field("recoil_duration", recoilDuration);
    json.Field("update_before_logic", updatesBeforeLogic);
}

void EntityEffects::Collision::Bind(JsonSerializer& json)
{
    json.Field("material", material);
    json.Field("effect", effect);
    json.Field("spawner", spawner);
    json.Field("when", when);
}

void EntityEffects::Bind(JsonSerializer& json)
{
    json.Field("material", material);
    json.Field("on_create", onCreate);
    json.Field("on_die", onDie);
    json.Field("on_physics_ground", onPhysicsGround);
    json.List("collisions", collisions);
}

void EntityWorld::Bind(JsonSerializer& json)
{
    // The key is spelled as the files have it, like inc_spawn_sequency_loot below. Tidying the
    // spelling would cut off values already stored under these keys.
    json.Field("destroy_when_outsize_left", isDestroyedOutsideLeft);
    json.Field("on_die_loot", onDieLoot);
    json.Field("inc_spawn_sequency_loot", incSpawnSequenceLoot);
    json.Field("offspring_loot", offspringLoot);
    json.Field("remain_after_dead", remainsAfterDeath);
    json.Field("exclude_boss", excludesBoss);
    json.Field("exclude_miniboss", excludesMiniboss);
    json.Field("exclude_wow_moment", excludesWowMoment);
    json.Field("set_pos_x", setsPositionX);
    json.Field("set_pos_y", setsPositionY);
}

void EntityPhysics::Bind(JsonSerializer& json)
{
    json.Field("enable_on_default_die", isEnabledOnDefaultDie);
    json.Field("use_animations", usesAnimations);
    json.Field("auto_orientation", autoOrientation);
    json.Field("auto_orientation_offset", autoOrientationOffset);
    json.Field("auto_orientation_speed", autoOrientationSpeed);
}

void EntityCollision::Bind(JsonSerializer& json)
{
    // A DefList binds itself and takes the key as an argument, so these two lists don't go through
    // Field.
    boxes.Bind(json, "bboxes");
    contexts.Bind(json, "bbox_contexts");
    json.Field("bbox_context_default", defaultContext);
    json.References("own", own, "group");
    json.References("against", against, "group");
    json.Field("on_ground", onGround);
    json.Field("on_ceiling", onCeiling);
    json.Field("ground_ceiling_size", groundCeilingSize);
    json.Field("ground_ceiling_clamp", groundCeilingClamp);
    json.Field("ground_offset", groundOffset);
}

void EntityDamage::Emit::Bind(JsonSerializer& json)
{
    json.References("against", against, "group");
    json.Field("damage", damage);
    json.Field("cooldown_time_type", cooldownType);
    json.Field("cooldown_custom_time", customCooldown, NotNegative);
}

void EntityDamage::Bind(JsonSerializer& json)
{
    json.List("emits", emits);
    json.Field("automatic", isAutomatic);
    json.Field("die_when", dieWhen);
    json.Field("type", element);
    // Comes after die_when so that the flag overrides it: with "never" and the flag set, dieWhen
    // ends as Emit.
    if (json.HasFlag("die_when_emit")) // an older way to say it
        dieWhen = DieWhen::Emit;
}

void EntityFreeze::Bind(JsonSerializer& json)
{
    json.Field("enabled", isEnabled);
    json.Field("frozen_by_ancestor", isFrozenByAncestor);
    json.Field("duration", duration, NotNegative);
    json.Field("effect_idle", effectIdle);
    json.Field("effect_break", effectBreak);
    json.Field("die_anim", dieAnim);
}

void DefEntity::Bind(JsonSerializer& json)
{
    json.Field("sprite", sprite);
    json.Field("spawn_position", spawnPosition);
    json.Field("random_rotation", hasRandomRotation);
    json.Field("spawn_rotation", spawnRotation);
    json.References("entity_tags", entityTags, "guid");
    json.References("enemy_tags", enemyTags, "guid");
    json.Field("effects", effects);
    json.Field("behavior", behavior);
    behaviorVariables.Bind(json, "behavior_variables");
    // No member keeps this key's value; the serializer is only told that it is unused.
    json.Unused({"edit_color"});
    json.Field("health", health);
    json.Field("show_health_bar", showsHealthBar);
    json.Field("health_bar_type", healthBarType);
    json.Field("organic_kudos", paysKudosForDamage);
    json.Field("increase_gemology_counter", countsForGemology);
    json.Field("magnet_attraction", isMagnetic);
    json.Field("health_bar_offset", healthBarOffset);
    json.Field("health_bar_scale", healthBarScale);
    json.Field("world", world);
    json.Field("physics", physics);
    json.Field("collision", collision);
    json.Field("damage", damage);
    json.Field("freeze", freeze);
    // The file nests this reference in an object of its own, while the entity keeps it as a plain
    // member. The lambda binds the inner key without a struct made just for that.
    json.Object("col_obj", [this](JsonSerializer& inner) { inner.Field("def", colObj); });
    // Two values from another nested object that also end up as plain members of the entity.
    json.Object("task_move_accel",
                [this](JsonSerializer& inner)
                {
                    inner.Field("ground_angle_enabled", hasGroundAngle);
                    inner.Field("ground_angle", groundAngle);
                });
}
}
