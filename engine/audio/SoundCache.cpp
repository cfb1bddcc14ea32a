/*
 * Opens sounds by name and shares their sources through a mutex-guarded map, while sources opened
 * for streamed names go to the caller without being stored.
 */
#include "engine/audio/SoundCache.h"

namespace Tavrel
{
SmartPtr<SoundSource> SoundCache::Load(const AsciiString& name)
{
    bool isStreamed;
    {
        MutexLock lock(mutex);
        isStreamed = streamed.contains(name.GetHash());
        if (const auto found = sounds.find(name.GetHash()); found != sounds.end())
            return found->second;
    }
    // Decoding is slow, so the lock is released meanwhile.
    const AsciiString path = AsciiString("sound/") + name + ".ogg";
    const SmartPtr<SampleStream> stream = OpenSoundStream(path, !isStreamed, false, rate);
    if (!stream)
        return nullptr;
    SmartPtr<SoundSource> sound = MakeSmart<SoundSource>(stream, name);
    if (isStreamed)
        return sound;
    // Another thread may have loaded this name meanwhile. try_emplace then keeps the source that
    // is already there, so both callers share it.
    MutexLock lock(mutex);
    return sounds.try_emplace(name.GetHash(), sound).first->second;
}

void SoundCache::SetStreamed(const AsciiString& name)
{
    MutexLock lock(mutex);
    streamed.insert(name.GetHash());
}

void SoundCache::Unload(const AsciiString& name)
{
    MutexLock lock(mutex);
    sounds.erase(name.GetHash());
}

void SoundCache::UnloadUnused()
{
    MutexLock lock(mutex);
    // A count of 1 means that only the map still holds the sound.
    std::erase_if(sounds, [](const auto& sound) { return sound.second->GetReferenceCount() == 1; });
}
}
