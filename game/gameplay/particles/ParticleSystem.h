#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Singleton.h"
#include "engine/core/WeakPtr.h"
#include "engine/render/Texture2D.h"
#include "game/gameplay/particles/ParticleEmitter.h"

#include <array>

namespace Tavrel
{
struct SpineView;

// The loaded particle file: emitters and their texture pages.
class ParticleFile : public RefCountedBase
{
public:
    std::vector<Particles::EmitterData> emitters;
    std::vector<SmartPtr<Texture2D>> atlases; // null where a file is missing
};

// Creates emitters by name, and updates and draws those on one of its layers. Main thread.
class ParticleSystem : public Singleton<ParticleSystem>
{
public:
    static constexpr int LayerCount = 164;
    static constexpr int NoLayer = -1; // the owner updates and draws the emitter

    explicit ParticleSystem(const AsciiString& path); // loads the emitters; logs what is wrong

    // Logs and returns null if there is no such emitter or layer. The caller owns the emitter.
    SmartPtr<ParticleEmitter> CreateEmitter(const AsciiString& name, int layer, ParticleOwner* owner = nullptr);

    void Update(float seconds);
    void DrawEmitters(int layer, const SpineView& view, float depth);

private:
    const SmartPtr<const ParticleFile> file;
    std::array<std::vector<WeakPtr<ParticleEmitter>>, LayerCount> layers;
};
}
