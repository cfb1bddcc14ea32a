#pragma once

#include "engine/audio/AudioMixer.h"
#include "engine/core/Thread.h"

namespace Tavrel
{
class OpenALDevice;

// The root of all mixing, and the only way for sound to leave the program: a thread mixes ahead and hands the result to
// OpenAL. Without a device it keeps mixing by the clock, so that sounds end and music goes on as usual.
class OpenALMixerOut : public AudioMixer, public Thread
{
public:
    static SmartPtr<OpenALMixerOut> GetInstance(uint32_t sampleRate); // the one that lives, or a new one
    ~OpenALMixerOut() override;

    // For all music
    const SmartPtr<AudioMixer>& GetMusicMixer() const { return musicMixer; }

    void SetPaused(bool isWanted) { isPaused = isWanted; }

    // What the system tells, from any thread. Nothing happens when no output lives.
    static void BeginInterruption();
    static void EndInterruption(); // also when the program comes to the front; looks for a device if there was none

private:
    explicit OpenALMixerOut(uint32_t sampleRate);
    void Work() override;
    void KeepOpen(OpenALDevice& device);
    void FillBuffers(OpenALDevice& device);
    void MixNext();

    const SmartPtr<AudioMixer> musicMixer;
    std::atomic<bool> isPaused = false;
    std::atomic<bool> isInterrupted = false;
    std::atomic<bool> wantsDevice = true;

    AudioBlock block; // of the thread
    std::vector<int16_t> samples;
};
}
