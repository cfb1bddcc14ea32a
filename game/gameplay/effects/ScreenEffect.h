#pragma once

#include "engine/render/Texture2D.h"
#include "game/defs/DefGFFX.h"
#include "game/gameplay/effects/WorldEffects.h"

#include <vector>

namespace Tavrel
{
class GameplayWorld;

// An effect on the whole screen for big moments: a short freeze, shaking, a flash, slow motion, a zoom.
class ScreenEffect
{
public:
    ScreenEffect(GameplayWorld& world, const DefGFFX& definition, Vector2 place);

    void Update(float seconds); // once per step
    bool IsFinished() const { return hasBegun && events.empty(); }

    bool HoldsWorld() const;
    float GetTimeFactor() const;
    Vector2 GetShake() const;
    void DrawFlashes() const;

private:
    struct Event
    {
        const GFFXEvent* definition = nullptr;
        bool hasStarted = false;
        float time = 0;
        float progress = 0; // 0 to 1
        Vector2 shake;
        WorldEffects::Zoom zoom; // when it started
        SmartPtr<Texture2D> texture;
    };
    void Start(Event& event);
    void Advance(Event& event, float seconds) const;
    void Zoom(const Event& event) const;
    static float GetLeft(const Event& event); // its remaining strength, by its curve

    GameplayWorld& world;
    DefRef<DefGFFX> definition;
    const Vector2 place; // position of the entity that caused it
    std::vector<Event> events;
    float time = 0;
    bool hasBegun = false;
};
}
