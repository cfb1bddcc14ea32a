/*
 * Declares a playing effect that is driven by one Update per step and owns the state of its
 * elements. The position may be in world or view space; SetWorldPosition converts to the space
 * that was chosen at construction, whereas a direct write to position must already be in it. After
 * Stop, updates have to go on until IsFinished, because the remaining particles and sprites end
 * there.
 */
#pragma once

#include "engine/core/Recycled.h"
#include "engine/core/Vector.h"
#include "game/defs/DefEffect.h"
#include "game/gameplay/particles/ParticleEmitter.h"

#include <vector>

namespace Tavrel
{
class GameplayWorld;
struct WorldSprite;

// A playing effect. Its elements start at different times and move with it.
class EffectInstance final : public ParticleOwner, public Recycled
{
public:
    EffectInstance(GameplayWorld& world, const DefEffect& definition, Coordinates space, float scale);
    ~EffectInstance();
    EffectInstance(const EffectInstance&) = delete;
    EffectInstance& operator=(const EffectInstance&) = delete;

    int GetId() const { return id; }
    int GetRenderLayer() const { return renderLayer; }
    // Sprites take over the layer when they start, so a later change reaches the particles and
    // only those sprites that are still to start.
    void SetRenderLayer(int layer) { renderLayer = layer; }
    bool IsFinished() const { return isFinished; } // as of the last update
    void Update(float seconds);                    // once per step
    void Stop();                                   // lets it finish
    void SetWorldPosition(Vector2 newPosition);
    bool HasParticles() const;
    void Draw(ParticleBatch& batch) const;

    Vector2 position; // in its space
    // In radians, added to each element's own rotation.
    float rotation = 0;

    Vector2 GetElementPlacement(const ParticleEmitter& emitter, Colour& colour) override;
    void ForgetEmitter(const ParticleEmitter& emitter) override;

private:
    struct Element
    {
        // Points into the effect's definition, which Update checks before it uses any element.
        const EffectElement* definition = nullptr;
        bool hasStarted = false;
        bool isLooping = false;
        SmartPtr<ParticleEmitter> emitter;
        // Belongs to the world, which adds and removes it.
        WorldSprite* sprite = nullptr;
        int sound = 0;  // see WorldEffects
        int effect = 0; // see WorldEffects
        int entity = 0; // its serial
        Vector2 drift;
        // Distance per step, built up by the acceleration.
        Vector2 driftVelocity;
        float driftTurn = 0;
        float driftScale = 0;
    };
    Vector2 GetWorldPosition() const;
    Vector2 GetPlace(const Element& element) const;
    void Start(Element& element);
    void StartParticles(Element& element);
    void StartSprite(Element& element);
    void Follow(Element& element, float seconds);
    void Drift(Element& element, float seconds) const;
    bool HasEnded(const Element& element) const;

    GameplayWorld& world;
    DefRef<DefEffect> definition;
    const int id;
    const Coordinates space;
    const float scale;
    int renderLayer = 0;
    std::vector<Element> elements;
    // Seconds of updates so far, compared with the start times of the elements.
    float time = 0;
    bool isStopped = false;
    bool isFinished = false;
};
}
