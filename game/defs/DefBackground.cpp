/*
 * Binds a background to JSON from the outside in: a background binds its layers, a layer its
 * chunks, a chunk its elements, and so on down to single sprites, entities and effects. The nested
 * lists call for no particular order, but backgrounds and layers empty theirs before reading, and
 * a chunk corrects its width and gathers its textures from two keys.
 */
#include "game/defs/DefBackground.h"

namespace Tavrel
{
template <>
inline constexpr auto NamesOf<DefBackgroundVariantElement::Type> = MakeNames("sprite", "entity", "effect");
template <>
inline constexpr auto NamesOf<DefBackgroundChunk::Type> = MakeNames("transition_in", "default", "transition_out");
template <>
inline constexpr auto NamesOf<DefBackgroundChunk::VerticalTiling> = MakeNames("none", "repeat");
template <>
inline constexpr auto NamesOf<DefBackgroundLayer::ScrollAnchor> = MakeNames("none", "horizontal", "vertical", "both");

void DefBackgroundVariantElement::Bind(JsonSerializer& json)
{
    json.Field("type", type);
    json.Field("sprite", sprite);
    json.Field("entity", entity);
    json.Field("effect", effect);
    json.Field("animation", animation);
    json.Field("position", position);
    json.Field("scale", scale);
    json.Field("rotation", rotation);
    json.Field("flip_v", isFlipped);
    json.Field("use_effect_layer", usesEffectLayer);
    json.Field("sprite_disable_update_optimization", isAlwaysUpdated);
}

void DefBackgroundElementVariant::Bind(JsonSerializer& json)
{
    json.Field("weight", weight);
    json.Field("position", position);
    elements.Bind(json, "elements");
}

void DefBackgroundChunkElement::Bind(JsonSerializer& json)
{
    json.Field("position", position);
    json.Field("probability", probability);
    json.Field("motion_sickness", isHiddenAtSpeed);
    variants.Bind(json, "variants");
    json.References("tags", tags, "guid");
}

void DefBackgroundChunk::Bind(JsonSerializer& json)
{
    json.Field("type", type);
    json.Field("category", category);
    json.Field("weight", weight);
    json.Field("width", width);
    // Chunks are laid one after another, so a width of 0 would make no progress. A width of 0 or
    // 0.5 becomes 1, and 300 stays as it is.
    width = std::max(width, 1.0f);
    json.Unused({"num_background_elements"});
    // A file may name a single texture instead of a list. It goes into the same vector, so other
    // code has one place to look. As this happens only while reading, the single form is not
    // written back.
    if (json.IsReading())
    {
        AsciiString single;
        json.Field("background_texture", single);
        if (!single.IsEmpty())
            textures.push_back(std::move(single));
    }
    json.List("background_textures", textures, "texture");
    json.Field("background_texture_transition", textureTransition);
    json.Field("background_texture_height", textureHeight);
    json.Field("background_offset_y", offsetY);
    json.Field("background_vtiling", verticalTiling);
    elements.Bind(json, "elements");
}

void DefBackgroundLayer::Bind(JsonSerializer& json)
{
    // Drops the chunks of an earlier read, so that they can't remain beside the new ones. Writing
    // must skip this, or there would be nothing left to write.
    if (json.IsReading())
        chunks.Clear();
    json.Field("parallax", parallax);
    json.Field("parallax_y", parallaxY);
    json.Field("start_delay", startDelay);
    chunks.Bind(json, "chunks");
    json.Field("layer", renderLayer);
    json.Field("anchored_to_vertical_view", isAnchoredToVerticalView);
    json.Field("scroll_anchor", scrollAnchor);
}

void DefBackground::Bind(JsonSerializer& json)
{
    // Needed for the same reason as in the layers: a second read starts from an empty list.
    if (json.IsReading())
        layers.Clear();
    json.Field("waves_duration", wavesDuration);
    layers.Bind(json, "layers");
}
}
