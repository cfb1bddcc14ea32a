#pragma once

#include "engine/audio/SoundSource.h"
#include "engine/core/Mutex.h"

#include <unordered_map>
#include <unordered_set>

namespace Tavrel
{
// The sounds that lie decoded in memory, by name. Safe from any thread.
class SoundCache
{
public:
    explicit SoundCache(uint32_t outputRate) : rate(outputRate) {}

    SmartPtr<SoundSource> Load(const AsciiString& name); // null if there is no such sound
    void SetStreamed(const AsciiString& name);           // decoded again each time it plays
    void Unload(const AsciiString& name);
    void UnloadUnused();

private:
    const uint32_t rate;
    Mutex mutex;
    std::unordered_map<uint32_t, SmartPtr<SoundSource>> sounds; // by the name's hash
    std::unordered_set<uint32_t> streamed;
};
}
