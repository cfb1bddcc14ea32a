/*
 * Runs the thread that mixes all sound in stretches of 20 ms and queues it on the device. Each
 * round of Work looks after the device, then either fills its free buffers or, without one, mixes
 * by the clock and discards the result. Other threads only set atomic flags or start fades; the
 * mixing thread reacts to them in its next round. Pausing fades out over ten stretches before the
 * device itself is paused.
 */
#include "engine/audio/OpenALMixerOut.h"

#include "engine/audio/OpenALDevice.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <chrono>

namespace Tavrel
{
namespace
{
using Clock = std::chrono::steady_clock;

// With five buffers of this length, sounds are at most a tenth of a second late.
constexpr auto StretchLength = std::chrono::milliseconds(20);
constexpr auto Nap = std::chrono::milliseconds(5);
constexpr auto SilentNap = std::chrono::milliseconds(50);
// A failed search isn't repeated sooner than this, unless wantsDevice is set.
constexpr auto SearchPause = std::chrono::seconds(3);

Mutex instanceMutex;
// Weak, so the output ends with its last user instead of living until the program exits.
WeakPtr<OpenALMixerOut> instance;

SmartPtr<OpenALMixerOut> FindInstance()
{
    MutexLock lock(instanceMutex);
    return instance.Lock();
}
}

SmartPtr<OpenALMixerOut> OpenALMixerOut::GetInstance(uint32_t sampleRate)
{
    // Held during creation, so that two threads can't start two outputs. The sample rate counts
    // only for the call that creates it.
    MutexLock lock(instanceMutex);
    SmartPtr<OpenALMixerOut> output = instance.Lock();
    if (!output)
    {
        output = SmartPtr<OpenALMixerOut>(new OpenALMixerOut(sampleRate));
        instance = output;
        // Started after the constructor has finished, because the thread uses the complete object.
        output->Start("OpenALMixerOut", Priority::Highest);
    }
    return output;
}

OpenALMixerOut::OpenALMixerOut(uint32_t sampleRate)
    : AudioMixer(sampleRate), musicMixer(MakeSmart<AudioMixer>(sampleRate, NarrowPan)),
      musicChannel(MakeSmart<MixerChannel>(musicMixer))
{
    AddInput(musicChannel);
}

OpenALMixerOut::~OpenALMixerOut()
{
    // The thread uses this object's members, so it must have ended before they are destroyed.
    RequestStop();
    Join();
}

void OpenALMixerOut::BeginInterruption()
{
    if (const SmartPtr<OpenALMixerOut> output = FindInstance())
        output->isInterrupted = true;
}

void OpenALMixerOut::EndInterruption()
{
    if (const SmartPtr<OpenALMixerOut> output = FindInstance())
    {
        // Set first, so that a device is looked for at once instead of after the rest of the
        // search pause.
        output->wantsDevice = true;
        output->isInterrupted = false;
    }
}

void OpenALMixerOut::LowerMusic()
{
    constexpr float Volume = 0.35f;
    constexpr float Seconds = 0.5f;
    if (const SmartPtr<OpenALMixerOut> output = FindInstance())
        output->musicChannel->FadeTo(Volume, Seconds);
}

void OpenALMixerOut::RaiseMusic()
{
    constexpr float Seconds = 1.5f;
    if (const SmartPtr<OpenALMixerOut> output = FindInstance())
        output->musicChannel->FadeTo(1, Seconds);
}

void OpenALMixerOut::Work()
{
    OpenALDevice device;
    Clock::time_point mixedUntil = Clock::now(); // used when there is no device to set the pace
    bool isSilent = false;
    for (; !IsStopRequested(); std::this_thread::sleep_for(isSilent ? SilentNap : Nap))
    {
        KeepOpen(device);
        // From full volume, ten stretches fade to 0 and ten more bring silence down to -10, which
        // takes 400 ms of sound. That is more than the five buffers in the queue hold.
        isSilent = IsHeld() && volume <= -FullVolume;
        device.SetPaused(isSilent);
        // Moves the clock along while it isn't needed, so that this time isn't mixed all at once
        // later.
        if (isSilent || device.IsOpen())
            mixedUntil = Clock::now();
        if (isSilent)
            continue;
        if (device.IsOpen())
            FillBuffers(device);
        else
            for (; mixedUntil <= Clock::now() && !IsStopRequested(); mixedUntil += StretchLength)
                MixNext();
    }
}

void OpenALMixerOut::KeepOpen(OpenALDevice& device)
{
    if (device.IsOpen() && !device.IsConnected())
    {
        device.Close();
        wantsDevice = true; // the system may have found another one
    }
    // The request is taken back only if the device is closed; while it is open, wantsDevice keeps
    // its value.
    if (device.IsOpen() || (!wantsDevice.exchange(false) && Clock::now() < nextSearch))
        return;
    // Headphones are plugged in again, and sound servers restart.
    if (!device.Open(GetSampleRate()))
        LogOnce("No sound device: the program goes on without sound until there is one");
    nextSearch = Clock::now() + SearchPause;
}

void OpenALMixerOut::FillBuffers(OpenALDevice& device)
{
    while (!IsStopRequested() && device.HasFreeBuffer())
    {
        MixNext();
        device.Queue(samples);
    }
}

void OpenALMixerOut::MixNext()
{
    // At 44100 Hz this is 44100 * 20 / 1000 = 882 frames.
    const size_t frames = size_t(GetSampleRate() * StretchLength / std::chrono::seconds(1));
    block.Clear(frames);
    // Values below 0 only count silent stretches. After a pause the volume therefore rises from 0
    // at once: -10 is followed by 1.
    const int before = std::max(volume, 0);
    volume = IsHeld() ? volume - 1 : std::min(before + 1, FullVolume);
    const int after = std::max(volume, 0);
    // Sources stand still during full silence, so sounds continue where they faded out.
    if (before > 0 || after > 0)
        Mix(block);
    if (before < FullVolume || after < FullVolume)
        block.Fade(float(before) / FullVolume, float(after) / FullVolume);
    samples.resize(frames * 2);
    block.Write(samples.data());
}
}
