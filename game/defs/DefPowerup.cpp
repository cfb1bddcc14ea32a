/*
 * Ties the keys of a powerup's JSON object to the members of DefPowerup, for both reading and
 * writing. DefPowerup::Bind is the entry point and walks the record in one pass; it hands the
 * nested jetpack physics and hero animations to their own Bind through json.Field. A member whose
 * key is absent keeps the default from the class, so a file only needs to state what differs. The
 * key texts are the file format: a member can be renamed freely, while changing a key cuts off
 * existing files.
 */
#include "game/defs/DefPowerup.h"

namespace Tavrel
{
// The names pair with the enum by position, so "bonus" stands for Type::Bonus, value 1. Reordering
// the enum alone would change what files mean.
template <>
inline constexpr auto NamesOf<DefPowerup::Type> = MakeNames("weapon", "bonus");
template <>
inline constexpr auto NamesOf<DefPowerup::ShootMode> = MakeNames("loop", "restart", "restart_if_finished");

void DefPowerup::JetpackPhysics::Bind(JsonSerializer& json)
{
    json.Field("enabled", isEnabled);
    json.Field("overwrite_speed", overwritesSpeed);
    // The key doesn't match the member here: int_speed in a file fills inertia, which stays 0.9
    // without it.
    json.Field("int_speed", inertia);
    json.Field("speed", speed);
    json.Field("thurst", thrust); // files spell it so
    json.Field("gravity", gravity);
    json.Field("gravity_paused", isGravityPaused);
}

void DefPowerup::HeroAnims::Bind(JsonSerializer& json)
{
    json.Field("use_hero_run_anims", usesHeroRunAnims);
    json.Field("use_hero_shoot_anims", usesHeroShootAnims);
    json.Field("start", start);
    json.Field("idle", idle);
    json.Field("shoot", shoot);
    json.Field("stop", stop);
}

void DefPowerup::Bind(JsonSerializer& json)
{
    json.Field("type", type);
    json.Field("name", name);
    json.Field("description", description);
    // The icon binds itself straight into this object, so its keys sit beside the others instead
    // of under a key of their own.
    icon.Bind(json);
    json.Field("duration", duration);
    // GetDuration multiplies this by the level: with duration 10 and 2 extra, level 3 lasts 10 + 2
    // * 3 = 16.
    json.Field("extra_duration_per_upgrade", extraDurationPerUpgrade);
    json.Field("warning_time", warningTime);
    json.Field("kudos_factor", kudosFactor);
    json.Field("extra_kudos_factor", extraKudosFactor);
    json.Field("coins_factor", coinsFactor);
    json.Field("extra_coins_factor", extraCoinsFactor);
    json.Field("attack_factor", attackFactor);
    json.Field("extra_attack_factor", extraAttackFactor);
    json.Field("follow_up", hasFollowUp);
    // Without these two keys the range is 0 to 100 percent.
    json.Field("min_hero_health_perc", minHeroHealthPercent);
    json.Field("max_hero_health_perc", maxHeroHealthPercent);
    json.Field("music", music);
    json.Field("spawn_entity", spawnEntity);
    json.Field("hero_effect_start", heroEffectStart);
    json.Field("hero_effect", heroEffect);
    json.Field("hero_effect_end", heroEffectEnd);
    json.Field("jetpack_physics", jetpackPhysics);
    json.Field("hero_anims", heroAnims);
    json.Field("hide_flame", hidesFlame);
    json.Field("invulnerable", isInvulnerable);
    json.Field("freeze_immunity", isImmuneToFreeze);
    json.Field("hero_bbox_context", heroBBoxContext);
    json.Field("set_hero_offset_view", setsHeroOffset);
    json.Field("hero_offset_view", heroOffset);
    json.Field("clear_world_start", clearsWorldAtStart);
    json.Field("clear_world_end", clearsWorldAtEnd);
    json.Field("allow_shoot", allowsShooting);
    json.Field("shoot_mode", shootMode);
    json.Field("shoot_period_main", shootPeriodMain);
    json.Field("shoot_period_extra", shootPeriodExtra);
    json.Field("entity_cannon", cannon);
    json.Field("entity_cannon_critical", cannonCritical);
    json.Field("critical_cooldown", criticalCooldown);
    json.Field("entity_cannon_up", cannonUp);
    json.Field("entity_cannon_down", cannonDown);
    json.Field("cannon_bone", cannonBone);
    json.Field("cannon_up_bone", cannonUpBone);
    json.Field("cannon_down_bone", cannonDownBone);
    json.Field("use_enemy_multiplier", usesEnemyMultiplier);
    json.Field("shooting_sound_loop", shootingSoundLoop);
    json.Field("sprite", sprite);
    json.Field("sprite_bone", spriteBone);
    json.Field("sprite_in_front_of", isSpriteInFront);
    json.Field("sprite_anim_start", spriteAnimStart);
    json.Field("sprite_anim_idle", spriteAnimIdle);
    json.Field("sprite_anim_shoot", spriteAnimShoot);
    json.Field("sprite_anim_stop", spriteAnimStop);
    json.List("section_types", sectionTypes, "value");
    json.Field("wave_family", waveFamily);
    json.Field("wave_family_after", waveFamilyAfter);
    json.Field("time_wave_family_after", timeWaveFamilyAfter);
    // A whole percentage that starts at 100, unlike kudos_factor, a float that starts at 1.
    json.Field("kudos_perc", kudosPercent);
    json.Field("time_after_finish", timeAfterFinish);
    json.Field("increase_completed_waves", countsAsCompletedWaves);
}
}
