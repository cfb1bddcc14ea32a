#pragma once

#include "engine/audio/MixerChannel.h"

#include <vector>

namespace Tavrel
{
// Adds up the sound of its channels. A mixer can be the source of another one's channel: so effects and music have
// volumes and pauses of their own. Channels come and go from any thread; one thread mixes.
class AudioMixer : public MixerSource
{
public:
    // How much of a sound from one side is heard on the other. Music keeps its sides separate.
    static constexpr float WidePan = 3.334112f;
    static constexpr float NarrowPan = 1.334112f;

    explicit AudioMixer(uint32_t sampleRate, float panWidth = WidePan);

    void AddInput(const SmartPtr<MixerChannel>& channel); // removes it from its current mixer
    void RemoveInput(const SmartPtr<MixerChannel>& channel);
    void RemoveAll();
    size_t GetInputCount() const;

    void Mix(AudioBlock& block); // adds as much as the block is long; channels that end are dropped

    uint32_t GetSampleRate() const override { return sampleRate; }
    std::unique_ptr<SourceCursor> CreateCursor() override;

private:
    using Channels = std::vector<SmartPtr<MixerChannel>>;

    bool Detach(const SmartPtr<MixerChannel>& channel);

    const uint32_t sampleRate;
    const float panWidth;
    mutable Mutex mutex; // for the next two
    Channels inputs;
    Channels removed; // since the last mixing
    Channels mixed;   // of the mixing thread
};
}
