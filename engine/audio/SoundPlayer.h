#pragma once

#include "engine/audio/MixerChannel.h"
#include "engine/audio/SoundSource.h"

namespace Tavrel
{
// Plays one sound of the sound bank, and keeps hold of it: it can be stopped, faded, and moved about. Letting go of the
// player stops its sound. Used by the main thread.
class SoundPlayer : public RefCountedBase
{
public:
    ~SoundPlayer() override { Stop(); }

    bool Load(const AsciiString& name); // instead of the sound it had; false when there is none
    bool Play();                        // from the start; false when too many sounds play already
    bool Play(const AsciiString& name) { return Load(name) && Play(); }
    void FadeOut(float seconds); // then it stops
    void Stop();                 // and lets go of the sound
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
