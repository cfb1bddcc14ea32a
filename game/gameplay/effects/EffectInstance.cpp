/*
 * Plays the elements of one effect definition along a common clock. Update starts the elements
 * whose time has come and then lets Follow move, turn and scale their emitters and sprites.
 * Emitters ask back through GetElementPlacement for their place and colour, and ForgetEmitter
 * drops the pointer to one that is gone. An effect is finished when HasEnded holds for all
 * elements, which for looping ones needs a call of Stop first.
 */
#include "game/gameplay/effects/EffectInstance.h"

#include "game/defs/DefDatabase.h"
#include "game/defs/DefEntity.h"
#include "game/defs/DefIdentities.h"
#include "game/defs/DefSoundCue.h"
#include "game/defs/DefSprite.h"
#include "game/gameplay/effects/WorldEffects.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/particles/ParticleSystem.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunControl.h"
#include "game/gameplay/world/WorldSprite.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr float DegreesPerRadian = 57.295776f;

// Counts from 1, so that 0 can stand for no effect.
int MakeId()
{
    static int last = 0;
    return ++last;
}
}

// Makes one entry per element here and none later, so references to entries stay valid while Start
// and Follow call into the world. A render layer with a negative index falls back to layer 0.
EffectInstance::EffectInstance(GameplayWorld& world, const DefEffect& definition, Coordinates space, float scale)
    : world(world), definition(&definition), id(MakeId()), space(space), scale(scale * definition.scale),
      renderLayer(std::max(GetDefs<DefRenderLayer>().IndexOf(definition.renderLayer.Get()), 0))
{
    for (const EffectElement& element : definition.elements)
        elements.emplace_back().definition = &element;
}

// Ends at once what the effect draws and its looping sounds. Sounds that play once run out by
// themselves, and nested effects and spawned entities are left alone; Stop is what ends those.
EffectInstance::~EffectInstance()
{
    for (Element& element : elements)
    {
        // The emitter was created with this object as its owner, so it is let go while the object
        // is still whole.
        element.emitter = nullptr;
        world.RemoveSprite(element.sprite);
        if (element.isLooping)
            world.GetEffects().StopSound(element.sound);
    }
}

// A position in view space is converted at each call, so the effect stays in its place on the
// screen when the camera moves.
Vector2 EffectInstance::GetWorldPosition() const
{
    return space == Coordinates::View ? world.GetView().ToWorld(position) : position;
}

void EffectInstance::SetWorldPosition(Vector2 newPosition)
{
    position = space == Coordinates::View ? world.GetView().ToView(newPosition) : newPosition;
}

Vector2 EffectInstance::GetPlace(const Element& element) const
{
    return GetWorldPosition() + element.definition->offset + element.drift;
}

void EffectInstance::Update(float seconds)
{
    isFinished = !definition;
    if (isFinished)
        return;
    for (Element& element : elements)
    {
        // Compared before the clock advances, so an element with a start time of 0 starts in the
        // first update. After Stop, elements that haven't started yet never do.
        if (!element.hasStarted && !isStopped && time >= element.definition->startTime)
            Start(element);
        if (element.hasStarted)
            Follow(element, seconds);
    }
    time += seconds;
    isFinished =
        std::all_of(elements.begin(), elements.end(), [this](const Element& element) { return HasEnded(element); });
}

// Sounds, entities and nested effects get their place once, here. Follow later moves only emitters
// and sprites.
void EffectInstance::Start(Element& element)
{
    const EffectElement& wanted = *element.definition;
    element.hasStarted = true;
    WorldEffects& effects = world.GetEffects();
    switch (wanted.type)
    {
    case EffectElement::Type::Particles: return StartParticles(element);
    case EffectElement::Type::Sprite: return StartSprite(element);
    case EffectElement::Type::SoundCue:
        element.sound = effects.PlaySound(wanted.soundCue.Get(), GetPlace(element));
        element.isLooping = wanted.isLooping;
        break;
    case EffectElement::Type::Entity:
        // Kept as a serial and looked up when needed, since the entity may leave the world before
        // the effect ends.
        if (const GameEntity* entity = world.Spawn(wanted.entity.Get(), EntityKind::Run, GetPlace(element)))
            element.entity = entity->GetSerial();
        break;
    case EffectElement::Type::Effect: element.effect = effects.Play(wanted.effect.Get(), GetPlace(element)); break;
    case EffectElement::Type::HudTrigger:
        if (HudControl* hud = HudControl::GetInstance(); hud && !wanted.hudTrigger.IsEmpty())
            hud->ShowEffect(wanted.hudTrigger);
        break;
    case EffectElement::Type::Overlay: break;
    }
}

void EffectInstance::StartParticles(Element& element)
{
    element.emitter = ParticleSystem::GetInstance().CreateEmitter(element.definition->particles, this);
    if (!element.emitter)
        return;
    // Set only once there is an emitter. Otherwise a looping element without one would keep the
    // effect from ending by itself.
    element.isLooping = element.definition->isLooping;
    if (element.isLooping)
        element.emitter->SetLooping(true);
    element.emitter->SetPosition(GetPlace(element));
    element.emitter->SetState(ParticleEmitter::State::Playing);
}

