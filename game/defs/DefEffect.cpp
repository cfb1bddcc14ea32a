/*
 * Binds an effect and its timed elements to JSON. DefEffect hands its list to the serializer, and
 * each element binds its own fields and the nested drift. The type decides nothing here: the
 * fields for particles, sprites, sounds and the rest are bound whatever type is set.
 */
#include "game/defs/DefEffect.h"

namespace Tavrel
{
// The words stand in the order of EffectElement::Type, and position is the only link between them.
template <>
inline constexpr auto NamesOf<EffectElement::Type> = MakeNames("particles", "sprite", "soundcue", "entity", "effect",
                                                               "hud_trigger", "overlay");

void EffectElement::Drift::Bind(JsonSerializer& json)
{
    json.Field("enabled", isEnabled);
    json.Field("velocity", velocity);
    json.Field("acceleration", acceleration);
    json.Field("rotation", rotation);
    json.Field("scale", scale);
}

void EffectElement::Bind(JsonSerializer& json)
{
    json.Field("type", type);
    json.Field("start_time", startTime);
    json.Field("scale", scale);
    json.Field("rotation", rotation);
    json.Field("offset", offset);
    json.Field("color", colour);
    json.Field("loop", isLooping);
    json.Field("stop_mode", stopMode);
    json.Field("particles", particles);
    json.Field("sprite", sprite);
    json.Field("animation", animation);
    json.Field("soundcue", soundCue);
    json.Field("entity", entity);
    json.Field("effect", effect);
    json.Field("hud_trigger", hudTrigger);
    json.Field("overlay", overlay);
    json.Field("drift", drift);
}

void DefEffect::Bind(JsonSerializer& json)
{
    json.List("elements", elements);
    json.Field("scale", scale);
    json.Field("render_layer", renderLayer);
    json.Field("render_layer_depth", renderLayerDepth);
}
}
