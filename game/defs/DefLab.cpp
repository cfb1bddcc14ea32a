/*
 * Binds labs and the rules shared by all runs to JSON, and compares a player's jetpack with what a
 * lab asks for. Each Bind serves both reading and writing, so a key stands in one place for both.
 * For the comparison, GetUpgradeLevel turns the required jetpack into a place in the jetpack list,
 * GetProgressDay turns a level into a day count, and ClampProgress applies such a count to a
 * jetpack and its upgrades. These rules use the places and settings of the jetpack list, so it
 * must be loaded before they are called.
 */
#include "game/defs/DefLab.h"

#include "game/defs/DefJetpack.h"

#include <cmath>

namespace Tavrel
{
template <>
inline constexpr auto NamesOf<KudosUiMode> = MakeNames("mode_kudos_bar", "mode_kudos_numeric");

void DefLabWaveSection::Bind(JsonSerializer& json)
{
    json.Field("name", name);
    json.Field("type", type);
    json.Field("weight", weight, NotNegative);
    json.References("wave_families", waveFamilies, "id");
}

void DefLabWaveSet::Bind(JsonSerializer& json)
{
    json.Field("music", music);
    json.Field("pre_wave", preWave);
    json.References("waves", waves, "id");
}

// A new lab starts with seven sections of equal weight and without wave families. Bind drops them
// when the file brings its own.
DefLab::DefLab()
    : waveSections{{"Electric", WavesType::Dodge, 100, {}},   {"Missiles", WavesType::Dodge, 100, {}},
                   {"Lasers", WavesType::Dodge, 100, {}},     {"Goon", WavesType::Shoot, 100, {}},
                   {"Coin", WavesType::Coins, 100, {}},       {"Preboss", WavesType::Preboss, 100, {}},
                   {"Miniboss", WavesType::Miniboss, 100, {}}}
{
}

void DefLab::Bind(JsonSerializer& json)
{
    json.Field("enemy_improvement", enemyImprovement, NotNegative);
    json.Field("required_jetpack", requiredJetpack);
    json.Field("required_jetpack_upgrades", requiredJetpackUpgrades);
    json.Field("miniboss_kudos_perc_min", minibossKudosPercentMin, Percentage);
    json.Field("miniboss_kudos_perc_max", minibossKudosPercentMax, Percentage);
    json.Field("cinematic_wave_kudos_perc", cinematicWaveKudosPercent, Percentage);
    json.Field("cinematic_wave", cinematicWave);
    json.Field("pre_boss_wave", preBossWave);
    json.Field("boss_kudos", bossKudos, NotNegative);
    json.Field("boss_wave", bossWave);
    json.Field("is_boss", isBoss);
    json.Field("boss_health_bar", hasBossHealthBar);
    json.Field("background_default", backgroundDefault);
    json.Field("background_intro", backgroundIntro);
    json.Field("boss_background", bossBackground);
    json.References("backgrounds", backgrounds, "id");
    // Sections in the file replace the initial ones, or those of an earlier reading of the same
    // record. Without the key the present sections stay, and writing must not clear them.
    if (json.IsReading() && json_object_get(json.GetObject(), "wave_sections"))
        waveSections.clear();
    json.List("wave_sections", waveSections);
    json.Object(
        "special_waves",
        [this](JsonSerializer& special)
        {
            // The keys follow the order of SpecialWaves, because GetSpecialWaves uses the
            // enumerator as the index.
            static constexpr const char* Keys[] = {"elite_waves", "pinata_waves", "miniboss_waves", "boss_waves"};
            for (size_t i = 0; i < specialWaves.size(); ++i)
                special.Field(Keys[i], specialWaves[i]);
        });
    json.References("population_entities", populationEntities, "entity");
    json.Field("music", music);
    json.Field("pre_boss_music", preBossMusic);
    json.Field("boss_music", bossMusic);
    json.Field("ambient_soundcue", ambientSoundCue);
    json.Field("footsteps", footsteps);
    // A picture has no object of its own in the file: its texture and atlas are two keys beside
    // the others.
    json.Field("boss_icon", bossIcon.texture);
    json.Field("boss_atlas", bossIcon.atlas);
    json.Field("boss_name", bossName);
    json.Field("lab_name", name);
    json.Field("lab_act_num", actNumber);
    json.Field("map_dialogue", mapDialogue);
    json.Field("map_icon_texture", mapIcon.texture);
    json.Field("map_icon_atlas", mapIcon.atlas);
    json.Field("map_boss_sprite", mapBossSprite);
    json.Field("map_boss_anim", mapBossAnim);
    json.Field("map_boss_anim_defeated", mapBossAnimDefeated);
    json.Field("map_bg_texture", mapBackground.texture);
    json.Field("map_bg_atlas", mapBackground.atlas);
    json.Field("allow_item_spawner", allowsItemSpawner);
}

const DefLabWaveSet* DefLab::GetSpecialWaves(SpecialWaves kind) const
{
    // The cast to an unsigned type turns a negative value into a huge one, so a single comparison
    // rejects values on both sides of the range. The pointer leads into this lab and is valid only
    // as long as the lab is.
    return size_t(kind) < specialWaves.size() ? &specialWaves[size_t(kind)] : nullptr;
}

// The level is the required jetpack's place in the list, counted from 0. Endless runs and labs
// without a required jetpack use level 1.
int DefLab::GetUpgradeLevel(bool isEndlessRun) const
{
    return isEndlessRun || !requiredJetpack ? 1 : GetDefs<DefJetpack>().IndexOf(requiredJetpack.Get());
}

// Each jetpack that the player is behind doubles the factor, and each one ahead halves it, down to
// minLabImprovement. Level 3 against player level 1 gives 4, against 4 gives 0.5, and against 6
// the initial minimum of 0.25 instead of 0.125.
float DefLab::GetImprovementFactor(int upgradeLevel, int playerLevel) const
{
    return std::max(std::exp2(float(upgradeLevel - playerLevel)), GetDefs<DefJetpack>().minLabImprovement);
}

// Losses add to the expected upgrades, but at most 3 of them count. With 10 required upgrades, 5
// losses and no capUpgrades this is 13; at level 2 the day is 2 * 28 + 13 = 69. When halved, the
// level is left out and the result is 13 / 2 = 6, rounded down.
int DefLab::GetProgressDay(int upgradeLevel, int playerLosses, bool isHalved) const
{
    const int upgrades = requiredJetpackUpgrades + std::clamp(playerLosses, 0, 3) + GetDefs<DefJetpack>().capUpgrades;
    return isHalved ? upgrades / 2 : upgradeLevel * DefJetpacksList::UpgradesPerJetpack + upgrades;
}

// Changes both arguments together, or neither if they are within the day. For day 69, jetpack 3
// with 5 upgrades stands at 89 and becomes jetpack 2 with 13 upgrades: the upgrades can rise while
// the jetpack falls.
void DefLab::ClampProgress(int progressDay, bool isHalved, int& jetpack, int& upgrades)
{
    const int share = isHalved ? 2 : 1;
    if (progressDay >= upgrades / share + jetpack * DefJetpacksList::UpgradesPerJetpack)
        return;
    // The day splits into whole jetpacks and the rest: 69 is 2 * 28 + 13.
    jetpack = progressDay / DefJetpacksList::UpgradesPerJetpack;
    upgrades = progressDay % DefJetpacksList::UpgradesPerJetpack / share;
}

// The jetpack decides first, and upgrades count only for the required one. If place 2 with 10
// upgrades is required, place 3 without upgrades is enough, and place 2 with 9 isn't. Without a
// required jetpack, place 0 is compared, so the upgrades still matter there.
bool DefLab::IsEnough(int jetpack, int upgrades) const
{
    const int required = requiredJetpack ? GetDefs<DefJetpack>().IndexOf(requiredJetpack.Get()) : 0;
    return jetpack > required || (jetpack == required && upgrades >= requiredJetpackUpgrades);
}

void DifficultyStep::Bind(JsonSerializer& json)
{
    json.Field("tier", tier);
    json.Field("kudos_perc", kudosPercent, Percentage);
    json.Field("completed_waves", completedWaves);
    json.Field("min_max_wow_moment", wowMoment);
    json.Field("min_max_powerup", powerup);
    json.Field("min_max_special", special);
}

void DifficultyControl::Bind(JsonSerializer& json)
{
    json.Field("enemies_multiplier_perc", enemiesMultiplierPercent);
    json.Field("enemies_multiplier_low_perc", enemiesMultiplierLowPercent);
    json.Field("enemies_multiplier_low_perc_max", enemiesMultiplierLowPercentMax);
    json.Field("enemies_multiplier_kudos_perc", enemiesMultiplierKudosPercent);
    json.Field("revive_decrease_perc", reviveDecreasePercent);
    json.Field("revive_decrease_num_waves", reviveDecreaseNumWaves, NotNegative);
    json.Field("revive_decrease_times_hero_speed", reviveDecreaseTimesHeroSpeed);
    json.List("steps", steps);
}

void EndlessLabEntry::Bind(JsonSerializer& json)
{
    json.Field("lab", lab);
    json.Field("story_lab_needed", storyLabNeeded);
    json.Field("lab_name", name);
    json.Field("lab_texture", picture.texture);
    json.Field("lab_atlas", picture.atlas);
    json.Field("lab_swipie_backing", backing.texture);
    json.Field("lab_swipie_backing_atlas", backing.atlas);
    json.Field("lab_icon", icon.texture);
    json.Field("lab_icon_atlas", icon.atlas);
}

void EndlessLabs::Bind(JsonSerializer& json)
{
    json.Field("waves_range_to_change_lab", wavesRangeToChangeLab);
    json.Field("waves_range_to_change_tier", wavesRangeToChangeTier);
    json.List("endless_tier_random_bag_weights", tierWeights, "weight");
    // One weight for each SpecialWaves value, in that order.
    json.List("endless_special_type_random_bag_weights", specialTypeWeights, "weight");
    json.List("endless_labs_list", labs);
}

void DefLabsList::BindSettings(JsonSerializer& json)
{
    json.Unused({"change_background_probability"});
    json.Field("hero", hero);
    json.Field("health_bar", healthBar);
    json.Field("health_bar_elite", healthBarElite);
    json.Field("health_bar_layer", healthBarLayer);
    json.Field("mode_kudos_ui", kudosUiMode);
    json.Field("difficulty_control_must_die", difficultyMustDie);
    json.Field("difficulty_control_must_live", difficultyMustLive);
    json.Field("difficulty_control_endless", difficultyEndless);
    // The outer "loot" is an object with a "loot" key inside, which holds the reference. The
    // interval binds straight to the same object, so its keys lie beside that reference.
    json.Object("loot",
                [this](JsonSerializer& inner)
                {
                    inner.Field("loot", loot);
                    lootInterval.Bind(inner);
                });
    json.Field("wow_moment_wave", wowMomentWave);
    json.Field("powerup_entity", powerupEntity);
    json.Field("powerup_selection_entity", powerupSelectionEntity);
    json.Field("powerup_selection_wave", powerupSelectionWave);
    json.Field("music_end", musicEnd);
    json.Field("revive_timer_tick_down", reviveTimerTickDown);
    json.Field("revive_time_up", reviveTimeUp);
    json.Field("results_score_bar_lp", resultsScoreBarLoop);
    json.Field("results_score_bar_stop", resultsScoreBarStop);
    json.Field("results_xp_progress", resultsXpProgress);
    json.Field("arcade_results_sparkle", arcadeResultsSparkle);
    json.Field("music_end_souncue_time", musicEndSoundCueTime); // files spell it so
    json.List("story_labs", storyLabs, "lab");
    json.Field("endless_labs", endless);
}

// Indices outside the list give the nearest end: with 5 labs, 9 gives the last one and -1 the
// first. The check for an empty list must come first, since std::clamp needs an upper bound that
// isn't below the lower one.
const DefLab* DefLabsList::GetStoryLab(int index) const
{
    return storyLabs.empty() ? nullptr : storyLabs[size_t(std::clamp(index, 0, GetStoryLabCount() - 1))].Get();
}

// Null and labs outside the story give 0, the same as the first story lab, so the result can't
// tell them apart. A lab that is listed twice gives its first place.
int DefLabsList::IndexOfStoryLab(const DefLab* lab) const
{
    const auto found = std::find(storyLabs.begin(), storyLabs.end(), lab);
    return lab && found != storyLabs.end() ? int(found - storyLabs.begin()) : 0;
}
}
