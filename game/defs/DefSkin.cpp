/*
 * Connects hero skins, jetpack skins and characters to their JSON. Both skin classes call
 * BindFlags and BindShop from their own Bind, which fill the members they share in DefSkin;
 * without these calls the members would keep their defaults. A character is a record of its own,
 * and a hero skin refers to it for its head picture.
 */
#include "game/defs/DefSkin.h"

namespace Tavrel
{
// By position: "robotelmo" is the third name and so means Character::Robotelmo, value 2.
template <>
inline constexpr auto NamesOf<DefCharacterSkin::Character> = MakeNames("telmo", "wenna", "robotelmo", "dorsk");
template <>
inline constexpr auto NamesOf<DefJetpackSkin::SpawnMode> = MakeNames("mode_spawn_time", "mode_spawn_event");

void DefSkin::BindFlags(JsonSerializer& json)
{
    json.Field("unlocked_by_default", isUnlockedByDefault);
    json.Field("released", isReleased);
    json.Field("random", isRandom);
}

void DefSkin::BindShop(JsonSerializer& json)
{
    json.Field("name", name);
    json.Field("description", description);
    icon.Bind(json);
    json.Field("rarity", rarity);
    json.Field("get_by", getBy);
    // Must come after get_by, since it overrides it: a file with get_by "prestige" and this flag
    // ends up as HC.
    if (json.HasFlag("get_by_hc")) // an older way to say it
        getBy = SkinGetBy::HC;
    json.Field("price_hc", priceHC, NotNegative);
    json.Object("by_season_event",
                [this](JsonSerializer& lock)
                {
                    lock.Field("ui_locked_message", seasonEvent.message);
                    // The same kind of picture as the skin's icon, but inside the nested object,
                    // so their keys don't collide.
                    seasonEvent.icon.Bind(lock);
                    lock.Field("xpromo_event", seasonEvent.xpromoEvent);
                });
}

void DefHeroSkin::DieSprite::Bind(JsonSerializer& json)
{
    json.Field("sprite", sprite);
    json.Field("anim", anim);
    json.Field("bone", bone);
    json.Field("angle", angle);
    json.Field("col_height", collisionHeight);
    json.Field("shadow_offset", shadowOffset);
}

void DefHeroSkin::Bind(JsonSerializer& json)
{
    BindFlags(json);
    json.Field("character", character);
    json.Field("sprite", sprite);
    json.Field("effect", effect);
    BindShop(json);
    json.Field("mission_complete_soundcue", missionCompleteSoundCue);
    json.Field("flinch_soundcue", flinchSoundCue);
    json.Field("footsteps", footsteps);
    json.List("die_sprites", dieSprites);
}

// Tests the reference first, because -> on an empty one gives null. The result refers to a picture
// held elsewhere, so don't keep it longer than the skin and its character.
const Picture& DefHeroSkin::GetHead() const { return character ? character->head.Or(icon) : icon; }

void DefJetpackSkin::Sounds::Bind(JsonSerializer& json)
{
    json.Field("jetpack_tap", tap);
    json.Field("jetpack_boost", boost);
    json.Field("slide", slide);
    json.Field("jetpack_bounce", bounce);
    json.Field("jetpack_slide", jetpackSlide);
}

void DefJetpackSkin::Bind(JsonSerializer& json)
{
    BindFlags(json);
    json.Field("sprite", sprite);
    json.Field("cannon_down_entity", cannonDownEntity);
    json.Field("cannon_down_spawn_mode", cannonDownSpawnMode);
    json.Field("cannon_down_entity_spawn_time_min", cannonDownTimeMin);
    json.Field("cannon_down_entity_spawn_time_max", cannonDownTimeMax);
    json.Field("cannon_down_event", cannonDownEvent);
    json.Field("cannon_down_entity_bone", cannonDownBone);
    json.Field("cannon_down_effect", cannonDownEffect);
    json.Field("effect", effect);
    BindShop(json);
    json.Field("show_bar", showsBar);
    json.Field("always_on", isAlwaysOn);
    json.Field("ground_col_height", groundCollisionHeight);
    json.Unused({"ground_angle", "anim_mix"});
    json.Field("anim_main_idle", animMainIdle);
    json.Field("anim_upgrade_idle", animUpgradeIdle);
    json.Field("anim_upgrade_stat", animUpgradeStat);
    json.Field("anim_upgrade_core", animUpgradeCore);
    json.List("jetpack_fxs", effects);
    json.Field("sounds", sounds);
}

void DefCharacterSkin::Bind(JsonSerializer& json)
{
    // The head has its own keys here, so it is bound by parts instead of through Picture's Bind.
    json.Field("icon_head", head.texture);
    json.Field("atlas_head", head.atlas);
    json.Field("filter", filter);
    json.Field("death_soundcue", deathSoundCue);
}
}
