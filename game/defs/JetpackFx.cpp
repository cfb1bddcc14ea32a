/*
 * Reads and writes the settings of a jetpack effect: its texture, origin, frames and height mode,
 * and separate groups of numbers for fixed, tiled, quad and stream effects. Bind goes through all
 * the groups whatever the mode is, so a file can hold settings of another mode and a strict
 * reading still knows their keys. Repeated groups build their keys from a common beginning, which
 * keeps the names uniform.
 */
#include "game/defs/DefSkin.h"

namespace Tavrel
{
// The names stand in the order of the enumerators, since the serializer turns a name into its
// position. A specialisation must be declared before its first use, so these come before Bind.
template <>
inline constexpr auto NamesOf<JetpackFx::Type> = MakeNames("texture");
template <>
inline constexpr auto NamesOf<JetpackFx::Origin> = MakeNames("origin_jetpack", "origin_ground", "origin_previous_fx");
// "height_quads" is the fourth name, so it stands for the value 3.
template <>
inline constexpr auto NamesOf<JetpackFx::TextureHeight> = MakeNames("height_fixed", "height_tiled", "height_trail",
                                                                    "height_quads", "height_stream");

namespace
{
// Ties a number and its spread to two keys: "quads_speed" fills value and "quads_speed_spread"
// fills spread. Either can be missing on its own.
void BindSpread(JsonSerializer& json, const char* key, JetpackFx::Spread& value)
{
    json.Field(key, value.value);
    json.Field((AsciiString(key) + "_spread").CString(), value.spread);
}
}

// The prefix lets quads and stream share this code: with "quads" the keys are
// "quads_collide_ground", "quads_collide_ground_offset" and so on.
void JetpackFx::GroundCollision::Bind(JsonSerializer& json, const char* prefix)
{
    const AsciiString key = AsciiString(prefix) + "_collide_ground";
    json.Field(key.CString(), isOn);
    json.Field((key + "_offset").CString(), offset);
    json.Field((key + "_effect").CString(), effect);
    // Naming the key keeps a strict reading from reporting it, though its value isn't taken.
    json.Unused({(key + "_effect_offset_x").CString()});
    json.Field((key + "_effect_scale").CString(), effectScale);
}

void JetpackFx::Bind(JsonSerializer& json)
{
    json.Field("id", id);
    json.Field("type", type);
    json.Field("file_name", fileName);
    json.Field("origin", origin);
    json.Field("offset", offset);
    json.Field("scale", scale);
    json.Field("rotation", rotation);
    json.Field("texture_height", textureHeight);
    json.Field("ground_offset", groundOffset);
    json.Field("frame_size", frameSize);
    json.Field("frame_duration", frameDuration);
    json.Field("anim_in_frames", animInFrames);
    json.Field("anim_loop_frames", animLoopFrames);
    json.Field("anim_out_frames", animOutFrames);
    json.Field("fixed_effect", fixedEffect);
    json.Field("fixed_effect_scale", fixedEffectScale);

    json.Field("tiled_fadein_time", tiledFadeInTime);
    json.Field("tiled_fadeout_time", tiledFadeOutTime);
    json.Field("tiled_thunder_mode", tiledIsThunder);
    json.Field("tiled_thunder_section_height", tiledThunderSectionHeight);
    json.Field("entity", tiledEntity);

    BindSpread(json, "quads_spawn_time", quadsSpawnTime);
    BindSpread(json, "quads_life_time", quadsLifeTime);
    BindSpread(json, "quads_alpha", quadsAlpha);
    BindSpread(json, "quads_fadein_time", quadsFadeInTime);
    BindSpread(json, "quads_fadeout_time", quadsFadeOutTime);
    BindSpread(json, "quads_speed", quadsSpeed);
    BindSpread(json, "quads_size", quadsSize);
    BindSpread(json, "quads_size_inc", quadsSizeIncrease);
    BindSpread(json, "quads_rotation_speed", quadsRotationSpeed);
    // The angle and the rotation keep value and spread in separate members, so they don't go
    // through BindSpread, but their keys follow the same pattern.
    json.Field("quads_angle", quadsAngle);
    json.Field("quads_angle_spread", quadsAngleSpread);
    json.Field("quads_rotation", quadsRotation);
    json.Field("quads_rotation_spread", quadsRotationSpread);
    quadsGround.Bind(json, "quads");

    json.Field("stream_displ_speed", streamSpeed);
    json.Field("stream_angle", streamAngle);
    json.Field("stream_start_size", streamStartSize);
    json.Field("stream_displ_inc_size", streamSizeIncrease);
    json.Field("stream_fade_in_time", streamFadeInTime);
    json.Field("stream_fade_out_time", streamFadeOutTime);
    json.Field("stream_oscil", streamOscillation);
    json.Field("stream_oscil_spread", streamOscillationSpread);
    json.Field("stream_oscil_inertia", streamOscillationInertia);
    json.Field("stream_oscil_speed", streamOscillationSpeed);
    json.Field("stream_oscil_speed_spread", streamOscillationSpeedSpread);
    streamGround.Bind(json, "stream");
    json.Field("stream_rainbow_mode", streamIsRainbow);
    json.Field("stream_rainbow_left_speed", streamRainbowLeftSpeed);
}
}
