#pragma once

#include "engine/core/Colour.h"
#include "engine/core/Rectangle.h"
#include "engine/core/SmartPtr.h"
#include "platform/particles/Emitter.h"

namespace Tavrel
{
class ParticleBatch;
class ParticleEmitter;
class ParticleFile;

// Who moves emitters, as an effect does, and wants to know when they have ended.
class ParticleOwner
{
public:
    virtual Vector2 GetElementPlacement(const ParticleEmitter& emitter, Colour& colour) = 0; // before each update
    virtual void ForgetEmitter(const ParticleEmitter& emitter) = 0;

protected:
    ~ParticleOwner() = default;
};

// Particles at a place of the world or of a screen. Lengths are in the world's units, y down. Main thread.
class ParticleEmitter : public RefCountedBase
{
public:
    enum class State
    {
        Stopped,
        Playing,
        Paused,
        Finishing // throws no more, and stops with its last particle
    };

    // The owner, which may be none, outlives it.
    ParticleEmitter(SmartPtr<const ParticleFile> file, const Particles::EmitterData& data, ParticleOwner* owner);
    ~ParticleEmitter() override;

    State GetState() const { return state; }
    void SetState(State newState); // a stopped one begins anew
    void SetPosition(Vector2 newPosition);
    void SetScale(float scale) { particles.SetScale(scale); }
    void SetDirection(float degrees); // anticlockwise
    void SetTimeFactor(float factor) { particles.SetTimeFactor(factor); }
    void SetLooping(bool isOn) { particles.SetLooping(isOn); } // its file tells it at first
    Vector2 GetPosition() const { return position; }
    Rectangle GetBounds() const; // empty while there is no particle

    void Update(float seconds);
    void Draw(ParticleBatch& batch);

    Colour colour;      // multiplies that of the particles
    Colour darkTint{0}; // lights up the dark parts; black is none
    bool isHidden = false;

private:
    SmartPtr<const ParticleFile> file;
    ParticleOwner* owner;
    Particles::Emitter particles;
    Vector2 position;
    State state = State::Stopped;
};
}
