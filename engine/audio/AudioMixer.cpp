/*
 * Keeps a list of channels and adds their sound into a block. Other threads change the list under
 * the mutex, while Mix works on a copy, so that rendering doesn't hold them up. Where both locks
 * are held, the mixer's mutex is taken before the channel's; the opposite order could deadlock. A
 * mixer becomes a channel of another one through AudioMixerCursor, which mixes into its own block
 * first.
 */
#include "engine/audio/AudioMixer.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// Plays a mixer as another mixer's channel. It has a volume, but no pitch or position.
class AudioMixerCursor : public SourceCursor
{
public:
    explicit AudioMixerCursor(SmartPtr<AudioMixer> source) : mixer(std::move(source)) {}

    bool Render(const AudioSpan& span) override
    {
        block.Clear(span.frames);
        mixer->Mix(block);
        span.block.Add(block.left.data(), block.right.data(), span.frames, {span.from.volume, span.from.volume},
                       {span.to.volume, span.to.volume});
        // A mixer never ends as a source, even while it has no inputs.
        return true;
    }
    void Seek(uint32_t) override {}
    uint32_t GetPosition() const override { return 0; }

private:
    const SmartPtr<AudioMixer> mixer;
    AudioBlock block;
};
}

AudioMixer::AudioMixer(uint32_t rate, float width) : sampleRate(rate), panWidth(width) {}

std::unique_ptr<SourceCursor> AudioMixer::CreateCursor() { return std::make_unique<AudioMixerCursor>(this); }

void AudioMixer::AddInput(const SmartPtr<MixerChannel>& channel)
{
    SmartPtr<AudioMixer> former;
    {
        MutexLock lock(channel->mutex);
        former = channel->owner.Lock();
    }
    // Done before locking this mixer, so that the mutexes of two mixers aren't held at once.
    if (former && former != this)
        former->Detach(channel);

    MutexLock lock(mutex);
    if (std::find(inputs.begin(), inputs.end(), channel) != inputs.end())
        return;
    inputs.push_back(channel);
    MutexLock channelLock(channel->mutex);
    channel->owner = this;
}

bool AudioMixer::Detach(const SmartPtr<MixerChannel>& channel)
{
    MutexLock lock(mutex);
    if (std::erase(inputs, channel) == 0)
        return false;
    MutexLock channelLock(channel->mutex);
    channel->owner.Reset();
    return true;
}

// Detach locks the mutex again, so Mutex must let a thread lock it repeatedly. The channel goes to
// the removed list so that the next Mix can fade it out instead of cutting it off.
void AudioMixer::RemoveInput(const SmartPtr<MixerChannel>& channel)
{
    MutexLock lock(mutex);
    if (Detach(channel))
        removed.push_back(channel);
}

void AudioMixer::RemoveAll()
{
    MutexLock lock(mutex);
    // Loops over a copy, since RemoveInput erases from inputs.
    for (const SmartPtr<MixerChannel>& channel : Channels(inputs))
        RemoveInput(channel);
}

size_t AudioMixer::GetInputCount() const
{
    MutexLock lock(mutex);
    return inputs.size();
}

void AudioMixer::Mix(AudioBlock& block)
{
    Channels ending;
    {
        MutexLock lock(mutex);
        ending.swap(removed);
        mixed = inputs;
    }
    for (const SmartPtr<MixerChannel>& channel : ending)
        channel->RenderEnd(block, panWidth);

    for (const SmartPtr<MixerChannel>& channel : mixed) // all of them, before any moves on
        channel->Update(block, panWidth);
    const float seconds = float(block.GetLength()) / float(sampleRate);
    // Render returns true for channels that go on, and these are erased here. What stays in mixed
    // are the channels that have ended.
    std::erase_if(mixed, [&](const auto& channel) { return channel->Render(block, seconds, panWidth); });
    {
        MutexLock lock(mutex);
        // A channel can be restarted by another thread while it renders its last block; its
        // pending start keeps it in the mixer.
        for (const SmartPtr<MixerChannel>& channel : mixed) // removes those that have ended and weren't restarted
            if (!channel->IsStarting())
                Detach(channel);
    }
    mixed.clear();
}
}
