#pragma once

#include "engine/audio/SoundSource.h"
#include "engine/core/Mutex.h"

#include <unordered_map>
#include <unordered_set>

namespace Tavrel
{
// Decoded sounds by name. Thread-safe.
class SoundCache
{
public:
    explicit SoundCache(uint32_t outputRate) : rate(outputRate) {}

    SmartPtr<SoundSource> Load(const AsciiString& name); // null if there is no such sound
    void SetStreamed(const AsciiString& name);           // decodes it each time it is played
    void Unload(const AsciiString& name);
    void UnloadUnused();

private:
    const uint32_t rate;
    Mutex mutex;
    std::unordered_map<uint32_t, SmartPtr<SoundSource>> sounds; // by hash of the name
    std::unordered_set<uint32_t> streamed;
};
}
