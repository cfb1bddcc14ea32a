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

// The owner of emitters, such as an effect: places them, and is notified when they have ended.
class ParticleOwner
{
public:
    virtual Vector2 GetElementPlacement(const ParticleEmitter& emitter, Colour& colour) = 0; // before each update
    virtual void ForgetEmitter(const ParticleEmitter& emitter) = 0;

protected:
    ~ParticleOwner() = default;
};

// A particle emitter in the world or on a screen. World units, y down. Main thread.
class ParticleEmitter : public RefCountedBase
{
public:
    enum class State
    {
        Stopped,
        Playing,
        Paused,
        Finishing // emits nothing more, and stops with its last particle
    };

    // The owner may be null; otherwise it outlives the emitter.
    ParticleEmitter(SmartPtr<const ParticleFile> file, const Particles::EmitterData& data, ParticleOwner* owner);
    ~ParticleEmitter() override;

    State GetState() const { return state; }
    void SetState(State newState); // a stopped one restarts
    void SetPosition(Vector2 newPosition);
    void SetScale(float scale) { particles.SetScale(scale); }
    void SetDirection(float degrees); // anticlockwise
    void SetTimeFactor(float factor) { particles.SetTimeFactor(factor); }
    void SetLooping(bool isOn) { particles.SetLooping(isOn); } // the file's setting is the default
    Vector2 GetPosition() const { return position; }
    Rectangle GetBounds() const; // empty without particles

    void Update(float seconds);
    void Draw(ParticleBatch& batch);

    Colour colour;      // multiplied with the particles' colours
    Colour darkTint{0}; // lightens dark parts; black: no effect
    bool isHidden = false;

private:
    SmartPtr<const ParticleFile> file;
    ParticleOwner* owner;
    Particles::Emitter particles;
    Vector2 position;
    State state = State::Stopped;
};
}
