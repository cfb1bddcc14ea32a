/*
 * Binds a game mode to JSON: the hero, waves, score, ways to finish, world, counters and texts.
 * DefGameMode::Bind is the entry and passes the serializer on to the Bind of each part, while it
 * binds the timer, medals and vertical limits itself. Switches and the values they govern are
 * separate keys, so a value is bound even when its switch is off.
 */
#include "game/defs/DefGameMode.h"

namespace Tavrel
{
// Words and enum values are matched by position alone, so both must keep the same order.
template <>
inline constexpr auto NamesOf<GameModeHero::HealthType> = MakeNames("lives", "bar", "invulnerable");
template <>
inline constexpr auto NamesOf<DefGameMode::PlayMode> = MakeNames("arcade", "challenge");

void GameModeHero::Health::Bind(JsonSerializer& json)
{
    // Lives and bar health are both bound whatever the type is, so a change of type doesn't lose
    // the other's numbers.
    json.Field("type", type);
    json.Field("lives", lives);
    json.Field("max_lives", maxLives);
    json.Field("bar_health", barHealth);
}

void GameModeHero::Velocity::Bind(JsonSerializer& json)
{
    json.Field("custom", isCustom);
    // The ramp's keys stand beside "custom" in one object, since the base binds with the same
    // serializer.
    VelocityRamp::Bind(json);
}

void GameModeHero::Bind(JsonSerializer& json)
{
    json.Field("can_shoot", canShoot);
    json.Field("health", health);
    json.Field("velocity", velocity);
    json.Field("powerup", powerup);
    json.Field("vehicle", vehicle);
    json.Field("footsteps", footsteps);
}

void GameModeWaves::Bind(JsonSerializer& json)
{
    json.List("wave_sections", sections);
    // This key has no underscore, unlike its neighbours. It must stay as the files spell it, or
    // stored times are no longer found.
    json.List("tierTimes", tierTimes, "value");
    json.List("start_waves", startWaves, "value");
    json.Field("start_waves_type", startWavesType);
    json.List("waves", waves, "value");
    json.Field("waves_type", wavesType);
    json.Field("custom_time_after_condition", hasCustomTimeAfterCondition);
    json.Field("time_after_condition", timeAfterCondition);
}

void GameModeScore::Bind(JsonSerializer& json)
{
    json.Field("duration_enabled", hasDuration);
    json.Field("duration", duration);
    json.Field("max_score", maxScore);
    json.Field("remaining_health_enabled", countsRemainingHealth);
    json.Field("remaining_health_perc", remainingHealthPercent);
    json.Field("time_survived_enabled", countsTimeSurvived);
    json.Field("time_survived_max_time", timeSurvivedMaxTime);
    json.Field("time_survived_perc", timeSurvivedPercent);
    json.Field("action_enabled", countsActions);
    json.Field("action_max_score", actionMaxScore);
    json.Field("action_perc", actionPercent);
}

void GameModeFinish::Bind(JsonSerializer& json)
{
    json.Field("hero_die", whenHeroDies);
    // Two separate answers: whether running out of time ends the mode, and whether that counts as
    // a win.
    json.Field("timeup", whenTimeIsUp);
    json.Field("timeup_is_win", isTimeUpWin);
    json.Field("last_wave_finished", whenLastWaveFinished);
    json.Field("max_score_reached", whenMaxScoreReached);
    json.Field("spawn_entity_on_win", spawnOnWin);
    json.Field("spawn_entity_on_timeout", spawnOnTimeout);
    json.Field("spawn_entity_on_gameover", spawnOnGameOver);
}

void GameModeWorld::Bind(JsonSerializer& json)
{
    json.Field("object_collisions", hasObjectCollisions);
    json.Field("background_default", backgroundDefault);
    json.List("backgrounds", backgrounds, "value");
    json.Field("music", music);
    json.Field("ambient_soundcue", ambientSoundCue);
}

void GameModeCounter::Bind(JsonSerializer& json)
{
    json.Field("id", id);
    json.Field("enabled", isEnabled);
    json.Field("ui_icon", icon.texture);
    json.Field("ui_atlas", icon.atlas);
    json.Field("max_enabled", hasMax);
    json.Field("max_value", maxValue);
}

void GameModeUi::Bind(JsonSerializer& json)
{
    json.Field("title", title);
    json.Field("description", description);
    json.Field("icon", icon.texture);
    json.Field("atlas", icon.atlas);
    // The serializer is told of these two keys, but no member here takes their values.
    json.Unused({"mini_event_play_icon", "mini_event_play_atlas"});
    json.Field("icon_hud_head", hudHead.texture);
    json.Field("atlas_hud_head", hudHead.atlas);
}

void DefGameMode::Bind(JsonSerializer& json)
{
    json.Field("start_entity", startEntity);
    json.Field("hero", hero);
    json.Field("waves", waves);
    json.Field("score", score);
    json.Field("finish_condition", finish);
    json.Field("world", world);
    // The nested object has just two switches, so a lambda binds them straight to members of the
    // mode.
    json.Object("timer",
                [this](JsonSerializer& timer)
                {
                    timer.Field("show", showsTimer);
                    timer.Field("countdown", isTimerCountdown);
                });
    // The file numbers the counters in their keys instead of using a list, so another counter
    // would need a line of its own here.
    json.Field("counter_0", counters[0]);
    json.Field("counter_1", counters[1]);
    json.Field("counter_2", counters[2]);
    json.Field("ui", ui);
    json.Object("medals", [this](JsonSerializer& medals) { medals.List("score", medalScores, "value"); });
    json.Field("play_mode", playMode);
    json.Field("show_boss_health", showsBossHealth);
    // The vertical limits lie flat in the mode's own object under a shared prefix, though
    // verticalLimits groups them in memory. Giving them a nested object would change the file
    // format.
    json.Field("vertical_limits_type", verticalLimits.type);
    json.Field("vertical_limits_ceiling", verticalLimits.ceilingHeight);
    json.Field("vertical_limits_ground", verticalLimits.groundHeight);
    json.Field("vertical_limits_cam_edge", verticalLimits.cameraEdge);
    json.Field("vertical_limits_cam_speed", verticalLimits.cameraSpeed);
    json.Field("vertical_limits_cam_inertia", verticalLimits.cameraInertia);
    json.Field("vertical_limits_cam_height_factor", verticalLimits.cameraHeight);
}

// One switch for the list as a whole, not for a single mode.
void DefGameModesList::BindSettings(JsonSerializer& json) { json.Field("arcade_enable", isArcadeEnabled); }
}
