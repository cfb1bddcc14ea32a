#pragma once

#include "engine/ui/components/ComponentVisual.h"
#include "game/gameplay/particles/ParticleEmitter.h"

namespace Tavrel
{
// Plays an emitter of the particle file from its origin point. Particles move along with the component, and fly over
// its edges.
class ComponentMagicParticle : public ComponentVisual
{
public:
    Property<AsciiString> emitter{this, "emitter"};
    Property<bool> playing{this, "playing", true}; // false lets those that fly finish; true begins anew
    Property<bool> loop{this, "loop", false};      // also when the emitter plays but once by itself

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
