#include "game/defs/DefUIFX.h"

namespace Tavrel
{
template <>
inline constexpr auto NamesOf<DefUIFX::Place::Mode> = MakeNames("top_left", "center", "component", "entity");

void DefUIFX::Place::Bind(JsonSerializer& json)
{
    json.Field("mode", mode);
    json.Field("position", position);
    json.Field("offset", offset);
    if (json.IsReading())
        offset3D = offset;
    json.Field("offset_3d", offset3D);
    json.Unused({"offset_no_touch"});
    json.Field("screen_id", screen);
    json.Field("component_handle", component);
    json.Field("entity", entity);
}

void DefUIFX::Hand::Bind(JsonSerializer& json)
{
    json.Field("enable", isEnabled);
    json.Field("position", place);
    json.Field("animation", animation);
    json.Field("animation_3d", animation3D);
    json.Unused({"animation_no_touch"});
    json.Field("flip_h", isFlipped);
}

void DefUIFX::Text::Bind(JsonSerializer& json)
{
    json.Field("enable", isEnabled);
    json.Field("string", text);
    json.Field("position", place);
    json.Field("use_default_font_size", usesDefaultFontSize);
    json.Field("font_size", fontSize);
    json.Field("width", width);
    json.Field("alignment", alignment);
}

void DefUIFX::Shadow::Bind(JsonSerializer& json)
{
    json.Field("enable", isEnabled);
    json.Field("spotlight_enable", isSpotlight);
    json.Field("position", place);
    json.Field("scale", scale);
    json.Field("use_default_color", usesDefaultColour);
    json.Field("color", colour);
}

void DefUIFX::Bind(JsonSerializer& json)
{
    json.Field("hand", hand);
    json.Field("text", text);
    json.Field("shadow", shadow);
}

void DefUIFXList::BindSettings(JsonSerializer& json)
{
    json.Field("shadow_color_default", defaultShadowColour);
    json.Field("font_size_default", defaultFontSize);
    json.Field("hand_sprite", handSprite);
}
}
