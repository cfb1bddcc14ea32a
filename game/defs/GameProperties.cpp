#include "game/defs/GameProperties.h"

namespace Tavrel
{
template <>
inline constexpr auto NamesOf<AdMode> = MakeNames("pending_bags", "sequence");
template <>
inline constexpr auto NamesOf<PowerupSelectionMode> = MakeNames("none", "ui", "ingame");

void PrestigeReward::Bind(JsonSerializer& json)
{
    json.Unused({"name", "icon_texture", "icon_atlas"}); // the first look has its own
    LookReward::Bind(json);
}

void Promotion::Bind(JsonSerializer& json)
{
    json.Field("start_time", startTime);
    json.Field("upcoming", upcoming);
    json.Field("started", started);
    json.Field("one_week_later", oneWeekLater);
}

void GameProperties3D::Bind(JsonSerializer& json)
{
    json.Field("3d_screen_pos", screenPosition);
    json.Field("3d_screen_rot", screenRotation);
    json.Field("3d_screen_scale", screenScale);
    json.List("3d_ui_layers", uiLayers, "value");
    json.Field("3d_ui_main_layer", uiMainLayer);
    json.List("3d_models_lab", labModels, "value");
    json.Field("3d_model_conveyor_belt_path", conveyorBeltPath);
    json.List("3d_models_conveyor_belt", conveyorBeltModels, "value");
    json.Field("3d_light_dir", lightDirection);
    json.Field("3d_gradient_scale", gradientScale);
    json.Field("3d_specular_enabled", isSpecularEnabled);
    json.Field("3d_specular_color", specularColour);
    json.Field("3d_specular_light_pos", specularLightPosition);
    json.Field("3d_specular_glossiness", specularGlossiness);
    json.List("3d_models_robot_wanderer", robotWandererModels, "value");
    json.Field("3d_model_robot_wanderer_path", robotWandererPath);
    json.Field("3d_model_camera_path", cameraPath);
}

void GameProperties::BindFile(JsonSerializer& json)
{
    json.Field("daily_login_enable", hasDailyLogin);
    json.Field("endless_mode_enable", hasEndlessMode);
    json.Field("play_together_enable", hasPlayTogether);
    json.Field("anniversary_gift_enable", hasAnniversaryGift);
    json.Field("wow_skins_enable", hasWowSkins);
    json.Field("3d_settings_enable", has3DSettings);
    json.Field("ad_mode", adMode);
    json.Field("powerup_selection_mode", powerupSelectionMode);
    json.Field("powerup_selection_time", powerupSelectionTime);
    json.Unused(
        {"playtest", "playtest_profile", "playtest_lab", "playtest_control_scheme_a", "playtest_control_scheme_b"});
    json.Field("all_powerups_unlocked", areAllPowerupsUnlocked);
    json.Field("all_wows_unlocked", areAllWowsUnlocked);
    json.Field("remember_upgrade_dialogue", rememberUpgradeDialogue);
    json.Field("remember_upgrade_last_story_lab_idx", rememberUpgradeLastStoryLab);
    json.Field("remember_upgrade_max_play_counter", rememberUpgradeMaxPlayCounter);
    json.Unused({"green_background", "endgame_boss_sprite", "endgame_boss_animation"});
    json.Field("endgame_boss_sound", endgameBossSound);
    json.Field("medals_enabled", hasMedals);
    json.List("medals_inc_perc", medalsIncreasePercent, "value");
    json.Object("prestige",
                [this](JsonSerializer& prestige)
                {
                    prestige.Field("enabled", hasPrestige);
                    prestige.Field("title", prestigeTitle);
                    prestige.List("rewards", prestigeRewards, "value");
                    prestige.List("ui_icons", prestigeIcons, "value");
                });
    json.Field("coming_soon_lab", hasComingSoonLab);
    json.Field("main_menu_background_texture", mainMenuBackground.texture);
    json.Field("main_menu_background_atlas", mainMenuBackground.atlas);
    json.Field("skip_results_checkpoint", skipResultsCheckpoint);
    json.Field("skip_powerups_checkpoint", skipPowerupsCheckpoint);
    json.List("promotions", promotions);
    laboratory3D.Bind(json);
}
}
