#pragma once

#include "engine/audio/MixerChannel.h"

#include <vector>

namespace Tavrel
{
// Mixes the sound of its channels. A mixer can itself be a channel of another one, which gives effects and music their
// own volume and pause. Channels can be added and removed on any thread; one thread mixes.
class AudioMixer : public MixerSource
{
public:
    // How much of a sound from one side is heard on the other. Music keeps both sides separate.
    static constexpr float WidePan = 3.334112f;
    static constexpr float NarrowPan = 1.334112f;

    explicit AudioMixer(uint32_t sampleRate, float panWidth = WidePan);

    void AddInput(const SmartPtr<MixerChannel>& channel); // removes it from its current mixer
    void RemoveInput(const SmartPtr<MixerChannel>& channel);
    void RemoveAll();
    size_t GetInputCount() const;

    void Mix(AudioBlock& block); // fills the whole block; removes channels that have ended

    uint32_t GetSampleRate() const override { return sampleRate; }
    std::unique_ptr<SourceCursor> CreateCursor() override;

private:
    using Channels = std::vector<SmartPtr<MixerChannel>>;

    bool Detach(const SmartPtr<MixerChannel>& channel);

    const uint32_t sampleRate;
    const float panWidth;
    mutable Mutex mutex; // guards the next two
    Channels inputs;
    Channels removed; // since the last call of Mix
    Channels mixed;   // used by the mixing thread
};
}
