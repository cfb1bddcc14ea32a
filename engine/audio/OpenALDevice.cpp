/*
 * Plays 16-bit stereo through one OpenAL source that is fed from a small set of buffers. A buffer
 * moves from freeBuffers to the source's queue in Queue, and returns in HasFreeBuffer once it has
 * been played. HasFreeBuffer must therefore return true before each call of Queue. Close releases
 * whatever Open managed to create, so it also serves as the cleanup after a partial failure.
 */
#include "engine/audio/OpenALDevice.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <alsa/asoundlib.h>

#include <algorithm>
#include <cstdlib>
#include <iterator>

namespace Tavrel
{
namespace
{
void IgnoreAlsaError(const char*, int, const char*, int, const char*, ...) {}

// Without a sound card, both libraries would log every search for a device; our own message is enough. This is set
// before main, when no other thread reads the environment. OpenAL's log can still be enabled.
[[maybe_unused]] const bool areLibrariesQuiet =
    setenv("ALSOFT_LOGLEVEL", "0", false) == 0 && snd_lib_error_set_handler(IgnoreAlsaError) == 0;
}

bool OpenALDevice::Open(uint32_t sampleRate)
{
    ALCdevice* const newDevice = alcOpenDevice(nullptr);
    if (!newDevice)
        return false;
    // Stored before anything else can fail, so that Close finds it. Open must be called only while
    // the device is closed, or the old handles would be lost.
    device = newDevice;
    const ALCint attributes[] = {ALC_FREQUENCY, ALCint(sampleRate), ALC_MONO_SOURCES, 0, ALC_STEREO_SOURCES, 1, 0};
    context = alcCreateContext(newDevice, attributes);
    if (!context || !alcMakeContextCurrent(static_cast<ALCcontext*>(context)))
    {
        Close();
        return false;
    }
    rate = sampleRate;
    isPaused = false;
    // Clears any older error, so that the check below concerns only the buffers and the source.
    alGetError();
    alGenBuffers(BufferCount, buffers);
    alGenSources(1, &source);
    if (alGetError() != AL_NO_ERROR)
    {
        Close();
        return false;
    }
    freeBuffers.assign(std::begin(buffers), std::end(buffers));
    return true;
}

void OpenALDevice::Close()
{
    if (source)
    {
        // OpenAL refuses to delete a buffer that is still attached to a source, so the source goes
        // first. The context must stay current until both are deleted.
        alSourceStop(source);
        alDeleteSources(1, &source);
        alDeleteBuffers(BufferCount, buffers);
        source = 0;
    }
    if (context)
    {
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(static_cast<ALCcontext*>(context));
        context = nullptr;
    }
    if (device)
        alcCloseDevice(static_cast<ALCdevice*>(device));
    device = nullptr;
}

bool OpenALDevice::IsConnected() const
{
    ALCdevice* const open = static_cast<ALCdevice*>(device);
    ALCint isConnected = ALC_TRUE;
    // Without the extension there is no way to ask, and the device counts as connected.
    if (alcIsExtensionPresent(open, "ALC_EXT_disconnect"))
        alcGetIntegerv(open, ALC_CONNECTED, 1, &isConnected);
    return isConnected != ALC_FALSE;
}

void OpenALDevice::SetPaused(bool isWanted)
{
    // Repeated calls do nothing; the mixing loop calls this in every round.
    if (!device || isPaused == isWanted)
        return;
    isPaused = isWanted;
    if (isPaused)
        alSourcePause(source);
    else
        alSourcePlay(source);
}

bool OpenALDevice::HasFreeBuffer()
{
    ALint played = 0;
    alGetSourcei(source, AL_BUFFERS_PROCESSED, &played);
    ALuint names[BufferCount];
    // Keeps the count within the names array.
    played = std::min<ALint>(played, BufferCount);
    if (played > 0)
    {
        alSourceUnqueueBuffers(source, played, names);
        freeBuffers.insert(freeBuffers.end(), names, names + played);
    }
    return !freeBuffers.empty();
}

void OpenALDevice::Queue(std::span<const int16_t> stereo)
{
    // There must be a free buffer, since back() isn't allowed on an empty vector.
    const ALuint name = freeBuffers.back();
    freeBuffers.pop_back();
    // OpenAL copies the samples, so the caller can reuse its memory at once.
    alBufferData(name, AL_FORMAT_STEREO16, stereo.data(), ALsizei(stereo.size_bytes()), ALsizei(rate));
    alSourceQueueBuffers(source, 1, &name);
    ALint state = AL_PLAYING;
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    // This would also start a paused source, so nothing should be queued during a pause.
    if (state != AL_PLAYING) // it hasn't started, or has run out of data
        alSourcePlay(source);
}
}
