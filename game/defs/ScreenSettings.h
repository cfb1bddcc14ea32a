#pragma once

#include "game/defs/DefSettings.h"

namespace Tavrel
{
// How much of the world is visible in a run, for any size of the screen.
class ScreenSettings : public DefSettings<ScreenSettings>
{
public:
    static constexpr const char* File = "screen_resolutions";

    void BindFile(JsonSerializer& json) override;

    float minVisualFactor = 1.5f; // smallest ratio of width to height
    float extraVisualHeightFactor = 1;
    Vector2 logicView{509, 336};
    float heroOffset = 0; // how far the camera is ahead of the hero
};

// The shadow of an entity on the floor.
class ShadowSettings : public DefSettings<ShadowSettings>
{
public:
    static constexpr const char* File = "shadows";

    void BindFile(JsonSerializer& json) override;

    DefRef<DefRenderLayer> renderLayer;
    DefRef<DefSprite> sprite;
    AsciiString spriteAnim;
    float minSize = 0.5f; // with the entity at its highest
    float maxOpacity = 1;
    float minOpacity = 0;
    float groundOffset = 0;
};
}
