/*
 * Ties the fields of actions to their JSON keys, through Bind methods that serve both reading and
 * writing. DefAction::Bind settles the kind of the action and then binds the settings of that
 * kind, whose own Bind names the keys. The keys are the file format: a member can be renamed
 * freely, but a renamed key no longer matches existing files. Order matters most in
 * StartTaskAction, where the parameters can be resolved only once the task is known.
 */
#include "game/defs/DefAction.h"

#include "game/defs/DefBehavior.h"

namespace Tavrel
{
// Names pair with enumerators by position, so a new enumerator needs its word at the same place:
// "align" is at index 1, as is Mode::Align. C++ also demands that a specialisation be declared
// before the first use that would instantiate the primary template, so these tables stay above the
// Bind methods.
template <>
inline constexpr auto NamesOf<SetRotationAction::Mode> = MakeNames("set", "align");
template <>
inline constexpr auto NamesOf<KillEntitiesAction::Who> = MakeNames("offspring");
template <>
inline constexpr auto NamesOf<SpawnRandomPowerupsAction::Step> = MakeNames("spawn", "set_sprite", "set_powerup");
template <>
inline constexpr auto NamesOf<OverwriteAutoEmitDamageAction::Value> = MakeNames("default", "enable", "disable");
// The spelling differs from the table above: "disabled" here, "disable" there. Files depend on
// both, so they can't be evened out.
template <>
inline constexpr auto NamesOf<OrientationOverride> = MakeNames("default", "enable", "inverse", "disabled");
template <>
inline constexpr auto NamesOf<SetGameModeValueAction::Target> = MakeNames("user_action_score", "remaining_time");
template <>
inline constexpr auto NamesOf<SetGameModeValueAction::Operation> = MakeNames("set", "add");
template <>
inline constexpr auto NamesOf<FinishGameModeAction::Result> = MakeNames("win", "lose");

void DefAction::Bind(JsonSerializer& json)
{
    // The kind comes first because the next call binds the settings that belong to it.
    BindKind(json, GetActionKinds());
    BindSettings(json, GetActionKinds());
}

void StartTaskAction::Parameter::Bind(JsonSerializer& json)
{
    // Name and value lie inside "var", while "ref" lies beside it, as in {"var": {"id": "speed",
    // ...}, "ref": ...}.
    json.Object("var",
                [this](JsonSerializer& variable)
                {
                    Guid guid; // unused, but files may have one
                    variable.Field("guid", guid);
                    variable.Field("id", name);
                    // Gets the inner serializer, so that the keys of the value are looked for next
                    // to "id" and not one level up.
                    value.Bind(variable);
                });
    json.Field("ref", overridden);
}

void StartTaskAction::Bind(JsonSerializer& json)
{
    json.Field("task", task);
    // Without a task there is no list to find parameters in, and the line below would dereference
    // null. The "parameters" key is then left alone.
    if (!task)
        return;
    // Makes the parameters of the chosen task available to the "ref" keys of the entries. It has
    // to be a named local, because a temporary would be gone before List runs. It points into the
    // task's record and does not copy the list.
    const DefScope scope(json.GetReading(), {&static_cast<DefTask*>(task.GetRecord())->parameters});
    json.List("parameters", parameters);
}

void StopTaskAction::Bind(JsonSerializer& json)
{
    json.Field("task", task);
    json.Field("invoke_on_finished", invokesOnFinished);
}

void StopAllTasksAction::Bind(JsonSerializer& json) { json.Field("invoke_on_finished", invokesOnFinished); }

void ResumeTaskAction::Bind(JsonSerializer& json)
{
    json.Field("task", task);
    json.Unused({"start_if_does_not_exist"}); // it always does
}

void SetStateAction::Bind(JsonSerializer& json) { json.Field("state", state); }

void PlayAnimAction::Bind(JsonSerializer& json)
{
    json.Field("anim", anim);
    json.Field("speed", speed);
    json.Field("track_idx", track);
}

void SetInvulnerabilityAction::Bind(JsonSerializer& json) { json.Field("invulnerability", isInvulnerable); }

void PrintDebugAction::Bind(JsonSerializer& json) { json.Field("print_debug_msg", message); }

void SetPositionModeAction::Bind(JsonSerializer& json) { json.Field("set_pos_mode", mode); }

void SetRotationAction::Bind(JsonSerializer& json)
{
    json.Field("set_rotation_mode", mode);
    json.Field("set_rotation_angle", angle);
}

void IncreaseCounterAction::Bind(JsonSerializer& json)
{
    json.Field("inc_counter_counter", counter);
    json.Field("inc_counter_amount", amount);
}

void RefillHealthAction::Bind(JsonSerializer& json)
{
    json.Field("refill_health_type", type);
    // The unit in which the amount below counts. The same 50 means something else under another
    // unit, so change the two together.
    json.Field("refill_health_amount_type", amountType);
    json.Field("refill_health_amount", amount);
    json.Field("refill_health_cap", isCapped);
}

void KillEntitiesAction::Bind(JsonSerializer& json)
{
    json.Field("who", who);
    json.References("kill_entities_exclude_tags", excludedTags, "guid");
}

void SetLayerDepthAction::Bind(JsonSerializer& json) { json.Field("set_layer_depth", depth); }

void StartSequenceTriggerAction::Bind(JsonSerializer& json) { json.Field("start_seq_trigger", trigger); }

void SetSpriteRenderLayerAction::Bind(JsonSerializer& json) { json.Field("set_sprite_render_layer", layer); }

// The fields are bound without a look at one another. Nothing here stops a file from naming both
// an entity and a coin pattern, or from giving a rotation while "set_rotation" is false, so users
// of the settings can't rely on one excluding the other.
void SpawnAction::Bind(JsonSerializer& json)
{
    json.Field("spawn_entity", entity);
    json.Field("spawn_coin_pattern", coinPattern);
    json.Field("spawn_offset", offset);
    json.Field("spawn_pivot", pivot);
    json.Field("is_shoot", isShot);
    json.Field("inherit_all_death", inheritsAllDeath);
    json.Field("shootable", isShootable);
    json.Field("set_rotation", setsRotation);
    json.Field("inherit_rotation", inheritsRotation);
    json.Field("rotation", rotation);
    json.Field("skip_if_last_lab", isSkippedInLastLab);
    json.Field("coordinates", coordinates);
    json.Field("view_pos", viewPosition);
}

void ChangePowerupAction::Bind(JsonSerializer& json)
{
    json.Field("random", isRandom);
    // Bound even when "random" is true, so a set powerup doesn't mean that the choice is fixed.
    json.Field("powerup", powerup);
}

void SpawnRandomPowerupsAction::Bind(JsonSerializer& json)
{
    json.Field("step", step);
    json.Field("spawn_offset_y", offsetY);
}

void OverwriteAutoEmitDamageAction::Bind(JsonSerializer& json) { json.Field("value", value); }

void OverwriteAutoOrientationAction::Bind(JsonSerializer& json) { json.Field("value", value); }

void SetBBoxContextAction::Bind(JsonSerializer& json) { json.Field("set_bbox_context_id", context); }

void CustomEventSendAction::Bind(JsonSerializer& json)
{
    json.Field("custom_event_event", customEvent);
    json.Field("custom_event_to", to);
}

void SetGameModeValueAction::Bind(JsonSerializer& json)
{
    json.Field("set_gamemode_value_target", target);
    json.Field("set_gamemode_value_operation", operation);
    // Both numbers are bound whatever the target is. These two keys spell "game_mode" with an
    // underscore and the two above don't, which files rely on.
    json.Field("set_game_mode_value_int", integer);
    json.Field("set_game_mode_value_float", number);
}

void FinishGameModeAction::Bind(JsonSerializer& json) { json.Field("finish_game_mode_result", result); }

void ClearWorldAction::Bind(JsonSerializer& json)
{
    json.Field("clear_world_clear_me", clearsMe);
    json.Field("clear_world_clear_wave", clearsWave);
    json.Field("clear_world_time_before_next_wave", timeBeforeNextWave);
    json.References("clear_world_exclude_entity_tags", excludedTags, "guid");
}

void HudMessageIncreaseAction::Bind(JsonSerializer& json) { json.Field("hud_message_increase_amount", amount); }

void AddKudosAction::Bind(JsonSerializer& json) { json.Field("add_kudos_amount", amount); }

void SetGameModeCounterAction::Bind(JsonSerializer& json)
{
    json.Field("set_gamemode_counter_id", counter);
    json.Field("set_gamemode_counter_amount", amount);
}

// Has the same fields as SetGameModeCounterAction but other keys, so turning one action into the
// other in a file means renaming its keys too.
void AddGameModeCounterAction::Bind(JsonSerializer& json)
{
    json.Field("add_gamemode_counter_id", counter);
    json.Field("add_gamemode_counter_amount", amount);
}

void AddGameModeLifeAction::Bind(JsonSerializer& json) { json.Field("add_gamemode_life_amount", amount); }

void SetHealthVisibleAction::Bind(JsonSerializer& json) { json.Field("set_health_visible", isVisible); }

// The tag is bound as text and not as a reference, so nothing here checks that such a tag exists.
void CountAsKilledAction::Bind(JsonSerializer& json) { json.Field("count_as_killed_tag", tag); }
}
