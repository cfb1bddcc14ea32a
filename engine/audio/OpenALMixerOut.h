#pragma once

#include "engine/audio/AudioMixer.h"
#include "engine/core/Thread.h"

#include <chrono>

namespace Tavrel
{
class OpenALDevice;

// The last mixer, whose thread sends the sound to OpenAL. Without a device it continues to mix in real time, so that
// sounds still end and music moves on.
class OpenALMixerOut : public AudioMixer, public Thread
{
public:
    static SmartPtr<OpenALMixerOut> GetInstance(uint32_t sampleRate); // returns the existing one, or creates it
    ~OpenALMixerOut() override;

    // For all music
    const SmartPtr<AudioMixer>& GetMusicMixer() const { return musicMixer; }

    void SetPaused(bool isWanted) { isPaused = isWanted; }

    // Notifications from the system, on any thread. They have no effect if there is no output.
    static void BeginInterruption();
    static void EndInterruption(); // also when the program comes to the front; looks for a device if there was none
    static void LowerMusic();      // the player uses another program
    static void RaiseMusic();

private:
    explicit OpenALMixerOut(uint32_t sampleRate);
    void Work() override;
    void KeepOpen(OpenALDevice& device);
    void FillBuffers(OpenALDevice& device);
    void MixNext();
    bool IsHeld() const { return isPaused || isInterrupted; }

    const SmartPtr<AudioMixer> musicMixer;
    const SmartPtr<MixerChannel> musicChannel;
    std::atomic<bool> isPaused = false;
    std::atomic<bool> isInterrupted = false;
    std::atomic<bool> wantsDevice = true;

    std::chrono::steady_clock::time_point nextSearch; // for a device; used by the mixing thread, like what follows
    static constexpr int FullVolume = 10;
    int volume = FullVolume; // changes by 1 in each stretch; below 0, silence drives the rest out of the device's queue
    AudioBlock block;
    std::vector<int16_t> samples;
};
}
