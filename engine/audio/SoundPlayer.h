#pragma once

#include "engine/audio/MixerChannel.h"
#include "engine/audio/SoundSource.h"

namespace Tavrel
{
// Plays one sound of the sound bank, and keeps hold of it: it can be stopped, faded, and moved about. Destroying the
// player stops its sound. Used by the main thread.
class SoundPlayer : public RefCountedBase
{
public:
    ~SoundPlayer() override { Stop(); }

    bool Load(const AsciiString& name); // replaces the current sound; false if there is no such sound
    bool Play();                        // from the start; false if too many sounds are playing
    bool Play(const AsciiString& name) { return Load(name) && Play(); }
    void FadeOut(float seconds); // then it stops
    void Stop();                 // and releases the sound
    bool IsPlaying() const { return voice && voice->IsPlaying(); }

    // These hold for the sound that is loaded.
    void SetVolume(float newVolume);
    void SetPitch(float octaves);
    void SetPanGain(float pan, float gain); // a place between the speakers, see PannedMixerChannel
    void SetPaused(bool isWanted);

private:
    SmartPtr<PannedMixerChannel> voice; // none without a sound
    float volume = 1.0f;
};
}
