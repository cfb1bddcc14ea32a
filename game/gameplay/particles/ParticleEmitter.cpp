/*
 * Wraps a platform emitter with a state, a place in the world and an optional owner. Update asks
 * the owner for position and colour, advances the particles and stops the emitter once none are
 * alive; Draw hands visible particles to a batch. All changes of state go through SetState, which
 * keeps the platform emitter in step.
 */
#include "game/gameplay/particles/ParticleEmitter.h"

#include "engine/core/MathHelpers.h"
#include "engine/core/Random.h"
#include "game/gameplay/particles/ParticleBatch.h"
#include "game/gameplay/particles/ParticleSystem.h"

namespace Tavrel
{
namespace
{
Rectangle GetVisibleArea(const SpineView& view)
{
    // The width follows from the screen's shape: a height of 540 on 1920x1080 gives half sizes of
    // 480 and 270.
    const Vector2 half{view.height / 2 * view.screenSize.x / view.screenSize.y, view.height / 2};
    return {view.camera.x - half.x, view.camera.y - half.y, view.camera.x + half.x, view.camera.y + half.y};
}
}

ParticleEmitter::ParticleEmitter(SmartPtr<const ParticleFile> newFile, const Particles::EmitterData& data,
                                 ParticleOwner* newOwner)
    : file(std::move(newFile)), owner(newOwner), particles(data, Random::GetGlobal().Next())
{
}

ParticleEmitter::~ParticleEmitter() = default;

void ParticleEmitter::SetState(State newState)
{
    if (newState == state || (newState == State::Finishing && state == State::Stopped))
        return;
    const State before = std::exchange(state, newState);
    // A paused emitter goes on where it was; one that is stopped or finishing begins anew.
    if (newState == State::Playing && before != State::Paused)
        particles.Restart();
    else if (newState == State::Finishing)
        particles.Interrupt();
    else if (newState == State::Stopped)
    {
        particles.Stop();
        // The owner may drop its reference in this call, so it comes last, and Update does nothing
        // after SetState either.
        if (owner)
            owner->ForgetEmitter(*this);
    }
}

void ParticleEmitter::SetPosition(Vector2 newPosition)
{
    position = newPosition;
    particles.SetPosition({position.x, position.y});
}

void ParticleEmitter::SetDirection(float degrees) { particles.SetAngle(-degrees * RadiansPerDegree); }

Rectangle ParticleEmitter::GetBounds() const
{
    const Particles::Bounds bounds = particles.GetBounds();
    return {bounds.left, bounds.top, bounds.right, bounds.bottom};
}

void ParticleEmitter::Update(float seconds)
{
    if (state != State::Playing && state != State::Finishing)
        return;
    // The owner also overwrites the colour, so one set from outside lasts only until the next
    // update.
    if (owner)
        SetPosition(owner->GetElementPlacement(*this, colour));
    particles.Update(seconds);
    if (!particles.IsAlive())
        SetState(State::Stopped);
}

void ParticleEmitter::Draw(ParticleBatch& batch)
{
    if (!isHidden && particles.GetParticleCount() > 0 && GetBounds().Intersects(GetVisibleArea(batch.GetView())))
        batch.Add(particles, file->atlases, colour, darkTint);
}
}
