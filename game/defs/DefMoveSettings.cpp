/*
 * Ties the settings of tasks that move, turn or steer an entity to their JSON keys. Each Bind
 * passes a key and a member to the serializer, and the same calls serve reading and writing, so a
 * setting needs one line for both. The tables before them give the text for each enum value; they
 * stand first because a specialization must be declared before its first use. No setting is
 * skipped because of the value of another.
 */
#include "game/defs/DefMoveSettings.h"

namespace Tavrel
{
// The texts follow the order of the enumerators: Direction::Position has the value 2, and its text
// is the third, "dir_pos". A new enumerator needs its text at the same place, or those after it
// get the wrong one. The table can be used in this file only, so code elsewhere that binds this
// enum would need it in the header.
template <>
inline constexpr auto NamesOf<MoveSettings::Direction> = MakeNames("angle", "dest_pos", "dir_pos", "dir_hero",
                                                                   "dir_target", "follow_entity", "circle");
// One table serves both axisX and axisY. Note that "none" is the last value, 3; the zero value is
// "value".
template <>
inline constexpr auto NamesOf<MoveSettings::Axis> = MakeNames("value", "hero", "ancestor", "none");
template <>
inline constexpr auto NamesOf<MoveSettings::PositionMode> = MakeNames("default", "view", "world");
template <>
inline constexpr auto NamesOf<MoveSettings::TargetMode> = MakeNames("left_to_right", "right_to_left");
template <>
inline constexpr auto NamesOf<MoveSettings::Followed> = MakeNames("hero", "spawner", "entity_type");
template <>
inline constexpr auto NamesOf<MoveSettings::FollowAxis> = MakeNames("both", "x", "y");
// The texts needn't resemble the enumerators: Accelerated is "accel" in the file. An enumerator
// can be renamed freely, but a changed text would no longer match stored data.
template <>
inline constexpr auto NamesOf<ChangeRotationSettings::Mode> = MakeNames("direct", "accel", "follow_spawner",
                                                                        "follow_hero");
template <>
inline constexpr auto NamesOf<ChangeRotationSettings::Turn> = MakeNames("straight", "clockwise", "counter_clockwise");
// The text for Gravity is just "gravity", while the keys of its settings begin with
// "gravity_suit_".
template <>
inline constexpr auto NamesOf<MoveInputSettings::Vehicle> = MakeNames("mech", "jetpack", "gravity", "dino", "hamster",
                                                                      "void_jumper");

// Runs once for the ground and once for the ceiling, through the two Field calls in
// MoveAccelSettings::Bind. Each has its own key there, so both can use the same keys in here
// without a clash.
void MoveAccelSettings::Bounce::Bind(JsonSerializer& json)
{
    json.Field("enabled", isEnabled);
    json.Field("restitution_2d", hasTwoRestitutions);
    json.Field("restitution_x", restitutionX);
    json.Field("restitution_y", restitutionY);
    json.Field("rotation", rotates);
    json.Field("rot_restitution", rotationRestitution);
    json.Field("trigger", trigger);
}

// Binds the settings of all directions, whichever is chosen. A move with "circle" still carries
// its aim and follow settings, so they are kept when dir_mode is changed and later changed back.
void MoveSettings::Bind(JsonSerializer& json)
{
    json.Field("dir_mode", direction);
    json.Field("angle", angle);
    json.Field("angle_relative", isAngleRelative);
    json.Field("speed", speed);
    json.Field("start_speed", startSpeed);
    // "dest_pos" is a key here and also one of the texts of dir_mode. The two are independent:
    // this position is bound even when the direction isn't Destination.
    json.Field("dest_pos", destination);
    json.Field("clamp_pos_x", clampsX);
    // One Vector2 holds the two limits of a single axis, so it isn't a point. The limits are apart
    // from the switch clampsX and stay set while it is off.
    json.Field("pos_min_max_x", minMaxX);
    json.Field("clamp_pos_y", clampsY);
    json.Field("pos_min_max_y", minMaxY);
    json.Field("time_accel", timeAcceleration);
    json.Field("distance_decel", distanceDeceleration);
    json.Field("sin_phase", sinePhase);
    json.Field("sin_amplitude", sineAmplitude);
    json.Field("sin_freq", sineFrequency);
    // The axes are bound one by one, so x can be "hero" while y stays at "value". Each has its own
    // reevaluation time, too.
    json.Field("axis_pos_x", axisX);
    json.Field("axis_pos_y", axisY);
    json.Field("axis_pos_x_reevaluation_time", axisXReevaluationTime);
    json.Field("axis_pos_y_reevaluation_time", axisYReevaluationTime);
    json.Field("pos_spread", positionSpread);
    json.Field("finish_when_destination_reached", finishesAtDestination);
    json.Field("overwrite_pos_mode", overwritesPositionMode);
    json.Field("target_mode", targetMode);
    json.Field("aim_time_start", aimTimeStart);
    json.Field("aim_max_right_view_distance", aimMaxRightViewDistance);
    json.Field("aim_time_recal", aimTimeRecalculation);
    json.Field("aim_max_angle", aimMaxAngle);
    // Key and member have different names here. The key is part of the file format, so the member
    // can be renamed but the key must stay.
    json.Field("aim_int_speed", aimInertia);
    json.Field("follow_entity_type", followed);
    json.Field("follow_entity_entity_def", followedEntity);
    json.Field("follow_entity_start_teleport", followStartsWithTeleport);
    json.Field("follow_entity_start_offset", followStartOffset);
    json.Field("follow_entity_on_followed_entity_die", onFollowedEntityDie);
    json.Field("follow_entity_axis", followAxis);
    json.Field("follow_entity_bone", followBone);
    json.Field("circle_offset", circleOffset);
    json.Field("circle_radius", circleRadius);
    json.Field("circle_phase", circlePhase);
    json.Field("circle_scale_x", circleScaleX);
    json.Field("circle_scale_y", circleScaleY);
    // There can be several groups, so they go through References, not through Field as a single
    // reference does.
    json.References("targets", targets, "group");
    json.Field("on_destination_reached", onDestinationReached);
}

// The start values have keys with "init": init_speed_amount goes to startSpeed. The keys angle and
// amount are separate from init_speed_angle and init_speed_amount.
void MoveAccelSettings::Bind(JsonSerializer& json)
{
    json.Field("angle", angle);
    json.Field("amount", amount);
    json.Field("use_rotation_as_speed_angle", usesRotationAsAngle);
    json.Field("init_speed_angle", startAngle);
    json.Field("init_speed_amount", startSpeed);
    json.Field("max_speed", maxSpeed);
    json.Field("ground", ground);
    json.Field("ceiling", ceiling);
    json.Field("init_rotation_speed", startRotationSpeed);
    json.Field("rotation_friction", rotationFriction);
}

void MovePathSettings::Bind(JsonSerializer& json)
{
    // These are plain positions, not records, so they go through List. Their order matters,
    // because it is the order of the path.
    json.List("points", points, "xy");
    json.Field("inertia", inertia);
    json.Field("speed", speed);
}

// The position is stored as it comes. It isn't converted to another coordinate system here, so
// code that uses it has to look at coordinates as well.
void MoveTeleportSettings::Bind(JsonSerializer& json)
{
    json.Field("coordinates", coordinates);
    json.Field("position", position);
}

void RotateSettings::Bind(JsonSerializer& json) { json.Field("speed", speed); }

// The turn is under "direction" and the mode under "rotation_mode". The direction of MoveSettings
// is another enum with other texts, under "dir_mode".
void ChangeRotationSettings::Bind(JsonSerializer& json)
{
    json.Field("rotation_mode", mode);
    json.Field("rotation", rotation);
    json.Field("speed", speed);
    json.Field("acceleration", acceleration);
    json.Field("deceleration", deceleration);
    json.Field("rotation_deceleration", rotationDeceleration);
    json.Field("inherit_spawner_rotation", inheritsSpawnerRotation);
    json.Field("direction", turn);
}

void ApplyGravitySettings::Bind(JsonSerializer& json)
{
    json.Field("gravity", gravity);
    json.Field("friction", friction);
    json.Field("start_direction_down", startsDown);
    json.Field("gravity_event_listen", switchEvent);
}

// Binds the settings of all six vehicles, whichever type is chosen, so a change of type leaves the
// others' values alone. The prefixes keep them apart: "gravity", "jetpack_gravity",
// "gravity_suit_gravity", "dino_gravity" and "hamster_gravity" are five different values.
void MoveInputSettings::Bind(JsonSerializer& json)
{
    json.Field("type", vehicle);
    json.Field("start_velocity_x", startVelocityX);
    json.Field("max_velocity_x", maxVelocityX);
    json.Field("inc_velocity_x", incVelocityX);
    json.Field("gravity", gravity);
    json.Field("first_boost", firstBoost);
    json.Field("first_boost_min_duration", firstBoostMinDuration);
    json.Field("first_boost_max_duration", firstBoostMaxDuration);
    json.Field("post_boost", postBoost);
    json.Field("friction", friction);
    json.Field("max_jumps", maxJumps);
    json.Field("jetpack_flip_y", jetpackFlipsY);
    json.Field("jetpack_thrust", jetpackThrust);
    json.Field("jetpack_gravity", jetpackGravity);
    json.Field("jetpack_velocity_base", jetpackVelocityBase);
    json.Field("jetpack_velocity_scalar", jetpackVelocityScalar);
    json.Field("jetpack_anim_up", jetpackAnimUp);
    json.Field("jetpack_anim_down", jetpackAnimDown);
    json.Field("jetpack_anim_on_floor", jetpackAnimOnFloor);
    json.Field("jetpack_effect_touch", jetpackEffectTouch);
    json.Field("jetpack_effect_touch_bone", jetpackEffectTouchBone);
    json.Field("jetpack_on_grounded", jetpackOnGrounded);
    json.Field("jetpack_on_going_up", jetpackOnGoingUp);
    json.Field("jetpack_on_going_down", jetpackOnGoingDown);
    json.Field("gravity_suit_gravity", gravitySuitGravity);
    json.Field("gravity_suit_friction", gravitySuitFriction);
    json.Field("gravity_suit_panel_speed_max", gravitySuitPanelSpeedMax);
    json.Field("gravity_suit_panel_speed_min", gravitySuitPanelSpeedMin);
    // Both lists have the same type, so the compiler won't notice if the two members are swapped.
    json.References("gravity_suit_collision_group_speed_up", gravitySuitCollisionGroupSpeedUp, "group");
    json.References("gravity_suit_collision_group_speed_down", gravitySuitCollisionGroupSpeedDown, "group");
    json.Field("gravity_suit_panel_acceleration", gravitySuitPanelAcceleration);
    json.Field("gravity_suit_panel_deceleration", gravitySuitPanelDeceleration);
    json.Field("on_enter_accel", onEnterAccel);
    json.Field("on_exit_accel", onExitAccel);
    json.Field("on_enter_decel", onEnterDecel);
    json.Field("on_exit_decel", onExitDecel);
    json.Field("on_switch_up", onSwitchUp);
    json.Field("on_switch_down", onSwitchDown);
    json.Field("on_grounded", onGrounded);
    json.Field("graviy_event_send", gravityEventSend);
    json.Field("graviy_event_listen", gravityEventListen);
    json.Field("dino_gravity", dinoGravity);
    json.Field("dino_jump_force", dinoJumpForce);
    json.Field("dino_dash_speed", dinoDashSpeed);
    json.Field("dino_deceleration", dinoDeceleration);
    json.Field("dino_extra_dash_time", dinoExtraDashTime);
    json.Field("dino_min_height_to_dash", dinoMinHeightToDash);
    json.Field("dino_on_grounded", dinoOnGrounded);
    json.Field("dino_on_jump", dinoOnJump);
    json.Field("dino_on_fall", dinoOnFall);
    json.Field("dino_on_dash", dinoOnDash);
    json.Field("dino_on_dash_end", dinoOnDashEnd);
    json.Field("hamster_gravity", hamsterGravity);
    json.Field("hamster_max_jump_force", hamsterMaxJumpForce);
    json.Field("hamster_min_jump_force", hamsterMinJumpForce);
    json.Field("hamster_smash_force", hamsterSmashForce);
    json.Field("hamster_increasing_factor", hamsterIncreasingFactor);
    json.Field("hamster_decreasing_factor", hamsterDecreasingFactor);
    json.Field("hamster_smash_min_height", hamsterSmashMinHeight);
    json.Field("hamster_boost_speed", hamsterBoostSpeed);
    json.Field("hamster_boost_decreasing_factor", hamsterBoostDecreasingFactor);
    json.Field("hamster_boost_invulnerability_time", hamsterBoostInvulnerabilityTime);
    // The first three events are to be sent, the next two to be listened for. All five have one
    // type, so only the keys and names tell the directions apart.
    json.Field("hamster_jump_event_send", hamsterJumpEventSend);
    json.Field("hamster_fall_event_send", hamsterFallEventSend);
    json.Field("hamster_boost_end_event_send", hamsterBoostEndEventSend);
    json.Field("hamster_enemy_death_event_listen", hamsterEnemyDeathEventListen);
    json.Field("hamster_event_boost_listen", hamsterEventBoostListen);
    json.Field("hamster_on_ground", hamsterOnGround);
    json.Field("hamster_on_ground_bot", hamsterOnGroundBot);
    json.Field("hamster_on_smash_presseed", hamsterOnSmashPressed);
    json.Field("hamster_on_boost_end", hamsterOnBoostEnd);
    json.Field("hamster_on_fall", hamsterOnFall);
    json.Field("void_jumper_position_top", voidJumperPositionTop);
    json.Field("void_jumper_position_center", voidJumperPositionCenter);
    json.Field("void_jumper_position_bottom", voidJumperPositionBottom);
    json.Field("void_jumper_tap_cooldown", voidJumperTapCooldown);
    json.Field("void_jumper_entity_next_position", voidJumperEntityNextPosition);
    json.Field("void_jumper_on_next_move_up", voidJumperOnNextMoveUp);
    json.Field("void_jumper_on_next_move_down", voidJumperOnNextMoveDown);
}
}
