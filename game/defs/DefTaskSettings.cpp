/*
 * Ties the settings structs of tasks to their JSON fields, and the enums nested in them to their
 * names. The Bind methods only list fields; they compute and check nothing. Settings with several
 * entries, such as random slots or collisions, bind a list whose element type has its own Bind.
 * Many keys differ from the member names, so a member can be renamed freely while its key has to
 * stay for existing data.
 */
#include "game/defs/DefTaskSettings.h"

namespace Tavrel
{
// Names go by position here and in the tables below. Swapping the two would turn "die" into
// Destroy.
template <>
inline constexpr auto NamesOf<DieSettings::Mode> = MakeNames("die", "destroy");
template <>
inline constexpr auto NamesOf<PickItemSettings::AmountType> = MakeNames("custom", "meta");
// The empty name fills position 1, which the enum skips. Without it "spawner" would move to 1 and
// "hero" to 2, while the enum has them at 2 and 3.
template <>
inline constexpr auto NamesOf<SpawnGFFXSettings::Target> = MakeNames("none", "", "spawner", "hero");
// The percentage comes first here, but second in AmountUnit, so numbers of the two enums can't be
// exchanged.
template <>
inline constexpr auto NamesOf<HealthCheckerSettings::Type> = MakeNames("percentage", "value");
template <>
inline constexpr auto NamesOf<PositionCheckerSettings::Space> = MakeNames("default", "view", "world");
template <>
inline constexpr auto NamesOf<PositionCheckerSettings::PositionMode> = MakeNames("value", "hero");
template <>
inline constexpr auto NamesOf<PositionCheckerSettings::CheckX> = MakeNames("none", "left", "right");
template <>
inline constexpr auto NamesOf<PositionCheckerSettings::CheckY> = MakeNames("none", "up", "down");

void DieSettings::Bind(JsonSerializer& json) { json.Field("mode", mode); }

// The next two structs bind the same three keys. They differ in which members are a TaskParam:
// none here, the scale in ScaleSettings, and both scale and time in SetSpriteScale2Settings.
void SetSpriteScaleSettings::Bind(JsonSerializer& json)
{
    json.Field("scale", scale);
    json.Field("transition_time", transitionTime);
    json.Field("ease", ease);
}

void ScaleSettings::Bind(JsonSerializer& json)
{
    json.Field("scale", scale);
    json.Field("transition_time", transitionTime);
    json.Field("ease", ease);
}

void SetSpriteScale2Settings::Bind(JsonSerializer& json)
{
    json.Field("scale", scale);
    json.Field("transition_time", transitionTime);
    json.Field("ease", ease);
}

void PlayAnimSettings::Bind(JsonSerializer& json)
{
    json.Field("anim", anim);
    json.Field("ignore_world_freeze", ignoresWorldFreeze);
    json.Field("loop", isLooping);
    json.Field("speed", speed);
    json.Field("track_idx", track);
    json.Field("on_intro_anim_finished", onIntroAnimFinished);
}

// The enums for "stop_mode" and "stop_on" belong to EntityEffectAttachment, so their names are not
// among the tables above.
void PlayEffectSettings::Bind(JsonSerializer& json)
{
    json.Field("effect", effect);
    json.Field("bone", bone);
    json.Field("attach", isAttached);
    json.Field("use_view_pos", usesViewPosition);
    json.Field("stop_mode", stopMode);
    json.Field("stop_on", stopOn);
    json.Field("scale", scale);
    json.Field("permanent_task", isPermanent);
    json.Field("position_offset", positionOffset);
}

void StopEffectSettings::Bind(JsonSerializer& json) { json.Field("effect", effect); }

void PlaySoundCueSettings::Bind(JsonSerializer& json)
{
    json.Field("soundcue", soundCue);
    json.Field("stop_on_finish", stopsOnFinish);
}

void TimerSettings::Bind(JsonSerializer& json)
{
    json.Field("time", time);
    json.Field("on_timeout", onTimeout);
}

// Two rotations are bound, and their keys are easy to confuse: "entity_rotation" goes with
// "entity_rotation_enabled", and "rotation" with "set_rotation".
void SpawnSettings::Bind(JsonSerializer& json)
{
    json.Field("entity", entity);
    json.Field("use_default_anim", usesDefaultAnim);
    json.Field("start_animation", startAnimation);
    json.Field("spawn_on_create", spawnsOnCreate);
    json.Field("entity_rotation_enabled", hasEntityRotation);
    json.Field("entity_rotation", entityRotation);
    json.Field("coin_pattern", coinPattern);
    json.Field("offset", offset);
    json.Field("pivot", pivot);
    // Not the same as "shootable" below, which is a separate flag with its own member.
    json.Field("is_shoot", isShot);
    json.Field("coordinates", coordinates);
    json.Field("view_pos", viewPosition);
    json.Field("view_pos_relative", isViewPositionRelative);
    json.Field("align_right_logic_view", alignsRightOfLogicView);
    json.Field("inherit_all_death", inheritsAllDeath);
    json.Field("inherit_enemy_multiply", inheritsEnemyMultiplier);
    json.Field("inherit_damage_source", inheritsDamageSource);
    json.Field("shootable", isShootable);
    json.Field("set_rotation", setsRotation);
    json.Field("inherit_rotation", inheritsRotation);
    json.Field("inherit_pivot_rotation", inheritsPivotRotation);
    json.Field("rotation", rotation);
    // WarningMsgSettings also has a member isBehind, but its key is "behind".
    json.Field("layer_depth_behind", isBehind);
}

// Called for one entry of "slots" at a time. A slot is a plain struct, so this Bind overrides
// nothing.
void RandomSettings::Slot::Bind(JsonSerializer& json)
{
    json.Field("weight", weight);
    json.Field("trigger", trigger);
}

void RandomSettings::Bind(JsonSerializer& json)
{
    json.Field("invoke_on_create", invokesOnCreate);
    json.Field("pause", pauses);
    json.List("slots", slots);
}

void CollisionCheckerSettings::Collision::Bind(JsonSerializer& json)
{
    // One entry can name several groups under a single key, which is why this is not a plain
    // Field.
    json.References("against", against, "group");
    json.Field("trigger", trigger);
}

void CollisionCheckerSettings::Bind(JsonSerializer& json)
{
    json.Field("one_collision_per_frame", isOncePerFrame);
    json.List("collisions", collisions);
}

void WorldEventsSettings::Bind(JsonSerializer& json) { json.Field("on_wall_break", onWallBreak); }

void AnimsSettings::Animation::Bind(JsonSerializer& json)
{
    json.Field("angle", angle);
    // The key is "animation" although the member is called name. The list around it is
    // "animations".
    json.Field("animation", name);
}

void AnimsSettings::Bind(JsonSerializer& json)
{
    json.List("animations", animations);
    json.Field("use_inertia", usesInertia);
    json.Field("shoot_anim", hasShootAnim);
}

// The names for "item_type" stand beside ItemType in the header, while those for "amount_type" are
// in the table above.
void PickItemSettings::Bind(JsonSerializer& json)
{
    json.Field("item_type", itemType);
    json.Field("amount_type", amountType);
    json.Field("amount", amount);
    json.Field("apply_multiplier", appliesMultiplier);
}

void ChangePowerupSettings::Bind(JsonSerializer& json)
{
    json.Field("random", isRandom);
    json.Field("powerup", powerup);
    json.Field("force_timer", forcesTimer);
    json.Field("timer", timer);
}

void PickVehicleSettings::Bind(JsonSerializer& json) { json.Field("entity", entity); }

void StartWowMomentSettings::Bind(JsonSerializer& json)
{
    json.Field("random", isRandom);
    json.Field("wow_moment", wowMoment);
}

void SpawnGFFXSettings::Bind(JsonSerializer& json)
{
    json.Field("gffx", gffx);
    json.Field("target", target);
    json.Field("offset", offset);
}

// An effect and a time are bound for each of two stages, "track" and "tell"; the offset and
// "behind" are shared by both.
void WarningMsgSettings::Bind(JsonSerializer& json)
{
    json.Field("track_effect", trackEffect);
    json.Field("track_time", trackTime);
    json.Field("tell_effect", tellEffect);
    json.Field("tell_time", tellTime);
    json.Field("offset", offset);
    json.Field("behind", isBehind);
}

// Mirrors the listener below: "to" and "from" take the same audience names, and "expected_acks"
// has its counterpart in "send_ack".
void CustomEventSenderSettings::Bind(JsonSerializer& json)
{
    json.Field("custom_event", customEvent);
    json.Field("expected_acks", expectedAcks);
    json.Field("timeout", timeout);
    json.Field("to", to);
    json.Field("on_all_acks", onAllAcks);
    json.Field("on_timeout", onTimeout);
}

void CustomEventListenerSettings::Bind(JsonSerializer& json)
{
    json.Field("custom_event", customEvent);
    json.Field("from", from);
    json.Field("send_ack", sendsAck);
    json.Field("finish_on_listened", finishesOnListened);
    json.Field("on_listened", onListened);
}

// There are two separate resets, one for the start and one for reaching the maximum, and either
// can be set without the other.
void CounterSettings::Bind(JsonSerializer& json)
{
    json.Field("counter", counter);
    json.Field("reset_on_start", resetsOnStart);
    json.Field("max", max);
    json.Field("reset_on_max", resetsOnMax);
    json.Field("finish_on_max", finishesOnMax);
    json.Field("on_max", onMax);
}

void HealthCheckerSettings::Bind(JsonSerializer& json)
{
    json.Field("type", type);
    // Despite its key, this is the health to compare with, as a percentage or a value depending on
    // "type".
    json.Field("health_checker", health);
    json.Field("on_health", onHealth);
}

// Here "type" is the direction, increase or decrease, and the unit is in "amount_type". In
// HealthCheckerSettings "type" is the unit.
void RefillHealthSettings::Bind(JsonSerializer& json)
{
    json.Field("type", type);
    json.Field("amount_type", amountType);
    json.Field("amount", amount);
    json.Field("time", time);
}

// "coordinates" takes the names of the nested Space enum, not those of Coordinates as in
// SpawnSettings.
void PositionCheckerSettings::Bind(JsonSerializer& json)
{
    json.Field("coordinates", coordinates);
    json.Field("position_mode", positionMode);
    json.Field("position", position);
    json.Field("check_x", checkX);
    json.Field("check_y", checkY);
    json.Field("on_position", onPosition);
}

void PlayDialogueSettings::Bind(JsonSerializer& json) { json.Field("dialogue", dialogue); }

void SetSpriteFromSkinSettings::Character::Bind(JsonSerializer& json)
{
    json.Field("character", character);
    json.Field("sprite", sprite);
}

void SetSpriteFromSkinSettings::Bind(JsonSerializer& json) { json.List("characters", characters); }

void CheckStateSettings::Slot::Bind(JsonSerializer& json)
{
    json.Field("state", state);
    json.Field("trigger", trigger);
}

// The default trigger is bound outside the list, as it has no state to go with.
void CheckStateSettings::Bind(JsonSerializer& json)
{
    json.Field("default_trigger", defaultTrigger);
    json.List("slots", slots);
}

// The key begins with a digit, which a C++ name can't, so the member has a shorter one.
void Request3DSpawnSettings::Bind(JsonSerializer& json) { json.Field("3d_model", model); }
}
