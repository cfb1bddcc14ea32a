/*
 * Shows one particle emitter as a UI component. Property changes only set flags or let the emitter
 * finish; the next Update creates the emitter, turns and advances it, and reports its end. Render
 * queues Draw, which draws at once through a ParticleBatch of its own.
 */
#include "game/gameplay/particles/ComponentMagicParticle.h"

#include "engine/ui/core/UserInterfaceManager.h"
#include "game/gameplay/particles/ParticleBatch.h"
#include "game/gameplay/particles/ParticleSystem.h"
#include "game/gameplay/skeleton/SpineInstance.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentMagicParticle, ComponentVisual> registration("ComponentMagicParticle");
}

UIPropertyMapEntryGeneric* ComponentMagicParticle::GetStandardProperty(int kind)
{
    return kind == 4 ? &playing : ComponentVisual::GetStandardProperty(kind);
}

void ComponentMagicParticle::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentVisual::OnPropertyChanged(property);
    if (&property == &playing && !playing && particles)
        particles->SetState(ParticleEmitter::State::Finishing);
    needsStart |= &property == &emitter || &property == &loop || (&property == &playing && playing);
}

void ComponentMagicParticle::Start()
{
    needsStart = false;
    particles = nullptr;
    if (playing && !emitter->IsEmpty())
        particles = ParticleSystem::GetInstance().CreateEmitter(emitter);
    if (!particles)
        return;
    // Looping is only switched on here, so with loop off a new emitter keeps the setting of its
    // file.
    if (loop)
        particles->SetLooping(true);
    particles->SetState(ParticleEmitter::State::Playing);
    MarkDrawingDirty();
}

void ComponentMagicParticle::Update(float seconds)
{
    if (needsStart)
        Start();
    if (particles)
    {
        // SetDirection negates once more, so a rotation of 90 degrees reaches the emitter as an
        // angle of +1.57.
        particles->SetDirection(-GetWorldTransform().GetRotationZ());
        particles->Update(seconds);
        if (particles->GetState() == ParticleEmitter::State::Stopped)
        {
            // Cleared before the event, so that a handler finds no emitter; a restart that it
            // requests happens in the next Update.
            particles = nullptr;
            MarkDrawingDirty();
            finishedEvent(*this);
        }
        Wake();
    }
    ComponentVisual::Update(seconds);
}

void ComponentMagicParticle::Render(DrawList& list)
{
    if (particles)
        list.AddCallback({this, &ComponentMagicParticle::Draw});
}

// The emitter is at the origin of its own world; the camera is set so that the origin appears at the component.
void ComponentMagicParticle::Draw()
{
    const Vector2 screen = UserInterfaceManager::GetInstance().GetScreenSize();
    const float scale = GetWorldTransform().GetScale().x;
    if (!particles || scale <= 0)
        return;
    particles->colour = GetDerivedColour();
    // On a 1920x1080 screen at scale 2, an origin at (1160, 540) gives the camera (-100, 0) and a
    // view 540 units high: 100 units right of the centre are 200 pixels.
    const Vector2 camera = (screen * 0.5f - LocalToScreen({0, 0})) * (1 / scale);
    ParticleBatch batch({camera, screen, screen.y / scale, 0, true}, 0);
    particles->Draw(batch);
}
}
