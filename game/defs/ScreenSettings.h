#pragma once

#include "game/defs/DefSettings.h"

namespace Tavrel
{
// How much of the world a run shows, whatever the size of the screen.
class ScreenSettings : public DefSettings<ScreenSettings>
{
public:
    static constexpr const char* File = "screen_resolutions";

    void BindFile(JsonSerializer& json) override;

    float minVisualFactor = 1.5f; // width to height, at least
    float extraVisualHeightFactor = 1;
    Vector2 logicView{509, 336};
    float heroOffset = 0; // of the camera, ahead of the hero
};

// The shadow that an entity throws on the floor.
class ShadowSettings : public DefSettings<ShadowSettings>
{
public:
    static constexpr const char* File = "shadows";

    void BindFile(JsonSerializer& json) override;

    DefRef<DefRenderLayer> renderLayer;
    DefRef<DefSprite> sprite;
    AsciiString spriteAnim;
    float minSize = 0.5f; // when the entity is as high as it can be
    float maxOpacity = 1;
    float minOpacity = 0;
    float groundOffset = 0;
};
}
