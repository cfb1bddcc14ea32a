#pragma once

#include "engine/core/Colour.h"
#include "engine/core/SmartPtr.h"
#include "engine/render/Texture2D.h"
#include "game/gameplay/skeleton/SpineInstance.h"
#include "platform/particles/Emitter.h"

#include <vector>

namespace Tavrel
{
// Emitters that are drawn one after the other. Neighbours with the same picture page, blending and colours are drawn
// together, in their order. What has been added is drawn when the batch goes. Main thread.
class ParticleBatch
{
public:
    ParticleBatch(const SpineView& view, float depth) : view(view), depth(depth) {}
    ~ParticleBatch() { Flush(); }
    ParticleBatch(const ParticleBatch&) = delete;
    ParticleBatch& operator=(const ParticleBatch&) = delete;

    const SpineView& GetView() const { return view; }
    void Add(Particles::Emitter& particles, const std::vector<SmartPtr<Texture2D>>& pages, Colour colour,
             Colour darkTint);

private:
    struct Part
    {
        SmartPtr<Texture2D> page; // none where a file is missing: nothing is drawn
        bool isAdditive;
        Colour colour;
        Colour darkTint;
        uint32_t count;
    };
    void Flush();

    const SpineView view;
    const float depth;

    // There is one batch at a time, and the next one uses the same memory.
    static inline std::vector<Particles::Vertex> vertices;
    static inline std::vector<Part> parts;
};
}
