#include "engine/audio/OpenALMixerOut.h"

#include "engine/audio/OpenALDevice.h"
#include "engine/core/Log.h"

#include <chrono>

namespace Tavrel
{
namespace
{
using Clock = std::chrono::steady_clock;

// With five buffers of this length, sounds are at most a tenth of a second late.
constexpr auto StretchLength = std::chrono::milliseconds(20);
constexpr auto Nap = std::chrono::milliseconds(5);

Mutex instanceMutex;
WeakPtr<OpenALMixerOut> instance;

SmartPtr<OpenALMixerOut> FindInstance()
{
    MutexLock lock(instanceMutex);
    return instance.Lock();
}
}

SmartPtr<OpenALMixerOut> OpenALMixerOut::GetInstance(uint32_t sampleRate)
{
    MutexLock lock(instanceMutex);
    SmartPtr<OpenALMixerOut> output = instance.Lock();
    if (!output)
    {
        output = SmartPtr<OpenALMixerOut>(new OpenALMixerOut(sampleRate));
        instance = output;
        output->Start("OpenALMixerOut", Priority::Highest);
    }
    return output;
}

OpenALMixerOut::OpenALMixerOut(uint32_t sampleRate)
    : AudioMixer(sampleRate), musicMixer(MakeSmart<AudioMixer>(sampleRate, NarrowPan))
{
    AddInput(MakeSmart<MixerChannel>(musicMixer));
}

OpenALMixerOut::~OpenALMixerOut()
{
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
        output->wantsDevice = true;
        output->isInterrupted = false;
    }
}

void OpenALMixerOut::Work()
{
    OpenALDevice device;
    Clock::time_point mixedUntil = Clock::now(); // used when there is no device to set the pace
    for (; !IsStopRequested(); std::this_thread::sleep_for(Nap))
    {
        KeepOpen(device);
        const bool isSilent = isPaused || isInterrupted;
        device.SetPaused(isSilent);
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
    if (wantsDevice.exchange(false) && !device.IsOpen() && !device.Open(GetSampleRate()))
        LogOnce("No sound device: the program goes on without sound");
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
    const size_t frames = size_t(GetSampleRate() * StretchLength / std::chrono::seconds(1));
    block.Clear(frames);
    Mix(block);
    samples.resize(frames * 2);
    block.Write(samples.data());
}
}
