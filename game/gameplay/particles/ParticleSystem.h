#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Singleton.h"
#include "engine/render/Texture2D.h"
#include "game/gameplay/particles/ParticleEmitter.h"

namespace Tavrel
{
// The loaded particle file: emitters and their texture pages.
class ParticleFile : public RefCountedBase
{
public:
    std::vector<Particles::EmitterData> emitters;
    std::vector<SmartPtr<Texture2D>> atlases; // null where a file is missing
};

// Creates emitters by name. Main thread.
class ParticleSystem : public Singleton<ParticleSystem>
{
public:
    explicit ParticleSystem(const AsciiString& path); // loads the emitters; logs what is wrong

    // Logs and returns null if there is no such emitter. The caller updates and draws it.
    SmartPtr<ParticleEmitter> CreateEmitter(const AsciiString& name, ParticleOwner* owner = nullptr);

private:
    const SmartPtr<const ParticleFile> file;
};
}