void EffectInstance::StartSprite(Element& element)
{
    if (!element.definition->sprite)
        return;
    element.isLooping = element.definition->isLooping;
    element.sprite = world.AddSprite(*element.definition->sprite);
    element.sprite->layer = renderLayer;
    element.sprite->depth = definition->renderLayerDepth;
    element.sprite->figure.tint = element.definition->colour;
    element.sprite->figure.SetAnimation({element.definition->animation, element.isLooping});
}

void EffectInstance::Follow(Element& element, float seconds)
{
    if (element.definition->drift.isEnabled && seconds > 0)
        Drift(element, seconds);
    // The effect's own scale multiplies the element's, while the drift is added on top: 2 * 0.5 +
    // 0.1 gives 1.1.
    const float size = scale * element.definition->scale + element.driftScale;
    const float turn = rotation + element.definition->rotation + element.driftTurn;
    if (element.emitter)
    {
        const SmartPtr<ParticleEmitter> emitter =
            element.emitter; // keeps it alive: its last update clears element.emitter
        emitter->SetScale(size);
        // The emitter takes degrees with the opposite sign, so a turn of 0.5 radians becomes about
        // -28.6.
        emitter->SetDirection(-turn * DegreesPerRadian);
        emitter->Update(seconds);
    }
    if (element.sprite)
    {
        SpineInstance& figure = element.sprite->figure;
        figure.position = GetPlace(element);
        figure.rotation = turn;
        figure.scale = {size, size};
        // HasEnded waits for the sprite to be gone, so one that plays once has to be removed when
        // its animation is over.
        if (!element.isLooping && figure.IsTrackFinished(0))
            world.RemoveSprite(element.sprite);
    }
}

// The acceleration builds up driftVelocity, which is added whole at each step, while the
// definition's velocity is per second. Turn and scale grow by a tenth of their setting per second:
// a rotation of 5 gives 0.5 after one second.
void EffectInstance::Drift(Element& element, float seconds) const
{
    const EffectElement::Drift& drift = element.definition->drift;
    element.driftVelocity += drift.acceleration * (seconds * 0.1f);
    element.drift += element.driftVelocity + drift.velocity * seconds;
    element.driftTurn += drift.rotation * seconds * 0.1f;
    element.driftScale += drift.scale * seconds * 0.1f;
}

// Works once; further calls do nothing. Elements in Destroy mode lose their particles and sprite
// immediately, while other emitters may finish. Nested effects are stopped and spawned entities
// removed in either mode.
void EffectInstance::Stop()
{
    if (std::exchange(isStopped, true))
        return;
    for (Element& element : elements)
    {
        const bool isAtOnce = element.definition->stopMode == EntityEffectAttachment::StopMode::Destroy;
        if (const SmartPtr<ParticleEmitter> emitter = element.emitter)
            emitter->SetState(isAtOnce ? ParticleEmitter::State::Stopped : ParticleEmitter::State::Finishing);
        if (isAtOnce)
            world.RemoveSprite(element.sprite);
        if (element.isLooping)
            world.GetEffects().StopSound(element.sound);
        world.GetEffects().Stop(element.effect);
        if (GameEntity* entity = element.entity ? world.Find(element.entity) : nullptr)
            entity->Remove();
        // Lets HasEnded become true, and keeps the destructor from stopping the sound a second
        // time.
        element.isLooping = false;
    }
}

// A stopped effect doesn't wait for elements that never started. Sounds that play once aren't
// waited for either.
bool EffectInstance::HasEnded(const Element& element) const
{
    return (element.hasStarted || isStopped) && !element.isLooping && !element.emitter && !element.sprite &&
           !world.GetEffects().IsPlaying(element.effect) && !(element.entity && world.Find(element.entity));
}

bool EffectInstance::HasParticles() const
{
    return std::any_of(elements.begin(), elements.end(), [](const Element& element) { return bool(element.emitter); });
}

void EffectInstance::Draw(ParticleBatch& batch) const
{
    for (const Element& element : elements)
        if (element.emitter)
            element.emitter->Draw(batch);
}

// Finds the element by its emitter. For an emitter that no element holds, the colour stays
// untouched and its own position is returned.
Vector2 EffectInstance::GetElementPlacement(const ParticleEmitter& emitter, Colour& colour)
{
    for (const Element& element : elements)
        if (element.emitter.Get() == &emitter)
        {
            colour = element.definition->colour;
            return GetPlace(element);
        }
    return emitter.GetPosition();
}

void EffectInstance::ForgetEmitter(const ParticleEmitter& emitter)
{
    for (Element& element : elements)
        if (element.emitter.Get() == &emitter)
            element.emitter = nullptr;
}
}
