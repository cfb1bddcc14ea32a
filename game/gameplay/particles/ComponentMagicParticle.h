#pragma once

#include "engine/ui/components/ComponentVisual.h"
#include "game/gameplay/particles/ParticleEmitter.h"

namespace Tavrel
{
// Plays an emitter of the particle file at its origin point. Particles move with the component, and aren't clipped to
// it.
class ComponentMagicParticle : public ComponentVisual
{
public:
    Property<AsciiString> emitter{this, "emitter"};
    Property<bool> playing{this, "playing", true}; // false: living particles finish; true: restarts
    Property<bool> loop{this, "loop", false};      // loops emitters that would play once

    ComponentEvent<> finishedEvent{this, "OnParticlesFinished"};

    UIPropertyMapEntryGeneric* GetStandardProperty(int kind) override;
    void Update(float seconds) override;
    void Render(DrawList& list) override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

private:
    void Start();
    void Draw();

    SmartPtr<ParticleEmitter> particles;
    bool needsStart = true;
};
}
