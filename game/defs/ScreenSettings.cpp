/*
 * Binds the settings for the visible part of the world and for shadows to their JSON keys, each
 * class through its own override of BindFile.
 */
#include "game/defs/ScreenSettings.h"

namespace Tavrel
{
void ScreenSettings::BindFile(JsonSerializer& json)
{
    // These values sit one level deeper in their file, whereas the shadows' keys are at the top
    // level.
    json.Object("game_viewport",
                [this](JsonSerializer& viewport)
                {
                    viewport.Field("min_visual_factor", minVisualFactor);
                    viewport.Field("extra_visual_height_factor", extraVisualHeightFactor);
                    viewport.Field("logic_view", logicView);
                    viewport.Field("hero_offset", heroOffset);
                });
}

void ShadowSettings::BindFile(JsonSerializer& json)
{
    json.Field("render_layer", renderLayer);
    json.Field("sprite", sprite);
    json.Field("sprite_anim", spriteAnim);
    json.Field("min_size_perc", minSize);
    json.Field("max_opacity", maxOpacity);
    json.Field("min_opacity", minOpacity);
    json.Field("ground_pos_offset", groundOffset);
}
}
