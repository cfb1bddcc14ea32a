#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
// One event of a full-screen effect.
struct GFFXEvent
{
    enum class Type
    {
        Spawn,
        Shake,
        Flash,
        Freeze,
        Effect,
        Zoom,
        SlowMotion
    };
    struct Shake
    {
        void Bind(JsonSerializer& json);

        float amplitude = 6;
        bool hasDirection = false;
        float angle = 0; // degrees
    };
    struct Flash
    {
        void Bind(JsonSerializer& json);

        Colour colour;
        AsciiString texture; // empty: plain
    };
    struct Zoom
    {
        void Bind(JsonSerializer& json);

        float zoom = 1;
        float time = 0;
        Vector2 position;
        bool isRelative = false; // to the player of the effect
        bool isAtOnce = false;
    };
    struct SlowMotion
    {
        void Bind(JsonSerializer& json);

        float speed = 1;
    };
    void Bind(JsonSerializer& json);

    Type type = Type::Spawn;
    float startTime = 0;
    float duration = 0;
    Ease ease = Ease::Linear;
    DefRef<DefEffect> effect; // only for Spawn and Effect
    Vector2 position;
    Shake shake;
    Flash flash;
    Zoom zoom;
    SlowMotion slowMotion;
};

// A full-screen effect for great moments: shaking, a flash, slow motion.
class DefGFFX : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    std::vector<GFFXEvent> events;
};
}
