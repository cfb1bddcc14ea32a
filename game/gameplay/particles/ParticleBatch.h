#pragma once

#include "engine/core/Colour.h"
#include "engine/core/SmartPtr.h"
#include "engine/render/Texture2D.h"
#include "game/gameplay/skeleton/SpineInstance.h"
#include "platform/particles/Emitter.h"

#include <vector>

namespace Tavrel
{
// Draws emitters in order, joining neighbours with the same page, blending and colours. Draws when destroyed. Main
// thread.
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
        SmartPtr<Texture2D> page; // null if the file is missing: nothing is drawn
        bool isAdditive;
        Colour colour;
        Colour darkTint;
        uint32_t count;
    };
    void Flush();

    const SpineView view;
    const float depth;

    // Shared for its memory; there is only one batch at a time.
    static inline std::vector<Particles::Vertex> vertices;
    static inline std::vector<Part> parts;
};
}
