/*
 * Binds the bosses of boss rush, the skins given as rewards and the rules of the mode. Each boss
 * is a record of the list, while the rules are settings of the list itself and are bound through
 * BindSettings.
 */
#include "game/defs/DefBossRush.h"

namespace Tavrel
{
void DefBossRushBoss::Bind(JsonSerializer& json)
{
    json.Field("wave", wave);
    json.Field("music", music);
    json.Field("background_transition_in", backgroundTransitionIn);
    json.Field("background", background);
    json.Field("big_life_bar", hasBigLifeBar);
    icon.Bind(json);
    // The face can't use Picture::Bind, as the icon already takes "icon_texture" and "icon_atlas"
    // in the same object.
    json.Field("boss_icon", face.texture);
    json.Field("boss_atlas", face.atlas);
}

void LookReward::Bind(JsonSerializer& json)
{
    json.References("hero_skins", heroSkins, "value");
    json.References("jetpack_skins", jetpackSkins, "value");
    json.References("avatars", avatars, "value");
}

void DefBossRushList::BindSettings(JsonSerializer& json)
{
    json.Field("initial_lives", initialLives);
    json.Field("max_lives", maxLives);
    json.Field("num_waves_recover_life", numWavesRecoverLife);
    json.Field("shuffle_order", shufflesOrder);
    json.Field("health_growth", healthGrowth, NotNegative);
    json.Field("start_entity", startEntity);
    json.Field("win_entity", winEntity);
    json.Field("lose_entity", loseEntity);
    // The array has a fixed size of three, one reward for each round.
    json.List("rewards", rewards, "value");
    json.Field("background_default", backgroundDefault);
    json.Field("background_intro", backgroundIntro);
    json.Field("velocity", velocity);
    json.Field("invulnerability_factor", invulnerabilityFactor);
    json.Field("start_music", startMusic);
    json.Field("ui_title", title);
}
}
