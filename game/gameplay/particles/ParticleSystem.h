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

// The game's emitters as loaded, with the pages that hold their pictures.
class ParticleFile : public RefCountedBase
{
public:
    std::vector<Particles::EmitterData> emitters;
    std::vector<SmartPtr<Texture2D>> atlases; // none where a file is missing
};

// Hands out emitters by name, and runs those that lie on one of the layers in which the world is drawn. Main thread.
class ParticleSystem : public Singleton<ParticleSystem>
{
public:
    static constexpr int LayerCount = 164;
    static constexpr int NoLayer = -1; // whoever has the emitter updates and draws it

    explicit ParticleSystem(const AsciiString& path); // of the file with the emitters; the log says what is wrong in it

    // None, with a line in the log, when there is no such emitter or layer. It lives as long as the caller keeps it.
    SmartPtr<ParticleEmitter> CreateEmitter(const AsciiString& name, int layer, ParticleOwner* owner = nullptr);

    void Update(float seconds);
    void DrawEmitters(int layer, const SpineView& view, float depth);

private:
    const SmartPtr<const ParticleFile> file;
    std::array<std::vector<WeakPtr<ParticleEmitter>>, LayerCount> layers;
};
}
