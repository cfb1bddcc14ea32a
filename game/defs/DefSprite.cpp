/*
 * Ties a sprite's files, skin, animations, blend times and skeleton events to JSON fields.
 * Animations are records in a DefList, while mixes and events are plain structs in vectors, each
 * with a Bind of its own.
 */
#include "game/defs/DefSprite.h"

namespace Tavrel
{
// An animation has no members of its own, so the one field named here is not stored.
void DefSpriteAnimation::Bind(JsonSerializer& json) { json.Unused({"edit_color"}); }

void SpriteMix::Bind(JsonSerializer& json)
{
    json.Field("anim_source", source);
    json.Field("anim_dest", destination);
    json.Field("duration", duration);
}

void DefSpriteSpineEvent::Bind(JsonSerializer& json)
{
    json.Field("event_name", eventName);
    json.Field("soundcue", soundCue);
    json.Field("sound_continue_next_anim", soundContinuesNextAnim);
    json.Field("effect", effect);
    json.Field("bone", bone);
    json.Field("attach", isAttached);
    json.Field("effect_scaled", isEffectScaled);
    json.Field("use_sprite_rotation", usesSpriteRotation);
    json.Field("once_per_anim", isOncePerAnim);
    json.Field("coordinates", coordinates);
}

void DefSprite::Bind(JsonSerializer& json)
{
    json.Field("filename", filename);
    json.Field("filename_skel", filenameSkel);
    json.Field("skin", skin);
    animations.Bind(json, "animations");
    json.List("mixes", mixes);
    json.List("spine_events", spineEvents);
    json.Field("default_mix", defaultMix);
    json.Unused({"edit_color"});
}
}
