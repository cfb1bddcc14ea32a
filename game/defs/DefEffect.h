#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
// Something that an effect starts at a certain time: particles, an animation or a sound.
struct EffectElement
{
    enum class Type
    {
        Particles,
        Sprite,
        SoundCue,
        Entity,
        Effect,
        HudTrigger, // fires a trigger on the heads-up display
        Overlay     // nothing draws it, and the content compiler says so
    };
    struct Drift
    {
        void Bind(JsonSerializer& json);

        bool isEnabled = false;
        Vector2 velocity;
        Vector2 acceleration;
        float rotation = 0;
        float scale = 0;
    };
    void Bind(JsonSerializer& json);

    Type type = Type::Particles;
    float startTime = 0;
    float scale = 1;
    float rotation = 0; // radians
    Vector2 offset;
    Colour colour;
    bool isLooping = false;
    EntityEffectAttachment::StopMode stopMode = EntityEffectAttachment::StopMode::Stop;
    AsciiString particles; // the emitter's path in the particle file
    DefRef<DefSprite> sprite;
    AsciiString animation;
    DefRef<DefSoundCue> soundCue;
    DefRef<DefEntity> entity;
    DefRef<DefEffect> effect;
    AsciiString hudTrigger;
    AsciiString overlay;
    Drift drift;
};

// An effect at one place: a combination of particles, animations and sounds.
class DefEffect : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    std::vector<EffectElement> elements;
    float scale = 1;
    DefRef<DefRenderLayer> renderLayer;
    int renderLayerDepth = 0;
};
}
